import type { FastifyInstance } from 'fastify';
import type { InboxMessage } from '#wire/inbox';
import { textsOf } from '#wire/readFields';
import { readUser } from '../accounts/readUser';
import { Refusal } from '../http/Refusal';
import type { Services } from '../services';

const newest = 100;

/** What the operators wrote to a player. */
export function messageRoutes(app: FastifyInstance, services: Services): void {
  const { database, sessions, world } = services;

  app.get('/api/me/messages', async (request) => {
    const { account } = await sessions.require(request);
    const rows = await database.db
      .selectFrom('messages')
      .where('accountId', '=', account.id)
      .select(['id', 'kind', 'title', 'body', 'bolts', 'looks', 'createdAt', 'seenAt'])
      .orderBy('id', 'desc')
      .limit(newest)
      .execute();
    const messages: InboxMessage[] = rows.map((row) => ({ ...row, looks: textsOf(JSON.parse(row.looks)) }));
    return { messages };
  });

  app.post<{ Params: { id: string } }>('/api/me/messages/:id/seen', async (request) => {
    const { account } = await sessions.require(request);
    const id = Number(request.params.id);
    const seen = Number.isSafeInteger(id)
      ? await database.db
          .updateTable('messages')
          .set((row) => ({ seenAt: row.fn.coalesce('seenAt', row.val(world.now())) }))
          .where('id', '=', id)
          .where('accountId', '=', account.id)
          .returning('id')
          .executeTakeFirst()
      : undefined;
    if (!seen) throw new Refusal(404, 'no-message', 'That message is gone.');
    return { user: await readUser(services, account.id) };
  });
}
