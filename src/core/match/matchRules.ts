/**
 * The vocabulary of a match on which both players and the server agree: scoring, kinds of match, rubbers, arcade
 * options. The parsers never throw; they return a fresh valid record or null.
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

/** Of two players who chose none. */
export const usualRubbers: readonly [RubberKind, RubberKind] = ['inverted', 'inverted'];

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
