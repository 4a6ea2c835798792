import { expect, test } from 'vitest';
import { parseFlagsAnswer } from '#wire/flagsAnswer';
import { parsePublicConfig } from '#wire/publicConfig';
import { isPostgres } from '../database/openDatabase';
import { onBothDatabases } from '../testServer';
import { GameSettings } from './GameSettings';
import { isFollowed, newRevision, Published } from './Published';

onBothDatabases((startServer) => {
  test('what operators change at the same time adds up, and reaches the players of every process', async () => {
    const server = await startServer({ googleClientId: 'the-game' });
    const { database, gameSettings, published, world } = server.services;
    const otherProcess = new GameSettings(database.db, world);
    const itsRound = new Published(database.db);
    await itsRound.follow('settings', () => otherProcess.read());

    const banner = { text: 'Cup on Sunday', link: null, startsAt: null, endsAt: null };
    const patches = [{ banner }, { bannedWords: ['rude'] }, { disabled: { guests: true } }];
    await Promise.all([
      ...patches.map((patch) => database.transaction((tx) => gameSettings.change(tx, patch))),
      database.transaction((tx) => otherProcess.change(tx, { disabled: { ranked: true } })),
    ]);
    await Promise.all([published.read(), itsRound.read()]);
    expect(otherProcess.current).toEqual(gameSettings.current);
    expect(gameSettings.current.bannedWords).toEqual(['rude']);
    const { body } = await server.call('GET', '/api/config');
    expect(parsePublicConfig(body)).toMatchObject({
      banner,
      disabled: { guests: true, ranked: true, signUps: false },
      emailAuth: false,
      googleClientId: 'the-game',
    });
    expect(body).toEqual(parsePublicConfig(body)); // nothing more than players need, such as the banned words
  });

  test('each change of the flags has a revision of its own, and pages are told of it', async () => {
    const server = await startServer();
    const { database, published, world } = server.services;
    const revisions = async () => {
      const flags = parseFlagsAnswer((await server.call('GET', '/api/flags?sid=page&platform=pc&v=1')).body);
      return [flags?.revision, (await server.call('GET', '/api/config')).body.flagsRevision];
    };
    expect(await revisions()).toEqual([0, 0]);
    const change = () => database.transaction((tx) => newRevision(tx, world, 'flags'));
    const made = await Promise.all([change(), change(), change()]);
    const { now } = server.clock;
    expect(made.toSorted()).toEqual([now, now + 1, now + 2]);
    await published.read();
    expect(await revisions()).toEqual([now + 2, now + 2]);
  });

  test('a server that runs on a database is noticed', async () => {
    const { database, published, settings } = (await startServer()).services;
    if (!isPostgres(settings.database)) return; // a file is held by its server
    const rounds = setInterval(() => published.read(), 50); // one would do, and come within 4 s
    expect(await isFollowed(database.db)).toBe(true);
    clearInterval(rounds);
  });

  test('what could not be read is read again', async () => {
    const { services } = await startServer();
    const published = new Published(services.database.db);
    let reads = 0;
    const read = async () => {
      reads += 1;
      if (reads === 1) throw new Error('The database is away.');
    };
    await expect(published.follow('catalogue', read)).rejects.toThrow('away');
    await published.read();
    await published.read();
    expect(reads).toBe(2);
  });
});
