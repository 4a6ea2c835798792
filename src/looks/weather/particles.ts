/** What moves in the air, and what it knows of the place and the hour. Metres, seconds, radians. */
import type { Color } from 'three';
import type { Range } from '#clientConfig';
import type { Rng } from '#core/maths/Rng';
import type { Airspace } from './Airspace';

export interface Particle {
  readonly slot: number;
  arc: number; // along the wall
  y: number;
  inset: number;
  across: number; // of what keeps its place in the picture: shares of the airspace
  up: number;
  drift: number; // m/s along the wall
  climb: number; // m/s upward
  turn: number;
  spin: number; // rad/s
  size: number;
  phase: number; // sets it apart from its neighbours
  ageS: number;
  lifeS: number;
  readonly colour: Color;
}

export interface Sky {
  readonly air: Airspace;
  readonly colours: readonly Color[];
  readonly chance: Rng;
  timeS: number;
}

/** A particle as one frame shows it. */
export interface Drawn {
  arc: number;
  y: number;
  size: number;
  width: number; // of the size
  height: number;
  turn: number;
  opacity: number;
  readonly colour: Color;
}

/** A way to fly. */
export interface Course {
  /** `isFirst`: the air fills at once; later particles come in from its edge. */
  start(particle: Particle, sky: Readonly<Sky>, isFirst: boolean): void;
  /** False when it has gone: another starts in its place. */
  move(particle: Particle, sky: Readonly<Sky>, dtS: number): boolean;
}

export const within = (chance: Rng, range: Range): number => chance.range(range[0], range[1]);
export const eitherWay = (chance: Rng): 1 | -1 => (chance.next() < 0.5 ? -1 : 1);
