import type { ShotLabel } from '#core/match/matchState';
import type { Vec3 } from '#core/maths/vec3';
import type { RacketPose, Side } from '#core/physics/physicsConfig';
import type { ShotShape } from '#core/strokes/shotShapes';
import type { FrameView } from '#wire/engineProtocol';

/** What the arena draws in one frame. Metres, m/s, rad/s, radians. */
export interface ArenaFrame {
  ball: Readonly<Vec3>;
  ballVisible: boolean;
  ballVel?: Readonly<Vec3>;
  ballSpin?: Readonly<Vec3>;
  rackets: readonly [Readonly<RacketPose>, Readonly<RacketPose>]; // by side
  rally?: FrameView['rally'];
  between?: boolean; // no ball in play
  localRoll?: number; // how the player's own paddle leans
  localPitch?: number;
}

/** One stroke, as the arena shows it. */
export interface HitFxRequest {
  side: Side;
  pos: Readonly<Vec3>;
  vel: Readonly<Vec3> | null;
  spin: Readonly<Vec3> | null;
  speed: number; // real speed, m/s
  tornado?: true;
  smash?: true;
  shape?: ShotShape;
  shot?: ShotLabel;
}

/** Why 3D graphics did not start. */
export type GraphicsFailure = 'forced' | 'renderer-error' | 'webgl1-only' | 'no-webgl';
