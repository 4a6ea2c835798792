/**
 * Feature flags as operators define them: a default, rules that are tried in order, and a rollout for the rest.
 *
 * Shares are whole basis points: 10,000 are 100%. Times are ms since the epoch.
 */

import type { AdminRole } from './admin/players';
import type { FlagValue } from './flagsAnswer';

export const flagKinds = ['boolean', 'string', 'number'] as const;
export type FlagKind = (typeof flagKinds)[number];

export const everybodyBp = 10_000;

export interface FlagVariant {
  value: FlagValue;
  weightBp: number;
}

interface FlagSplit {
  variants: FlagVariant[];
}

export type FlagServe = FlagValue | FlagSplit;

export const flagPlatforms = ['touch', 'pc'] as const;
export type FlagPlatform = (typeof flagPlatforms)[number];

/** Roles that a rule can name, in the order in which it lists them. */
export const ruleRoles = ['player', 'admin', 'superadmin'] as const satisfies readonly AdminRole[];

/** All that are present must hold. None of the lists and texts is empty. */
export interface RuleConditions {
  users?: string[]; // account ids
  roles?: AdminRole[];
  countries?: string[]; // two capitals
  platform?: FlagPlatform;
  signedIn?: boolean;
  minLevel?: number;
  minClient?: string; // such as 0.12.3
  from?: number | null;
  until?: number | null;
}

export interface FlagRule {
  id: string; // stays with the rule when it moves
  name: string;
  when: RuleConditions;
  rolloutBp?: number; // of the players that match; absent: all of them
  serve: FlagServe;
}

export interface FlagBody {
  kind: FlagKind; // never changes
  description: string;
  enabled: boolean; // the kill switch: false means that everyone gets the default
  default: FlagValue;
  rules: FlagRule[]; // the first that matches and passes its rollout wins
  rolloutBp: number; // of the players that no rule took
  serve: FlagServe; // what these get
  salt: string; // a new one draws all lots anew
  owner: string | null;
  expiresAt: number | null; // from then on it is listed as stale; it still serves
  serverOnly: boolean; // never sent to the game
}

export interface FlagDefinition extends FlagBody {
  key: string;
  version: number;
  archivedAt: number | null;
  updatedAt: number;
  overrideCount?: number;
}

export interface FlagOverride {
  userId: string;
  username: string;
  value: FlagValue;
  expiresAt: number | null;
  note: string | null;
  ts: number;
}

interface FlagVersionEntry {
  version: number;
  ts: number;
  adminId: string | null;
  adminName: string | null;
  note: string | null;
}

export interface FlagDetail {
  flag: FlagDefinition;
  overrides: FlagOverride[];
  versions: FlagVersionEntry[]; // newest first
}

export interface FlagList {
  flags: FlagDefinition[]; // archived ones too
  revision: number; // 0 while there are none
  stale: { key: string; why: string }[];
}

/** Whom a flag is evaluated for: an account, or a guest as described. */
export interface EvalSubject {
  userId?: string;
  sid?: string;
  platform?: FlagPlatform;
  clientVersion?: string;
  country?: string;
  level?: number;
}

/** The same, once the server has looked up the account. */
export interface FlagSubject {
  userId: string | null;
  sid: string | null; // a guest's page session
  role: AdminRole | null;
  country: string | null;
  level: number;
  signedIn: boolean;
  platform: FlagPlatform | null;
  clientVersion: string | null;
}

export type FlagReason =
  'archived' | 'disabled' | 'override' | 'rule' | 'rollout' | 'default' | 'unknown-key';

export interface FlagOutcome {
  value: FlagValue | null; // null: there is no such flag
  reason: FlagReason;
  ruleId?: string;
  bucket?: number; // basis points; present when a rollout was tested
}

export interface FlagTrace {
  trace: FlagOutcome;
  ctx: FlagSubject;
}

export function kindDefault(kind: FlagKind): FlagValue {
  if (kind === 'boolean') return false;
  return kind === 'number' ? 0 : '';
}

const isKindValue = (kind: FlagKind, value: unknown): value is FlagValue =>
  kind === 'number' ? Number.isFinite(value) : typeof value === kind;

export const isSplit = (serve: FlagServe): serve is FlagSplit => typeof serve === 'object';

/** Without what the server adds, in a fixed order. */
export function flagBody(flag: Readonly<FlagBody>): FlagBody {
  const { kind, description, enabled, rules, rolloutBp, serve, salt, owner, expiresAt, serverOnly } = flag;
  return {
    kind,
    description,
    enabled,
    default: flag.default,
    rules,
    rolloutBp,
    serve,
    salt,
    owner,
    expiresAt,
    serverOnly,
  };
}

/** 1250 is "12.5%". */
export const formatBasisPoints = (bp: number): string => `${Math.round(bp) / 100}%`;

// What operators may save

export const longestKey = 64;
export const longestDescription = 300;
export const longestOwner = 40;
export const longestRuleName = 60;
export const longestFlagText = 200; // of a value
export const mostRules = 20;
const mostPlayers = 500;
const longestSalt = 100; // it is hashed for every player who asks

const keyForm = /^[a-z][a-z0-9_]*(\.[a-z0-9_]+)*$/;
const versionForm = /^\d+(\.\d+){0,3}$/;

export function flagKeyProblem(key: string): string | null {
  if (key === '') return 'Type a key.';
  if (key.length > longestKey) return `At most ${longestKey} characters.`;
  if (!keyForm.test(key)) {
    return 'Lower-case letters, digits and _, in dot-separated parts starting with a letter (store.new_layout).';
  }
  // That address lists when the flags were served.
  return key === 'usage' ? 'No flag can be named “usage”.' : null;
}

function checkServe(kind: FlagKind, serve: FlagServe, label: string): string[] {
  if (!isSplit(serve)) return isKindValue(kind, serve) ? [] : [`${label}: the value must be a ${kind}.`];
  const { variants } = serve;
  const total = totalWeight(variants);
  const problems: string[] = [];
  if (variants.length < 2) problems.push(`${label}: a split needs at least two variants.`);
  if (total !== everybodyBp) {
    problems.push(`${label}: the variants add up to ${formatBasisPoints(total)}, not 100%.`);
  }
  if (!variants.every(({ value }) => isKindValue(kind, value))) {
    problems.push(`${label}: every variant must be a ${kind}.`);
  }
  return problems;
}

export const totalWeight = (variants: readonly FlagVariant[]): number =>
  variants.reduce((sum, { weightBp }) => sum + weightBp, 0);

/** What is wrong with a flag, a sentence each. */
export function checkFlagBody(body: Readonly<FlagBody>): string[] {
  const { kind, description, owner, salt, rolloutBp, rules, serve } = body;
  return [
    ...unless(isKindValue(kind, body.default), `The default must be a ${kind}.`),
    ...unless(
      description.length <= longestDescription,
      `The description is longer than ${longestDescription} characters.`,
    ),
    ...unless((owner ?? '').length <= longestOwner, `The owner is longer than ${longestOwner} characters.`),
    ...unless(salt.trim() !== '', 'The salt is empty.'),
    ...unless(salt.length <= longestSalt, `The salt is longer than ${longestSalt} characters.`),
    ...unless(rolloutBp >= 0 && rolloutBp <= everybodyBp, 'The rollout must be 0–100%.'),
    ...checkServe(kind, serve, 'Rollout'),
    ...unless(rules.length <= mostRules, `At most ${mostRules} rules.`),
    ...rules.flatMap((rule, index) => checkRule(kind, rule, index + 1)),
  ];
}

function checkRule(kind: FlagKind, { name, when, serve }: Readonly<FlagRule>, number: number): string[] {
  const { users = [], minClient, from = null, until = null } = when;
  const label = `Rule ${number}${name && ` (${name})`}`;
  return [
    ...unless(name.trim() !== '', `${label}: give it a name.`),
    ...unless(
      name.length <= longestRuleName,
      `${label}: the name is longer than ${longestRuleName} characters.`,
    ),
    ...unless(users.length <= mostPlayers, `${label}: at most ${mostPlayers} players.`),
    ...unless(
      minClient === undefined || versionForm.test(minClient),
      `${label}: the minimum client must look like 0.12.3.`,
    ),
    ...unless(from === null || until === null || until > from, `${label}: "until" must be after "from".`),
    ...checkServe(kind, serve, label),
  ];
}

const unless = (isMet: boolean, problem: string): string[] => (isMet ? [] : [problem]);
