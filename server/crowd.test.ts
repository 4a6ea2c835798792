import { expect, test } from 'vitest';
import { DiskShares } from './DiskShares';
import { onBothDatabases, type TestServer } from './testServer';

const win = { mode: 'quick', difficulty: 'easy', won: true, scoreFor: 11, scoreAgainst: 4, durationS: 90 };
const name = (index: number) => `Player_${index}`;

/** Everybody comes from one address. */
const join = (server: TestServer, index: number) => server.signUp(name(index));
const tell = (server: TestServer, token: string) => server.call('POST', '/api/me/results', win, token);

onBothDatabases((startServer) => {
  test('a hall of 300 signs up within ten minutes, and nobody has to wait', async () => {
    const server = await startServer();
    for (let index = 0; index < 300; index += 1) {
      const { token } = await join(server, index);
      expect((await tell(server, token)).body.xp.gained).toBe(10);
      server.clock.now += 2000;
    }
  });

  test('a class of 30 signs in at once, and half of it mistypes', async () => {
    const server = await startServer();
    for (let index = 0; index < 30; index += 1) await join(server, index);
    const signIn = async (index: number, password: string) =>
      (await server.call('POST', '/api/auth/login', { username: name(index), password })).status;
    server.clock.now += 60_000;
    const mistyped = Array.from({ length: 15 }, (_, index) => signIn(index, 'corect horse'));
    const right = Array.from({ length: 30 }, (_, index) => signIn(index, 'correct horse'));
    expect(new Set(await Promise.all(mistyped))).toEqual(new Set([401]));
    expect(new Set(await Promise.all(right))).toEqual(new Set([200]));
  });

  test('whatever one pupil uses up, the others go on playing', async () => {
    const server = await startServer();
    const { disk, reports, database } = server.services;
    const anna = await join(server, 1);
    server.clock.now += 3_600_000;
    while (disk.take('127.0.0.1', 'signIn'));
    const calls = Array.from({ length: 10_001 }, () => server.call('GET', '/api/config'));
    expect((await Promise.all(calls)).at(-1)?.status).toBe(429);

    expect((await tell(server, anna.token)).body.xp.gained).toBe(10);
    expect((await tell(server, anna.token)).body.user.xp).toBe(10); // told twice, it counts once
    await server.call('POST', '/api/events', { sid: 'page', events: [{ name: 'visit' }] }, anna.token);
    await reports.write();
    expect(await database.db.selectFrom('events').selectAll().execute()).toEqual([]);
    server.clock.now += 100;
    const again = { username: name(1), password: 'correct horse' };
    expect((await server.call('POST', '/api/auth/login', again)).status).toBe(200);
    const sessions = await database.db.selectFrom('sessions').select('id').execute();
    expect(sessions).toHaveLength(1); // the new one took the place of the other
  });

  test('behind a full household the tour goes on, and only a stage that is new waits for room', async () => {
    const server = await startServer();
    const { disk } = server.services;
    const { token } = await join(server, 1);
    let scoreAgainst = 0; // differs, or it would be the same match told again
    const play = async (opponent: string, isFull: boolean) => {
      server.clock.now += 100_000;
      for (const count of [1000, 1]) while (isFull && disk.take('127.0.0.1', 'stage', count));
      const tour = { opponent, challenge: true };
      const match = { ...win, mode: 'tour', tour, scoreAgainst: scoreAgainst++ };
      return (await server.call('POST', '/api/me/results', match, token)).body;
    };
    expect((await play('new-york-r1', false)).tour.stars).toBe(3);
    expect((await play('new-york-r1', true)).xp.gained).toBe(10);
    expect((await play('new-york-r2', true)).error).toBe('rate-limited');
    expect((await play('new-york-r2', false)).tour.stars).toBe(3);
  });
});

test('a hall of 1,000 plays for ten hours, and every match is kept', () => {
  const clock = { now: Date.UTC(2026, 5, 15) };
  const disk = new DiskShares({ now: () => clock.now });
  const matches = 170_000;
  let kept = 0;
  for (let match = 0; match < matches; match += 1) {
    clock.now += (10 * 3_600_000) / matches;
    if (disk.take('10.0.0.1', 'result')) kept += 1;
  }
  expect(kept).toBe(matches);
});

test('all addresses of one household together leave 50 MB, and sign-ups have room to the last', () => {
  const disk = new DiskShares({ now: () => 1e12 });
  const most = (kind: 'event' | 'result' | 'account') => {
    let taken = 0;
    while (disk.take(`2001:db8:1:${(taken % 256).toString(16)}::1`, kind)) taken += 1;
    return taken;
  };
  const [events, results, accounts] = [most('event'), most('result'), most('account')];
  expect(events + 0.3 * results + 13 * accounts).toBeCloseTo(50_000, -2); // KB
  expect(accounts).toBeGreaterThan(700);
  expect(disk.take('2001:db8:1:100::1', 'account')).toBe(true); // the next household
});
