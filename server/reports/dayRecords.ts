/** What a day left in the records of accounts, matches and Bolts. */

import { setImmediate as letOthersIn } from 'node:timers/promises';
import type { LedgerReason } from '#wire/admin/economy';
import type { Ratio } from '#wire/admin/figures';
import type { Queries } from '../database/openDatabase';
import { dayMs } from '../utcDay';

const sliceRows = 1000;

export interface MatchCounts {
  online: number;
  friend: number;
  single: number;
}

export type BoltSums = Partial<Record<LedgerReason, number>>; // what went to players, less what they paid

/** `active`: the accounts that were there on that day. */
export async function countRecords(db: Queries, day: number, active: ReadonlySet<string>) {
  const returnedAfter = (days: number) => countJoined(db, day - days, active);
  return {
    newUsers: (await countJoined(db, day, active)).den,
    matches: await countMatches(db, day),
    bolts: await countBolts(db, day),
    returned: { d1: await returnedAfter(1), d7: await returnedAfter(7), d30: await returnedAfter(30) },
  };
}

/** How many of those who joined on a day are among the active. */
async function countJoined(db: Queries, day: number, active: ReadonlySet<string>): Promise<Ratio> {
  const joined = { num: 0, den: 0 };
  let last = { createdAt: day * dayMs, id: '' };
  for (;;) {
    const accounts = await db
      .selectFrom('accounts')
      .where((account) =>
        account(account.refTuple('createdAt', 'id'), '>', account.tuple(last.createdAt, last.id)),
      )
      .where('createdAt', '<', (day + 1) * dayMs)
      .orderBy('createdAt')
      .orderBy('id')
      .limit(sliceRows)
      .select(['createdAt', 'id'])
      .execute();
    joined.den += accounts.length;
    joined.num += accounts.filter(({ id }) => active.has(id)).length;
    last = accounts.at(-1) ?? last;
    if (accounts.length < sliceRows) return joined;
    await letOthersIn();
  }
}

export async function countMatches(db: Queries, day: number): Promise<MatchCounts> {
  const countOf = async (mode: keyof MatchCounts) => {
    const { count } = await db
      .selectFrom('matches')
      .where('mode', '=', mode)
      .where('createdAt', '>=', day * dayMs)
      .where('createdAt', '<', (day + 1) * dayMs)
      .select((match) => match.fn.countAll<number>().as('count'))
      .executeTakeFirstOrThrow();
    return count;
  };
  return {
    online: await countOf('online'),
    friend: await countOf('friend'),
    single: await countOf('single'),
  };
}

export async function countBolts(db: Queries, day: number): Promise<BoltSums> {
  const sums = await db
    .selectFrom('ledger')
    .where('createdAt', '>=', day * dayMs)
    .where('createdAt', '<', (day + 1) * dayMs)
    .groupBy('reason')
    .select((row) => ['reason', row.fn.sum<number>('delta').as('delta')])
    .execute();
  return Object.fromEntries(sums.map(({ reason, delta }) => [reason, delta]));
}
