/**
 * Who is connected, who searches, and the rooms. All ages are measured from the server's own time.
 *
 * On a busy evening there are thousands of them, and all at once would hold the page up for seconds. So each table is
 * drawn as far as the operator wants it.
 */

import { countryFlagIcon, dataTable, inOneLine, type Row, smallButton, statusBadge } from '#admin/kit/blocks';
import { describeUserAgent, formatDuration } from '#admin/kit/formats';
import { playerLink } from '#admin/kit/playerLink';
import { type Child, makeElement } from '#elements/makeElement';
import { ratingRank } from '#elements/ratingRanks';
import type { ConnectionState, LiveConnection, LiveRoom, LiveSeat, QueueEntry } from '#wire/admin/live';

type Level = 'good' | 'ok' | 'bad';
type Act<Target> = ((target: Target) => void) | null; // null: this operator may only look

/** How far a table is drawn. */
export interface Part {
  readonly rows: number;
  readonly showMore: () => void;
}

const none = '—';

/** In the order of the table. */
const stateNames: Readonly<Record<ConnectionState, string>> = {
  playing: 'Playing',
  waiting: 'Waiting',
  queued: 'Searching',
  lobby: 'In lobby',
  connecting: 'Connecting',
};
const states = Object.keys(stateNames);

const routeNames: Readonly<Record<string, readonly [string, Level]>> = {
  relay: ['Relay (TURN)', 'ok'],
  host: ['Direct (LAN)', 'good'],
  srflx: ['Direct', 'good'],
  prflx: ['Direct', 'good'],
};

const cell = (...children: readonly Child[]): HTMLElement => makeElement('span', {}, ...children);
const dim = (text: string): HTMLElement => makeElement('span', { class: 'adm-dim' }, text);
const empty = (testid: string, text: string): HTMLElement =>
  makeElement('p', { class: 'adm-dim', testid }, text);
const levelled = (text: string, level: Level): HTMLElement =>
  makeElement('span', { class: `ops-${level}` }, text);

function liveTable<Item>(
  testid: string,
  columns: readonly string[],
  items: readonly Item[],
  { rows, showMore }: Part,
  rowOf: (item: Item, index: number) => Row,
): HTMLElement {
  const table = dataTable(testid, inOneLine(...columns), items.slice(0, rows).map(rowOf));
  const left = items.length - rows;
  const more =
    left > 0 && smallButton(`and ${left.toLocaleString('en-US')} more`, `${testid}-more`, showMore);
  return makeElement('div', { class: 'adm-stack' }, table, more && makeElement('div', {}, more));
}

const ratingText = (rating: number): string => `★ ${rating} ${ratingRank(rating)}`;

const flagAndName = ({ country, id, name }: LiveSeat): Child[] => [
  countryFlagIcon(country),
  ' ',
  id ? playerLink(id, name) : name,
];

export function connectionsTable(
  connections: readonly LiveConnection[],
  now: number,
  part: Part,
  disconnect: Act<LiveConnection>,
): HTMLElement {
  if (connections.length === 0) return empty('admin-players', 'Nobody is connected right now.');
  const sorted = connections.toSorted(
    (one, other) =>
      states.indexOf(one.state) - states.indexOf(other.state) || one.connectedAt - other.connectedAt,
  );
  const columns = ['Player', 'Status', 'Match', 'Live score', 'P2P route', 'P2P ping', 'Server ping'];
  const more = ['IP', 'Browser', 'Online for', ...(disconnect ? [''] : [])];
  return liveTable('admin-players', [...columns, ...more], sorted, part, (connection) => {
    const { id, player, state, report, serverRttMs, ip, userAgent, connectedAt } = connection;
    const browser = makeElement('span', { title: userAgent }, describeUserAgent(userAgent));
    return {
      id,
      cells: [
        player
          ? cell(
              countryFlagIcon(player.country),
              ' ',
              playerLink(player.id, bold(player.name)),
              ' ',
              dim(ratingText(player.rating)),
            )
          : dim('Not signed in'),
        makeElement('span', { class: `adm-badge ops-state-${state}` }, stateNames[state]),
        matchCell(connection),
        scoreCell(connection, now),
        routeLabel(report?.route ?? null),
        pingBadge(report?.rttMs ?? null),
        pingBadge(serverRttMs),
        makeElement('code', {}, ip),
        browser,
        formatDuration(now - connectedAt),
        ...(disconnect
          ? [
              state !== 'connecting' &&
                smallButton('Disconnect', 'admin-live-disconnect', () => disconnect(connection)),
            ]
          : []),
      ],
    };
  });
}

const bold = (text: string): HTMLElement => makeElement('b', {}, text);

function matchCell({ opponent, room }: LiveConnection): Child {
  if (!opponent) return room ?? none;
  return cell(
    'vs ',
    ...flagAndName(opponent),
    !opponent.connected && makeElement('span', { class: 'ops-away' }, ' (disconnected)'),
  );
}

function scoreCell({ report, side }: LiveConnection, now: number): Child {
  if (!report || side === null) return none;
  const { score, phase, at } = report;
  const points = `${score[side]} – ${score[side === 0 ? 1 : 0]}`;
  return cell(bold(points), dim(` ${phase} · ${formatDuration(now - at)} ago`));
}

function routeLabel(route: string | null): Child {
  const known = route === null ? undefined : routeNames[route];
  return known ? levelled(...known) : none;
}

function pingBadge(rttMs: number | null): Child {
  if (rttMs === null) return none;
  return levelled(`${Math.round(rttMs)} ms`, rttMs < 80 ? 'good' : rttMs < 160 ? 'ok' : 'bad');
}

export function queueTable(queue: readonly QueueEntry[], part: Part): HTMLElement {
  if (queue.length === 0) return empty('admin-queue', 'Nobody is searching right now.');
  const sorted = queue.toSorted((one, other) => other.waitedMs - one.waitedMs);
  const columns = ['Player', 'Rating', 'Region', 'Searching for', 'Accepts'];
  return liveTable('admin-queue', columns, sorted, part, (entry, index) => {
    const { name, country, rating, region, waitedMs, open, window } = entry;
    const within = window === null ? '–' : Math.floor(window);
    return {
      id: `${name} ${index}`,
      cells: [
        cell(countryFlagIcon(country), ' ', bold(name)),
        ratingText(rating),
        region ?? dim('unknown'),
        formatDuration(waitedMs),
        statusBadge(open ? 'anyone, anywhere' : `±${within} rating, same region`),
      ],
    };
  });
}

export function roomsTable(
  rooms: readonly LiveRoom[],
  now: number,
  part: Part,
  close: Act<LiveRoom>,
): HTMLElement {
  if (rooms.length === 0) return empty('admin-rooms', 'No open rooms.');
  const columns = ['Code', 'Players', 'State', 'Open for', ...(close ? [''] : [])];
  return liveTable('admin-rooms', columns, rooms, part, (room) => ({
    id: room.code,
    cells: [
      makeElement('code', {}, room.code),
      playersCell(room),
      roomState(room, now),
      formatDuration(now - room.createdAt),
      ...(close ? [smallButton('Close room', 'admin-live-close', () => close(room))] : []),
    ],
  }));
}

function playersCell({ players }: LiveRoom): HTMLElement {
  const present = players.filter((player) => player !== null);
  return cell(
    ...present.flatMap((player, index) => [
      index > 0 && ' · ',
      ...flagAndName(player),
      !player.connected && makeElement('span', { class: 'ops-away' }, ' (away)'),
    ]),
  );
}

function roomState({ recorded, pairedAt, resultsReported }: LiveRoom, now: number): string {
  if (recorded) return 'Result recorded';
  if (pairedAt === null) return 'Waiting for opponent';
  const reported = resultsReported.filter(Boolean).length;
  return reported > 0
    ? `Finishing (${reported}/2 reported)`
    : `In match for ${formatDuration(now - pairedAt)}`;
}
