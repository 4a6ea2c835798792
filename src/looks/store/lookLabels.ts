/*
 * Turns look types, tiers, sets and counts into the words shown on tabs, cards and detail boxes.
 */
import { setName } from '#core/catalogue/currentCatalogue';
import type { LookItem, LookType } from '#core/catalogue/lookTypes';
import { tierLabels } from '#elements/tierLabels';

/**
 * `one` must stay a word that takes a plain s, since the coming-soon note adds it.
 */
export const typeLabels: Readonly<Record<LookType, { readonly one: string; readonly many: string }>> = {
  paddle: { one: 'paddle', many: 'Paddles' },
  ball: { one: 'ball', many: 'Balls' },
  trail: { one: 'trail', many: 'Trails' },
  table: { one: 'table', many: 'Tables' },
  net: { one: 'net', many: 'Nets' },
  background: { one: 'background', many: 'Backgrounds' },
};

/** "Epic paddle · Ocean set" */
export function lookLine({ tier, type, set }: LookItem): string {
  // The name is null for a look outside any set, and the line then ends after the type.
  const name = set === undefined ? null : setName(set);
  const line = `${tierLabels[tier]} ${typeLabels[type].one}`;
  return name ? `${line} · ${name} set` : line;
}

/**
 * Only 1 is singular, so an empty count reads "0 looks".
 */
export const looksText = (count: number): string => `${count} ${count === 1 ? 'look' : 'looks'}`;
