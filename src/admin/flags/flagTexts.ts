/** Flags in words, and what a new one begins with. */

import { type BadgeLevel, statusBadge } from '#admin/kit/blocks';
import { makeElement } from '#elements/makeElement';
import {
  everybodyBp,
  type FlagBody,
  type FlagDefinition,
  type FlagKind,
  type FlagReason,
  type FlagRule,
} from '#wire/flagModel';
import { isFlagKey } from '#wire/flagRegistry';
import type { FlagValue } from '#wire/flagsAnswer';

export function flagValueText(value: FlagValue | null | undefined): string {
  if (value === null || value === undefined) return '—';
  return typeof value === 'string' ? JSON.stringify(value) : String(value);
}

export function percentToBp(percent: string | number): number {
  const bp = Math.round(Number(percent) * 100);
  return Number.isFinite(bp) ? Math.min(everybodyBp, Math.max(0, bp)) : 0;
}

/** Times are in UTC, the same for all who read it. */
export function describeRuleWhen({ when }: Pick<FlagRule, 'when'>): string {
  const { users, roles, countries, platform, signedIn, minLevel, minClient, from, until } = when;
  const at = (time: number): string => new Date(time).toISOString().slice(0, 16);
  const parts = [
    users && countPlayers(users.length),
    roles && `roles ${roles.join(', ')}`,
    countries && `countries ${countries.join(', ')}`,
    platform,
    signedIn !== undefined && (signedIn ? 'signed in' : 'guests'),
    minLevel !== undefined && `level ≥ ${minLevel}`,
    minClient && `client ≥ ${minClient}`,
    typeof from === 'number' && `from ${at(from)}`,
    typeof until === 'number' && `until ${at(until)}`,
  ];
  return parts.filter(Boolean).join(' · ') || 'everyone';
}

export const countPlayers = (count: number): string => `${count} ${count === 1 ? 'player' : 'players'}`;

type FlagStatus = 'archived' | 'off' | 'scheduled' | 'on';

export function flagStatus(flag: Readonly<FlagDefinition>, now: number): FlagStatus {
  const { archivedAt, enabled, rolloutBp, rules } = flag;
  if (archivedAt !== null) return 'archived';
  if (!enabled) return 'off';
  const waits = rules.length > 0 && rules.every(({ when }) => (when.from ?? now) > now);
  return rolloutBp === 0 && waits ? 'scheduled' : 'on';
}

export const statusLevels: Readonly<Record<FlagStatus, BadgeLevel>> = {
  on: 'ok',
  off: 'bad',
  scheduled: 'warn',
  archived: 'dim',
};

/** Whether this release of the game asks for the flag. */
export const gameBadge = (key: string): HTMLElement =>
  isFlagKey(key) ? statusBadge('referenced by the game', 'ok') : statusBadge('not in this client');

const reasonTexts: Readonly<Record<FlagReason, string>> = {
  archived: 'archived: everyone gets the default',
  disabled: 'kill switch off: everyone gets the default',
  override: 'a per-player override',
  rule: 'a rule matched and its rollout passed',
  rollout: 'no rule matched; the global rollout passed',
  default: 'no rule or rollout applied: the default',
  'unknown-key': 'no such flag',
};

/** A newer server may have reasons that this page doesn't know: those are shown as they come. */
export const reasonText = (reason: FlagReason): string => reasonTexts[reason] ?? reason;

const steps = [
  'Archived → the default.',
  'Kill switch off → the default.',
  'An unexpired override for the player → its value.',
  'The first rule that matches and whose rollout bucket passes → its serve.',
  'The global rollout → its serve.',
  'Otherwise → the default.',
];

export const evaluationLegend = (): HTMLElement =>
  makeElement('ol', { class: 'adm-dim flg-legend' }, ...steps.map((step) => makeElement('li', {}, step)));

type NewFlag = Pick<FlagBody, 'kind' | 'default' | 'description' | 'owner'>;

/** It is on, and serves the default until it has a rule or a rollout. */
export const newFlagBody = (flag: Readonly<NewFlag>): FlagBody => ({
  ...flag,
  enabled: true,
  rules: [],
  rolloutBp: 0,
  serve: flag.kind === 'boolean' ? !flag.default : flag.default,
  salt: randomText(8),
  expiresAt: null,
  serverOnly: false,
});

const characters = 'abcdefghijklmnopqrstuvwxyz0123456789';

/** For salts and the ids of rules. */
export const randomText = (length: number): string =>
  Array.from(
    crypto.getRandomValues(new Uint8Array(length)),
    (byte) => characters[byte % characters.length],
  ).join('');

/** What a variant or rule begins with when the first one serves `value`. */
export function otherValue(kind: FlagKind, value: FlagValue): FlagValue {
  if (kind === 'boolean') return !value;
  return kind === 'number' ? 0 : '';
}

/** The list with one item a step further up (-1) or down (1), if there is such a place. */
export function moveItem<T>(list: readonly T[], index: number, step: number): T[] {
  const moved = [...list];
  const other = index + step;
  if (index in moved && other in moved) [moved[index], moved[other]] = [moved[other], moved[index]];
  return moved;
}

/** Account ids as they were typed or pasted, each once. */
export const splitIds = (text: string): string[] => [...new Set(text.split(/[\s,;]+/).filter(Boolean))];
