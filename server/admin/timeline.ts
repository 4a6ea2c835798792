/**
 * All that happened to an account in one list, the newest first.
 *
 * Each kind of event lies in a table of its own. A page asks all of them for as many rows as it may show, from the place
 * on where the page before ended, and takes the newest. At the same time kinds stand in the order of the alphabet.
 */

import { type Expression, type SqlBool, sql } from 'kysely';
import type { CursorPage } from '#wire/admin/cursorPage';
import { type TimelineItem, type TimelineKind, timelineKinds } from '#wire/admin/players';
import { unusedSessionMs } from '../accounts/Sessions';
import type { Queries } from '../database/openDatabase';
import { badRequest } from '../http/Refusal';
import { cursorPage, readCursor, rowNumber, rowsToRead } from './cursorPages';

interface Place {
  at: number;
  id: string;
}

interface Found {
  id: string | number;
  at: number;
  title: string;
  detail: string | null;
}

type Source = (db: Queries, account: string, after: Place, now: number) => Promise<Found[]>;

export async function timelinePage(
  db: Queries,
  account: string,
  cursor: string | undefined,
  now: number,
): Promise<CursorPage<TimelineItem>> {
  const last = readPlace(cursor);
  const items: (Found & { kind: TimelineKind })[] = [];
  for (const kind of timelineKinds.toSorted()) {
    const found = await sources[kind](db, account, placeFor(kind, last), now);
    items.push(...found.map((item) => ({ ...item, kind })));
  }
  return cursorPage(
    items.toSorted((one, other) => other.at - one.at), // which keeps the order of equals
    ({ at, id, kind }) => ({ at, id: `${kind}_${id}` }),
    ({ id, detail, ...item }) => ({
      ...item,
      ...(detail && { detail }),
      ...((item.kind === 'match' || item.kind === 'tour') && { ref: { type: 'match', id: String(id) } }),
    }),
  );
}

function readPlace(cursor: string | undefined): (Place & { kind: TimelineKind }) | null {
  const place = readCursor(cursor);
  if (!place) return null;
  const [name, id = ''] = place.id.split('_');
  const kind = timelineKinds.find((each) => each === name);
  if (!kind) throw badRequest();
  return { at: place.at, id, kind };
}

/** Rows stand before it in time, or at the same time with a lower id. No id is lower than an empty one. */
function placeFor(kind: TimelineKind, last: ReturnType<typeof readPlace>): Place {
  if (!last) return { at: Number.MAX_SAFE_INTEGER, id: '' };
  if (kind === last.kind) return last;
  return { at: kind > last.kind ? last.at + 1 : last.at, id: '' };
}

// Where each kind lies

interface Narrowing<Query> {
  where(condition: Expression<SqlBool>): Query;
  orderBy(key: Expression<unknown>, direction: 'desc'): Query;
  limit(rows: number): Query;
}

function newest<Query extends Narrowing<Query>>(rows: Query, table: string, at: number, id: string | number) {
  const [time, key] = [sql.ref(`${table}.createdAt`), sql.ref(`${table}.id`)];
  return rows
    .where(sql<SqlBool>`(${time}, ${key}) < (${at}, ${id})`)
    .orderBy(time, 'desc')
    .orderBy(key, 'desc')
    .limit(rowsToRead);
}

const numbered = (id: string): number => (id ? rowNumber(id) : 0);

const by = (name: string | null): string => `by ${name ?? 'a removed admin'}`;

const lines = (...parts: readonly (string | null | false)[]): string => parts.filter(Boolean).join(' · ');

const sources: Readonly<Record<TimelineKind, Source>> = {
  match: (db, account, after) => matchesOf(db, account, after, false),
  tour: (db, account, after) => matchesOf(db, account, after, true),

  async ledger(db, account, { at, id }) {
    const moves = db.selectFrom('ledger').where('accountId', '=', account).selectAll();
    return (await newest(moves, 'ledger', at, numbered(id)).execute()).map((move) => ({
      id: move.id,
      at: move.createdAt,
      title: `${signed(move.delta)} Bolts`,
      detail: lines(move.reason, `balance ${move.balanceAfter}`, move.ref),
    }));
  },

  async message(db, account, { at, id }) {
    const messages = db
      .selectFrom('messages')
      .where('accountId', '=', account)
      .select(['id', 'kind', 'title', 'body', 'createdAt']);
    return (await newest(messages, 'messages', at, numbered(id)).execute()).map((message) => ({
      id: message.id,
      at: message.createdAt,
      title: `${capitalised(message.kind)}: ${message.title}`,
      detail: message.body,
    }));
  },

  async ban(db, account, { at, id }) {
    const bans = db
      .selectFrom('bans')
      .leftJoin('accounts as by', 'by.id', 'bans.createdBy')
      .where('accountId', '=', account)
      .select(['bans.id', 'kind', 'reason', 'liftedAt', 'bans.createdAt', 'by.username as byName']);
    return (await newest(bans, 'bans', at, numbered(id)).execute()).map((ban) => ({
      id: ban.id,
      at: ban.createdAt,
      title: ban.kind === 'full' ? 'Full ban' : 'Online ban',
      detail: lines(ban.reason, by(ban.byName), ban.liftedAt !== null && 'lifted since'),
    }));
  },

  async audit(db, account, { at, id }) {
    const entries = db
      .selectFrom('audit')
      .leftJoin('accounts as by', 'by.id', 'audit.adminId')
      .where('targetId', '=', account)
      .select(['audit.id', 'action', 'reason', 'adminId', 'audit.createdAt', 'by.username as byName']);
    return (await newest(entries, 'audit', at, numbered(id)).execute()).map((entry) => ({
      id: entry.id,
      at: entry.createdAt,
      title: entry.action,
      detail: lines(entry.adminId === null ? 'on the machine' : by(entry.byName), entry.reason),
    }));
  },

  async note(db, account, { at, id }) {
    const notes = db
      .selectFrom('notes')
      .leftJoin('accounts as by', 'by.id', 'notes.createdBy')
      .where('accountId', '=', account)
      .select(['notes.id', 'text', 'notes.createdAt', 'by.username as byName']);
    return (await newest(notes, 'notes', at, numbered(id)).execute()).map((note) => ({
      id: note.id,
      at: note.createdAt,
      title: `Note ${by(note.byName)}`,
      detail: note.text,
    }));
  },

  async mail(db, account, { at, id }) {
    const mails = db.selectFrom('mails').where('accountId', '=', account).selectAll();
    return (await newest(mails, 'mails', at, numbered(id)).execute()).map((mail) => ({
      id: mail.id,
      at: mail.createdAt,
      title: `Mail: ${mail.kind}`,
      detail: mail.status,
    }));
  },

  /** Those that still run. */
  async session(db, account, { at, id }, now) {
    const sessions = db
      .selectFrom('sessions')
      .where('accountId', '=', account)
      .where('lastUsedAt', '>', now - unusedSessionMs)
      .select(['id', 'userAgent', 'createdAt']);
    return (await newest(sessions, 'sessions', at, id).execute()).map((session) => ({
      id: session.id,
      at: session.createdAt,
      title: 'Signed in',
      detail: session.userAgent,
    }));
  },
};

const modes = { online: 'Ranked', friend: 'Friend match', single: 'Single player' } as const;
const tourMark = 'tour:';

async function matchesOf(db: Queries, account: string, { at, id }: Place, ofTour: boolean): Promise<Found[]> {
  const matches = db
    .selectFrom('matches')
    .leftJoin('accounts as one', 'one.id', 'matches.a')
    .leftJoin('accounts as other', 'other.id', 'matches.b')
    .where((match) => match.or([match('a', '=', account), match('b', '=', account)]))
    .where((match) =>
      match(match.fn.coalesce('detail', match.val('')), ofTour ? 'like' : 'not like', `${tourMark}%`),
    )
    .select(['matches.id', 'matches.createdAt', 'mode', 'detail', 'a', 'winner', 'scoreA', 'scoreB'])
    .select(['ratingADelta', 'ratingBDelta', 'voidedAt', 'one.username as nameA', 'other.username as nameB']);
  return (await newest(matches, 'matches', at, id).execute()).map((match) => {
    const isA = match.a === account;
    const own = isA ? 'a' : 'b';
    const result = match.winner === null ? 'Played' : match.winner === own ? 'Won' : 'Lost';
    const score = isA ? [match.scoreA, match.scoreB] : [match.scoreB, match.scoreA];
    const opponent = match.detail?.startsWith(tourMark)
      ? match.detail.slice(tourMark.length)
      : ((isA ? match.nameB : match.nameA) ?? 'the computer');
    const rating = isA ? match.ratingADelta : match.ratingBDelta;
    return {
      id: match.id,
      at: match.createdAt,
      title: `${result}${score[0] === null ? '' : ` ${score[0]}–${score[1]}`} against ${opponent}`,
      detail: lines(
        ofTour ? 'World Tour' : modes[match.mode],
        rating !== null && `rating ${signed(rating)}`,
        match.voidedAt !== null && 'voided',
      ),
    };
  });
}

const signed = (value: number): string => (value > 0 ? `+${value}` : String(value));

const capitalised = (word: string): string => word.charAt(0).toUpperCase() + word.slice(1);
