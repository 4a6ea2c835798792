/**
 * The numbers a simulation runs with, and the frame they are in.
 *
 * y points up from the floor, x runs across the table and z along it; the net stands at z = 0. Side 0 stands at +z
 * and plays toward -z. Magnus lift points along spin × velocity.
 *
 * Matches run a little slower than life. That is done to the numbers, not to the clock: speeds and spins shrink by
 * the time scale, gravity by its square, and the tick stays the same. Configs are never edited; variants are new ones.
 */
import { type MatchKind, type RubberKind, spinModeForKind } from '#core/match/matchRules';
import { scale, type Vec3 } from '#core/maths/vec3';
import { type MeasuredTuning, measuredTuning } from './measuredTuning';
import { physicsValues } from './physicsValues';

export type Side = 0 | 1;

export interface BallState {
  pos: Vec3; // centre
  vel: Vec3;
  spin: Vec3; // angular velocity
}

export interface RacketPose {
  pos: Vec3; // blade centre
  vel: Vec3;
  normal: Vec3; // of the hitting face, unit length
  curl?: number; // wrist curl, which makes corkscrew spin
}

type Values = typeof physicsValues;

interface BallConfig extends Readonly<Values['ball']> {
  readonly wind?: Readonly<Vec3>; // velocity of the air, in arcade matches
}

interface RacketConfig extends Readonly<Values['racket']> {
  readonly brushKnee?: number; // brush speed above which spin grows faster
  readonly brushTopGain?: number; // how much faster
}

/** The optional members are those of the measured engine; the stroke assist tests for their presence. */
interface AssistConfig extends Readonly<Values['assist']> {
  readonly honest?: MeasuredTuning['honest'];
  readonly drive?: MeasuredTuning['drive'];
  readonly wild?: { readonly wide: number; readonly swing: number; readonly lane: number };
  readonly steer?: number;
  readonly chop?: number;
}

export interface PhysicsConfig {
  readonly tickRate: number;
  readonly gravity: number;
  readonly table: Readonly<Values['table']>;
  readonly net: Readonly<Values['net']>;
  readonly ball: BallConfig;
  readonly racket: RacketConfig;
  readonly assist: AssistConfig;
  readonly shapes: Readonly<Values['shapes']>;
  readonly serve: Readonly<Values['serve']>;
}

export const basePhysicsConfig: PhysicsConfig = physicsValues;

export interface DerivedConstants {
  readonly dt: number; // length of a tick
  readonly halfLength: number; // of the table, as halfWidth
  readonly halfWidth: number;
  readonly netTop: number; // above the floor
  // Forces per mass: drag and the lift limits per speed squared, Magnus lift per speed and spin.
  readonly dragK: number;
  readonly magnusK: number;
  readonly maxLiftK: number;
  readonly maxSideLiftK: number;
}

const derivedByConfig = new WeakMap<PhysicsConfig, DerivedConstants>();

export function derivedConstants(config: PhysicsConfig = basePhysicsConfig): DerivedConstants {
  let derived = derivedByConfig.get(config);
  if (!derived) {
    derived = deriveConstants(config);
    derivedByConfig.set(config, derived);
  }
  return derived;
}

function deriveConstants({ tickRate, table, net, ball }: PhysicsConfig): DerivedConstants {
  const area = Math.PI * ball.radius * ball.radius;
  return {
    dt: 1 / tickRate,
    halfLength: table.length / 2,
    halfWidth: table.width / 2,
    netTop: table.height + net.height,
    dragK: (0.5 * ball.airDensity * ball.dragCoefficient * area) / ball.mass,
    magnusK: (0.5 * ball.airDensity * ball.liftCoefficient * area * ball.radius) / ball.mass,
    maxLiftK: (0.5 * ball.airDensity * ball.maxLiftCoefficient * area) / ball.mass,
    maxSideLiftK: (0.5 * ball.airDensity * ball.maxSideLiftCoefficient * area) / ball.mass,
  };
}

/** The direction along z in which a side plays. */
export function sideSign(side: Side): -1 | 1 {
  return side === 0 ? -1 : 1;
}

export function otherSide(side: Side): Side {
  return side === 0 ? 1 : 0;
}

/** The side on whose half a point lies. */
export function sideOfZ(z: number): Side {
  return z >= 0 ? 0 : 1;
}

/** The table is the same in every config. */
export function isOverTable(x: number, z: number): boolean {
  const { halfWidth, halfLength } = derivedConstants();
  return Math.abs(x) <= halfWidth && Math.abs(z) <= halfLength;
}

/** The same game, slower by a factor below 1. Thresholds that are compared with raw racket speeds stay. */
export function scaleConfigTime(config: PhysicsConfig, factor: number): PhysicsConfig {
  const { net, ball, racket, assist, shapes, serve } = config;
  return {
    ...config,
    gravity: config.gravity * factor * factor,
    table: { ...config.table },
    net: { ...net, cordLift: net.cordLift * factor, cordSpinClimb: net.cordSpinClimb / factor },
    ball: {
      ...ball,
      maxSpin: ball.maxSpin * factor,
      spinDecay: ball.spinDecay / factor,
      ...(ball.wind && { wind: scale(ball.wind, factor) }),
    },
    racket: {
      ...racket,
      swingScale: racket.swingScale * factor,
      brushDeadzone: racket.brushDeadzone * factor,
      sideBrushDeadzone: racket.sideBrushDeadzone * factor,
      maxCorkscrew: racket.maxCorkscrew * factor,
    },
    assist: {
      ...assist,
      minForwardSpeed: assist.minForwardSpeed * factor,
      minShotSpeed: assist.minShotSpeed * factor,
      maxShotSpeed: assist.maxShotSpeed * factor,
      spinDeadzone: assist.spinDeadzone * factor,
      topspinDeadzone: assist.topspinDeadzone * factor,
      riseSpeed: assist.riseSpeed * factor,
      smashSpeed: assist.smashSpeed * factor,
    },
    shapes: {
      ...shapes,
      lobTopspin: shapes.lobTopspin * factor,
      dropSpeed: shapes.dropSpeed * factor,
      pushSpin: shapes.pushSpin * factor,
      flickSpeed: shapes.flickSpeed * factor,
      flickTopspin: shapes.flickTopspin * factor,
    },
    serve: {
      ...serve,
      tossSpeed: serve.tossSpeed * factor,
      maxTossSpeed: serve.maxTossSpeed * factor,
      minSpeed: serve.minSpeed * factor,
      maxSpeed: serve.maxSpeed * factor,
      maxTopspin: serve.maxTopspin * factor,
      maxBackspin: serve.maxBackspin * factor,
      maxSidespin: serve.maxSidespin * factor,
      maxCorkscrew: serve.maxCorkscrew * factor,
      ghostSpin: serve.ghostSpin * factor,
    },
  };
}

export const gameTimeScale = 0.879;

/** What every match starts from. */
export const matchPhysicsConfig = scaleConfigTime(basePhysicsConfig, gameTimeScale);

interface Rubber {
  readonly spinMade: number; // factor on the spin the racket makes
  readonly spinRetain: number; // share of the incoming spin kept
  readonly spinKick: number; // factor on the kick of the incoming spin
  readonly restitution: number;
  readonly pace: number; // factor on shot speeds
  readonly passive: boolean; // mostly returns the spin that comes
}

export const rubberTable: Readonly<Record<RubberKind, Rubber>> = {
  inverted: {
    spinMade: 1,
    spinRetain: basePhysicsConfig.racket.spinRetain,
    spinKick: 1,
    restitution: basePhysicsConfig.racket.restitution,
    pace: 1,
    passive: false,
  },
  shortPips: {
    spinMade: 0.85,
    spinRetain: 0.3,
    spinKick: 0.85,
    restitution: 0.86,
    pace: 1.1,
    passive: false,
  },
  longPips: { spinMade: 0.2, spinRetain: 0.6, spinKick: 0.25, restitution: 0.74, pace: 0.88, passive: true },
  anti: { spinMade: 0.1, spinRetain: 0.4, spinKick: 0.15, restitution: 0.62, pace: 0.88, passive: true },
};

/** The config of a racket with that rubber; `inverted` is what configs describe already. */
export function rubberConfig(config: PhysicsConfig, kind: RubberKind): PhysicsConfig {
  if (kind === 'inverted') return config;
  const { racket, assist, shapes } = config;
  const rubber = rubberTable[kind];
  return {
    ...config,
    racket: {
      ...racket,
      brushSpin: racket.brushSpin * rubber.spinMade,
      corkSpin: racket.corkSpin * rubber.spinMade,
      spinKick: racket.spinKick * rubber.spinKick,
      spinRetain: rubber.spinRetain,
      restitution: rubber.restitution,
    },
    assist: {
      ...assist,
      maxShotSpeed: assist.maxShotSpeed * rubber.pace,
      smashSpeed: assist.smashSpeed * rubber.pace,
      blockPace: assist.blockPace * rubber.pace,
    },
    shapes: {
      ...shapes,
      lobTopspin: shapes.lobTopspin * rubber.spinMade,
      pushSpin: shapes.pushSpin * rubber.spinMade,
      flickTopspin: shapes.flickTopspin * rubber.spinMade,
      flickSpeed: shapes.flickSpeed * rubber.pace,
    },
  };
}

export const spinResponseLevels = { gentle: 0.5, full: 0.8 } as const;

export function withSpinResponse(config: PhysicsConfig, level: number): PhysicsConfig {
  return { ...config, assist: { ...config.assist, spinResponse: level } };
}

export function configForKind(kind: MatchKind): PhysicsConfig {
  return withSpinResponse(matchPhysicsConfig, spinResponseLevels[spinModeForKind(kind)]);
}

/** The racket and the assist of the measured engine. Its tuning is in game time already, so scale first. */
export function hybridRacketConfig(config: PhysicsConfig): PhysicsConfig {
  const { racket, assist } = config;
  const tuning = measuredTuning;
  return {
    ...config,
    racket: {
      ...racket,
      hitRadius: tuning.hitRadius,
      sweetRadius: tuning.sweetRadius,
      rimWobble: tuning.rimWobble,
      brushSpin: racket.brushSpin * tuning.brushGain,
      brushDeadzone: racket.brushDeadzone * tuning.deadzoneScale,
      sideBrushDeadzone: racket.sideBrushDeadzone * tuning.deadzoneScale,
      spinRetain: tuning.spinRetain,
      brushKnee: tuning.brushKnee,
      brushTopGain: tuning.brushTopGain,
    },
    assist: {
      ...assist,
      strength: tuning.assistStrength,
      minForwardSpeed: tuning.minForwardSpeed,
      netClearance: tuning.netClearance,
      forgiveLong: tuning.forgiveLong,
      forgiveWide: tuning.forgiveWide,
      honest: tuning.honest,
      drive: tuning.drive,
      wild: {
        wide: tuning.assist.wideMargin,
        swing: tuning.assist.swingCap * (1 + tuning.assist.swingOver),
        lane: tuning.assist.wideLane,
      },
      steer: tuning.steer.gain,
      chop: tuning.chopBrush,
    },
  };
}
