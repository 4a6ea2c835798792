import type { LiveStats } from '#wire/admin/live';
import { maintenanceState } from '#wire/serviceNotices';
import { databaseSize } from '../database/databaseSize';
import type { Queries } from '../database/openDatabase';
import { matchTotals } from '../reports/dayFigures';
import type { Services } from '../services';
import type { Lobby } from '../signalling/Lobby';
import { type Desk, noSuch } from './Desk';
import { machine } from './machine';

/** What goes on now, and the two ways to step in. */
export function liveRoutes(desk: Desk, services: Services, lobby: Lobby): void {
  const { gameSettings, presence, published, settings } = services;

  desk.read('/stats', 'admin', async ({ db, now }): Promise<LiveStats> => {
    const { maintenance, ...inForce } = gameSettings.current;
    const flagsRevision = published.revisionOf('flags');
    return {
      server: machine(now),
      db: { ...(await countRecords(db, now)), sizeBytes: await databaseSize(db, settings.database) },
      presence: presence.count(),
      live: lobby.look(),
      config: {
        live: {
          ...inForce,
          maintenance: { ...maintenance, active: maintenanceState(maintenance, now).state === 'on' },
          flagsRevision,
        },
        flagsRevision,
      },
    };
  });

  const rules = { need: 'superadmin', reason: 'required', anyRank: true } as const;

  desk.change(
    'POST',
    '/live/disconnect',
    {
      ...rules,
      async about(_, __, fields) {
        const id = fields.text('id', 64);
        const connection = lobby.look().connections.find((each) => each.id === id);
        // One that hasn't said yet who it is ends by itself. It may be the operator's opponent, who comes back.
        if (!connection || connection.state === 'connecting') throw noSuch('connection');
        return accountsOf(connection.player);
      },
    },
    async ({ fields, players: [player] }) => {
      const id = fields.text('id', 64);
      return {
        answer: null,
        log: { action: 'room.disconnect', target: player?.id ?? id },
        after: () => lobby.disconnect(id),
      };
    },
  );

  desk.change(
    'POST',
    '/live/close-room',
    {
      ...rules,
      async about(_, __, fields) {
        const code = fields.text('code', 64);
        const room = lobby.look().rooms.find((each) => each.code === code);
        if (!room) throw noSuch('room');
        return accountsOf(...room.players);
      },
    },
    async ({ fields, players }) => {
      const code = fields.text('code', 64);
      return {
        answer: null,
        log: { action: 'room.close', target: code, before: { players: players.map(({ id }) => id) } },
        after: () => lobby.closeRoom(code),
      };
    },
  );
}

/** Guests have none. */
const accountsOf = (...players: readonly ({ id: string | null } | null)[]): string[] =>
  players.flatMap((player) => player?.id ?? []);

const matchesLookedAt = 100;

async function countRecords(db: Queries, now: number): Promise<Omit<LiveStats['db'], 'sizeBytes'>> {
  const { accounts, deleted, activeSessions } = await db
    .selectNoFrom((from) => [
      from.selectFrom('accounts').select(from.fn.countAll<number>().as('count')).as('accounts'),
      from
        .selectFrom('accounts')
        .where('deletedAt', 'is not', null)
        .select(from.fn.countAll<number>().as('count'))
        .as('deleted'),
      from.selectFrom('sessions').select(from.fn.countAll<number>().as('count')).as('activeSessions'),
    ])
    .executeTakeFirstOrThrow();
  const { online, friend, single } = await matchTotals(db, now);
  const latest = await db
    .selectFrom('matches')
    .where('mode', '=', 'online')
    .orderBy('createdAt', 'desc')
    .limit(matchesLookedAt)
    .select(['waitMs', 'ratingGap'])
    .execute();
  const searched = latest.filter(({ waitMs }) => waitMs !== null); // a rematch waited for nobody
  return {
    users: (accounts ?? 0) - (deleted ?? 0),
    activeSessions: activeSessions ?? 0,
    onlineMatches: online + friend,
    singleMatches: single,
    matchmaking: {
      avgWaitMs: average(searched.map(({ waitMs }) => waitMs)),
      matches: searched.length,
      avgRatingGap: average(searched.map(({ ratingGap }) => ratingGap)),
    },
  };
}

function average(values: readonly (number | null)[]): number | null {
  const known = values.filter((value) => value !== null);
  return known.length > 0 ? Math.round(known.reduce((sum, value) => sum + value, 0) / known.length) : null;
}
