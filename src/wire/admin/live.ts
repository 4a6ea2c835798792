/** The service as it is now. Times are ms since the epoch, by the server's clock. */

import type { GameConfig } from '#wire/gameSettings';

export type ConnectionState = 'connecting' | 'lobby' | 'queued' | 'waiting' | 'playing';

export interface LiveReport {
  score: readonly [number, number]; // by side
  route: string | null; // "host", "srflx", "prflx", "relay"
  rttMs: number | null;
  phase: string;
  at: number;
}

export interface LiveConnection {
  id: string;
  state: ConnectionState;
  connectedAt: number;
  player: { id: string; name: string; country: string; rating: number } | null; // null: a guest
  side: 0 | 1 | null;
  report: LiveReport | null; // the last one of the player's game
  opponent: LiveSeat | null;
  room: string | null;
  serverRttMs: number | null;
  ip: string;
  userAgent: string;
}

export interface LiveRoom {
  code: string;
  players: readonly [LiveSeat | null, LiveSeat | null];
  resultsReported: readonly [boolean, boolean];
  recorded: boolean; // nothing more will be written
  pairedAt: number | null; // null until both players were in
  createdAt: number;
}

export interface LiveSeat {
  id: string | null; // null: a guest
  name: string;
  country: string;
  connected: boolean;
}

export interface QueueEntry {
  name: string;
  country: string;
  rating: number;
  region: string | null;
  waitedMs: number;
  open: boolean; // accepts anybody
  window: number | null; // of ratings; null once it is endless
}

/** Online play, as the lobby sees it. */
export interface LiveView {
  connections: LiveConnection[];
  rooms: LiveRoom[];
  queued: number;
  queue: QueueEntry[];
  matchmaking: {
    estimateMs: number | null;
    recentWaitsMs: number[];
    config: Pick<
      GameConfig['matchmaking'],
      'baseWindow' | 'windowPerSecond' | 'openAfterMs' | 'offerComputerAfterMs'
    >;
  };
}

/** How many pages have the game open, wherever they are in it. */
export interface OpenPages {
  open: number;
  inMatch: number;
  inMenus: number;
  signedIn: number;
  peakToday: number;
  peakAt: number | null; // null: nobody was here yet
}

export interface LiveStats {
  server: {
    now: number;
    version?: string;
    loadAvg: number[];
    cpus: number;
    memTotalBytes: number;
    memFreeBytes: number;
    processUptimeS: number;
    hostUptimeS: number;
    processRssBytes: number;
    processHeapBytes: number;
    node: string;
  };
  db: {
    users: number;
    activeSessions: number;
    onlineMatches: number;
    singleMatches: number;
    sizeBytes: number;
    matchmaking?: { avgWaitMs: number | null; matches: number | null; avgRatingGap: number | null };
  };
  presence?: OpenPages;
  live?: LiveView;
  config: {
    live?: GameConfig & {
      maintenance: GameConfig['maintenance'] & { active?: boolean };
      flagsRevision?: number | null;
    };
    flagsRevision?: number | null;
  };
}
