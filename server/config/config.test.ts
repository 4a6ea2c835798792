import { expect, test } from 'vitest';
import { parseFlagsAnswer } from '#wire/flagsAnswer';
import { parsePublicConfig } from '#wire/publicConfig';
import { onBothDatabases } from '../testServer';
import { GameSettings } from './GameSettings';

onBothDatabases((startServer) => {
  test('what the operators change reaches the players, and every process', async () => {
    const server = await startServer({ googleClientId: 'the-game' });
    const { database, gameSettings, world } = server.services;
    const otherProcess = new GameSettings(database, world);
    const banner = { text: 'Cup on Sunday', link: null, startsAt: null, endsAt: null };
    await Promise.all([gameSettings.change({ banner }), otherProcess.change({ bannedWords: ['rude'] })]);

    await gameSettings.read();
    await otherProcess.read();
    expect(otherProcess.current).toEqual(gameSettings.current);
    const { body } = await server.call('GET', '/api/config');
    expect(parsePublicConfig(body)).toMatchObject({ banner, emailAuth: false, googleClientId: 'the-game' });
    expect(body).toEqual(parsePublicConfig(body)); // nothing more than players need, such as the banned words
  });

  test('without flags the game asks once and keeps its own values', async () => {
    const server = await startServer();
    const { body } = await server.call('GET', '/api/flags?sid=page&platform=pc&v=1');
    expect(parseFlagsAnswer(body)).toEqual({ revision: 0, values: {} });
    expect((await server.call('GET', '/api/config')).body.flagsRevision).toBe(0);
  });
});
