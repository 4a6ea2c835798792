import { holdAccounts } from '../database/openDatabase';
import type { Services } from '../services';

/** Makes a player the one owner; the owner before stays superadmin. False: nobody has that name. */
export async function nameOwner(
  { database, world }: Pick<Services, 'database' | 'world'>,
  username: string,
): Promise<boolean> {
  const found = await database.db
    .selectFrom('accounts')
    .where((account) =>
      account.or([account('usernameKey', '=', username.toLowerCase()), account('isOwner', '=', 1)]),
    )
    .where('deletedAt', 'is', null)
    .select(['id', 'usernameKey'])
    .execute();
  const next = found.find(({ usernameKey }) => usernameKey === username.toLowerCase());
  if (!next) return false;
  await database.transaction(async (tx) => {
    const held = await holdAccounts(tx, ...found.map(({ id }) => id));
    for (const { id, role } of held) {
      const isOwner = id === next.id ? 1 : 0;
      const standing = { role: 'superadmin', isOwner } as const;
      await tx.updateTable('accounts').set(standing).where('id', '=', id).execute();
      await tx
        .insertInto('audit')
        .values({
          adminId: null,
          action: 'user.role',
          targetType: 'user',
          targetId: id,
          before: JSON.stringify({ role }),
          after: JSON.stringify({ role: 'superadmin', isOwner: isOwner === 1 }),
          reason: 'Named on the machine',
          createdAt: world.now(),
        })
        .execute();
    }
  });
  return true;
}
