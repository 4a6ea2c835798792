import type { MessageKind } from '#wire/inbox';
import type { Queries } from '../database/openDatabase';
import { grantLooks } from '../store/grantLooks';
import { moveBolts } from '../store/wallet';
import type { World } from '../World';

interface NewMessage {
  kind: MessageKind;
  title: string;
  body: string;
  bolts?: number; // with a gift; the player has them at once, read or not
  looks?: string[];
}

/** For an account that is held. Gives the message's id. `by` is the operator's account. */
export async function sendMessage(
  tx: Queries,
  world: World,
  accountId: string,
  { kind, title, body, bolts = 0, looks = [] }: NewMessage,
  by: string | null = null,
): Promise<number> {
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
}
