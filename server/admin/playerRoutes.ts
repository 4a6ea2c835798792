/*
 * Registers on the desk the routes with which operators list, read, export and change players.
 * Handlers given to desk.read query and answer, and those that hand out personal data in bulk call
 * log themselves before doing so. Handlers given to desk.change write through tx and return the
 * answer together with a log entry; the player they receive still holds the values from before the
 * write, so the entry can tell old from new.
 */
import { longest } from '#wire/admin/formLimits';
import type { PlayerRow } from '#wire/admin/players';
import { readNewName } from '../accounts/accountFields';
import { nameTaken } from '../accounts/createAccount';
import { conflict, invalid } from '../http/Refusal';
import type { Services } from '../services';
import { csvOf } from './csv';
import type { Desk, Reading } from './Desk';
import { firstPlayers, playersPage } from './directory';
import { exportPlayer } from './exportPlayer';
import { findAccount } from './findAccount';
import { readPlayer } from './readPlayer';
import { setRole } from './setRole';

const mostRows = 5000; // of a CSV

/** What operators may switch for a player. The request names it in its own words. */
const switches = [
  { method: 'POST', path: 'exempt', field: 'exempt', column: 'emailExempt', action: 'user.exempt' },
  { method: 'PUT', path: 'stats', field: 'on', column: 'statsPanel', action: 'user.stats' },
  { method: 'POST', path: 'must-rename', field: 'on', column: 'mustRename', action: 'user.must-rename' },
  {
    method: 'PUT',
    path: 'leaderboard',
    field: 'hidden',
    column: 'leaderboardHidden',
    action: 'user.leaderboard',
  },
] as const;

/** Who plays, what the operators know of them, and what the game calls and allows them. */
export function playerRoutes(desk: Desk, { gameSettings }: Services): void {
  // One path with two shapes of answer: format=csv gives a file, and everything else, a missing
  // format included, gives a page.
  desk.read('/players', 'admin', async (reading) => {
    const { db, query, now } = reading;
    return query.format === 'csv' ? csvAnswer(reading) : playersPage(db, query, now);
  });

  desk.read('/players/:id', 'admin', async ({ db, operator, params, now }) => ({
    player: await readPlayer(db, await findAccount(db, params.id), operator, now),
  }));

  // The log entry is awaited first, so if it can't be written, nothing is exported.
  desk.read('/players/:id/export', 'superadmin', async ({ db, params, log }) => {
    const account = await findAccount(db, params.id);
    await log({ action: 'user.export', target: account.id });
    return exportPlayer(db, account.id);
  });

  desk.change('POST', '/players/:id/notes', { need: 'admin', anyRank: true }, async (work) => {
    const { tx, operator, player, fields, now } = work;
    // Trimmed before the test, so a note of nothing but spaces counts as empty and is refused.
    const text = fields.text('text', longest.playerNote).trim();
    if (!text) throw invalid('Write something first.');
    const note = { accountId: player.id, text, createdAt: now, createdBy: operator.id };
    await tx.insertInto('notes').values(note).execute();
    return { answer: {}, log: { action: 'user.note', target: player.id } };
  });

  // Each entry becomes a route of its own. PUT /players/:id/stats with on set to true writes
  // statsPanel = 1 and logs user.stats with statsPanel false before and true after.
  for (const { method, path, field, column, action } of switches) {
    desk.change(method, `/players/:id/${path}`, { need: 'admin' }, async ({ tx, player, fields }) => {
      const isOn = fields.flag(field);
      await tx
        .updateTable('accounts')
        .set({ [column]: isOn ? 1 : 0 })
        .where('id', '=', player.id)
        .execute();
      // The column holds 1 or 0; comparing with 1 gives both sides of the log entry the same
      // boolean form.
      const before = { [column]: player[column] === 1 };
      return { answer: {}, log: { action, target: player.id, before, after: { [column]: isOn } } };
    });
  }

  desk.change('POST', '/players/:id/username', { need: 'admin', reason: 'required' }, async (work) => {
    const { tx, player, fields } = work;
    const username = readNewName(fields, gameSettings.current.bannedWords);
    // Names are compared by this key, so Pia and PIA are the same name. It has to be written
    // together with username, or the old name would stay taken and the new one free.
    const usernameKey = username.toLowerCase();
    // The account itself is left out of the search, so that changing pia to Pia is not refused as
    // taken.
    const other = await tx
      .selectFrom('accounts')
      .where('usernameKey', '=', usernameKey)
      .where('id', '!=', player.id)
      .select('id')
      .executeTakeFirst();
    if (other) throw nameTaken();
    // The player's own change stays free.
    await tx
      .updateTable('accounts')
      .set({ username, usernameKey, mustRename: 0 })
      .where('id', '=', player.id)
      .execute();
    const names = { before: { username: player.username }, after: { username } };
    return { answer: {}, log: { action: 'user.rename', target: player.id, ...names } };
  });

  desk.change('POST', '/players/:id/role', { need: 'superadmin', reason: 'required' }, async (work) => {
    const { tx, player, fields } = work;
    // Superadmin is no choice here, and the next check keeps existing ones from being changed, so
    // this route neither makes nor unmakes them.
    const role = fields.choice('role', ['admin', 'player']);
    if (player.role === 'superadmin') {
      throw conflict('Superadmins are named and removed on the Team page.');
    }
    if (player.deletedAt !== null) throw conflict('This account is deleted.');
    await setRole(tx, player.id, { role });
    const roles = { before: { role: player.role }, after: { role } };
    return { answer: {}, log: { action: 'user.role', target: player.id, ...roles } };
  });
}

/**
 * Gives both the header and the order of the cells in each row. A new column that holds a time
 * must also go into the list below, or it is written as a bare number.
 */
const columns = [
  'id',
  'username',
  'country',
  'role',
  'isOwner',
  'deletedAt',
  'rating',
  'level',
  'createdAt',
  'lastPlayedAt',
  'email',
  'pendingEmail',
  'google',
] as const satisfies readonly (keyof PlayerRow)[];

/**
 * Typed as plain strings so that includes accepts the name of any column, not just these three.
 */
const times: readonly string[] = ['deletedAt', 'createdAt', 'lastPlayedAt'];

async function csvAnswer({ db, query, now, log }: Reading): Promise<Response> {
  const players = await firstPlayers(db, query, now, mostRows);
  // With format=csv, q=pia and role=admin, the log keeps only the role.
  const { format: _, q: __, ...filter } = query; // a search names somebody
  await log({ action: 'user.csv', target: null, after: { filter, rows: players.length } });
  const rows = players.map((player) =>
    columns.map((column) => {
      // Only null and undefined become an empty cell; 0 and false are written out.
      const value = player[column] ?? '';
      // An account that was never deleted has an empty cell here. The test for a number keeps it
      // from new Date, whose toISOString throws on an invalid date.
      return times.includes(column) && typeof value === 'number'
        ? new Date(value).toISOString()
        : String(value);
    }),
  );
  return new Response(csvOf(columns, rows), { headers: { 'content-type': 'text/csv; charset=utf-8' } });
}
