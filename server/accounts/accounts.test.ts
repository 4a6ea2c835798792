import { expect, test } from 'vitest';
import { isAccountUser } from '#wire/account';
import { parseLeaderboard } from '#wire/leaderboard';
import { holdAccounts } from '../database/openDatabase';
import { sweep } from '../sweep';
import { onBothDatabases } from '../testServer';
import { dayMs } from '../utcDay';
import { activeBan, banPlayer, liftBan } from './bans';
import { anonymize, eraseDeleted } from './deletion';

const password = 'correct horse';

onBothDatabases((startServer) => {
  test('a new player is signed in, and the game can read the account', async () => {
    const server = await startServer();
    const { token } = await server.signUp('Anna_1');
    const { status, body } = await server.call('GET', '/api/me', undefined, token);
    expect(status).toBe(200);
    expect(isAccountUser(body.user)).toBe(true);
    expect(body.user).toMatchObject({
      username: 'Anna_1',
      level: 1,
      stats: { rating: 1000 },
      needsEmail: false,
    });
  });

  test('sign-ups are refused with the reason', async () => {
    const server = await startServer();
    await server.changeSettings({ bannedWords: ['rude'] });
    await server.signUp('Anna');
    const refusals: [object, number, string][] = [
      [{ username: 'ANNA' }, 409, 'username-taken'],
      [{ username: 'an' }, 400, 'invalid-username'],
      [{ username: 'So_Rude' }, 400, 'invalid-username'],
      [{ password: 'short' }, 400, 'weak-password'],
      [{ country: 'Britain' }, 400, 'bad-request'],
      [{ username: null }, 400, 'bad-request'],
      [{ password: 'nul\0 in it' }, 400, 'bad-request'],
    ];
    for (const [change, status, error] of refusals) {
      const form = { username: 'Bela', password, country: 'HU', ...change };
      const reply = await server.call('POST', '/api/auth/register', form);
      expect([reply.status, reply.body.error], JSON.stringify(change)).toEqual([status, error]);
      expect(reply.body.message).toMatch(/\.$/);
    }
    await server.changeSettings({ disabled: { signUps: true } });
    const paused = await server.call('POST', '/api/auth/register', {
      username: 'Bela',
      password,
      country: 'HU',
    });
    expect(paused.body).toEqual({ error: 'sign-ups-off', message: 'Sign-ups are paused right now.' });
  });

  test('of many who want one name at once, one gets it', async () => {
    const server = await startServer();
    const form = { username: 'Champion', password, country: 'SE' };
    const replies = await Promise.all(
      Array.from({ length: 8 }, () => server.call('POST', '/api/auth/register', form)),
    );
    expect(replies.map((reply) => reply.status).toSorted()).toEqual([200, ...Array(7).fill(409)]);
  });

  test('a wrong name and a wrong password get the same answer, and a signed-out token nothing', async () => {
    const server = await startServer();
    const anna = await server.signUp('Anna');
    const wrongName = await server.call('POST', '/api/auth/login', { username: 'Nobody', password });
    const wrongPassword = await server.call('POST', '/api/auth/login', {
      username: 'Anna',
      password: 'guess',
    });
    expect(wrongName.status).toBe(401);
    expect(wrongPassword.body).toEqual(wrongName.body);

    const again = await server.call('POST', '/api/auth/login', { username: 'aNNa', password });
    expect(again.body).toMatchObject({ user: { id: anna.id }, deletionCancelled: false });
    expect((await server.call('POST', '/api/auth/logout', undefined, anna.token)).status).toBe(204);
    expect((await server.call('GET', '/api/me', undefined, anna.token)).status).toBe(401);
    expect((await server.call('GET', '/api/me', undefined, again.body.token)).status).toBe(200);
  });

  test('a sign-in ends after 90 days without use', async () => {
    const server = await startServer();
    const [anna, bela] = [await server.signUp('Anna'), await server.signUp('Bela')];
    const status = async ({ token }: { token: string }) =>
      (await server.call('GET', '/api/me', undefined, token)).status;
    server.clock.now += 89 * dayMs;
    expect(await status(anna)).toBe(200);
    server.clock.now += dayMs;
    expect([await status(anna), await status(bela)]).toEqual([200, 401]);
    expect(await sweep(server.services)).toMatchObject({ sessions: 1 });
  });

  test('a new password ends every other session', async () => {
    const server = await startServer();
    const anna = await server.signUp('Anna');
    const change = (current: string) =>
      server.call('PUT', '/api/me/password', { current, password: 'battery staple' }, anna.token);
    expect((await change('guess')).body.error).toBe('wrong-password');
    const { body } = await change(password);
    expect((await server.call('GET', '/api/me', undefined, anna.token)).status).toBe(401);
    expect((await server.call('GET', '/api/me', undefined, body.token)).status).toBe(200);
    const old = await server.call('POST', '/api/auth/login', { username: 'Anna', password });
    expect(old.status).toBe(401);
  });

  test('the first new name is free, the next waits 30 days, one that is asked for counts for nothing', async () => {
    const server = await startServer();
    const anna = await server.signUp('Anna');
    await server.signUp('Bela');
    const rename = (username: string) => server.call('PUT', '/api/me/username', { username }, anna.token);
    expect((await rename('bela')).body.error).toBe('username-taken');
    const nextAt = server.clock.now + 30 * dayMs;
    expect((await rename('ANNA')).body.user).toMatchObject({
      username: 'ANNA',
      renames: 1,
      nextRenameAt: nextAt,
    });
    expect((await rename('Anni')).body).toMatchObject({ error: 'rename-too-soon', nextAt });

    const { db } = server.services.database;
    await db.updateTable('accounts').set({ mustRename: 1 }).where('id', '=', anna.id).execute();
    expect((await rename('anna')).body.error).toBe('invalid-username');
    expect((await rename('Anni')).body.user).toMatchObject({ mustRename: false, renames: 1 });
    server.clock.now = nextAt;
    expect((await rename('Annika')).body.user).toMatchObject({ renames: 2 });
  });

  test('a deleted account comes back by signing in, and is erased after 30 days', async () => {
    const server = await startServer();
    const anna = await server.signUp('Anna');
    const remove = (token: string, typed: string) =>
      server.call('DELETE', '/api/me', { password: typed }, token);
    expect((await remove(anna.token, 'guess')).body.error).toBe('wrong-password');
    expect((await remove(anna.token, password)).body).toEqual({ eraseAt: server.clock.now + 30 * dayMs });
    expect((await server.call('GET', '/api/me', undefined, anna.token)).status).toBe(401);

    const signIn = () => server.call('POST', '/api/auth/login', { username: 'Anna', password });
    const back = await signIn();
    expect(back.body).toMatchObject({ user: { id: anna.id }, deletionCancelled: true });

    await remove(back.body.token, password);
    server.clock.now += 30 * dayMs - 1;
    expect(await eraseDeleted(server.services)).toBe(0);
    server.clock.now += 1;
    expect((await signIn()).status).toBe(403);
    expect(await eraseDeleted(server.services)).toBe(1);
    expect(await eraseDeleted(server.services)).toBe(0);
    expect((await signIn()).status).toBe(401);
    expect((await server.signUp('Anna')).id).not.toBe(anna.id);
  });

  test('an erased account leaves no name behind, and the owner’s can’t be deleted', async () => {
    const server = await startServer();
    const { db } = server.services.database;
    const { id, token } = await server.signUp('Anna');
    const set = (changes: object) => db.updateTable('accounts').set(changes).where('id', '=', id).execute();
    await set({ isOwner: 1 });
    expect((await server.call('DELETE', '/api/me', { password }, token)).status).toBe(409);

    const now = server.clock.now;
    const entry = { adminId: id, action: 'user.rename', targetType: 'user', targetId: id, createdAt: now };
    const names = {
      before: '{"username":"Ana"}',
      after: '{"username":"Anna"}',
      reason: 'ANNA’s typo, was Ana: Annabel, Anaïs, annaé',
    };
    await db
      .insertInto('audit')
      .values({ ...entry, ...names })
      .execute();
    await db
      .insertInto('notes')
      .values({ accountId: id, text: 'Anna asked', createdAt: now, createdBy: id })
      .execute();
    await anonymize(db, id, now);
    expect(await db.selectFrom('notes').selectAll().execute()).toEqual([]);
    expect(await db.selectFrom('audit').selectAll().execute()).toMatchObject([
      {
        ...entry,
        before: null,
        after: null,
        reason: 'the player’s typo, was the player: Annabel, Anaïs, annaé',
      },
    ]);
    const erased = await db.selectFrom('accounts').selectAll().execute();
    expect(erased).toMatchObject([{ isOwner: 0, deletedAt: now, anonymizedAt: now }]);
    expect(JSON.stringify(erased)).not.toMatch(/anna/i);
  });

  test('a full ban signs out and says why; an online ban only stands in the account', async () => {
    const server = await startServer();
    const anna = await server.signUp('Anna');
    const { database, world } = server.services;
    const ban = (kind: 'full' | 'online', reason: string, days: number) =>
      database.transaction(async (tx) => {
        await holdAccounts(tx, anna.id);
        return banPlayer(tx, world, anna.id, { kind, reason, days });
      });
    const full = await ban('full', 'Cheating.', 3);
    await ban('online', 'Leaving.', 1); // takes nothing from the other
    expect((await server.call('GET', '/api/me', undefined, anna.token)).status).toBe(401);
    const signIn = () => server.call('POST', '/api/auth/login', { username: 'Anna', password });
    expect((await signIn()).body).toEqual({
      error: 'banned',
      message: 'You are banned until 18 June 2026. Reason: Cheating.',
      nextAt: server.clock.now + 3 * dayMs,
    });

    expect([await liftBan(database.db, world, full), await liftBan(database.db, world, full)]).toEqual([
      true,
      false,
    ]);
    const inForce = { kind: 'online', reason: 'Leaving.', endsAt: server.clock.now + dayMs };
    expect((await signIn()).body.user.ban).toEqual(inForce);
    expect(await activeBan(database.db, anna.id, inForce.endsAt)).toBeNull();
  });

  test('a level reset keeps what was earned beyond level 50, and needs it', async () => {
    const server = await startServer();
    const { id, token } = await server.signUp('Anna');
    const reset = () => server.call('POST', '/api/me/reset-level', undefined, token);
    const set = (figures: { xp: number; resets?: number }) =>
      server.services.database.db.updateTable('accounts').set(figures).where('id', '=', id).execute();
    await set({ xp: 71_049 });
    expect((await reset()).body.error).toBe('level-too-low');
    await set({ xp: 71_350 });
    const twice = await Promise.all([reset(), reset()]);
    expect(twice.map((reply) => reply.status).toSorted()).toEqual([200, 409]);
    const { body } = await server.call('GET', '/api/me', undefined, token);
    expect(body.user).toMatchObject({ xp: 300, resets: 1, level: 2 });
    await set({ xp: 80_000, resets: 100 });
    expect((await reset()).body.error).toBe('resets-full');
  });

  test('the leaderboard lists who played ranked, without the hidden, the banned and the deleted', async () => {
    const server = await startServer();
    const names = ['First', 'Second', 'Renamed', 'Unplayed', 'Hidden', 'Banned', 'Deleted'];
    const players = new Map<string, string>();
    for (const [place, name] of names.entries()) {
      const { id } = await server.signUp(name);
      players.set(name, id);
      await server.services.database.db
        .updateTable('accounts')
        .set({
          rating: 2000 - place,
          wins: name === 'Unplayed' ? 0 : 1,
          leaderboardHidden: name === 'Hidden' ? 1 : 0,
          mustRename: name === 'Renamed' ? 1 : 0,
          deletedAt: name === 'Deleted' ? 1 : null,
        })
        .where('id', '=', id)
        .execute();
    }
    const { database, world } = server.services;
    const ban = { kind: 'full', reason: '-', days: null } as const;
    await banPlayer(database.db, world, players.get('Banned') ?? '', ban);
    const listed = async () => {
      const { body } = await server.call('GET', '/api/leaderboard');
      return parseLeaderboard(body.players).map((player) => player.username);
    };
    const best = ['First', 'Second', expect.stringMatching(/^Player_/)];
    expect(await listed()).toEqual(best);
    await database.db.updateTable('accounts').set({ leaderboardHidden: 1 }).execute();
    expect(await listed()).toEqual(best); // the same for everybody, for some seconds
    server.clock.now += 5000;
    expect(await listed()).toEqual([]);
  });

  test('the rubber and the flag are kept', async () => {
    const server = await startServer();
    const { token } = await server.signUp('Anna');
    const represent = (country: string) => server.call('PUT', '/api/me/country', { country }, token);
    expect((await represent('FR')).body.user.country).toBe('FR');
    expect((await represent('<b>')).status).toBe(400);
    const choose = (rubber: string) => server.call('PUT', '/api/me/loadout', { rubber }, token);
    expect((await choose('longPips')).body.user.loadout).toEqual({ rubber: 'longPips' });
    expect((await choose('velvet')).status).toBe(400);
  });
});
