import { expect, test } from 'vitest';
import type { MatchRecord } from '#wire/admin/matches';
import { recordMatch } from '../play/recordMatch';
import type { PlayedMatch } from '../signalling/onlineServices';
import { onBothDatabases } from '../testServer';
import { hireOperators } from './testOperators';

const ranked = {
  kind: 'ranked',
  winner: 0,
  score: [11, 6],
  hits: 80,
  durationMs: 120_000,
  forfeit: null,
  notCounted: null,
  waitMs: 4000,
  ratingGap: 0,
} as const;

onBothDatabases((startServer) => {
  async function season() {
    const server = await startServer();
    const operators = await hireOperators(server);
    const [anna, bela] = [await server.signUp('Anna'), await server.signUp('Bela')];
    const play = (id: string, change: Partial<PlayedMatch> = {}) =>
      recordMatch(server.services, {
        id,
        players: [anna.id, bela.id],
        pairedAt: server.clock.now,
        ...ranked,
        score: [11, 6],
        ...change,
      });
    const read = async ({ token }: { token: string }) => {
      const { user } = (await server.call('GET', '/api/me', undefined, token)).body;
      const { bolts } = (await server.call('GET', '/api/store', undefined, token)).body;
      return { ...user.stats.online, rating: user.stats.rating, xp: user.xp, streak: user.winStreak, bolts };
    };
    return { server, ...operators, anna, bela, play, read };
  }

  test('a voided match gives rating, wins and XP back, once and only if asked, and leaves streaks and Bolts', async () => {
    const { superadmin, owner, admin, anna, bela, play, read } = await season();
    await play('first');
    const between = [await read(anna), await read(bela)];
    await play('second');
    const { body: detail } = await admin.call('GET', '/matches/second');
    expect(detail).toMatchObject({
      match: { a: { username: 'Anna' }, winner: 'a', scoreA: 11, forfeit: false, voidedAt: null },
      reversible: { rating: true, xp: true },
      preview: { a: { ratingAfter: between[0].rating }, b: { ratingAfter: between[1].rating } },
    });

    const path = '/matches/second/void';
    expect((await admin.call('POST', path, { reverse: true })).body.error).toBe('forbidden');
    const sent = Array.from({ length: 8 }, () => superadmin.call('POST', path, { opId: 'x', reverse: true }));
    for (const { body } of await Promise.all(sent)) {
      expect(body).toEqual({ reversed: { rating: true, xp: true } });
    }
    expect((await owner.call('POST', path, { reverse: true })).body.error).toBe('conflict');
    const after = [await read(anna), await read(bela)];
    expect(after[0]).toEqual({ ...between[0], streak: 2, bolts: after[0].bolts });
    expect(after[0].bolts).toBeGreaterThan(between[0].bolts);
    expect(after[1]).toEqual({ ...between[1], bolts: after[1].bolts });
    expect((await admin.call('GET', '/matches/second')).body).toMatchObject({
      match: { voidedBy: 'Samir' },
      reversible: { rating: false, xp: false },
      preview: {},
    });

    await superadmin.call('POST', '/matches/first/void', { reverse: false });
    expect([await read(anna), await read(bela)]).toEqual(after);
    expect((await admin.call('GET', '/matches/first')).body.match.voidedBy).toBe('Samir');

    await play('short', { hits: 0 }); // which moved nothing
    await superadmin.call('POST', '/matches/short/void', { reverse: true });
    expect([await read(anna), await read(bela)]).toEqual(after);
  });

  test('a superadmin who lost can’t take that back; the owner may', async () => {
    const { server, owner, superadmin, anna, bela, play } = await season();
    await play('lost', { players: [anna.id, superadmin.id] });
    await play('also lost', { players: [owner.id, bela.id], winner: 1 });
    const undo = async (by: typeof owner, match: string) =>
      (await by.call('POST', `/matches/${encodeURIComponent(match)}/void`, { reverse: true })).status;
    expect(await undo(superadmin, 'lost')).toBe(403);
    expect(await undo(owner, 'also lost')).toBe(200);
    const { losses } = await server.services.database.db
      .selectFrom('accounts')
      .where('id', '=', superadmin.id)
      .select('losses')
      .executeTakeFirstOrThrow();
    expect(losses).toBe(1);
  });

  test('what was played since is never driven below the lowest, and erased players stay as they are', async () => {
    const { server, owner, superadmin, anna, bela, play, read } = await season();
    await play('first');
    const { db } = server.services.database;
    await db.updateTable('accounts').set({ rating: 105, xp: 3, wins: 0 }).where('id', '=', anna.id).execute();
    await owner.call('POST', `/players/${bela.id}/anonymize`);
    expect((await superadmin.call('POST', '/matches/first/void', { reverse: true })).status).toBe(200);
    expect(await read(anna)).toMatchObject({ rating: 100, xp: 0, wins: 0 });
    const erased = db.selectFrom('accounts').where('id', '=', bela.id).select(['rating', 'losses']);
    expect(await erased.executeTakeFirst()).toEqual({ rating: 1000, losses: 0 });
    expect((await superadmin.call('POST', '/matches/none/void', { reverse: true })).status).toBe(404);
  });

  test('why a match was voided stays known, but not the name of who is erased since', async () => {
    const { server, owner, superadmin, bela, play } = await season();
    await play('first');
    await superadmin.call('POST', '/matches/first/void', { reverse: true, reason: 'Bela used a script' });
    await owner.call('POST', `/players/${bela.id}/anonymize`);
    const log = server.services.database.db.selectFrom('audit').where('action', '=', 'match.void');
    expect(await log.select('reason').execute()).toEqual([{ reason: 'the player used a script' }]);
  });

  test('operators find matches by who, when, and what became of them, page by page', async () => {
    const { server, admin, superadmin, anna, bela, play } = await season();
    const carl = await server.signUp('Carl');
    await play('counted');
    await play('left', { forfeit: 'left' });
    await play('short', { hits: 0, players: [carl.id, bela.id] });
    await superadmin.call('POST', '/matches/left/void', { reverse: false });
    server.clock.now += 60_000;
    const { now } = server.clock;
    await play('friendly', { kind: 'friend' });
    const list = async (query: string): Promise<{ items: MatchRecord[]; nextCursor: string | null }> =>
      (await admin.call('GET', `/matches?${query}`)).body;
    const cases: [query: string, found: string[]][] = [
      ['', ['friendly', 'short', 'left', 'counted']],
      ['mode=friend', ['friendly']],
      ['player=cARL', ['short']],
      [`player=${anna.id}&mode=online`, ['left', 'counted']],
      ['player=nobody', []],
      [`from=${now}`, ['friendly']],
      [`to=${now}&voided=0`, ['short', 'counted']],
      ['voided=1&mode=online', ['left']],
      ['forfeit=1', ['left']],
      ['notCounted=1', ['short']],
      ['forfeit=1&notCounted=1', []],
    ];
    for (const [query, found] of cases) {
      const { items, nextCursor } = await list(query);
      expect([items.map(({ id }) => id), nextCursor], query).toEqual([found, null]);
    }

    for (let more = 10; more < 60; more += 1) await play(`m${more}`, { kind: 'friend' }); // all at once
    const first = await list('mode=friend');
    const rest = await list(`mode=friend&cursor=${first.nextCursor}`);
    const ids = [...first.items, ...rest.items].map(({ id }) => id);
    expect([first.items.length, new Set(ids).size, rest.nextCursor]).toEqual([50, 51, null]);
    expect((await admin.call('GET', '/matches?cursor=x')).status).toBe(400);
  });
});
