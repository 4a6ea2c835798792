/** Who is online and where, as operators see it. */

import type { ConnectionState, LiveConnection, LiveRoom, LiveView } from '#wire/admin/live';
import type { GameConfig } from '#wire/gameSettings';
import type { Line } from './Line';
import type { MatchQueue } from './MatchQueue';
import { MatchRoom } from './MatchRoom';
import type { Place, Rooms } from './Rooms';
import { liveSeat, type Room } from './seats';

export function liveView(
  lines: readonly Line[],
  rooms: Rooms,
  ranked: MatchQueue,
  guests: MatchQueue,
  { baseWindow, windowPerSecond, openAfterMs, offerComputerAfterMs }: GameConfig['matchmaking'],
): LiveView {
  const queue = [...ranked.entries(), ...guests.entries()];
  return {
    connections: lines.map((line) =>
      liveConnection(line, rooms.placeOf(line), ranked.has(line) || guests.has(line)),
    ),
    rooms: rooms.all
      .filter((room) => !isCancelled(room))
      .map((room) => room.look())
      .filter(isInUse),
    queued: queue.length,
    queue,
    matchmaking: {
      estimateMs: ranked.estimateMs,
      recentWaitsMs: ranked.recentWaitsMs,
      config: { baseWindow, windowPerSecond, openAfterMs, offerComputerAfterMs },
    },
  };
}

/** Matches that are over wait a while for whoever comes back late. Nobody needs to see them. */
const isInUse = ({ recorded, players }: LiveRoom): boolean =>
  !recorded || players.some((player) => player?.connected);
const isCancelled = (room: Room): boolean => room instanceof MatchRoom && room.isCancelled;

function liveConnection(line: Line, place: Place, isSearching: boolean): LiveConnection {
  const { caller, player, rttMs } = line;
  const match = place?.room instanceof MatchRoom && !place.room.isOver ? place.room : null;
  const opponent = place?.room.seats.find((seat) => seat !== place.seat);
  return {
    id: caller.id,
    state: player ? stateIn(place, isSearching) : 'connecting',
    connectedAt: caller.since,
    player: player && !player.guest ? nameCard(player) : null,
    side: place?.seat.side ?? null,
    report: (place && match?.reportOf(place.seat)) ?? null,
    opponent: opponent ? liveSeat(opponent) : null,
    room: place?.room.code ?? null,
    serverRttMs: rttMs,
    ip: caller.address,
    userAgent: caller.userAgent,
  };
}

function stateIn(place: Place, isSearching: boolean): ConnectionState {
  if (isSearching) return 'queued';
  if (!place) return 'lobby';
  if (!(place.room instanceof MatchRoom)) return 'waiting';
  return place.room.isOver ? 'lobby' : 'playing';
}

const nameCard = ({ id, name, country, rating }: NonNullable<LiveConnection['player']>) => ({
  id,
  name,
  country,
  rating,
});
