import type { Services } from '../services';
import type { RoomStore } from './onlineServices';

/** The rooms in the server's database. */
export function keptRooms({ database, world }: Services): RoomStore {
  return {
    async readAll() {
      const rows = await database.db.selectFrom('rooms').select('room').execute();
      return rows.map(({ room }) => room);
    },
    async write(rooms) {
      await database.transaction(async (tx) => {
        for (const [code, room] of rooms) {
          if (room === null) {
            await tx.deleteFrom('rooms').where('code', '=', code).execute();
            continue;
          }
          const kept = { room, updatedAt: world.now() };
          await tx
            .insertInto('rooms')
            .values({ code, ...kept })
            .onConflict((conflict) => conflict.column('code').doUpdateSet(kept))
            .execute();
        }
      });
    },
  };
}
