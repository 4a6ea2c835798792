import { expect, test } from 'vitest';
import { parseInbox } from '#wire/inbox';
import { holdAccounts } from '../database/openDatabase';
import { onBothDatabases } from '../testServer';
import { sendMessage } from './sendMessage';

onBothDatabases((startServer) => {
  test('a gift is the player’s at once, and its message unread until it is seen', async () => {
    const server = await startServer();
    const [anna, bela] = [await server.signUp('Anna'), await server.signUp('Bela')];
    const gift = {
      kind: 'gift',
      title: 'Sorry',
      body: 'For the trouble.',
      bolts: 50,
      looks: ['ball-comet'],
    } as const;
    const { database, world } = server.services;
    const [id] = await database.transaction(async (tx) => {
      await holdAccounts(tx, anna.id);
      return [
        await sendMessage(tx, world, anna.id, { ...gift, looks: [...gift.looks] }),
        await sendMessage(tx, world, anna.id, { kind: 'warning', title: 'Fair play', body: 'Please.' }),
      ];
    });

    const { user } = (await server.call('GET', '/api/me', undefined, anna.token)).body;
    expect(user).toMatchObject({ unreadMessages: 2, looks: { owned: ['ball-comet'] } });
    const ledger = await server.services.database.db.selectFrom('ledger').selectAll().orderBy('id').execute();
    expect(ledger).toMatchObject([
      { reason: 'welcome', balanceAfter: 100 },
      { reason: 'admin', delta: 50, balanceAfter: 150, ref: `message:${id}` },
    ]);

    const seen = (token: string) => server.call('POST', `/api/me/messages/${id}/seen`, undefined, token);
    expect((await seen(bela.token)).status).toBe(404);
    expect((await seen(anna.token)).body.user.unreadMessages).toBe(1);
    const { body } = await server.call('GET', '/api/me/messages', undefined, anna.token);
    expect(parseInbox(body.messages)).toMatchObject([
      { kind: 'warning', seenAt: null },
      { id, ...gift, seenAt: server.clock.now },
    ]);
  });
});
