import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';

const most = 3;

/**
 * Whom an address may lead to: the account that has confirmed it, else players who never confirmed any and wait for this
 * one. The oldest come first, or strangers who sign up with the address later would push its owner out; deleted ones
 * last, or who has begun anew would wake the old account.
 */
export async function accountsOf(db: Queries, email: string): Promise<Account[]> {
  const owner = await db.selectFrom('accounts').where('email', '=', email).selectAll().executeTakeFirst();
  if (owner) return [owner];
  return db
    .selectFrom('accounts')
    .where('pendingEmail', '=', email)
    .where('email', 'is', null)
    .where('role', '=', 'player')
    .orderBy((account) => account.fn.coalesce('deletedAt', account.val(0)))
    .orderBy('createdAt')
    .limit(most)
    .selectAll()
    .execute();
}

/** Operators are no players here: an address that they mistyped would let a stranger into the console. */
export const waitsFor = ({ email, pendingEmail, role }: Account, address: string): boolean =>
  email === null && pendingEmail === address && role === 'player';
