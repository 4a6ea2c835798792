import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';

/**
 * The address becomes the account's own, and links to others are void. Those that went to it stay: who forgot the password
 * may open both mails, and many open one twice. `emailProven` says that the player opened the link that went there: only
 * such an address lets its owner in by another sign-in. For an account that is held.
 */
export async function confirmEmail(
  tx: Queries,
  accountId: string,
  email: string,
  emailProven: Account['emailProven'],
): Promise<void> {
  await freeEmail(tx, email);
  await tx
    .updateTable('accounts')
    .set({ email, emailProven, pendingEmail: null })
    .where('id', '=', accountId)
    .execute();
  await tx.deleteFrom('mailTokens').where('accountId', '=', accountId).where('email', '!=', email).execute();
}

/** Takes the address from a deleted account, which may come back without it. */
export async function freeEmail(tx: Queries, email: string): Promise<void> {
  await tx
    .updateTable('accounts')
    .set({ email: null })
    .where('email', '=', email)
    .where('deletedAt', 'is not', null)
    .execute();
}
