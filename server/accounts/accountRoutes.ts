import type { FastifyInstance } from 'fastify';
import { levelFromXp, maxLevel } from '#core/match/levelCurve';
import { rubberKinds } from '#core/match/matchRules';
import { holdAccounts, isDuplicate } from '../database/openDatabase';
import { Fields } from '../http/Fields';
import { fewTries } from '../http/guardRequests';
import { conflict, Refusal } from '../http/Refusal';
import type { Services } from '../services';
import { readCountry, readNewName, readNewPassword } from './accountFields';
import { nameTaken } from './createAccount';
import { eraseTime } from './deletion';
import { Leaderboard } from './Leaderboard';
import { nextRenameAt } from './names';
import { wrongPassword } from './Passwords';
import { readUser } from './readUser';
import { endSessions } from './Sessions';
import { changePassword } from './signIn';

const mostResets = 100;

/** What players do with their own account. */
export function accountRoutes(app: FastifyInstance, services: Services): void {
  const { database, gameSettings, passwords, sessions, world } = services;

  app.get('/api/me', async (request) => {
    const { account } = await sessions.require(request);
    return { user: await readUser(services, account.id) };
  });

  app.put('/api/me/password', fewTries, async (request) => {
    const signedIn = await sessions.require(request);
    const { account } = signedIn;
    const fields = new Fields(request.body);
    await passwords.requireOwn(signedIn, fields.text('current', 1000));
    const passwordHash = await passwords.hash(readNewPassword(fields));
    return database.transaction(async (tx) => {
      const [held] = await holdAccounts(tx, account.id);
      if (held.passwordHash !== account.passwordHash) throw wrongPassword(); // changed meanwhile
      return changePassword(services, tx, held, passwordHash, request);
    });
  });

  app.put('/api/me/username', fewTries, async (request) => {
    const { account } = await sessions.require(request);
    const username = readNewName(new Fields(request.body), gameSettings.current.bannedWords);
    const usernameKey = username.toLowerCase();
    const now = world.now();
    const rename = database.transaction(async (tx) => {
      const [held] = await holdAccounts(tx, account.id);
      const isAsked = held.mustRename === 1;
      if (isAsked && usernameKey === held.usernameKey) {
        throw new Refusal(400, 'invalid-username', 'Pick another name than the one you have.');
      }
      const nextAt = nextRenameAt(held);
      if (!isAsked && nextAt !== null && now < nextAt) {
        throw new Refusal(403, 'rename-too-soon', 'You can change your name once every 30 days.', nextAt);
      }
      const counted = isAsked ? { mustRename: 0 as const } : { renames: held.renames + 1, renamedAt: now };
      await tx
        .updateTable('accounts')
        .set({ username, usernameKey, ...counted })
        .where('id', '=', account.id)
        .execute();
      return { user: await readUser(services, account.id, tx) };
    });
    return rename.catch((error: unknown) => {
      throw isDuplicate(error) ? nameTaken() : error;
    });
  });

  app.delete('/api/me', fewTries, async (request) => {
    const signedIn = await sessions.require(request);
    const { account } = signedIn;
    const fields = new Fields(request.body);
    if (account.passwordHash !== null) {
      await passwords.requireOwn(signedIn, fields.text('password', 1000));
    } else if (fields.text('confirm', 1000).toLowerCase() !== account.usernameKey) {
      throw new Refusal(403, 'wrong-name', 'That is not your username.');
    }
    const deletedAt = world.now();
    await database.transaction(async (tx) => {
      const [held] = await holdAccounts(tx, account.id);
      if (held.isOwner === 1) {
        throw conflict('This account owns the game. Name another owner first.');
      }
      const deleted = { deletedAt, deletedBy: account.id };
      await tx.updateTable('accounts').set(deleted).where('id', '=', account.id).execute();
      await endSessions(tx, account.id);
    });
    return { eraseAt: eraseTime(deletedAt) };
  });

  app.post('/api/me/reset-level', async (request) => {
    const { account } = await sessions.require(request);
    return database.transaction(async (tx) => {
      const [{ id, xp, resets }] = await holdAccounts(tx, account.id);
      const { level, into } = levelFromXp(xp);
      if (level < maxLevel) throw new Refusal(409, 'level-too-low', `You need level ${maxLevel} to reset.`);
      if (resets >= mostResets) {
        throw new Refusal(409, 'resets-full', `You have the maximum ${mostResets} resets.`);
      }
      // What was earned beyond the last level counts for the new start.
      await tx
        .updateTable('accounts')
        .set({ xp: into, resets: resets + 1 })
        .where('id', '=', id)
        .execute();
      return { user: await readUser(services, id, tx) };
    });
  });

  app.put('/api/me/country', async (request) => {
    const { account } = await sessions.require(request);
    const country = readCountry(new Fields(request.body));
    await database.db.updateTable('accounts').set({ country }).where('id', '=', account.id).execute();
    return { user: await readUser(services, account.id) };
  });

  app.put('/api/me/loadout', async (request) => {
    const { account } = await sessions.require(request);
    const rubber = new Fields(request.body).choice('rubber', rubberKinds);
    await database.db.updateTable('accounts').set({ rubber }).where('id', '=', account.id).execute();
    return { user: await readUser(services, account.id) };
  });

  const leaderboard = new Leaderboard(database.db, world);
  app.get('/api/leaderboard', async () => ({ players: await leaderboard.players() }));
}
