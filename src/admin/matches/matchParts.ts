/** What the list and the drawer show alike. */

import { countryFlagIcon, statusBadge } from '#admin/kit/blocks';
import { playerLink } from '#admin/kit/playerLink';
import { type Child, makeElement } from '#elements/makeElement';
import type { MatchPlayer, MatchRecord } from '#wire/admin/matches';
import { notCountedText } from './matchTexts';

export function matchPlayer(player: MatchPlayer | null, isWinner = false): HTMLElement {
  const cup = isWinner && ' 🏆';
  const who = player
    ? [countryFlagIcon(player.country), ' ', playerLink(player.id, player.username)]
    : [makeElement('span', { class: 'adm-dim' }, 'Computer')];
  return makeElement('span', { class: 'mat-player' }, ...who, cup);
}

export function matchMarks({ voidedAt, forfeit, notCounted }: MatchRecord): Child[] {
  return [
    voidedAt !== null && statusBadge('voided', 'bad'),
    forfeit && statusBadge('forfeit', 'warn'),
    Boolean(notCounted) && statusBadge(notCountedText(String(notCounted))),
  ];
}
