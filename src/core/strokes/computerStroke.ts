/**
 * A stroke that is wished for, not swung: by a computer player, a drill or the ball machine. The wish names a target,
 * and the launch that reaches it is solved; a planned miss then bends it.
 */
import { copy, scale, type Vec3 } from '#core/maths/vec3';
import { solveApexShot, solveLanding } from '#core/physics/launchSolvers';
import type { BallState, PhysicsConfig, Side } from '#core/physics/physicsConfig';
import { liftAndTurn, rimEffect, type ShotIntent } from './shotShapes';

const missLong = { pace: 1.3, climb: 0.6 };
const missWide = 2.2; // m/s
const missNet = 1.6; // m/s

/** The ball that leaves the racket. `offset` is the contact's place on the blade. */
export function intentToBall(
  contact: Vec3,
  intent: ShotIntent,
  side: Side,
  config: PhysicsConfig,
  offset: Vec3 | null = null,
): BallState {
  const effect = rimEffect(offset, config);
  const spin = scale(intent.spin, effect.spinKeep);
  const lob =
    intent.apex === undefined ? null : solveApexShot(contact, spin, intent.target, intent.apex, side, config);
  const launch = lob?.found
    ? lob
    : solveLanding(contact, spin, intent.target, intent.speed * effect.pace, side, config);

  const bent = effect.up !== 0 || effect.across !== 0;
  const vel = bent ? liftAndTurn(launch.vel, effect.up, effect.across) : copy(launch.vel);
  switch (intent.miss) {
    case 'long':
      vel.x *= missLong.pace;
      vel.z *= missLong.pace;
      vel.y += missLong.climb;
      break;
    case 'wide':
      vel.x += missWide * (intent.wideSide ?? (intent.target.x < 0 ? -1 : 1));
      break;
    case 'net':
      vel.y -= missNet;
      break;
  }
  return { pos: copy(contact), vel, spin };
}
