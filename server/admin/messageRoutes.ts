import { longest, mostGiftBolts } from '#wire/admin/formLimits';
import type { SentMessage } from '#wire/admin/players';
import { messageKinds } from '#wire/inbox';
import { textsOf } from '#wire/readFields';
import type { Fields } from '../http/Fields';
import { badRequest, conflict } from '../http/Refusal';
import { sendMessage } from '../messages/sendMessage';
import type { Services } from '../services';
import { type Desk, forbidden } from './Desk';
import { findAccount, ownerOf } from './findAccount';
import { readLookIds } from './lookRoutes';
import { isAtLeast } from './ranks';

const newest = 100;

/** What operators write to a player. */
export function messageRoutes(desk: Desk, { world }: Services): void {
  desk.read('/players/:id/messages', 'admin', async ({ db, params }) => {
    const { id } = await findAccount(db, params.id);
    const rows = await db
      .selectFrom('messages')
      .leftJoin('accounts as by', 'by.id', 'messages.createdBy')
      .where('accountId', '=', id)
      .orderBy('messages.id', 'desc')
      .limit(newest)
      .select(['messages.id', 'kind', 'title', 'body', 'bolts', 'looks', 'seenAt', 'messages.createdAt'])
      .select('by.username as adminName')
      .execute();
    const messages: SentMessage[] = rows.map(({ adminName, looks, ...row }) => ({
      ...row,
      looks: textsOf(JSON.parse(looks)),
      ...(adminName && { adminName }),
    }));
    return { messages };
  });

  desk.change(
    'POST',
    '/players/:id/messages',
    { need: 'admin', reason: 'required', once: true },
    async ({ tx, operator, player, fields }) => {
      const kind = fields.choice('kind', messageKinds);
      if (kind === 'gift' && !isAtLeast(operator, 'superadmin')) {
        throw forbidden();
      }
      const title = readLine(fields, 'title', longest.messageTitle);
      const body = readLine(fields, 'body', longest.messageBody);
      const bolts = fields.has('bolts') ? fields.wholeNumber('bolts', 0, mostGiftBolts) : 0;
      const looks = fields.has('lookIds') ? readLookIds(fields) : [];
      if (kind !== 'gift' && (bolts > 0 || looks.length > 0)) throw badRequest();
      const id = await sendMessage(tx, world, player.id, { kind, title, body, bolts, looks }, operator.id);
      const after = { message: id, kind, bolts, looks };
      return { answer: {}, log: { action: 'message.send', target: player.id, after } };
    },
  );

  desk.change(
    'DELETE',
    '/messages/:message',
    {
      need: 'superadmin',
      about: ownerOf('message'),
    },
    async ({ tx, player, params }) => {
      const id = Number(params.message);
      const removed = await tx
        .deleteFrom('messages')
        .where('id', '=', id)
        .where('seenAt', 'is', null)
        .returning('kind')
        .executeTakeFirst();
      if (!removed) throw conflict('The player has seen this message already.');
      const before = { message: id, kind: removed.kind };
      return { answer: null, log: { action: 'message.delete', target: player.id, before } };
    },
  );
}

function readLine(fields: Fields, name: string, mostCharacters: number): string {
  const text = fields.text(name, mostCharacters).trim();
  if (!text) throw badRequest();
  return text;
}
