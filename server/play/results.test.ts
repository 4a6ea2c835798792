import { expect, test } from 'vitest';
import { parseXpUpdate } from '#wire/account';
import { parseResultEarn } from '#wire/store';
import { parseTourResults, parseTourReward } from '#wire/tourResults';
import { onBothDatabases, type TestServer } from '../testServer';
import { dayMs } from '../utcDay';

const win = { won: true, scoreFor: 11, scoreAgainst: 5, durationS: 90, difficulty: 'pro' };
const loss = { ...win, won: false, scoreFor: 5, scoreAgainst: 11 };

onBothDatabases((startServer) => {
  async function player(server: TestServer) {
    const anna = await server.signUp('Anna');
    /** Sent as soon as it was played, unless `afterMs` says otherwise. */
    const tell = async (result: object, afterMs = 100_000) => {
      server.clock.now += afterMs;
      const { status, body } = await server.call('POST', '/api/me/results', result, anna.token);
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
    return { ...anna, quick, tour };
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

  test('what was not played to its end, or could not have been played, brings nothing', async () => {
    const server = await startServer();
    const anna = await player(server);
    const refused: [result: object, afterMs: number, note: string | null, reason: string][] = [
      [{ ...win, scoreAgainst: 8 }, 30_000, null, 'too-soon'],
      [{ ...win, durationS: 20 }, 100_000, 'short', 'short'],
      [{ ...win, scoreFor: 9 }, 100_000, 'short', 'short'],
      [{ ...win, scoreFor: 99 }, 100_000, 'short', 'short'],
    ];
    const long = { ...win, durationS: 1000 }; // all the time that a new account has
    await anna.quick(long);
    const again = await Promise.all([long, long, win, win, win].map((result) => anna.quick(result, 0)));
    expect(again.map((told) => told.user.xp)).toEqual(Array(5).fill(30));
    const stage = await anna.tour('new-york-r1', win, 0);
    expect(stage).toMatchObject({ tour: { stars: 0, note: 'invalid' }, bolts: null });
    for (const [result, afterMs, note, reason] of refused) {
      const told = await anna.quick(result, afterMs);
      expect(told.xp, reason).toMatchObject({ gained: 0, note });
      expect(told.bolts, reason).toMatchObject({ gained: 0, reason });
    }
    const kept = await server.services.database.db.selectFrom('matches').select('scoreB').execute();
    expect(kept).toEqual([{ scoreB: win.scoreAgainst }]); // nothing that was made up
  });

  test('two devices may play at the same time in an account’s first hours', async () => {
    const server = await startServer();
    const anna = await player(server);
    for (const stage of ['new-york-r1', 'new-york-r2', 'new-york-r3']) {
      expect((await anna.tour(stage, { ...win, durationS: 300 }, 100_000)).tour, stage).toMatchObject({
        stars: 3,
      });
    }
  });

  test('a server’s clock that was ahead and is put right costs nobody a match, and gives none', async () => {
    const server = await startServer();
    const anna = await player(server);
    const hour = { ...win, durationS: 3600 };
    await anna.quick(hour);
    server.clock.now -= 50; // another machine's
    expect((await anna.tour('new-york-r1', hour, 0)).tour).toMatchObject({ note: 'invalid' });
    server.clock.now -= dayMs;
    expect((await anna.tour('new-york-r1', hour, 0)).tour).toMatchObject({ stars: 3 });
    expect((await anna.tour('new-york-r2', win, 0)).tour).toMatchObject({ note: 'invalid' });
    expect((await anna.tour('new-york-r2', win)).tour).toMatchObject({ stars: 3 });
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
