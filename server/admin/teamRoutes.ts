import type { TeamMember } from '#wire/admin/players';
import { conflict } from '../http/Refusal';
import type { Desk } from './Desk';
import { setRole } from './setRole';

/** Who may open the console. Admins are named on their own pages, the owner on the machine. */
export function teamRoutes(desk: Desk): void {
  desk.read('/team', 'superadmin', async ({ db }) => {
    const rows = await db
      .selectFrom('accounts')
      .where('role', '!=', 'player')
      .where('deletedAt', 'is', null)
      .select(['id', 'username', 'country', 'role', 'isOwner', 'lastPlayedAt'])
      .execute();
    const members: TeamMember[] = rows.map((row) => ({ ...row, isOwner: row.isOwner === 1 }));
    return { members };
  });

  desk.change(
    'POST',
    '/superadmins',
    { need: 'owner', reason: 'required', about: async (_, __, fields) => [fields.text('userId', 64)] },
    async ({ tx, player }) => {
      if (player.deletedAt !== null) throw conflict('This account is deleted.');
      if (player.role === 'superadmin') throw conflict(`${player.username} is a superadmin already.`);
      await setRole(tx, player.id, { role: 'superadmin' });
      const roles = { before: { role: player.role }, after: { role: 'superadmin' } };
      return { answer: null, log: { action: 'user.role', target: player.id, ...roles } };
    },
  );

  desk.change(
    'DELETE',
    '/superadmins/:id',
    { need: 'owner', reason: 'required', about: async (_, { id }) => [id] },
    async ({ tx, player }) => {
      if (player.isOwner === 1) throw conflict('The owner stays a superadmin. Name another owner first.');
      if (player.role !== 'superadmin') throw conflict(`${player.username} is no superadmin.`);
      await setRole(tx, player.id, { role: 'player' });
      const roles = { before: { role: player.role }, after: { role: 'player' } };
      return { answer: null, log: { action: 'user.role', target: player.id, ...roles } };
    },
  );
}
