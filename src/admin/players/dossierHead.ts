import { copyButton, countryFlagIcon, statusBadge } from '#admin/kit/blocks';
import { roleMark } from '#admin/kit/roleMark';
import { formatDate } from '#admin/kit/times';
import { type Child, makeElement } from '#elements/makeElement';
import type { AdminPlayer } from '#wire/admin/players';

export const backToPlayers = (): HTMLElement =>
  makeElement('a', { class: 'adm-btn', href: '#players', testid: 'admin-player-back' }, '‹ Players');

/** Who this is, and all that an operator must know before changing anything. */
export function dossierHead(player: AdminPlayer, canEdit: boolean): HTMLElement[] {
  const { id, username, country, activeSessions } = player;
  return [
    makeElement(
      'div',
      { class: 'adm-row' },
      backToPlayers(),
      makeElement(
        'h2',
        { class: 'adm-player-name' },
        countryFlagIcon(country),
        makeElement('span', { testid: 'admin-player-name' }, username),
      ),
      makeElement('span', { class: 'adm-row', testid: 'admin-player-badges' }, ...marks(player, canEdit)),
    ),
    makeElement(
      'div',
      { class: 'adm-row adm-dim' },
      makeElement('span', { class: 'adm-mono' }, id),
      copyButton(id, 'Copy id'),
      activeSessions !== undefined && `${activeSessions} session${activeSessions === 1 ? '' : 's'}`,
    ),
  ];
}

function marks(player: AdminPlayer, canEdit: boolean): Child[] {
  const { bans = [], deletedAt, anonymizedAt, mustRename, leaderboardHidden } = player;
  return [
    roleMark(player),
    ...bans
      .filter(({ active }) => active)
      .map(({ kind }) => statusBadge(kind === 'full' ? 'banned' : 'banned online', 'bad')),
    deletedAt !== null && statusBadge(`deleted ${formatDate(deletedAt)}`, 'bad'),
    Boolean(anonymizedAt) && statusBadge('anonymized', 'bad'),
    mustRename && statusBadge('must rename', 'warn'),
    leaderboardHidden && statusBadge('hidden', 'warn'),
    emailMark(player),
    !canEdit && statusBadge('read only'),
  ];
}

function emailMark({ email, pendingEmail }: AdminPlayer): HTMLElement {
  if (email) return statusBadge('email ✓', 'ok');
  return pendingEmail ? statusBadge('email pending', 'warn') : statusBadge('no email');
}
