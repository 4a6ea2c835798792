import type { Queries } from '../database/openDatabase';

interface Origin {
  source: 'tour' | 'redeem' | 'gift' | 'grant';
  paid: 0 | 1;
  createdAt: number;
}

/** Returns those that are new to the account. */
export async function grantLooks(
  tx: Queries,
  accountId: string,
  looks: readonly string[],
  origin: Readonly<Origin>,
): Promise<string[]> {
  if (looks.length === 0) return [];
  const granted = await tx
    .insertInto('ownedLooks')
    .values(looks.map((lookId) => ({ accountId, lookId, ...origin })))
    .onConflict((conflict) => conflict.doNothing())
    .returning('lookId')
    .execute();
  return granted.map(({ lookId }) => lookId);
}
