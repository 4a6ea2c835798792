import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { noSuch } from './Desk';

/** The player whom a path names. */
export async function findAccount(db: Queries, id: string): Promise<Account> {
  const account = await db.selectFrom('accounts').where('id', '=', id).selectAll().executeTakeFirst();
  if (!account) throw noSuch('player');
  return account;
}
