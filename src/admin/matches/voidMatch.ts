import { opFor } from '#admin/api/RetryingOperation';
import type { AdminContext } from '#admin/kit/AdminContext';
import { reasonDialog } from '#admin/kit/dialogs';
import { tellFailure } from '#admin/kit/tellFailure';
import { adminToast } from '#admin/kit/toasts';
import { makeElement } from '#elements/makeElement';
import type { MatchDetail, VoidAnswer } from '#wire/admin/matches';

/** Asks why, and what to take back. Gives the change, or null when the operator thinks better of it. */
export async function askToVoid(
  { api }: AdminContext,
  { match, reversible }: MatchDetail,
): Promise<(() => Promise<unknown>) | null> {
  const isReversible = reversible.rating || reversible.xp;
  const box = makeElement('input', { type: 'checkbox', testid: 'admin-void-reverse' });
  box.checked = isReversible;
  box.disabled = !isReversible;
  const { ok, reason } = await reasonDialog({
    title: 'Void this match',
    body: 'It stays in the history, marked voided. Win streaks and Bolts are never rewound.',
    ok: 'Void',
    danger: true,
    reasonRequired: true,
    confirmText: 'void',
    extra: makeElement('label', { class: 'adm-row' }, box, reverseText(reversible)),
  });
  if (!ok) return null;
  const reverse = isReversible && box.checked;
  return () =>
    opFor(`void:${match.id}`).send({ reverse }, reason, (opId, why) =>
      api.voidMatch(match.id, reverse, why, opId),
    );
}

function reverseText({ rating, xp }: MatchDetail['reversible']): string {
  const parts = [rating && 'rating and wins/losses', xp && 'XP'].filter(Boolean);
  return parts.length > 0 ? `Also reverse ${parts.join(' and ')}` : 'Nothing to reverse (no deltas recorded)';
}

/** Says how it went. True: the match is voided. */
export async function runVoid(ctx: AdminContext, change: () => Promise<unknown>): Promise<boolean> {
  try {
    const { reversed } = (await change()) as VoidAnswer;
    adminToast(reversed?.rating || reversed?.xp ? 'Match voided and reversed.' : 'Match voided.');
    return true;
  } catch (error) {
    tellFailure(ctx, error);
    return false;
  }
}
