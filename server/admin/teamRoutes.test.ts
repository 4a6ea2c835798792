import { expect, test } from 'vitest';
import { onBothDatabases } from '../testServer';
import { nameOwner } from './nameOwner';
import { hireOperators } from './testOperators';

onBothDatabases((startServer) => {
  test('only the owner names and removes superadmins, and stays', async () => {
    const server = await startServer();
    const { admin, superadmin, owner } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    const name = async (by: typeof owner, userId: string) =>
      (await by.call('POST', '/superadmins', { userId })).body?.error ?? 'done';
    const remove = async (by: typeof owner, id: string) =>
      (await by.call('DELETE', `/superadmins/${id}`)).body?.error ?? 'done';
    const team = async () => {
      const { members } = (await superadmin.call('GET', '/team')).body;
      return Object.fromEntries(
        members.map(({ username, role }: { username: string; role: string }) => [username, role]),
      );
    };

    expect([
      await name(superadmin, pia.id),
      await remove(superadmin, owner.id),
      await name(owner, 'nobody'),
      await name(owner, pia.id),
      await name(owner, pia.id),
      await remove(owner, owner.id),
      await remove(owner, admin.id),
    ]).toEqual(['forbidden', 'forbidden', 'not-found', 'done', 'conflict', 'conflict', 'conflict']);
    expect(await team()).toEqual({
      Adam: 'admin',
      Samir: 'superadmin',
      Olga: 'superadmin',
      Pia: 'superadmin',
    });
    expect(await remove(owner, pia.id)).toBe('done');
    expect(await team()).not.toHaveProperty('Pia');
    expect((await server.call('GET', '/api/admin/players', undefined, pia.token)).status).toBe(403);
  });

  test('whoever names an owner on the machine hears who else is superadmin, and that owner can end it', async () => {
    const server = await startServer();
    const { owner, superadmin } = await hireOperators(server);
    const stranger = await server.signUp('Olgaa');
    expect(await nameOwner(server.services, 'Olgaaa')).toBeNull();
    expect((await nameOwner(server.services, 'olgaa'))?.toSorted()).toEqual(['Olga', 'Samir']);
    expect((await nameOwner(server.services, 'Olga'))?.toSorted()).toEqual(['Olgaa', 'Samir']);
    for (const { id } of [stranger, superadmin]) await owner.call('DELETE', `/superadmins/${id}`);
    expect(await nameOwner(server.services, 'Olga')).toEqual([]);
  });
});
