/** What the ball draws behind it: a class for each kind of trail, all driven alike. */
import type { Vec3 } from '#core/maths/vec3';
import type { LooksTargets } from '#view/sceneLooks';

/** The arena's own record: `ballSize` changes with the big ball. */
export type TrailTargets = Pick<LooksTargets, 'scene' | 'camera' | 'ballSize'>;

export interface TrailColours {
  readonly colors: readonly number[];
}

/** One frame, as a trail sees it. */
export interface TrailStep {
  dtS: number; // 0 while play is frozen
  drawing: boolean; // the ball is in sight and this trail is the one behind it
  ball: Readonly<Vec3>;
  vel: Readonly<Vec3> | null;
  tint: number | null; // colour of the ball's spin
  trailS: number; // length that the player has chosen
}

export interface TrailContact {
  kind: 'hit' | 'bounce';
  pos: Readonly<Vec3>;
  vel: Readonly<Vec3> | null; // after a hit
  strength: number; // 0 to 1
}

/** How the ball is drawn out of round: longer along `dir` by the share `k`, flatter below 0. */
export interface BallSquash {
  readonly dir: Readonly<Vec3>;
  k: number;
}

export interface Trail {
  readonly alive: number; // parts drawn in the last frame
  update(step: Readonly<TrailStep>): void;
  contact?(contact: Readonly<TrailContact>): void;
  squash?(): BallSquash | null;
  dispose(): void;
}
