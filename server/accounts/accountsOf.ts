import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';

export const mostOfAddress = 4; // a family

/** The account that has confirmed the address. A deleted one keeps it only until another does. */
export const ownerOf = (db: Queries, email: string): Promise<Account | undefined> =>
  db.selectFrom('accounts').where('email', '=', email).selectAll().executeTakeFirst();

/**
 * Players who never confirmed any address, and wait for this one. Operators are no players here: an address that they
 * mistyped would let a stranger into the console.
 */
const waitingFor = (db: Queries, email: string) =>
  db
    .selectFrom('accounts')
    .where('pendingEmail', '=', email)
    .where('email', 'is', null)
    .where('role', '=', 'player');

/**
 * Who gave the address: first those who wait for it, then its owner. Of many who wait only the oldest count, or strangers
 * who sign up with the address later would push its owner out.
 */
export async function accountsWith(db: Queries, email: string): Promise<Account[]> {
  const owner = await ownerOf(db, email);
  const waiting = await waitingFor(db, email)
    .orderBy((account) => account.fn.coalesce('deletedAt', account.val(0)))
    .orderBy('createdAt')
    .limit(owner ? mostOfAddress - 1 : mostOfAddress)
    .selectAll()
    .execute();
  return owner ? [...waiting, owner] : waiting;
}

/** Whom the address leads to without a password: its owner alone, as long as there is one. */
export async function accountsOf(db: Queries, email: string): Promise<Account[]> {
  const accounts = await accountsWith(db, email);
  const last = accounts.at(-1);
  return last?.email === email && last.deletedAt === null ? [last] : accounts;
}

/**
 * Whether mail to the address may open the account. An operator's must be proven: another operator may have typed it. One
 * that waits may be of somebody who knew the password, until there was a new one.
 */
export async function opensByMail(db: Queries, account: Account, email: string): Promise<boolean> {
  if (account.email === email) return account.role === 'player' || account.emailProven === 1;
  if (account.emailProven === -1) return false;
  const waiting = waitingFor(db, email).where('id', '=', account.id).select('id');
  return (await waiting.executeTakeFirst()) !== undefined;
}
