import { expect, test } from 'vitest';
import { banPlayer } from '../accounts/bans';
import { sweep } from '../sweep';
import { onBothDatabases } from '../testServer';
import { keptRooms } from './keptRooms';
import { identifyPlayer } from './onlineAccounts';

onBothDatabases((startServer) => {
  test('a signed-in player plays online, unless banned', async () => {
    const server = await startServer();
    const anna = await server.signUp('Anna');
    expect(await identifyPlayer(server.services, anna.token)).toMatchObject({
      player: { id: anna.id, name: 'Anna', country: 'GB', rubber: 'inverted' },
    });
    const { database, world } = server.services;
    await banPlayer(database.db, world, anna.id, { kind: 'online', reason: 'Left too often.', days: 1 });
    expect(await identifyPlayer(server.services, anna.token)).toMatchObject({
      refused: {
        code: 'auth',
        message: "You can't play online until 16 June 2026. Reason: Left too often.",
      },
    });
    expect(await identifyPlayer(server.services, 'unknown')).toMatchObject({ refused: { code: 'auth' } });
  });

  test('where addresses are asked for, one has to be confirmed first', async () => {
    const server = await startServer({ mailOutbox: '/tmp/kestrova-outbox' });
    const { token } = await server.signUp('Anna');
    expect(await identifyPlayer(server.services, token)).toMatchObject({ refused: { code: 'email-locked' } });
  });

  test('rooms are kept as they were last, until they close', async () => {
    const { services } = await startServer();
    const store = keptRooms(services);
    await store.write(
      new Map([
        ['AAAAAA', 'one'],
        ['BBBBBB', 'two'],
      ]),
    );
    await store.write(
      new Map([
        ['AAAAAA', 'three'],
        ['BBBBBB', null],
        ['CCCCCC', null],
      ]),
    );
    await sweep(services); // which may come before anybody is back
    expect(await store.readAll()).toEqual(['three']);
  });
});
