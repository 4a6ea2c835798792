/** What lists are narrowed by, as it stands in their addresses. */

import type { Queries } from '../database/openDatabase';

/** For `like … escape '\'`: signs with a meaning there stand for themselves. */
export const literally = (text: string): string => text.replace(/[\\%_]/g, '\\$&');

/** Null for what isn't given and for what is no time. */
export const timeIn = (text = ''): number | null => (/^\d{1,15}$/.test(text) ? Number(text) : null);

/**
 * The player's id, by name or id: names of 16 characters and ids of 20 are never the same. Undefined when nobody is asked
 * for, null when there is no such player.
 */
export async function playerCalled(db: Queries, text = ''): Promise<string | null | undefined> {
  const name = text.trim();
  if (!name) return undefined;
  const found = await db
    .selectFrom('accounts')
    .where((account) =>
      account.or([account('id', '=', name), account('usernameKey', '=', name.toLowerCase())]),
    )
    .select('id')
    .executeTakeFirst();
  return found?.id ?? null;
}
