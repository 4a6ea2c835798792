import type { TestServer } from '../testServer';

type Rank = 'admin' | 'superadmin' | 'owner';

/** One operator of each rank. Each calls below `/api/admin`; a change gets a reason, and an id of its own. */
export async function hireOperators(server: TestServer) {
  const { db } = server.services.database;
  let sent = 0;
  const hire = async (name: string, rank: Rank) => {
    const { id, token } = await server.signUp(name);
    const standing = {
      role: rank === 'admin' ? rank : 'superadmin',
      isOwner: rank === 'owner' ? 1 : 0,
    } as const;
    await db.updateTable('accounts').set(standing).where('id', '=', id).execute();
    const call = (method: 'GET' | 'POST' | 'PUT' | 'DELETE', path: string, body: object = {}) => {
      sent += 1;
      const change = { opId: `${name}-${sent}`, reason: 'Tested', ...body };
      return server.call(method, `/api/admin${path}`, method === 'GET' ? undefined : change, token);
    };
    return { id, token, call };
  };
  return {
    admin: await hire('Adam', 'admin'),
    superadmin: await hire('Samir', 'superadmin'),
    owner: await hire('Olga', 'owner'),
  };
}
