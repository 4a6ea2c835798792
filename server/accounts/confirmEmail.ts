import type { Queries } from '../database/openDatabase';

/**
 * The address becomes the account's own, and links sent before are void, but for one to a new password that went to it:
 * who forgot theirs may open both mails. `emailProven` says that the player opened the link that went there: only such an
 * address lets its owner in by another sign-in. For an account that is held.
 */
export async function confirmEmail(
  tx: Queries,
  accountId: string,
  email: string,
  emailProven: 0 | 1,
): Promise<void> {
  await tx
    .updateTable('accounts')
    .set({ email, emailProven, pendingEmail: null })
    .where('id', '=', accountId)
    .execute();
  await tx
    .deleteFrom('mailTokens')
    .where('accountId', '=', accountId)
    .where((link) => link.or([link('kind', '=', 'confirm'), link('email', '!=', email)]))
    .execute();
}
