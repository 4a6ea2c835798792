import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { noSuch, rowIn } from './Desk';

/** The player whom a path names. */
export async function findAccount(db: Queries, id: string): Promise<Account> {
  const account = await db.selectFrom('accounts').where('id', '=', id).selectAll().executeTakeFirst();
  if (!account) throw noSuch('player');
  return account;
}

/** For a change of a ban or message that the path names: the player who got it. */
export const ownerOf =
  (what: 'ban' | 'message') =>
  async (db: Queries, params: Readonly<Record<string, string>>): Promise<string[]> => {
    const found = await db
      .selectFrom(`${what}s` as const)
      .where('id', '=', rowIn(params[what], what))
      .select('accountId')
      .executeTakeFirst();
    if (!found) throw noSuch(what);
    return [found.accountId];
  };
