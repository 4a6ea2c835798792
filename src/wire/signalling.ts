/**
 * What a player's page and the server say to each other over the signalling socket.
 *
 * JSON texts tagged by `t`. Each end reads what the other sent through one parser, which returns a valid record or
 * null and never throws. Scores, pauses and rubbers stand in the order of the sides: side 0 hosts the match.
 */

import type { LookRoll } from '#core/catalogue/lookTypes';
import { normalizeLookRoll } from '#core/catalogue/sharedLooks';
import { type ArcadeFlags, type MatchKind, matchKinds, parseArcadeFlags } from '#core/match/matchRules';
import type { MatchPhase } from '#core/match/matchState';
import { isRecord } from '#core/maths/canonicalJson';
import type { Side } from '#core/physics/physicsConfig';
import { type PlayerSummary, parsePlayerSummary, parseXpUpdate, type RatingUpdate } from './account';
import { isNumber, isText, listOf, numberOr, textOr } from './readFields';
import { type Envelope, maxReportedHits, parseEnvelope, parsePausesLeft } from './rooms';

/** Goes up with every change that an older page or server would misread. */
export const signallingVersion = 29;

export type PointsBySide = readonly [number, number];

/** How the two devices find each other. The server hands it on and makes nothing of it. */
export type PeerSignal =
  | { kind: 'offer' | 'answer'; sdp: string }
  | { kind: 'ice'; candidate: string; sdpMid: string | null; sdpMLineIndex: number | null }
  | { kind: 'restart' };

export const iceRoutes = ['host', 'srflx', 'prflx', 'relay'] as const;
export type IceRoute = (typeof iceRoutes)[number];

const reportPhases = ['connecting', 'serveReady', 'toss', 'rally', 'pointOver', 'matchOver'] as const;
type ReportPhase = MatchPhase | 'connecting'; // connecting: before the first frame

export interface MatchReport {
  score: PointsBySide;
  route: IceRoute | null;
  rttMs: number | null; // 0 to 10000
  phase: ReportPhase;
  hits?: number;
  toServe?: Side; // who holds the ball, while play waits for nothing else
  doubted?: number; // points of the host that this side had seen otherwise
}

export interface MatchResult extends Pick<MatchReport, 'doubted'> {
  winner: Side;
  score: PointsBySide;
  hits: number;
}

export type ClientMessage =
  | { t: 'hello'; v: number; token?: string; guest?: true; country?: string; unseen?: true }
  | { t: 'resume'; token: string; unseen?: true }
  | { t: 'seen'; seen: boolean } // whether the player looks at the page, each time that it changes
  | { t: 'quick'; region: string | null }
  | { t: 'create'; arcade?: ArcadeFlags }
  | { t: 'join'; code: string; token?: string } // of the seat that a guest had there
  | { t: 'rematch-join'; ticket: string }
  | { t: 'signal'; data: PeerSignal }
  | ({ t: 'report' } & MatchReport)
  | { t: 'pause'; tick: number }
  | { t: 'unpause' }
  | { t: 'leave'; unfit?: true } // the opponent's game runs other physics
  | { t: 'cancel' }
  | ({ t: 'result' } & MatchResult)
  | { t: 'rematch' };

/** As the browser's peer connection takes them. */
export interface IceServer {
  urls: string[];
  username?: string;
  credential?: string;
}

/** What was agreed about a match, as one of its players is told. */
export interface MatchTerms {
  you: PlayerSummary | null;
  kind: MatchKind | null;
  arcade: ArcadeFlags | null;
  roll: LookRoll;
  side: Side;
  pauses: [number, number]; // left
  physics: unknown; // for verifyMatchDescriptor
  physicsHash: string;
  opponent: PlayerSummary | null;
}

export interface QueueNews {
  waitedMs: number;
  open: boolean; // the search has widened to everyone
  offerComputer: boolean;
  online: number;
  searching: number;
  estimateMs: number | null;
  signedInSearching?: number; // told to guests
  calling?: true; // an opponent who looks elsewhere
}

/** Why a match ended without a winner. */
const cancelReasons = [
  'left', // a player, before the first serve
  'absent', // a player who was found in the search didn't come: it goes on
  'unlinked', // the two devices didn't reach each other
  'idle', // nobody had played for a while when somebody left
  'closed', // by an operator
] as const;
export type CancelReason = (typeof cancelReasons)[number];

const closeReasons = ['idle', 'left', 'unjoined'] as const;
export type RoomCloseReason = (typeof closeReasons)[number];

export interface PauseTerms {
  side: Side;
  left: [number, number];
  ms: number;
  tick: number;
}

/** What a player has told of the match, for a page that knows nothing of it. */
export interface PlayedSoFar {
  points: PointsBySide;
  hits: number;
}

export interface ResumedTerms extends MatchTerms {
  paused?: PauseTerms; // by a pause that is still on
  soFar?: PlayedSoFar; // once it has begun
}

/** Why a player lost who was connected. */
const forfeitReasons = [
  'removed', // by an operator
  'unserved', // was behind, and kept the opponent waiting until they left
] as const;
export type ForfeitReason = (typeof forfeitReasons)[number];

interface ForfeitNews {
  t: 'forfeit';
  winner: Side;
  played?: PointsBySide; // to its end, which this player has missed
  reason?: ForfeitReason;
}

export type ServerMessage =
  | { t: 'welcome'; iceServers: IceServer[]; you: PlayerSummary | null }
  | { t: 'queued' }
  | ({ t: 'queue' } & QueueNews)
  | { t: 'room'; code: string; token: string; side: Side; known?: true } // the friend has been here
  | ({ t: 'paired'; token: string; code: string } & MatchTerms & { opponent: PlayerSummary })
  | ({ t: 'resumed' } & ResumedTerms)
  | { t: 'call'; on: boolean } // somebody is here to play, once the player looks at the page
  | { t: 'signal'; data: PeerSignal }
  | { t: 'opponent-disconnected'; graceMs: number }
  | { t: 'opponent-reconnected' }
  | ForfeitNews
  | { t: 'opponent-left'; aborted: false }
  | { t: 'opponent-left'; aborted: true; why: CancelReason }
  | ({ t: 'recorded'; forfeit: boolean } & RatingUpdate)
  | ({ t: 'paused' } & PauseTerms)
  | { t: 'pause-ended' }
  | { t: 'leaving'; free: boolean } // from now on it costs nothing, or the match again
  | { t: 'error'; code: string; message: string }
  | { t: 'rematch-offer' }
  | { t: 'rematch-ready'; ticket: string }
  | { t: 'rematch-expired' }
  | { t: 'room-closed'; reason: RoomCloseReason };

type Parse<Message> = (message: Envelope) => Message | null;
type ParserFor<Message extends { t: string }> = {
  [T in Message['t']]: Parse<Extract<Message, { t: T }>>;
};

const longestSecret = 512;
const longestSdp = 16_000;
const longestCandidate = 1000;
const mostPoints = 9999; // a game goes on until one side leads by two

const isSide = (value: unknown): value is Side => value === 0 || value === 1;
const isSecret = (value: unknown): value is string => isText(value) && value.length <= longestSecret;
const isCount = (value: unknown, most: number): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= most;

function parsePoints(value: unknown): PointsBySide | null {
  const [near, far, ...more] = listOf(value);
  return isCount(near, mostPoints) && isCount(far, mostPoints) && more.length === 0 ? [near, far] : null;
}

function parsePeerSignal(value: unknown): PeerSignal | null {
  if (!isRecord(value)) return null;
  const { kind, sdp, candidate, sdpMid, sdpMLineIndex } = value;
  if (kind === 'restart') return { kind };
  if (kind === 'offer' || kind === 'answer') {
    return isText(sdp) && sdp.length <= longestSdp ? { kind, sdp } : null;
  }
  if (kind !== 'ice' || !isText(candidate) || candidate.length > longestCandidate) return null;
  return {
    kind,
    candidate,
    sdpMid: isText(sdpMid) && sdpMid.length <= 32 ? sdpMid : null,
    sdpMLineIndex: isCount(sdpMLineIndex, 99) ? sdpMLineIndex : null,
  };
}

const fromClient: ParserFor<ClientMessage> = {
  // Only the version decides whether the rest can be read, so a page of another version is told so.
  hello: ({ v, token, guest, country, unseen }) => {
    if (!isNumber(v)) return null;
    return {
      t: 'hello',
      v,
      ...(isSecret(token) && { token }),
      ...(guest === true && { guest }),
      ...(isText(country) && /^[A-Z]{2}$/.test(country) && { country }),
      ...(unseen === true && { unseen }),
    };
  },
  resume: ({ token, unseen }) =>
    isSecret(token) ? { t: 'resume', token, ...(unseen === true && { unseen }) } : null,
  seen: ({ seen }) => ({ t: 'seen', seen: seen !== false }),
  quick: ({ region }) => ({
    t: 'quick',
    region: isText(region) && /^[A-Za-z]{2,12}$/.test(region) ? region : null,
  }),
  create({ arcade }) {
    if (arcade === undefined || arcade === null) return { t: 'create' };
    const flags = parseArcadeFlags(arcade);
    return flags && { t: 'create', arcade: flags };
  },
  join: ({ code, token }) =>
    isText(code) && code.length <= 16 ? { t: 'join', code, ...(isSecret(token) && { token }) } : null,
  'rematch-join': ({ ticket }) => (isSecret(ticket) ? { t: 'rematch-join', ticket } : null),
  signal: parseSignal,
  report({ score, route, rttMs, phase, hits, toServe, doubted }) {
    const points = parsePoints(score);
    const known = reportPhases.find((name) => name === phase);
    if (!points || !known) return null;
    return {
      t: 'report',
      score: points,
      route: iceRoutes.find((name) => name === route) ?? null,
      rttMs: isNumber(rttMs) && rttMs >= 0 ? Math.min(rttMs, 10_000) : null,
      phase: known,
      ...(isCount(hits, maxReportedHits) && { hits }),
      ...(isSide(toServe) && { toServe }),
      ...(isCount(doubted, mostPoints) && { doubted }),
    };
  },
  pause: ({ tick }) => (isCount(tick, Number.MAX_SAFE_INTEGER) ? { t: 'pause', tick } : null),
  unpause: () => ({ t: 'unpause' }),
  leave: ({ unfit }) => ({ t: 'leave', ...(unfit === true && { unfit }) }),
  cancel: () => ({ t: 'cancel' }),
  result({ winner, score, hits, doubted }) {
    const points = parsePoints(score);
    if (!isSide(winner) || !points || !isCount(hits, maxReportedHits)) return null;
    return { t: 'result', winner, score: points, hits, ...(isCount(doubted, mostPoints) && { doubted }) };
  },
  rematch: () => ({ t: 'rematch' }),
};

const fromServer: ParserFor<ServerMessage> = {
  welcome: ({ iceServers, you }) => ({
    t: 'welcome',
    iceServers: listOf(iceServers)
      .map(parseIceServer)
      .filter((server) => server !== null),
    you: parsePlayerSummary(you),
  }),
  queued: () => ({ t: 'queued' }),
  queue({ waitedMs, open, offerComputer, online, searching, estimateMs, signedInSearching, calling }) {
    if (!isNumber(waitedMs)) return null;
    return {
      t: 'queue',
      waitedMs,
      open: open === true,
      offerComputer: offerComputer === true,
      online: numberOr(0, online),
      searching: numberOr(0, searching),
      estimateMs: numberOr(null, estimateMs),
      ...(isNumber(signedInSearching) && { signedInSearching }),
      ...(calling === true && { calling }),
    };
  },
  room: ({ code, token, side, known }) =>
    isText(code) && isText(token) && isSide(side)
      ? { t: 'room', code, token, side, ...(known === true && { known }) }
      : null,
  paired(message) {
    const terms = parseTerms(message);
    const { token, code } = message;
    if (!terms?.opponent || !isText(token) || !isText(code)) return null;
    return { t: 'paired', token, code, ...terms, opponent: terms.opponent };
  },
  resumed(message) {
    const terms = parseTerms(message);
    const paused = isRecord(message.paused) ? parsePause(message.paused) : null;
    const soFar = isRecord(message.soFar) ? parseSoFar(message.soFar) : null;
    return terms && { t: 'resumed', ...terms, ...(paused && { paused }), ...(soFar && { soFar }) };
  },
  call: ({ on }) => ({ t: 'call', on: on === true }),
  signal: parseSignal,
  'opponent-disconnected': ({ graceMs }) =>
    isNumber(graceMs) ? { t: 'opponent-disconnected', graceMs } : null,
  'opponent-reconnected': () => ({ t: 'opponent-reconnected' }),
  forfeit({ winner, played, reason }) {
    const points = parsePoints(played);
    const known = forfeitReasons.find((name) => name === reason);
    if (!isSide(winner)) return null;
    return {
      t: 'forfeit',
      winner,
      ...(points && { played: points }),
      ...(known && { reason: known }),
    };
  },
  'opponent-left'({ aborted, why }) {
    if (aborted !== true) return { t: 'opponent-left', aborted: false };
    return { t: 'opponent-left', aborted, why: cancelReasons.find((reason) => reason === why) ?? 'left' };
  },
  recorded({ rating, delta, forfeit, xp, ranked }) {
    if (!isNumber(rating) || !isNumber(delta)) return null;
    return {
      t: 'recorded',
      rating,
      delta,
      forfeit: forfeit === true,
      xp: parseXpUpdate(xp),
      ranked: ranked !== false,
    };
  },
  paused(message) {
    const pause = parsePause(message);
    return pause && { t: 'paused', ...pause };
  },
  'pause-ended': () => ({ t: 'pause-ended' }),
  leaving: ({ free }) => ({ t: 'leaving', free: free === true }),
  error: ({ code, message }) => ({ t: 'error', code: textOr('', code), message: textOr('', message) }),
  'rematch-offer': () => ({ t: 'rematch-offer' }),
  'rematch-ready': ({ ticket }) => (isText(ticket) ? { t: 'rematch-ready', ticket } : null),
  'rematch-expired': () => ({ t: 'rematch-expired' }),
  'room-closed': ({ reason }) => {
    const known = closeReasons.find((name) => name === reason);
    return known ? { t: 'room-closed', reason: known } : null;
  },
};

function parseSignal({ data }: Envelope): { t: 'signal'; data: PeerSignal } | null {
  const signal = parsePeerSignal(data);
  return signal && { t: 'signal', data: signal };
}

function parsePause({ side, left, ms, tick }: Record<string, unknown>): PauseTerms | null {
  if (!isSide(side) || !isNumber(ms) || !isNumber(tick)) return null;
  return { side, left: parsePausesLeft(left), ms, tick };
}

function parseSoFar({ points, hits }: Record<string, unknown>): PlayedSoFar | null {
  const played = parsePoints(points);
  return played && isCount(hits, maxReportedHits) ? { points: played, hits } : null;
}

function parseTerms(message: Envelope): MatchTerms | null {
  if (!isSide(message.side)) return null;
  return {
    you: parsePlayerSummary(message.you),
    kind: matchKinds.find((kind) => kind === message.kind) ?? null,
    arcade: parseArcadeFlags(message.arcade),
    roll: normalizeLookRoll(message.roll),
    side: message.side,
    pauses: parsePausesLeft(message.pauses),
    physics: message.physics,
    physicsHash: textOr('', message.physicsHash),
    opponent: parsePlayerSummary(message.opponent),
  };
}

/** One bad record would make the browser refuse the whole list. */
function parseIceServer(value: unknown): IceServer | null {
  if (!isRecord(value)) return null;
  const { username, credential } = value;
  const urls = (isText(value.urls) ? [value.urls] : listOf(value.urls)).filter(isText);
  if (urls.length === 0 || !urls.every((url) => /^(?:stun|turn)s?:./.test(url))) return null;
  if (isText(username) && isText(credential)) return { urls, username, credential };
  return urls.some((url) => url.startsWith('turn')) ? null : { urls };
}

const clientParsers = new Map<string, Parse<ClientMessage>>(Object.entries(fromClient));
const serverParsers = new Map<string, Parse<ServerMessage>>(Object.entries(fromServer));

function parseWith<Message>(parsers: ReadonlyMap<string, Parse<Message>>, text: string): Message | null {
  const message = parseEnvelope(text);
  return (message && parsers.get(message.t)?.(message)) ?? null;
}

export const parseClientMessage = (text: string): ClientMessage | null => parseWith(clientParsers, text);
export const parseServerMessage = (text: string): ServerMessage | null => parseWith(serverParsers, text);
