import { expect, test } from 'vitest';
import { lateMs, matchTotals } from '../reports/dayFigures';
import { sweep } from '../sweep';
import { onBothDatabases, type TestServer } from '../testServer';
import { dayMs } from '../utcDay';
import { hireOperators } from './testOperators';

async function withOperators(server: TestServer) {
  const { clock, services } = server;
  const { admin } = await hireOperators(server);
  /** Each page tells its events, one after the other. */
  const tell = async (sid: string, accountId: string | null, ...events: [string, object?][]) => {
    const rows = events.map(([name, props = {}]) => ({ name, props: JSON.stringify(props) }));
    services.reports.addEvents(rows.map((row) => ({ sid, accountId, createdAt: clock.now, ...row })));
    await services.reports.write();
  };
  const metrics = async (days = 7) => {
    clock.now += lateMs + 1;
    return (await admin.call('GET', `/metrics?days=${days}`)).body;
  };
  return { id: admin.id, tell, metrics };
}

onBothDatabases((startServer) => {
  test('figures tell how far page loads came, without those of the team', async () => {
    const server = await startServer();
    const { tell, metrics } = await withOperators(server);
    const quick = { mode: 'quick', matchIndex: 1, matchId: 'q' };
    const friend = { mode: 'online', kind: 'friend', matchIndex: 1, matchId: 'f' };
    await tell(
      'player',
      null,
      ['visit', { utm: 'forum' }],
      ['load_ok', { msToFirstFrame: 1210 }],
      ['match_started', { mode: 'practice' }],
      ['match_started', quick],
      ['match_finished', { ...quick, outcome: 'completed' }],
      ['match_started', { ...quick, matchIndex: 2 }],
      ['signup_shown'],
    );
    await tell(
      'friend',
      null,
      ['visit', { utm: 'forum' }],
      ['invite_opened', { roomRef: 'r' }],
      ['invite_opened', { roomRef: 'r' }], // the same link once more
      ['load_ok', { msToFirstFrame: 1240 }],
      ['match_started', { ...friend, roomRef: 'r' }],
    );
    await tell('old phone', null, ['visit'], ['load_failed']);
    await tell('team', null, ['visit', { internal: true }], ['load_ok', { internal: true }]);
    await tell('server', null, ['search_joined'], ['search_joined'], ['search_paired']);
    await metrics();
    await tell('friend', null, ['match_finished', { ...friend, outcome: 'forfeit-win' }]); // goes on from there

    const { days, funnel, invites, playtest } = await metrics();
    expect(days).toHaveLength(7);
    expect(days.at(-1)).toMatchObject({
      date: '2026-06-15',
      visits: 4,
      newUsers: 3,
      matchesStarted: 3,
      matchesFinished: 2,
    });
    expect(funnel).toEqual({
      visit: 4,
      matchStarted: 2,
      matchFinished: 2,
      signupShown: 1,
      signupCompleted: 3,
    });
    expect(invites).toEqual({ created: 0, opened: 1 });
    const steps = {
      loadOk: { num: 2, den: 3 },
      loadFailed: { num: 1, den: 3 },
      matchStarted: { num: 2, den: 2 },
      secondMatch: { num: 1, den: 1 },
    };
    expect(playtest).toMatchObject({
      ...steps,
      completion: { computer: { num: 1, den: 2 }, private: { num: 0, den: 1 }, ranked: { num: 0, den: 0 } },
      inviteToMatch: { num: 1, den: 1 },
      queueMatched: { num: 1, den: 2 },
      msToFirstFrame: { median: 1225, p90: 1225, samples: 2 },
      excludedSessions: 1,
    });
    expect(playtest.bySource).toEqual([
      {
        utm: 'forum',
        utmCampaign: null,
        visits: 2,
        ...steps,
        loadOk: { num: 2, den: 2 },
        loadFailed: { num: 0, den: 2 },
      },
      expect.objectContaining({ utm: null, visits: 1 }),
    ]);
  });

  test('a count of today that broke off counts nothing twice', async () => {
    const server = await startServer();
    const { db } = server.services.database;
    const { tell, metrics } = await withOperators(server);
    await tell('one', null, ['match_started', { mode: 'quick' }]);
    const broken = { sid: 'two', accountId: null, name: 'visit', props: '{', createdAt: server.clock.now };
    await db.insertInto('events').values(broken).execute();
    expect((await metrics()).days).toBeUndefined();
    await db.deleteFrom('events').where('sid', '=', 'two').execute();
    expect((await metrics()).days.at(-1)).toMatchObject({ matchesStarted: 1 });
  });

  test('a finished day keeps its figures when its events are gone', async () => {
    const server = await startServer();
    const { clock, services } = server;
    const { db } = services.database;
    const { id, tell, metrics } = await withOperators(server);
    const { id: other } = await server.signUp('Bea');
    await tell('first', id, ['visit']);
    await tell('first', other, ['visit']);
    const match = { mode: 'single', a: id, createdAt: clock.now } as const;
    await db
      .insertInto('matches')
      .values({ ...match, id: 'one' })
      .execute();
    clock.now += dayMs;
    await tell('second', id, ['visit']);
    expect((await metrics()).retention).toEqual({ d1: null, d7: null, d30: null }); // the day isn't over

    clock.now += dayMs;
    const both = await metrics();
    expect(both.retention).toEqual({ d1: 0.25, d7: null, d30: null });
    expect(both.days.map(({ visits }: { visits: number }) => visits)).toEqual([0, 0, 0, 0, 1, 1, 0]);
    await db
      .insertInto('matches')
      .values({ ...match, id: 'two', createdAt: clock.now })
      .execute();
    expect(await matchTotals(db, clock.now)).toEqual({ online: 0, friend: 0, single: 2 });

    clock.now += 98 * dayMs;
    expect((await sweep(services)).events).toBe(0);
    clock.now += dayMs;
    expect((await sweep(services)).events).toBe(2);
    const kept = await db.selectFrom('dayFigures').select('figures').orderBy('day').execute();
    expect(kept).toHaveLength(101);
    expect(JSON.parse(kept[0].figures)).toMatchObject({ visits: 1, activeUsers: 2, newUsers: 4 });
    expect(await matchTotals(db, clock.now)).toEqual({ online: 0, friend: 0, single: 2 });
  });
});
