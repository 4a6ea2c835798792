import { expect, test } from 'vitest';
import { parseXpUpdate } from '#wire/account';
import { parseResultEarn } from '#wire/store';
import { parseTourResults, parseTourReward } from '#wire/tourResults';
import { onBothDatabases, type TestServer } from '../testServer';
import { dayMs } from '../utcDay';

const win = { won: true, scoreFor: 11, scoreAgainst: 5, durationS: 90, difficulty: 'pro' };
const loss = { ...win, won: false, scoreFor: 5, scoreAgainst: 11 };

onBothDatabases((startServer) => {
  async function player(server: TestServer, name = 'Anna') {
    const anna = await server.signUp(name);
    const send = (result: object) => server.call('POST', '/api/me/results', result, anna.token);
    /** Sent as soon as it was played, unless `afterMs` says otherwise. */
    const tell = async (result: object, afterMs = 100_000) => {
      server.clock.now += afterMs;
      const { status, body } = await send(result);
      expect(status).toBe(200);
      return {
        user: body.user,
        xp: parseXpUpdate(body.xp),
        bolts: parseResultEarn(body.bolts),
        tour: parseTourReward(body.tour),
      };
    };
    const quick = (result: object, afterMs?: number) => tell({ mode: 'quick', ...result }, afterMs);
    const tour = (opponent: string, result: object = win, afterMs?: number) =>
      tell({ mode: 'tour', ...result, tour: { opponent, challenge: true } }, afterMs);
    /** Made-up matches, as many as the server takes at once. Gives how many. */
    const makeUp = async () => {
      for (let count = 0; count < 50; count += 1) {
        const { status } = await send({ mode: 'quick', ...win, id: `${server.clock.now} ${count}` });
        if (status !== 200) return count;
      }
      return 50;
    };
    return { ...anna, send, quick, tour, makeUp };
  }

  test('matches against the computer bring XP and Bolts up to the limit of the day', async () => {
    const server = await startServer();
    const anna = await player(server);
    const first = await anna.quick(win);
    expect(first).toMatchObject({
      user: { xp: 30, aiXpToday: 30, winStreak: 0, stats: { single: { played: 1 } } },
      xp: { gained: 30, note: null, xp: 30, level: 1, leveledUp: false },
      bolts: { gained: 1, firstWin: 10, balance: 111, reason: null },
    });
    expect((await anna.quick(loss)).bolts).toMatchObject({ gained: 1, firstWin: 0, balance: 112 }); // 10 + 12 XP
    for (const scoreAgainst of [0, 1, 2]) await anna.quick({ ...win, scoreAgainst });
    expect(await anna.quick({ ...win, scoreAgainst: 3 })).toMatchObject({
      xp: { gained: 18, note: 'cap', xp: 150 },
      bolts: { reason: 'ai-cap' },
    });
    expect((await anna.quick({ ...win, scoreAgainst: 4 })).xp).toMatchObject({ gained: 0, note: 'cap' });
    server.clock.now += dayMs;
    expect((await anna.quick(win)).xp).toMatchObject({ gained: 30, xp: 180 });
  });

  test('what was not played to its end brings nothing, and isn’t kept', async () => {
    const server = await startServer();
    const anna = await player(server);
    for (const made of [{ durationS: 20 }, { scoreFor: 9 }, { scoreFor: 99 }]) {
      expect(await anna.quick({ ...win, ...made })).toMatchObject({
        xp: { gained: 0, note: 'short' },
        bolts: { gained: 0, reason: 'short' },
      });
    }
    expect(await server.services.database.db.selectFrom('matches').selectAll().execute()).toEqual([]);
  });

  test('a match for which there was no time yet comes too early, and counts when it is told again', async () => {
    const server = await startServer();
    const anna = await player(server);
    expect(await anna.makeUp()).toBe(20);
    const star = { mode: 'tour', ...win, tour: { opponent: 'new-york-r1', challenge: true } };
    expect(await anna.send(star)).toMatchObject({ status: 429 });
    expect((await server.call('GET', '/api/me/tour', undefined, anna.token)).body.results).toEqual({});
    expect((await anna.tour('new-york-r1', win, 45_000)).tour).toMatchObject({ stars: 3 });
    expect(await anna.send({ ...star, id: 'another' })).toMatchObject({ status: 429 });
  });

  test('several devices may play at the same time in an account’s first hours, and one may stand paused', async () => {
    const server = await startServer();
    const anna = await player(server);
    const stages = ['new-york-r1', 'new-york-r2', 'new-york-r3', 'new-york-boss', 'havana-r1', 'havana-r2'];
    for (const [index, stage] of stages.entries()) {
      const durationS = index === 2 ? 7200 : 300;
      expect((await anna.tour(stage, { ...win, durationS }, 100_000)).tour, stage).toMatchObject({
        stars: 3,
      });
    }
  });

  test('operators who ask for longer matches hold back XP, but no stars', async () => {
    const server = await startServer();
    const anna = await player(server);
    await server.changeSettings({ xp: { minMatchMs: 450_000 } });
    expect(await anna.tour('new-york-r1')).toMatchObject({
      tour: { stars: 3, best: 3 },
      xp: { gained: 0, note: 'short' },
      bolts: { gained: 0, tour: 3 },
    });
    expect((await anna.tour('new-york-r2', { ...win, durationS: 20 })).tour).toMatchObject({
      note: 'invalid',
    });
  });

  test('of several matches that waited each counts once, however often and in whatever order they are told', async () => {
    const server = await startServer();
    const [anna, bea] = [await player(server), await player(server, 'Bea')];
    const matches = ['one', 'two', 'three'].map((id) => ({ ...win, difficulty: 'easy', id })); // alike but for the id
    for (const match of [...matches, ...matches.toReversed()]) await anna.quick(match);
    expect((await anna.quick(matches[0])).user).toMatchObject({ xp: 30, stats: { single: { played: 3 } } });
    expect((await bea.quick(matches[0])).user.xp).toBe(10);
  });

  test('a server’s clock that was ahead and is put right costs nobody a match, and gives none', async () => {
    const server = await startServer();
    const anna = await player(server);
    await anna.makeUp();
    server.clock.now -= 50; // another machine's
    expect(await anna.makeUp()).toBe(0);
    server.clock.now -= dayMs;
    expect((await anna.tour('new-york-r1', win, 0)).tour).toMatchObject({ stars: 3 });
    expect(await anna.makeUp()).toBeLessThan(20);
  });

  test('stars are counted once, whatever is sent again; a boss pays and gives looks once', async () => {
    const server = await startServer();
    const anna = await player(server);
    expect((await anna.tour('new-york-boss')).tour).toEqual({
      opponent: 'new-york-boss',
      stars: 0,
      best: 0,
      note: 'locked',
    });
    expect((await anna.tour('atlantis-r1')).tour).toMatchObject({ opponent: 'atlantis-r1', note: 'invalid' });
    expect((await anna.tour('new-york-r1', { ...win, durationS: 5 })).tour).toMatchObject({
      note: 'invalid',
    });

    // Played on the train, and sent together.
    expect((await anna.tour('new-york-r1')).bolts).toMatchObject({ tour: 3, firstWin: 10 });
    server.clock.now += 3_600_000;
    expect((await anna.tour('new-york-r2', win, 0)).xp).toMatchObject({ gained: 30 });
    expect((await anna.tour('new-york-r3', win, 0)).xp).toMatchObject({ gained: 30 });
    const boss = await anna.tour('new-york-boss', { ...win, scoreAgainst: 9 }, 0);
    expect(boss.tour).toEqual({
      opponent: 'new-york-boss',
      stars: 2,
      best: 2,
      reward: { looks: ['paddle-tour-new-york'], granted: ['paddle-tour-new-york'] },
    });
    expect(boss.bolts).toMatchObject({ tour: 12 });

    const lostAnswer = await anna.tour('new-york-boss', { ...win, scoreAgainst: 9 });
    expect(lostAnswer).toMatchObject({ tour: boss.tour, xp: null, bolts: null });
    const better = await anna.tour('new-york-boss');
    expect(better).toMatchObject({ tour: { stars: 3, reward: { granted: [] } }, bolts: { tour: 1 } });
    for (const later of [{ ...win, scoreAgainst: 9 }, loss, win]) {
      expect(await anna.tour('new-york-boss', later)).toMatchObject({
        tour: { best: 3 },
        bolts: { tour: 0 },
      });
    }
    const { body } = await server.call('GET', '/api/me/tour', undefined, anna.token);
    expect(parseTourResults(body.results)).toMatchObject({ 'new-york-boss': { best: 3, wins: 4 } });
  });

  test('levels pay 30 Bolts a day, and the rest later', async () => {
    const server = await startServer();
    const anna = await player(server);
    const { db } = server.services.database;
    await server.changeSettings({ xp: { aiDailyCap: 100_000 } });
    await anna.quick(win);
    await db.updateTable('wallets').set({ levelBonusToday: 20, levelBonusOwed: 0 }).execute();
    await db.updateTable('accounts').set({ xp: 249 }).execute();
    expect((await anna.quick(loss)).bolts).toMatchObject({ levelBonus: 10 });
    await db.updateTable('accounts').set({ xp: 549 }).execute();
    const third = await anna.quick({ ...loss, scoreFor: 4 });
    expect(third).toMatchObject({ xp: { level: 3, leveledUp: true }, bolts: { levelBonus: 0 } });
    server.clock.now += dayMs;
    expect((await anna.quick({ ...loss, scoreFor: 3 })).bolts).toMatchObject({ levelBonus: 10 });
  });
});
