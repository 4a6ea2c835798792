import { expect, test } from 'vitest';
import { nameOwner } from './admin/nameOwner';
import { hireOperators } from './admin/testOperators';
import type { Queries } from './database/openDatabase';
import { onBothDatabases } from './testServer';

type Step = readonly [method: 'GET' | 'POST' | 'PUT' | 'DELETE', path: string, body?: object];

const password = 'correct horse';
const win = { difficulty: 'pro', won: true, scoreFor: 11, scoreAgainst: 3, durationS: 60 };
const tour = { opponent: 'new-york-r1', challenge: true };
const gift = {
  kind: 'gift',
  title: 'Sorry',
  body: 'For the trouble.',
  bolts: 900,
  lookIds: ['ball-tornado'],
};

const byPlayer: readonly Step[] = [
  ['GET', '/api/me/tour'],
  ['GET', '/api/me/messages'],
  ['POST', '/api/me/results', { ...win, mode: 'quick' }],
  ['POST', '/api/me/results', { ...win, mode: 'tour', tour }],
  ['POST', '/api/store/buy', { lookId: 'paddle-mint' }],
  ['PUT', '/api/me/looks', { equipped: { paddle: 'paddle-mint' } }],
  ['POST', '/api/me/reset-level'],
  ['POST', '/api/me/looks/redeem', { lookId: 'ball-supernova' }],
  ['PUT', '/api/me/country', { country: 'FR' }],
  ['PUT', '/api/me/loadout', { rubber: 'anti' }],
  ['PUT', '/api/me/news', { optIn: true }],
  ['PUT', '/api/me/password', { current: password, password }],
  ['DELETE', '/api/me', { password }],
];

const byOperator: readonly Step[] = [
  ['POST', 'looks/revoke', { lookIds: ['ball-tornado'] }],
  ['POST', 'looks/unequip'],
  ['POST', 'xp', { xp: 5 }],
  ['POST', 'rating', { rating: 1500 }],
  ['POST', 'tour/reset'],
  ['POST', 'wallet/adjust', { delta: 5 }],
  ['PUT', 'leaderboard', { hidden: true }],
  ['POST', 'username', { username: 'Anni' }],
  ['POST', 'password', { password }],
  ['POST', 'bans', { kind: 'full' }],
  ['POST', 'delete'],
  ['POST', 'restore'],
  ['POST', 'anonymize'],
];

const tables = ['sessions', 'messages', 'wallets', 'ledger', 'ownedLooks', 'tourStages', 'bans'] as const;

/** All that is kept of everybody but this account. */
async function keptOfOthers(db: Queries, id: string) {
  const accounts = await db.selectFrom('accounts').where('id', '!=', id).orderBy('id').selectAll().execute();
  const matches = await db.selectFrom('matches').where('a', '!=', id).selectAll().execute();
  const audit = await db.selectFrom('audit').where('targetId', '!=', id).selectAll().execute();
  const others = tables.map((table) =>
    db.selectFrom(table).where('accountId', '!=', id).selectAll().execute(),
  );
  return { accounts, matches, audit, others: await Promise.all(others) };
}

onBothDatabases((startServer) => {
  test('whatever becomes of one player, the others keep what is theirs, and nobody gets it', async () => {
    const server = await startServer();
    const { owner } = await hireOperators(server);
    const { database, disk } = server.services;

    /** Gives what the player is told. */
    const live = async (username: string, afterStep = async (_id: string, _step: string) => {}) => {
      let { id, token } = await server.signUp(username);
      await afterStep(id, 'sign-up');
      await owner.call('POST', `/players/${id}/messages`, gift);
      await owner.call('POST', `/players/${id}/xp`, { xp: 71_350 });
      const told: object[] = [];
      for (const [method, path, body] of byPlayer) {
        server.clock.now += 1000;
        const reply = await server.call(method, path, body, token);
        expect(reply.status, path).toBe(200);
        token = reply.body.token ?? token;
        const { bolts, messages, results, user, xp } = reply.body;
        told.push({ path, bolts, inbox: messages?.length, results, xp, looks: user?.looks });
        await afterStep(id, path);
      }
      return { id, told };
    };

    const bela = await live('Bela');
    const cleo = await server.signUp('Cleo');
    const { body: exported } = await owner.call('GET', `/players/${cleo.id}/export`);
    expect(Object.values(exported).flat()).toHaveLength(3); // account, session, this export
    await owner.call('POST', `/players/${cleo.id}/bans`, { kind: 'full', reason: 'Rude' });

    while (disk.take('127.0.0.1', 'signIn')); // from here on what is new takes the place of something old
    await database.db.updateTable('accounts').set({ resets: 9, equipped: '{}' }).execute(); // unlike Anna’s
    const before = await keptOfOthers(database.db, '');
    const compare = async (id: string, step: string) =>
      expect(await keptOfOthers(database.db, id), step).toEqual(before);
    const anna = await live('Anna', compare);
    expect(anna.told).toEqual(bela.told);

    await server.call('POST', '/api/auth/login', { username: 'Anna', password });
    await compare(anna.id, 'login');
    for (const [method, path, body] of byOperator) {
      const { status } = await owner.call(method, `/players/${anna.id}/${path}`, body);
      expect(status, path).toBeLessThan(300);
      await compare(anna.id, path);
    }
    await nameOwner(server.services, 'Olga'); // as she is already
    expect((await keptOfOthers(database.db, anna.id)).accounts).toEqual(before.accounts);
  });
});
