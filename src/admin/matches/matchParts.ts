/** What the list and the drawer show alike. */

import { countryFlagIcon, iconMark, statusBadge } from '#admin/kit/blocks';
import { playerLink } from '#admin/kit/playerLink';
import { type Child, makeElement } from '#elements/makeElement';
import type { MatchPlayer, MatchRecord } from '#wire/admin/matches';
import { notCountedText } from './matchTexts';

export const winnerMark = (): HTMLElement => iconMark('trophy', 'Winner');

export function matchPlayer(player: MatchPlayer | null, isWinner = false): HTMLElement {
  const who = player
    ? [countryFlagIcon(player.country), ' ', playerLink(player.id, player.username)]
    : [makeElement('span', { class: 'adm-dim' }, 'Computer')];
  return makeElement('span', { class: 'mat-player' }, ...who, ...(isWinner ? [' ', winnerMark()] : []));
}

export function matchMarks({ voidedAt, forfeit, notCounted }: MatchRecord): Child[] {
  return [
    voidedAt !== null && statusBadge('voided', 'bad'),
    forfeit && statusBadge('forfeit', 'warn'),
    Boolean(notCounted) && statusBadge(notCountedText(String(notCounted))),
  ];
}
