/**
 * The vocabulary of a match on which both players and the server agree: scoring, kinds of match, rubbers, arcade
 * options, invite codes. The parsers never throw; they return a fresh valid record or null.
 */
import { isRecord } from '#core/maths/canonicalJson';

export interface MatchRules {
  readonly pointsToWin: number; // points that win a game
  readonly winBy: number; // lead a game must be won by
  readonly servesPerTurn: number; // serves in a row, until both sides are one point short of the game
  readonly gamesToWin: number;
  readonly stallTimeout: number; // seconds without activity after which a rally ends
  readonly allowVolleys: boolean; // may a side strike the ball before it bounced on its half?
}

export const defaultMatchRules: MatchRules = {
  pointsToWin: 11,
  winBy: 2,
  servesPerTurn: 2,
  gamesToWin: 1,
  stallTimeout: 6,
  allowVolleys: false,
};

export const arcadeTuning = {
  // Gains of the focus meter, as shares of a full one.
  meter: {
    perReturn: 0.02,
    perSpeed: 0.005, // per m/s of the incoming ball above fastFrom
    fastFrom: 6,
    perSpin: 0.01, // per 100 rad/s of the incoming ball
    perRally: 0.003, // per return beyond the second
    rallyMax: 0.015,
    perPoint: 0.05,
  },
  // The power shot. Speeds and spins are multiplied by the time scale.
  tornado: {
    speed: 9,
    corkscrew: 300,
    sidespin: 170,
    topspin: 40,
    depth: 0.8, // aim depth, as a share of the opponent's half
    maxAimX: 0.4,
  },
  wind: { speed: 2.6, minShare: 0.55 }, // m/s at most, and the least share of it
  bigBall: { radius: 0.022, mass: 0.0025 },
  slowMotion: { speed: 0.72 }, // time scale on top of the match's own
} as const;

export const matchKinds = ['ranked', 'friend', 'casual', 'guest'] as const;
export type MatchKind = (typeof matchKinds)[number];

export type SpinMode = 'gentle' | 'full';

export function spinModeForKind(kind: string): SpinMode {
  return kind === 'guest' || kind === 'casual' ? 'gentle' : 'full';
}

export const rubberKinds = ['inverted', 'shortPips', 'longPips', 'anti'] as const;
export type RubberKind = (typeof rubberKinds)[number];

export function parseRubber(value: unknown): RubberKind | null {
  return rubberKinds.find((kind) => kind === value) ?? null;
}

/** Options of an arcade match. A match that has none of them set is still an arcade match; a plain one has null. */
export interface ArcadeFlags {
  wind: boolean;
  bigBall: boolean;
  slowMo: boolean;
}

export function parseArcadeFlags(value: unknown): ArcadeFlags | null {
  if (!isRecord(value) || Object.keys(value).length !== 3) return null;
  const { wind, bigBall, slowMo } = value;
  if (typeof wind !== 'boolean' || typeof bigBall !== 'boolean' || typeof slowMo !== 'boolean') return null;
  return { wind, bigBall, slowMo };
}

/** Without the letters and digits that are easily mistaken for each other. */
export const inviteAlphabet = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';
export const inviteLength = 6;

export function isInviteCode(value: unknown): value is string {
  return (
    typeof value === 'string' &&
    value.length === inviteLength &&
    [...value].every((character) => inviteAlphabet.includes(character))
  );
}

/** Turns typed text toward an invite code; what comes out may still not be one. */
export function normalizeInviteCode(text: string): string {
  return text
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, inviteLength);
}

export const pausesPerSide = 2;

/** The pauses that side 0 and side 1 have left. */
export function parsePausesLeft(value: unknown): [number, number] {
  const entries: unknown[] = Array.isArray(value) ? value : [];
  return [pausesOf(entries[0]), pausesOf(entries[1])];
}

function pausesOf(entry: unknown): number {
  const valid = typeof entry === 'number' && Number.isInteger(entry) && entry >= 0 && entry <= pausesPerSide;
  return valid ? entry : pausesPerSide;
}

/** A message of the signalling socket; `t` names its type. */
export interface Envelope {
  t: string;
  [member: string]: unknown;
}

export function parseEnvelope(text: string): Envelope | null {
  let value: unknown;
  try {
    value = JSON.parse(text);
  } catch {
    return null;
  }
  return isEnvelope(value) ? value : null;
}

function isEnvelope(value: unknown): value is Envelope {
  return isRecord(value) && typeof value.t === 'string';
}

export const maxReportedHits = 100000; // hits of a match, as told to the server
export const idleRoomMs = 900000; // a room in which nobody plays closes
export const unjoinedRoomMs = 1800000; // a room that nobody joined closes
export const rematchOfferMs = 20000;
export const rejoinBaseMs = 15000; // how long a stored online match may be rejoined, before the app's grace
