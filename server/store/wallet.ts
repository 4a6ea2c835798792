/** A player's Bolts. Every one that moves stands in the ledger, and each function is for an account that is held. */

import type { Selectable } from 'kysely';
import type { LedgerReason } from '#wire/admin/economy';
import { economyDefaults } from '#wire/store';
import type { Queries } from '../database/openDatabase';
import type { Tables } from '../database/tables';
import type { World } from '../World';

export type Wallet = Selectable<Tables['wallets']>;

interface Gain {
  delta: number;
  reason: LedgerReason;
}

const { welcomeBolts } = economyDefaults;

/** The first use opens it, with Bolts for a first look. */
export async function openWallet(tx: Queries, world: World, accountId: string): Promise<Wallet> {
  const wallet = await tx
    .selectFrom('wallets')
    .where('accountId', '=', accountId)
    .selectAll()
    .executeTakeFirst();
  if (wallet) return wallet;
  const opened = await tx
    .insertInto('wallets')
    .values({ accountId, bolts: welcomeBolts, createdAt: world.now() })
    .returningAll()
    .executeTakeFirstOrThrow();
  await writeLedger(tx, world, accountId, 0, [{ delta: welcomeBolts, reason: 'welcome' }], null);
  return opened;
}

/** Adds Bolts, or takes them where `delta` is below 0, and gives the new balance; null when there are too few. */
export async function moveBolts(
  tx: Queries,
  world: World,
  accountId: string,
  delta: number,
  reason: LedgerReason,
  ref: string | null = null,
): Promise<number | null> {
  await openWallet(tx, world, accountId);
  const moved = await tx
    .updateTable('wallets')
    .set((wallet) => ({ bolts: wallet('bolts', '+', delta) }))
    .where('accountId', '=', accountId)
    .where('bolts', '>=', -delta)
    .returning('bolts')
    .executeTakeFirst();
  if (!moved) return null;
  await writeLedger(tx, world, accountId, moved.bolts - delta, [{ delta, reason }], ref);
  return moved.bolts;
}

/** Pays what one match brought, with `counters` of the day. Gives the new balance. */
export async function payMatch(
  tx: Queries,
  world: World,
  { accountId, bolts }: Wallet,
  gains: readonly Gain[],
  ref: string,
  counters: Partial<Omit<Wallet, 'bolts'>>,
): Promise<number> {
  const paid = gains.filter((gain) => gain.delta > 0);
  const balance = paid.reduce((sum, gain) => sum + gain.delta, bolts);
  await tx
    .updateTable('wallets')
    .set({ ...counters, bolts: balance })
    .where('accountId', '=', accountId)
    .execute();
  await writeLedger(tx, world, accountId, bolts, paid, ref);
  return balance;
}

async function writeLedger(
  tx: Queries,
  world: World,
  accountId: string,
  before: number,
  moves: readonly Gain[],
  ref: string | null,
): Promise<void> {
  if (moves.length === 0) return;
  let balanceAfter = before;
  const rows = moves.map(({ delta, reason }) => {
    balanceAfter += delta;
    return { accountId, delta, balanceAfter, reason, ref, createdAt: world.now() };
  });
  await tx.insertInto('ledger').values(rows).execute();
}
