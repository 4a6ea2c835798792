import type { AccountUser } from '#wire/account';

/** Whether a player may take another name now, and what to say about it. */
export function renamePolicy(
  { renames = 0, nextRenameAt }: Pick<AccountUser, 'renames' | 'nextRenameAt'>,
  now: number,
): { allowed: boolean; text: string } {
  if (nextRenameAt && nextRenameAt > now) {
    return { allowed: false, text: `You can change your name again on ${formatLongDate(nextRenameAt)}.` };
  }
  return {
    allowed: true,
    text:
      renames === 0
        ? 'First change is free. After that, once every 30 days.'
        : 'You can change your name once every 30 days.',
  };
}

/** In the device's language: 17 October 2026. */
export function formatLongDate(time: number): string {
  return new Date(time).toLocaleDateString(undefined, { day: 'numeric', month: 'long', year: 'numeric' });
}
