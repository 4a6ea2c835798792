/**
 * A finished day is counted once and kept, so that no figure ever looks at all matches or events again. Each knows when
 * that was: days that were counted while the server's clock was ahead are counted anew, and a clock that has just
 * jumped is told by them.
 *
 * The file database answers on the server's only thread, so a day's events are read in slices, and everybody else is
 * answered between two of them. Past their time, events are deleted in the same way.
 */

import { setImmediate as letOthersIn } from 'node:timers/promises';
import { isRecord } from '#core/maths/canonicalJson';
import type { Ratio } from '#wire/admin/figures';
import type { Queries } from '../database/openDatabase';
import { dayMs, utcDay } from '../utcDay';
import { DayTally, type EventFigures } from './DayTally';
import { type BoltSums, countBolts, countMatches, countRecords, type MatchCounts } from './dayRecords';

const sliceRows = 1000;
const eventDays = 100; // how long events are kept
export const lateMs = 5000; // events are written a moment after they came, by other processes too
const awayDays = 8; // some servers run on one evening a week
const provenMs = 3 * dayMs;

export interface DayFigures extends EventFigures {
  newUsers: number;
  matches: MatchCounts;
  matchesSoFar: MatchCounts; // of all days, this one included
  bolts: BoltSums;
  returned: { d1: Ratio; d7: Ratio; d30: Ratio }; // of those who joined so many days before
}

interface CountedDay {
  day: number;
  countedAt: number;
  figures: DayFigures;
}

interface Place {
  createdAt: number;
  id: number;
}

const noMatches: MatchCounts = { online: 0, friend: 0, single: 0 };

/** Counts the days that are over and weren't counted yet. Two processes that do so at once count the same. */
export async function countFinishedDays(db: Queries, now: number): Promise<void> {
  const newest = await newestDay(db, now);
  const today = utcDay(now - lateMs);
  let matchesSoFar = newest?.figures.matchesSoFar ?? noMatches;
  for (let day = await dayAfter(db, newest, today); day < today; day += 1) {
    const tally = new DayTally();
    await tallyEvents(db, tally, { createdAt: day * dayMs, id: 0 }, (day + 1) * dayMs);
    const counted = await countRecords(db, day, tally.accounts);
    matchesSoFar = addUp(matchesSoFar, counted.matches);
    const result: DayFigures = { ...tally.figures(), ...counted, matchesSoFar };
    const figures = JSON.stringify({ ...result, countedAt: now });
    await db
      .insertInto('dayFigures')
      .values({ day, figures })
      .onConflict((conflict) => conflict.column('day').doUpdateSet({ figures }))
      .execute();
    await letOthersIn();
  }
}

/**
 * Up to when the clock can be trusted: till now, if it has stood about here for some days. After a jump, or a long time
 * off, all days of the past week were counted just now: then up to when it stood the last time.
 */
export async function trustedTime(db: Queries, now: number): Promise<number> {
  const known = (await newestDay(db, now, now - provenMs))?.countedAt ?? 0;
  return known > now - awayDays * dayMs ? now : known;
}

/** Adds the events from a place on, up to a time. Gives the place of the last one. */
export async function tallyEvents(db: Queries, tally: DayTally, from: Place, until: number): Promise<Place> {
  let place = from;
  for (;;) {
    const events = await db
      .selectFrom('events')
      .where((event) => event(event.refTuple('createdAt', 'id'), '>', event.tuple(place.createdAt, place.id)))
      .where('createdAt', '<', until)
      .orderBy('createdAt')
      .orderBy('id')
      .limit(sliceRows)
      .select(['id', 'sid', 'accountId', 'name', 'props', 'createdAt'])
      .execute();
    for (const event of events) tally.add(event);
    place = events.at(-1) ?? place;
    if (events.length < sliceRows) return place;
    await letOthersIn();
  }
}

/** All matches that were ever recorded. */
export async function matchTotals(db: Queries, now: number): Promise<MatchCounts> {
  const newest = await newestDay(db, now);
  let total = newest?.figures.matchesSoFar ?? noMatches;
  for (let day = await dayAfter(db, newest, utcDay(now)); day <= utcDay(now); day += 1) {
    total = addUp(total, await countMatches(db, day));
    await letOthersIn();
  }
  return total;
}

/** What went to players for each reason, less what they paid, today and on the days before. */
export async function boltsByReason(db: Queries, now: number, days: number): Promise<BoltSums> {
  const first = utcDay(now) - days + 1;
  const finished = await readDays(db, first, now);
  const last = finished.at(-1);
  let total = finished.reduce<BoltSums>((sum, { figures }) => addUp(sum, figures.bolts), {});
  for (let day = last ? last.day + 1 : first; day <= utcDay(now); day += 1) {
    total = addUp(total, await countBolts(db, day));
    await letOthersIn();
  }
  return total;
}

/** Counted days, the oldest first. */
export async function readDays(db: Queries, from: number, now: number): Promise<CountedDay[]> {
  const days = daysBefore(db, utcDay(now)).where('day', '>=', from).orderBy('day');
  return (await days.execute()).map(parseDay).filter((day) => isOver(day, now));
}

async function newestDay(db: Queries, now: number, countedUntil = now): Promise<CountedDay | null> {
  for (let before = utcDay(now); ; ) {
    const row = await daysBefore(db, before).orderBy('day', 'desc').limit(1).executeTakeFirst();
    const newest = row ? parseDay(row) : null;
    if (!newest || isOver(newest, countedUntil)) return newest;
    before = newest.day;
  }
}

const daysBefore = (db: Queries, day: number) =>
  db.selectFrom('dayFigures').where('day', '<', day).selectAll();

/** Older releases didn't note when they counted. */
function parseDay({ day, figures: text }: { day: number; figures: string }): CountedDay {
  const { countedAt = (day + 1) * dayMs, ...figures } = JSON.parse(text);
  return { day, countedAt, figures };
}

/** False for a day that the clock was ahead of when it was counted. */
const isOver = ({ countedAt }: CountedDay, now: number): boolean => countedAt <= now + lateMs;

/** The first day that wasn't counted: at first the one on which somebody came or joined. */
async function dayAfter(db: Queries, newest: CountedDay | null, today: number): Promise<number> {
  if (newest) return newest.day + 1;
  const oldest = async (table: 'accounts' | 'events') => {
    const first = db.selectFrom(table).orderBy('createdAt').limit(1).select('createdAt');
    const row = await first.executeTakeFirst();
    return row ? utcDay(row.createdAt) : today;
  };
  return Math.min(await oldest('accounts'), await oldest('events'));
}

/** Deletes events that are past their time and counted. Gives how many. */
export async function dropOldEvents(db: Queries, now: number): Promise<number> {
  const newest = await newestDay(db, now);
  if (!newest) return 0;
  const until = Math.min(utcDay(now) - eventDays, newest.day + 1) * dayMs;
  const old = db
    .selectFrom('events')
    .where('createdAt', '<', until)
    .orderBy('createdAt')
    .limit(sliceRows)
    .select('id');
  for (let dropped = 0; ; ) {
    const { numDeletedRows } = await db.deleteFrom('events').where('id', 'in', old).executeTakeFirstOrThrow();
    dropped += Number(numDeletedRows);
    if (numDeletedRows < sliceRows) return dropped;
    await letOthersIn();
  }
}

/** Sums two records number by number. What only one of them has is taken as it is. */
export function addUp<T extends object>(one: T, other: T): T {
  const sum = new Map<string, unknown>(Object.entries(one));
  for (const [name, value] of Object.entries(other)) {
    const before = sum.get(name);
    if (typeof before === 'number' && typeof value === 'number') sum.set(name, before + value);
    else if (isRecord(before) && isRecord(value)) sum.set(name, addUp(before, value));
    else sum.set(name, value);
  }
  return Object.fromEntries(sum) as T;
}
