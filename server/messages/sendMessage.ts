import { holdAccounts } from '../database/openDatabase';
import type { Services } from '../services';
import { grantLooks } from '../store/grantLooks';
import { moveBolts } from '../store/wallet';

interface NewMessage {
  kind: 'gift' | 'warning' | 'notice';
  title: string;
  body: string;
  bolts?: number; // with a gift; the player has them at once, read or not
  looks?: string[];
}

/** Gives the message's id. `by` is the operator's account. */
export function sendMessage(
  { database, world }: Services,
  accountId: string,
  { kind, title, body, bolts = 0, looks = [] }: NewMessage,
  by: string | null = null,
): Promise<number> {
  return database.transaction(async (tx) => {
    await holdAccounts(tx, accountId);
    const createdAt = world.now();
    const { id } = await tx
      .insertInto('messages')
      .values({
        accountId,
        kind,
        title,
        body,
        bolts,
        looks: JSON.stringify(looks),
        createdAt,
        createdBy: by,
        seenAt: null,
      })
      .returning('id')
      .executeTakeFirstOrThrow();
    if (bolts > 0) await moveBolts(tx, world, accountId, bolts, 'admin', `message:${id}`);
    await grantLooks(tx, accountId, looks, { source: 'gift', paid: 0, createdAt });
    return id;
  });
}
