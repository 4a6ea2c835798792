import { adminSection, statTile, tiles } from '#admin/kit/blocks';
import { formatBytes, formatDuration } from '#admin/kit/formats';
import { clockTime } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';
import type { LiveConnection, LiveRoom, LiveStats } from '#wire/admin/live';
import { liveStrip } from './liveStrip';
import { connectionsTable, type Part, queueTable, roomsTable } from './liveTables';

interface LiveActions {
  disconnect(connection: LiveConnection): void;
  close(room: LiveRoom): void;
}

type LiveParts = Readonly<Record<'connections' | 'queue' | 'rooms', Part>>;

/** `actions` are null for who may only look. */
export function liveView(stats: LiveStats, parts: LiveParts, actions: LiveActions | null): HTMLElement[] {
  const { live, server } = stats;
  const { now } = server;
  return [
    liveStrip(stats.config, now),
    adminSection('Live', presenceTiles(stats)),
    adminSection(
      'Matchmaking',
      matchmakingTiles(stats),
      queueTable(live?.queue ?? [], parts.queue),
      live?.matchmaking && rulesLine(live.matchmaking.config),
    ),
    adminSection(
      'Players online',
      connectionsTable(live?.connections ?? [], now, parts.connections, actions?.disconnect ?? null),
    ),
    adminSection('Rooms', roomsTable(live?.rooms ?? [], now, parts.rooms, actions?.close ?? null)),
    adminSection('Server', serverTiles(server)),
    adminSection('Database', databaseTiles(stats.db)),
  ];
}

const counted = (count: number, one: string, many = `${one}s`): string =>
  `${count} ${count === 1 ? one : many}`;

function presenceTiles({ live, presence }: LiveStats): HTMLElement {
  const { connections = [], rooms = [], queued = 0 } = live ?? {};
  const signedIn = connections.filter(({ player }) => player !== null).length;
  const playing = connections.filter(({ state }) => state === 'playing').length;
  const matches = rooms.filter(({ pairedAt, recorded }) => pairedAt !== null && !recorded).length;
  const waiting = rooms.filter(({ pairedAt }) => pairedAt === null).length;
  return tiles(
    openNowTile(presence),
    statTile('Players online', signedIn, counted(connections.length, 'connection'), 'admin-online'),
    statTile('Playing', playing, `${counted(matches, 'match', 'matches')} in progress`),
    statTile('Waiting for opponent', waiting, 'private rooms'),
    statTile('Searching', queued, 'quick match queue'),
  );
}

function openNowTile(presence: LiveStats['presence']): HTMLElement {
  const dot = makeElement('span', { class: presence ? 'ops-dot' : 'ops-dot off' });
  const label = makeElement('span', { class: 'adm-tile-label' }, dot, ' Game open now');
  const value = makeElement(
    'strong',
    { class: 'adm-tile-value', testid: 'admin-open-now-value' },
    presence?.open ?? '–',
  );
  const subLine = (text: string, testid?: string): HTMLElement =>
    makeElement('span', { class: 'adm-tile-sub', ...(testid && { testid }) }, text);
  const tile = makeElement(
    'div',
    {
      class: 'adm-tile',
      testid: 'admin-open-now',
      title: 'Peak resets at 00:00 UTC and when the server restarts.',
    },
    label,
    value,
  );
  if (!presence) {
    tile.append(subLine('Not reported by this server version.'));
    return tile;
  }
  const { inMatch, inMenus, signedIn, peakToday, peakAt } = presence;
  const at = peakAt === null ? '' : ` (at ${clockTime(peakAt)})`;
  tile.append(
    subLine(`${inMatch} in a match · ${inMenus} in menus · ${signedIn} signed in`),
    subLine(`Peak today ${peakToday}${at}`, 'admin-open-now-peak'),
  );
  return tile;
}

function matchmakingTiles({ live, db }: LiveStats): HTMLElement {
  const { estimateMs = null, recentWaitsMs = [] } = live?.matchmaking ?? {};
  const { avgWaitMs = null, avgRatingGap = null, matches = null } = db.matchmaking ?? {};
  const duration = (ms: number | null): string => (ms === null ? '–' : formatDuration(ms));
  return tiles(
    statTile('Searching now', live?.queued ?? 0, 'in the quick-match queue', 'admin-searching'),
    statTile('Estimated wait', duration(estimateMs), `median of the last ${recentWaitsMs.length} waits`),
    statTile('Average wait', duration(avgWaitMs), `last ${matches ?? 0} quick matches`),
    statTile('Average rating gap', avgRatingGap ?? '–', 'between paired players'),
  );
}

function rulesLine(config: NonNullable<LiveStats['live']>['matchmaking']['config']): HTMLElement {
  const { baseWindow, windowPerSecond, openAfterMs, offerComputerAfterMs } = config;
  return makeElement(
    'p',
    { class: 'adm-dim', testid: 'admin-mm-config' },
    `Rules: start at ±${baseWindow} rating, +${windowPerSecond} per second, same region first; `,
    `open to everyone after ${openAfterMs / 1000} s; computer offered after ${offerComputerAfterMs / 1000} s.`,
  );
}

function serverTiles(server: LiveStats['server']): HTMLElement {
  const [load1 = 0, load5 = 0, load15 = 0] = server.loadAvg;
  const { cpus, memTotalBytes, memFreeBytes, node } = server;
  const used = memTotalBytes - memFreeBytes;
  return tiles(
    statTile(
      'Backend uptime',
      formatDuration(server.processUptimeS * 1000),
      `host up ${formatDuration(server.hostUptimeS * 1000)}`,
    ),
    statTile(
      'CPU load',
      load1.toFixed(2),
      `5m ${load5.toFixed(2)} · 15m ${load15.toFixed(2)} · ${counted(cpus, 'core')}`,
    ),
    statTile(
      'Memory',
      `${Math.round((used / memTotalBytes) * 100)}%`,
      `${formatBytes(used)} of ${formatBytes(memTotalBytes)}`,
    ),
    statTile(
      'Backend memory',
      formatBytes(server.processRssBytes),
      `heap ${formatBytes(server.processHeapBytes)} · Node ${node}`,
    ),
  );
}

function databaseTiles(db: LiveStats['db']): HTMLElement {
  return tiles(
    statTile('Accounts', db.users, counted(db.activeSessions, 'signed-in session')),
    statTile('Online matches', db.onlineMatches, 'recorded'),
    statTile('Single-player games', db.singleMatches, 'recorded'),
    statTile('Database size', formatBytes(db.sizeBytes)),
  );
}
