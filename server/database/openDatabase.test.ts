import { sql } from 'kysely';
import { expect, test } from 'vitest';
import { onBothDatabases } from '../testServer';
import { holdAccounts } from './openDatabase';

onBothDatabases((startServer) => {
  test('what two players win from each other at the same time is all counted', async () => {
    const server = await startServer();
    const { database } = server.services;
    const [anna, bela] = [await server.signUp('Anna'), await server.signUp('Bela')];
    const play = (winner: string, loser: string) =>
      database.transaction(async (tx) => {
        const [won, lost] = await holdAccounts(tx, winner, loser);
        expect([won.id, lost.id]).toEqual([winner, loser]);
        await tx
          .updateTable('accounts')
          .set({ wins: won.wins + 1 })
          .where('id', '=', winner)
          .execute();
        await tx
          .updateTable('accounts')
          .set({ losses: lost.losses + 1 })
          .where('id', '=', loser)
          .execute();
      });
    await Promise.all(
      Array.from({ length: 40 }, (_, round) => (round % 2 ? play(anna.id, bela.id) : play(bela.id, anna.id))),
    );
    const counts = await database.db.selectFrom('accounts').select(['wins', 'losses']).execute();
    expect(counts).toEqual([
      { wins: 20, losses: 20 },
      { wins: 20, losses: 20 },
    ]);
  });

  test('a transaction that fails leaves nothing', async () => {
    const server = await startServer();
    const { database } = server.services;
    const anna = await server.signUp('Anna');
    const failing = database.transaction(async (tx) => {
      await tx.updateTable('accounts').set({ xp: 100 }).where('id', '=', anna.id).execute();
      throw new Error('half way');
    });
    await expect(failing).rejects.toThrow('half way');
    expect(await database.db.selectFrom('accounts').select('xp').execute()).toEqual([{ xp: 0 }]);
  });

  test('a restart of the database ends no process', async () => {
    const server = await startServer();
    const { database, settings } = server.services;
    if (!settings.database.startsWith('postgres')) return; // the file has no connections to lose
    await Promise.all(Array.from({ length: 4 }, () => sql`select pg_sleep(0.05)`.execute(database.db)));
    await sql`select pg_terminate_backend(pid) from pg_stat_activity
      where datname = current_database() and pid <> pg_backend_pid()`.execute(database.db);
    expect((await server.signUp('Anna')).user.username).toBe('Anna');
  });
});
