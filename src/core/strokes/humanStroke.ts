/**
 * A player's stroke in the classic and the measured engine: the ball as the racket sends it, helped toward a legal
 * return by as much as the stroke has earned.
 */
import type { SpinFaultKind } from '#core/match/matchState';
import { length2 } from '#core/maths/detMath';
import { dot, type Vec3 } from '#core/maths/vec3';
import {
  type BallState,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { racketImpulse } from '#core/physics/racketContact';
import { rimEffect, type ShotShape, shotShape } from './shotShapes';
import { spinFaultKind, spinResponse, withoutBrush, withoutSpin } from './spinResponse';
import { assistClassicHit, type Stroke } from './strokeAssist';
import { earnedHelp } from './timing';

interface HumanHit {
  ball: BallState; // right after the hit
  spinPush: SpinFaultKind | null; // how the incoming spin spoiled it
  shape: ShotShape | null;
  rim: number; // 0 clean to 1 on the rim
}

export function humanHitClassic(
  ball: BallState,
  racket: RacketPose,
  side: Side,
  config: PhysicsConfig,
  spinKeep = 1,
  offset: Vec3 | null = null,
): HumanHit {
  const { assist } = config;
  const sign = sideSign(side);
  const raw = racketImpulse(ball, racket, config, spinKeep);
  const shape = shotShape(ball, racket, side, config);
  const effect = rimEffect(offset, config);
  const swing = racket.vel.z * sign;
  const stroke: Stroke = {
    shape,
    touch: shape === 'drop' ? swing : shape === 'push' ? -racket.vel.y : 0,
    effect,
    swing,
    chop: -racket.vel.y,
    steeredX: steeredX(ball, racket, config),
    help: earnedHelp(ball, racket, side, config, effect.rim, shape !== null),
    easyRead: easyRead(ball, racket, config, spinKeep),
  };

  const responds =
    assist.spinResponse > 0 && assist.strength > 0 && raw.vel.z * sign >= assist.minForwardSpeed;
  const response = responds ? spinResponse(ball, racket, side, config, raw, spinKeep) : null;
  const hit = assistClassicHit(raw, side, config, response, stroke);
  const spinPush = response && hit.untouched ? spinFaultKind(hit.ball, hit.untouched, side, config) : null;
  return { ball: hit.ball, spinPush, shape: hit.shape, rim: effect.rim };
}

/** The sideways speed the player steers with: the face's angle and a share of the brush. */
function steeredX(ball: BallState, racket: RacketPose, config: PhysicsConfig): number | null {
  const { steer } = config.assist;
  if (steer === undefined) return null;
  const straight = racketImpulse(withoutSpin(ball), withoutBrush(racket), config);
  const brushX = racket.vel.x - dot(racket.vel, racket.normal) * racket.normal.x;
  return straight.vel.x + steer * brushX;
}

/**
 * The same stroke against an easier ball, slower and no longer rising. That a fast one flies long is not all the
 * player's fault, nor that a rising one does: no pointer can close the face over it.
 */
function easyRead(
  ball: BallState,
  racket: RacketPose,
  config: PhysicsConfig,
  spinKeep: number,
): (() => BallState) | null {
  const { honest, minShotSpeed, spinResponse: response } = config.assist;
  if (!honest) return null;
  const { x, y, z } = ball.vel;
  const slower = Math.min(1, (honest.pace * minShotSpeed) / length2(x, z));
  if (slower === 1 && y <= 0) return null;
  return () => {
    const vel = { x: x * slower, y: Math.min(y, 0), z: z * slower };
    const easy = response > 0 ? withoutSpin({ ...ball, vel }) : { ...ball, vel };
    return racketImpulse(easy, racket, config, spinKeep);
  };
}
