import { expect, test } from 'vitest';
import { parseStoreState } from '#wire/store';
import type { PlayedMatch } from '../signalling/onlineServices';
import { onBothDatabases } from '../testServer';
import { dayMs } from '../utcDay';
import { recordMatch } from './recordMatch';

const anEnd = {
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
  async function twoPlayers() {
    const server = await startServer();
    const players = [await server.signUp('Anna'), await server.signUp('Bela')] as const;
    const ids: PlayedMatch['players'] = [players[0].id, players[1].id];
    let matches = 0;
    const play = (change: Partial<PlayedMatch> = {}) => {
      matches += 1;
      return recordMatch(server.services, {
        id: `m${matches}`,
        players: ids,
        pairedAt: server.clock.now,
        ...anEnd,
        ...change,
        score: [11, 6],
      });
    };
    const read = async ({ token }: { token: string }) => ({
      user: (await server.call('GET', '/api/me', undefined, token)).body.user,
      store: parseStoreState((await server.call('GET', '/api/store', undefined, token)).body),
    });
    return { server, players, play, read };
  }

  test('a match told again, even at once, is written once and answered alike', async () => {
    const { server, players, play, read } = await twoPlayers();
    const answers = await Promise.all([play({ id: 'same' }), play({ id: 'same' }), play({ id: 'same' })]);
    expect(answers[1]).toEqual(answers[0]);
    expect(answers[2]).toEqual(answers[0]);
    expect(answers[0]).toMatchObject([
      { ranked: true, rating: 1032, delta: 32, xp: { gained: 100, note: null, xp: 100, level: 1 } },
      { ranked: true, rating: 968, delta: -32, xp: { gained: 40 } },
    ]);
    const anna = await read(players[0]);
    expect(anna.user).toMatchObject({
      xp: 100,
      winStreak: 1,
      stats: { rating: 1032, online: { wins: 1, losses: 0 } },
    });
    expect(anna.store).toMatchObject({
      bolts: 115, // the welcome, 5 for the XP, 10 for the first win
      earnedToday: 5,
      firstWinDone: true,
      lastEarn: { gained: 5, firstWin: 10, at: server.clock.now, ref: 'same' },
    });
    expect((await read(players[1])).store).toMatchObject({ bolts: 102, firstWinDone: false });
  });

  test('beating the stronger brings more, newcomers move twice as far, nobody falls below 100', async () => {
    const { server, players, play } = await twoPlayers();
    const { db } = server.services.database;
    const cases: [before: [number, number], winner: 0 | 1, after: [number, number]][] = [
      [[1400, 1000], 0, [1403, 994]],
      [[1400, 1000], 1, [1371, 1058]],
      [[110, 110], 0, [126, 100]],
    ];
    for (const [before, winner, after] of cases) {
      for (const side of [0, 1] as const) {
        const standing = { rating: before[side], wins: 0, losses: side === 0 ? 5 : 4 }; // Bela is new
        await db.updateTable('accounts').set(standing).where('id', '=', players[side].id).execute();
      }
      const told = await play({ winner });
      expect([told[0].rating, told[1].rating]).toEqual(after);
    }
  });

  test('matches of the same players that end together add up, whoever sat where', async () => {
    const { server, players, play, read } = await twoPlayers();
    const swapped: PlayedMatch['players'] = [players[1].id, players[0].id];
    await server.changeSettings({ xp: { sameOpponentDailyLimit: 100 } });
    await Promise.all(Array.from({ length: 10 }, (_, i) => play(i % 2 ? { players: swapped } : {})));
    const [anna, bela] = [await read(players[0]), await read(players[1])];
    expect(anna.user.stats.online).toEqual({ wins: 5, losses: 5 });
    expect(anna.user.stats.rating + bela.user.stats.rating).toBeGreaterThan(1900);
    const moved = await server.services.database.db
      .selectFrom('ledger')
      .where('accountId', '=', players[0].id)
      .select((row) => row.fn.sum<number>('delta').as('sum'))
      .executeTakeFirstOrThrow();
    expect(anna.store?.bolts).toBe(moved.sum);
  });

  test('friends bring each other so much a day, and a new day begins anew', async () => {
    const { server, players, play, read } = await twoPlayers();
    const gains = async (...winners: (0 | 1)[]) => {
      const told = [];
      for (const winner of winners) told.push((await play({ kind: 'friend', winner }))[0].xp?.gained);
      return told;
    };
    expect(await gains(0, 0, 0, 0)).toEqual([100, 110, 90, 0]);
    server.clock.now += dayMs;
    expect(await gains(1, 0)).toEqual([40, 100]); // a defeat ends the streak
    expect((await read(players[0])).store?.lastEarn).toMatchObject({ gained: 5, firstWin: 10 });
  });

  test('a match keeps the rules with which it began, whoever changes them before it ends', async () => {
    const { server, play } = await twoPlayers();
    const pairedAt = server.clock.now;
    server.clock.now += 60_000;
    await server.changeSettings({ xp: { sameOpponentDailyLimit: 0, onlineLoss: 0, streakBonusPct: 0 } });
    await play({ pairedAt });
    expect(await play({ pairedAt })).toMatchObject([
      { ranked: true, xp: { gained: 110 } },
      { ranked: true, xp: { gained: 40 } },
    ]);
    expect(await play()).toMatchObject([{ ranked: false }, { ranked: false, xp: { gained: 0 } }]);
  });

  test('what counts, and what is told where it does not', async () => {
    const { server, players, play, read } = await twoPlayers();
    const short = await play({ hits: 9 });
    expect(short[0]).toMatchObject({ ranked: false, delta: 0, xp: { gained: 0, note: 'short' } });

    const forfeit = await play({ forfeit: 'left' });
    expect(forfeit).toMatchObject([
      { ranked: true, delta: 32, xp: { gained: 100, note: null } },
      { ranked: true, delta: -32, xp: { gained: 0, note: 'left' } },
    ]);
    expect((await read(players[0])).store?.lastEarn).toMatchObject({
      gained: 2,
      firstWin: 0,
      reason: 'forfeit',
    });

    const friendly = await play({ kind: 'friend' });
    expect(friendly[0]).toMatchObject({ ranked: false, rating: 1032, delta: 0, xp: { gained: 110 } }); // a streak

    // Two friends could make thousands of these.
    const none: Partial<PlayedMatch>[] = [
      { hits: 0 },
      { notCounted: 'disputed', durationMs: 900 },
      { forfeit: 'left', durationMs: 900 },
    ];
    for (const change of none) {
      const id = `none ${Object.keys(change)}`;
      const told = await play({ kind: 'friend', id, ...change });
      expect(told, id).toMatchObject([{ xp: { gained: 0, note: 'short' } }, { xp: { gained: 0 } }]);
      const kept = server.services.database.db.selectFrom('matches').where('id', '=', id).selectAll();
      expect(await kept.execute(), id).toEqual([]);
    }
    expect((await read(players[0])).user.stats.friend).toEqual({ wins: 1, losses: 0 });

    await play({ players: [players[1].id, players[0].id] });
    const early = await play({ forfeit: 'left', hits: 0 }); // counts, or a loser could leave in time
    expect(early).toMatchObject([{ ranked: true, xp: { gained: 0, note: 'forfeit' } }, { ranked: true }]);
    const fourth = await play();
    expect(fourth[0]).toMatchObject({ ranked: false, xp: { gained: 0, note: 'cap' } });
    server.clock.now += dayMs;
    expect((await play())[0]).toMatchObject({ ranked: true });
  });
});
