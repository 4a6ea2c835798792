/**
 * The numbers that make a computer opponent, its four levels, and the steps that turn a level into the
 * profile a `BotPlayer` plays with. Metres, seconds, m/s, rad/s; chances are 0 to 1 per decision.
 */
import { spinResponseLevels } from '#core/physics/physicsConfig';
import type { ShapeTrait } from '#core/tour/tourTypes';

export const aiLevels = ['easy', 'medium', 'hard', 'pro'] as const;
export type AiLevel = (typeof aiLevels)[number];

export type AiStyle = 'balanced' | 'defensive' | 'aggressive' | 'spin';

export type AimPattern = 'safe' | 'depth' | 'open';

/** How far the opponent's hand and eye stray under a measured engine. */
export interface AiNoise {
  observeVel: number; // spread of the observed incoming velocity, m/s
  observeSpin: number; // spread of the observed incoming spin, rad/s
  angle: number; // spread of the racket's lateral and lift angles, rad
  push: number; // spread of the push, m/s
  brush: number; // spread of the brush and the sweep, m/s
  spinWeight?: number;
  spinShare?: number;
}

/** What a level, a style or a trait may change. */
export interface AiNumbers {
  reactionDelay: number; // from the moment a ball is known to come until the shot is planned
  positionError: number; // spread of the planned contact point
  moveSpeed: number; // top speed of the body
  minShotSpeed: number;
  maxShotSpeed: number;
  aimError: number; // spread of the aim point
  aimWidth: number; // share of the usable half-width that is aimed at
  spin: number; // base spin of rally shots and serves
  serveDelay: number; // wait in place before the toss
  errorRate: number; // chance of a planned miss
  pressureError: number; // extra chance of a miss per unit of pressure
  misread: number; // chance of misjudging the incoming spin
  disguiseMisread: number; // chance of taking a float for real backspin
  cork: number; // corkscrew spin of cork shots and serves
  corkServe: number;
  corkShot: number; // `spin` style only
  float: number; // chance that a chop is played as a float
  ghostServe: number; // chance that a short serve is a ghost serve
  smash: number; // chance to smash a high ball
  lob: number; // chance to lob a fast ball
  flick: number; // on a short ball
  push: number; // on a short ball, counted after the flick
  shortPush: number; // chance that a push is a short one
  dropShot: number; // against an opponent who stands deep
  highToss: number;
  tossHeight: number; // height of a high toss, 0 to 1
  rubberSense: number; // how far it adapts to a passive rubber on the other side
  placement?: AimPattern;
  serveShort?: number; // chance of a short serve
}

export interface AiProfile extends AiNumbers {
  style: AiStyle;
  signature?: ShapeTrait; // the shot it is known for, and finds more chances for than others do
  noise?: AiNoise;
  measuredArcade?: Partial<AiNumbers>; // replaces the numbers above under the `measured` engine
}

export const aiNoisePresets: Readonly<Record<AiLevel, Readonly<AiNoise>>> = {
  easy: {
    observeVel: 0.4,
    observeSpin: 45,
    angle: 0.045,
    push: 0.13,
    brush: 0.9,
    spinWeight: 3,
    spinShare: 0.6,
  },
  medium: {
    observeVel: 0.3,
    observeSpin: 36,
    angle: 0.035,
    push: 0.1,
    brush: 0.7,
    spinWeight: 2,
    spinShare: 0.9,
  },
  hard: {
    observeVel: 0.2,
    observeSpin: 28,
    angle: 0.03,
    push: 0.07,
    brush: 0.5,
    spinWeight: 2,
    spinShare: 0.9,
  },
  pro: { observeVel: 0.18, observeSpin: 20, angle: 0.02, push: 0.06, brush: 0.35 },
};

const aiArcadePresets: Readonly<Record<AiLevel, Readonly<Partial<AiNumbers>>>> = {
  easy: {
    reactionDelay: 0.315,
    positionError: 0.084,
    moveSpeed: 2.28,
    minShotSpeed: 3.8,
    maxShotSpeed: 4.56,
    spin: 28.5,
    aimWidth: 0.6,
    errorRate: 0.063,
    pressureError: 0.168,
    misread: 0.21,
    placement: 'safe',
    serveShort: 0.1,
  },
  medium: {
    reactionDelay: 0.231,
    positionError: 0.053,
    moveSpeed: 2.85,
    minShotSpeed: 4.275,
    maxShotSpeed: 5.225,
    spin: 45.6,
    aimWidth: 0.55,
    errorRate: 0.0263,
    pressureError: 0.084,
    misread: 0.105,
    placement: 'safe',
    serveShort: 0.1,
  },
  hard: {
    reactionDelay: 0.179,
    positionError: 0.042,
    moveSpeed: 3.42,
    minShotSpeed: 4.94,
    maxShotSpeed: 6.175,
    spin: 85.5,
    aimWidth: 0.38,
    errorRate: 0.0105,
    pressureError: 0.042,
    misread: 0.053,
    placement: 'depth',
  },
  pro: {
    reactionDelay: 0.126,
    positionError: 0.032,
    moveSpeed: 4.275,
    minShotSpeed: 5.415,
    maxShotSpeed: 7.03,
    spin: 123.5,
    aimWidth: 0.28,
    errorRate: 0.0032,
    pressureError: 0.0126,
    misread: 0.021,
    placement: 'open',
    serveShort: 0.5,
  },
};

export const aiPresets: Readonly<Record<AiLevel, Readonly<AiProfile>>> = {
  easy: {
    reactionDelay: 0.28,
    positionError: 0.09,
    moveSpeed: 2.2,
    minShotSpeed: 4.2,
    maxShotSpeed: 5.2,
    aimError: 0.16,
    aimWidth: 0.35,
    spin: 50,
    style: 'balanced',
    serveDelay: 1.2,
    errorRate: 0.12,
    pressureError: 0.3,
    misread: 0.3,
    disguiseMisread: 0.75,
    cork: 70,
    corkServe: 0,
    corkShot: 0,
    float: 0,
    ghostServe: 0,
    smash: 0,
    lob: 0,
    flick: 0,
    push: 0,
    shortPush: 0,
    dropShot: 0,
    highToss: 0,
    tossHeight: 0,
    rubberSense: 0.2,
    noise: aiNoisePresets.easy,
    measuredArcade: aiArcadePresets.easy,
  },
  medium: {
    reactionDelay: 0.2,
    positionError: 0.06,
    moveSpeed: 3,
    minShotSpeed: 5,
    maxShotSpeed: 6.5,
    aimError: 0.11,
    aimWidth: 0.55,
    spin: 90,
    style: 'balanced',
    serveDelay: 1,
    errorRate: 0.07,
    pressureError: 0.22,
    misread: 0.15,
    disguiseMisread: 0.55,
    cork: 110,
    corkServe: 0.1,
    corkShot: 0,
    float: 0,
    ghostServe: 0,
    smash: 0,
    lob: 0,
    flick: 0.1,
    push: 0.3,
    shortPush: 0,
    dropShot: 0,
    highToss: 0,
    tossHeight: 0,
    rubberSense: 0.35,
    noise: aiNoisePresets.medium,
    measuredArcade: aiArcadePresets.medium,
  },
  hard: {
    reactionDelay: 0.14,
    positionError: 0.035,
    moveSpeed: 4,
    minShotSpeed: 5.8,
    maxShotSpeed: 7.6,
    aimError: 0.08,
    aimWidth: 0.75,
    spin: 140,
    style: 'balanced',
    serveDelay: 0.9,
    errorRate: 0.04,
    pressureError: 0.15,
    misread: 0.06,
    disguiseMisread: 0.35,
    cork: 150,
    corkServe: 0.2,
    corkShot: 0,
    float: 0.15,
    ghostServe: 0,
    smash: 0.6,
    lob: 0,
    flick: 0.3,
    push: 0.6,
    shortPush: 0.2,
    dropShot: 0.15,
    highToss: 0,
    tossHeight: 0,
    rubberSense: 0.5,
    noise: aiNoisePresets.hard,
    measuredArcade: aiArcadePresets.hard,
  },
  pro: {
    reactionDelay: 0.09,
    positionError: 0.02,
    moveSpeed: 5.5,
    minShotSpeed: 6.6,
    maxShotSpeed: 9,
    aimError: 0.05,
    aimWidth: 0.9,
    spin: 190,
    style: 'balanced',
    serveDelay: 0.8,
    errorRate: 0.02,
    pressureError: 0.1,
    misread: 0.02,
    disguiseMisread: 0.18,
    cork: 190,
    corkServe: 0.25,
    corkShot: 0,
    float: 0.2,
    ghostServe: 0.3,
    smash: 0.9,
    lob: 0,
    flick: 0.45,
    push: 0.6,
    shortPush: 0.35,
    dropShot: 0.25,
    highToss: 0.5,
    tossHeight: 0.85,
    rubberSense: 0.55,
    noise: aiNoisePresets.pro,
    measuredArcade: aiArcadePresets.pro,
  },
};

/** 0 for an opponent that reacts in 0.3 s or slower, 1 from 0.1 s on. */
export function footworkSkill(profile: Readonly<AiProfile>): number {
  return Math.min(1, Math.max(0, (0.3 - profile.reactionDelay) / 0.2));
}

const timeScaledFields = ['minShotSpeed', 'maxShotSpeed', 'spin', 'cork'] as const;

/** Brings the profile's speeds and spins into the game's time. */
export function scaleAiProfile(profile: Readonly<AiProfile>, factor: number): Readonly<AiProfile> {
  if (factor === 1) return profile;
  const scaled: AiProfile = { ...profile };
  scaleSpeeds(scaled, factor);
  if (profile.measuredArcade) {
    const measured = { ...profile.measuredArcade };
    scaleSpeeds(measured, factor);
    scaled.measuredArcade = measured;
  }
  return scaled;
}

function scaleSpeeds(block: Partial<AiNumbers>, factor: number): void {
  for (const field of timeScaledFields) {
    const value = block[field];
    if (value !== undefined) block[field] = value * factor;
  }
}

/** The profile as it plays under the `measured` engine. */
export function withMeasuredArcade(profile: Readonly<AiProfile>): Readonly<AiProfile> {
  return profile.measuredArcade ? { ...profile, ...profile.measuredArcade } : profile;
}

function styleChanges(p: Readonly<AiProfile>, style: AiStyle): Partial<AiProfile> {
  switch (style) {
    case 'defensive':
      return {
        moveSpeed: p.moveSpeed * 1.15,
        maxShotSpeed: p.maxShotSpeed * 0.8,
        minShotSpeed: p.minShotSpeed * 0.85,
        aimWidth: p.aimWidth * 0.7,
        aimError: p.aimError * 0.8,
        float: Math.min(0.4, p.float * 1.5),
        lob: 0.2,
        shortPush: Math.min(0.6, p.shortPush * 1.5),
        flick: p.flick * 0.5,
      };
    case 'aggressive':
      return {
        maxShotSpeed: p.maxShotSpeed * 1.15,
        minShotSpeed: p.minShotSpeed * 1.1,
        aimWidth: Math.min(1, p.aimWidth * 1.2),
        aimError: p.aimError * 1.2,
        flick: Math.min(0.8, p.flick * 1.5),
        smash: p.smash > 0 ? Math.min(1, p.smash + 0.1) : 0,
      };
    case 'spin':
      return {
        spin: p.spin * 1.8,
        maxShotSpeed: p.maxShotSpeed * 0.9,
        corkServe: Math.max(0.35, p.corkServe * 2),
        corkShot: 0.3,
        float: Math.min(0.4, p.float * 1.3),
      };
    case 'balanced':
      return {};
  }
}

export function applyAiStyle(profile: Readonly<AiProfile>, style: AiStyle): AiProfile {
  return { ...profile, ...styleChanges(profile, style), style };
}

/** The signature of an opponent known for its corkscrew serves; any other kind of serve changes nothing. */
export function corkscrewVariant(
  profile: Readonly<AiProfile>,
  serve: string | undefined,
): Readonly<AiProfile> {
  if (serve !== 'corkscrew') return profile;
  return { ...profile, corkServe: 0.65, cork: Math.max(profile.cork, 160) };
}

/** How strongly the incoming spin bends the player's returns against this level. */
export function spinResponseFor(level: AiLevel, practice: boolean): number {
  const gentle = practice || level === 'easy' || level === 'medium';
  return gentle ? spinResponseLevels.gentle : spinResponseLevels.full;
}
