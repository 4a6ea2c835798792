import { expect, test } from 'vitest';
import type { FlagBody } from '#wire/flagModel';
import { onBothDatabases, type TestServer } from '../testServer';
import { hireOperators } from './testOperators';

const key = 'tour.boss_intro';

const body: FlagBody = {
  kind: 'boolean',
  description: 'Boss intros',
  enabled: true,
  default: true,
  rules: [],
  rolloutBp: 0,
  serve: false,
  salt: 'salt',
  owner: 'Samir',
  expiresAt: null,
  serverOnly: false,
};

async function withFlag(server: TestServer) {
  const { superadmin } = await hireOperators(server);
  const player = await server.signUp('Ana');
  const { call } = superadmin;
  const created = await call('POST', '/flags', { key, body, note: 'Created' });
  const save = (changes: object, expectedVersion: number) =>
    call('PUT', `/flags/${key}`, { body: { ...body, ...changes }, expectedVersion });
  /** What the game is told. */
  const served = async (token?: string, query = 'sid=page-one&platform=pc&v=0.1.0') => {
    await server.services.errands.settle();
    return (await server.call('GET', `/api/flags?${query}`, undefined, token)).body;
  };
  return { call, created, player, save, served, superadmin };
}

onBothDatabases((startServer) => {
  test('a flag reaches the players that its rules, rollout and overrides name', async () => {
    const server = await startServer();
    const { call, created, player, save, served } = await withFlag(server);
    expect(created.body.flag).toEqual({
      ...body,
      key,
      version: 1,
      archivedAt: null,
      updatedAt: server.clock.now,
    });
    expect((await served()).values).toEqual({ [key]: true });

    const rule = { id: 'abcdef', name: 'Guests', when: { signedIn: false, platform: 'pc' }, serve: false };
    await save({ rules: [rule] }, 1);
    expect((await served()).values).toEqual({ [key]: false });
    expect((await served(undefined, 'sid=page-one&platform=touch')).values).toEqual({ [key]: true });
    expect((await served(player.token)).values).toEqual({ [key]: true });

    const own = `/flags/${key}/overrides/${player.id}`;
    const expiresAt = server.clock.now + 1000;
    expect((await call('PUT', own, { value: 'off' })).status).toBe(400);
    expect((await call('PUT', own, { value: false, expiresAt, note: 'Asked for it' })).status).toBe(204);
    expect((await served(player.token)).values).toEqual({ [key]: false });
    const { overrides } = (await call('GET', `/flags/${key}`)).body;
    expect(overrides).toEqual([
      {
        userId: player.id,
        username: 'Ana',
        value: false,
        expiresAt,
        note: 'Asked for it',
        ts: server.clock.now,
      },
    ]);
    server.clock.now = expiresAt;
    expect((await served(player.token)).values).toEqual({ [key]: true });
    await call('PUT', own, { value: false });
    expect((await served(player.token)).values).toEqual({ [key]: false });
    expect((await call('DELETE', own)).status).toBe(204);
    expect((await served(player.token)).values).toEqual({ [key]: true });
    expect((await call('DELETE', own)).status).toBe(404);

    await save({ rules: [rule], serverOnly: true }, 2);
    expect((await served()).values).toEqual({});
    await save({ rules: [rule], enabled: false }, 3);
    expect((await served()).values).toEqual({ [key]: true });
    await call('POST', `/flags/${key}/archive`);
    const last = await served();
    expect(last.values).toEqual({});
    expect((await server.call('GET', '/api/config')).body.flagsRevision).toBe(last.revision);
    expect((await call('GET', '/flags')).body.revision).toBe(last.revision);
  });

  test('of two operators who save at once, one is told, and nothing is lost', async () => {
    const server = await startServer();
    const { call, save } = await withFlag(server);
    const replies = await Promise.all([save({ rolloutBp: 100 }, 1), save({ description: 'Intros' }, 1)]);
    expect(replies.map(({ status }) => status).toSorted()).toEqual([200, 409]);

    const restored = await call('POST', `/flags/${key}/restore`, { version: 1 });
    expect(restored.body.flag).toMatchObject({ ...body, version: 3 });
    const { versions } = (await call('GET', `/flags/${key}`)).body;
    expect(versions.map(({ version }: { version: number }) => version)).toEqual([3, 2, 1]);
    expect(versions[2]).toMatchObject({ adminName: 'Samir', note: 'Created' });
    expect((await call('GET', `/flags/${key}/versions/1`)).body).toEqual({ body });

    const { db } = server.services.database;
    const entry = await db
      .selectFrom('audit')
      .where('action', '=', 'flag.restore')
      .select(['targetId', 'after'])
      .executeTakeFirstOrThrow();
    expect(entry.targetId).toBe(key);
    expect(Object.keys(JSON.parse(entry.after ?? ''))).toHaveLength(2); // the version, and what it took back
  });

  test('what no flag can be is refused', async () => {
    const server = await startServer();
    const { call, save } = await withFlag(server);
    const outcome = async (reply: ReturnType<typeof call>) => {
      const { status, body } = await reply;
      return [status, body.error];
    };
    const when = (conditions: object) => ({ rules: [{ id: 'a', name: 'A', when: conditions, serve: true }] });
    expect(await outcome(call('POST', '/flags', { key, body }))).toEqual([409, 'conflict']);
    expect(await outcome(call('POST', '/flags', { key: 'usage', body }))).toEqual([400, 'invalid']);
    expect(await outcome(save({ salt: '' }, 1))).toEqual([400, 'invalid']);
    expect(await outcome(save({ kind: 'number', default: 0, serve: 1 }, 1))).toEqual([400, 'invalid']);
    expect(await outcome(save(when({ vip: true }), 1))).toEqual([400, 'bad-request']); // it would let everybody pass
    expect(await outcome(save(when({ platform: 'tv' }), 1))).toEqual([400, 'bad-request']);
    expect(await outcome(call('PUT', `/flags/${key}/overrides/nobody`, { value: true }))).toEqual([
      404,
      'not-found',
    ]);
    expect(await outcome(call('GET', '/flags/no.such'))).toEqual([404, 'not-found']);
    expect(await outcome(call('POST', `/flags/${key}/unarchive`))).toEqual([409, 'conflict']);
    expect((await call('GET', `/flags/${key}`)).body.flag.version).toBe(1);
  });

  test('an operator sees what a player or a guest gets, and why', async () => {
    const server = await startServer();
    const { call, player, save, superadmin } = await withFlag(server);
    await save(
      { rules: [{ id: 'abcdef', name: 'Home', when: { countries: ['GB'] }, serve: false }], rolloutBp: 0 },
      1,
    );
    const evaluate = async (subject: object, flag = key) =>
      (await call('POST', `/flags/${flag}/evaluate`, subject)).body;
    const byRule = { value: false, reason: 'rule', ruleId: 'abcdef' };
    expect(await evaluate({ userId: player.id, country: 'RO', platform: 'pc' })).toEqual({
      trace: byRule,
      ctx: {
        userId: player.id,
        sid: null,
        role: 'player',
        country: 'GB',
        level: 1,
        signedIn: true,
        platform: 'pc',
        clientVersion: null,
      },
    });
    expect((await evaluate({ sid: 'a-page-session', country: 'GB' })).trace).toEqual(byRule);
    expect((await evaluate({ sid: 'a-page-session' })).trace).toEqual({
      value: true,
      reason: 'default',
      bucket: expect.any(Number),
    });
    expect((await evaluate({}, 'no.such')).trace).toEqual({ value: null, reason: 'unknown-key' });
    expect((await evaluate({ sid: 'short' })).error).toBe('invalid');
    expect((await evaluate({ userId: 'nobody' })).error).toBe('not-found');
    const asPlayer = await server.call(
      'POST',
      `/api/admin/flags/${key}/evaluate`,
      { userId: superadmin.id },
      player.token,
    );
    expect(asPlayer.status).toBe(403);
  });

  test('flags that are out of date or that no game asks for stand out', async () => {
    const server = await startServer();
    const { call, save, served } = await withFlag(server);
    const day = 24 * 60 * 60 * 1000;
    const begin = server.clock.now;
    const usage = async () => (await call('GET', '/flags/usage')).body.keys;
    const stale = async () => (await call('GET', '/flags')).body.stale;
    expect(await usage()).toEqual([{ key, lastServedAt: null }]);
    await served();
    server.clock.now += day / 48;
    await served(); // within the hour: nothing is written
    await server.services.errands.settle();
    expect(await usage()).toEqual([{ key, lastServedAt: begin }]);

    server.clock.now = begin + 31 * day;
    expect(await stale()).toEqual([{ key, why: 'not served for 30 days' }]);
    await save({ expiresAt: server.clock.now }, 1);
    expect(await stale()).toEqual([{ key, why: 'expired' }]);
  });
});
