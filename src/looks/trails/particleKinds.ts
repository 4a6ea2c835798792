/** How the particles of each trail are born, move and fade. Metres, seconds, m/s. */
import { MathUtils } from 'three';
import { chance } from '#looks/chance';

/** A particle's age as a share of its life, its age in seconds, and a number that sets it apart from its neighbours. */
type Course = (age: number, ageS: number, slot: number) => number;

export interface ParticleKind {
  readonly spacing: number; // along the ball's way
  readonly burst: number; // particles at each place
  readonly lifeS: number;
  readonly size: Course;
  readonly opacity: Course;
  readonly back: number; // speed against the flight
  readonly spread: number; // speeds to the sides lie within so wide a range
  readonly lift: readonly [low: number, high: number]; // upward speed
  readonly fall: number; // m/s²
  readonly tilt: number; // the angle at which it starts lies within so wide a range
  readonly spin: number; // rad/s, likewise
  readonly flickers: boolean; // another picture and angle in every frame
  readonly coil?: Coil;
}

/** Particles that start beside the way and drift outward. */
interface Coil {
  readonly radius: number;
  readonly drift: number;
  readonly turnsPerMetre: number; // 0: anywhere within the radius
}

const plain = {
  burst: 1,
  back: 0,
  spread: 0,
  lift: [0, 0],
  fall: 0,
  tilt: 0,
  spin: 0,
  flickers: false,
} as const;
const fullTurn = 2 * Math.PI;

export const particleKinds = {
  bubbles: {
    ...plain,
    spacing: 0.05,
    lifeS: 0.6,
    size: (age, ageS, slot) => MathUtils.lerp(0.055, 0.09, age) * (1 + 0.1 * Math.sin(30 * ageS + slot)),
    opacity: (age) => Math.min(1, (1 - age) / 0.3),
    spread: 0.3,
    lift: [0.15, 0.35],
  },
  sparks: {
    ...plain,
    spacing: 0.03,
    burst: 3,
    lifeS: 0.45,
    size: (age) => MathUtils.lerp(0.06, 0.015, age),
    opacity: (age) => 1 - age,
    back: 0.6,
    spread: 2.2,
    lift: [-0.4, 1.6],
    fall: 7,
    tilt: fullTurn,
    spin: 20,
  },
  flames: {
    ...plain,
    spacing: 0.022,
    lifeS: 0.32,
    size: (age) => 0.12 * (0.7 + 0.8 * Math.sqrt(age)) * (1 - age * age),
    opacity: (age) => 0.95 * (1 - age) ** 0.7,
    spread: 0.2,
    lift: [0.5, 0.85],
    tilt: 0.5,
  },
  lightning: {
    ...plain,
    spacing: 0.04,
    lifeS: 0.2,
    size: (age) => MathUtils.lerp(0.18, 0.14, age),
    opacity: (age) => (1 - age) * chance.range(0.45, 1),
    flickers: true,
  },
} as const satisfies Record<string, ParticleKind>;

/** An opponent's; the stronger it is, the closer, larger and longer its particles. */
export function opponentParticles(kind: 'motes' | 'glow', strength: number): ParticleKind {
  const size = 0.7 + 0.3 * strength;
  const opacity = 0.6 + 0.4 * strength;
  const lifeS = 0.8 + 0.2 * strength;
  const spacing = 1.35 - 0.35 * strength;
  if (kind === 'glow') {
    return {
      ...plain,
      spacing: 0.035 * spacing,
      lifeS: 0.24 * lifeS,
      size: (age) => size * MathUtils.lerp(0.07, 0.12, age),
      opacity: (age) => 0.6 * opacity * (1 - age) ** 1.5,
      tilt: fullTurn,
      coil: { radius: 0.006, drift: 0.05, turnsPerMetre: 0 },
    };
  }
  return {
    ...plain,
    spacing: 0.03 * spacing,
    burst: 2,
    lifeS: 0.3 * lifeS,
    size: (age) => size * MathUtils.lerp(0.045, 0.014, age),
    opacity: (age, ageS, slot) => opacity * (1 - age) * (0.75 + 0.25 * Math.sin(38 * ageS + slot)),
    tilt: fullTurn,
    spin: 16,
    coil: { radius: 0.022, drift: 0.22, turnsPerMetre: 5 },
  };
}
