import { holdAccounts } from '../database/openDatabase';
import type { Services } from '../services';
import { writeAudit } from './Desk';
import { setRole } from './setRole';

/**
 * Makes a player the one owner; the owner before stays superadmin. Gives the names of all other superadmins, or null:
 * nobody is called so.
 */
export async function nameOwner(
  { database, world }: Pick<Services, 'database' | 'world'>,
  username: string,
): Promise<string[] | null> {
  const found = await database.db
    .selectFrom('accounts')
    .where((account) =>
      account.or([account('usernameKey', '=', username.toLowerCase()), account('isOwner', '=', 1)]),
    )
    .where('deletedAt', 'is', null)
    .select(['id', 'usernameKey'])
    .execute();
  const next = found.find(({ usernameKey }) => usernameKey === username.toLowerCase());
  if (!next) return null;
  await database.transaction(async (tx) => {
    const held = await holdAccounts(tx, ...found.map(({ id }) => id));
    for (const { id, role } of held) {
      const isOwner = id === next.id ? 1 : 0;
      const standing = { role: 'superadmin', isOwner } as const;
      await setRole(tx, id, standing);
      const roles = { before: { role }, after: { role: 'superadmin', isOwner: isOwner === 1 } };
      const entry = { action: 'user.role', target: id, ...roles } as const;
      await writeAudit(tx, null, entry, 'Named on the machine', world.now());
    }
  });
  const others = await database.db
    .selectFrom('accounts')
    .where('role', '=', 'superadmin')
    .where('id', '!=', next.id)
    .where('deletedAt', 'is', null)
    .select('username')
    .execute();
  return others.map((other) => other.username);
}
