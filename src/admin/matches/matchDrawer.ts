import { opFor } from '#admin/api/RetryingOperation';
import type { AdminContext } from '#admin/kit/AdminContext';
import { actionButton, copyButton, explained, keyValueRow, smallButton } from '#admin/kit/blocks';
import { formatDuration } from '#admin/kit/formats';
import { sideDrawer } from '#admin/kit/sideDrawer';
import { formatDateTime } from '#admin/kit/times';
import { type Child, makeElement } from '#elements/makeElement';
import type { MatchDetail } from '#wire/admin/matches';
import { matchMarks, matchPlayer, winnerMark } from './matchParts';
import { modeText, scoreText, signed } from './matchTexts';

interface Drawn {
  readonly detail: MatchDetail | null; // until it is loaded
  readonly error: string;
  readonly isVoiding: boolean;
  readonly onVoid: (detail: MatchDetail) => void;
  readonly onRetry: (detail: MatchDetail) => void;
}

export function matchDrawer(ctx: AdminContext, drawn: Drawn): HTMLElement {
  const { detail, error } = drawn;
  const testid = 'admin-match';
  const onClose = () => ctx.go({ tab: 'matches', id: '' });
  if (!detail) {
    const line = error
      ? makeElement('p', { class: 'adm-error', role: 'alert' }, error)
      : explained('Loading…');
    return sideDrawer({ title: 'Match', testid, body: [line], onClose });
  }
  const { match } = detail;
  const title = makeElement('span', { class: 'adm-row' }, modeText(match), ...matchMarks(match));
  const body = [...facts(detail), ...(ctx.me.role === 'superadmin' ? voiding(ctx.me, drawn, detail) : [])];
  return sideDrawer({ title, testid, body, onClose });
}

function facts({ match, preview, reversible }: MatchDetail): Child[] {
  const { id, createdAt, detail, waitMs, ratingGap, voidedAt, voidedBy } = match;
  const yesNo = (is: boolean): string => (is ? 'yes' : 'no');
  const voided = voidedAt !== null && `${formatDateTime(voidedAt)}${voidedBy ? ` by ${voidedBy}` : ''}`;
  return [
    makeElement(
      'div',
      { class: 'adm-row' },
      makeElement('span', { class: 'adm-mono' }, id),
      copyButton(id, 'Copy id'),
    ),
    keyValueRow('When', formatDateTime(createdAt)),
    keyValueRow('Score', scoreText(match, ' – '), 'admin-match-score'),
    keyValueRow('Detail', detail || '–'),
    waitMs !== null && keyValueRow('Queue wait', formatDuration(waitMs)),
    ratingGap !== null && keyValueRow('Rating gap', ratingGap),
    voided && keyValueRow('Voided', voided, 'admin-match-voided'),
    makeElement(
      'div',
      { class: 'mat-sides' },
      sideCard('Player A', match.a, match.winner === 'a', match.ratingADelta, match.xpA, preview.a),
      sideCard('Player B', match.b, match.winner === 'b', match.ratingBDelta, match.xpB, preview.b),
    ),
    keyValueRow(
      'Reversible',
      `rating ${yesNo(reversible.rating)} · XP ${yesNo(reversible.xp)}`,
      'admin-match-reversible',
    ),
  ];
}

function sideCard(
  title: string,
  player: MatchDetail['match']['a'],
  isWinner: boolean,
  ratingDelta: number | null,
  xp: number | null,
  reversed: MatchDetail['preview']['a'],
): HTMLElement {
  return makeElement(
    'section',
    { class: 'mat-side' },
    makeElement('h3', {}, title, ' ', isWinner && winnerMark()),
    matchPlayer(player),
    keyValueRow('Rating change', signed(ratingDelta)),
    keyValueRow('XP', xp ?? '–'),
    reversed && keyValueRow('If reversed', `${reversed.ratingBefore} → ${reversed.ratingAfter}`),
  );
}

function voiding(
  me: AdminContext['me'],
  { isVoiding, onVoid, onRetry }: Drawn,
  detail: MatchDetail,
): Child[] {
  const { id, a, b, voidedAt } = detail.match;
  if (voidedAt !== null) return [];
  if (!me.isOwner && (a?.id === me.id || b?.id === me.id)) {
    return [explained('You played in this match: another superadmin has to void it.')];
  }
  const button = actionButton(
    isVoiding ? 'Voiding…' : 'Void match…',
    'admin-match-void',
    () => onVoid(detail),
    'danger',
  );
  button.disabled = isVoiding;
  if (!opFor(`void:${id}`).retryPending) return [makeElement('div', {}, button)];
  const retry = smallButton('Retry', 'admin-match-void-retry', () => onRetry(detail));
  retry.disabled = isVoiding;
  return [
    makeElement('div', {}, button),
    makeElement(
      'p',
      { class: 'adm-error', role: 'alert' },
      'The void got no answer: Retry sends the same change again (it happens once). ',
      retry,
    ),
  ];
}
