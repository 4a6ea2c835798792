/**
 * The tornado, the power shot of arcade matches: fast, with heavy corkscrew, curving toward the side it is aimed at.
 */
import { arcadeTuning } from '#core/match/matchRules';
import { clamp } from '#core/maths/detMath';
import { copy, normalize, type Vec3 } from '#core/maths/vec3';
import { solveLanding } from '#core/physics/launchSolvers';
import {
  type BallState,
  derivedConstants,
  otherSide,
  type PhysicsConfig,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { predictFlight } from '#core/physics/prediction';
import { intentToBall } from './computerStroke';
import { composeSpin } from './shotShapes';

const spinScales = [1, 0.8, 0.6, 0.45] as const; // tried until the ball lands
/**
 * Share of the full spin for the fallback shot, used when no entry of spinScales lands.
 */
const lastSpinScale = 0.5;
const aimedAside = 0.02; // m from the middle, where the aim decides the curve

/**
 * Aims first, then gives up spin step by step, at an unchanged pace, until a simulated flight
 * reaches the other half. Both speed and spin are multiplied by the swing scale.
 */
export function tornadoShot(
  contact: Vec3,
  aimX: number,
  racketVx: number,
  side: Side,
  config: PhysicsConfig,
): BallState {
  const { speed, corkscrew, sidespin, topspin, depth, maxAimX } = arcadeTuning.tornado;
  const timeScale = config.racket.swingScale;
  const sign = sideSign(side);
  const x = clamp(aimX, -maxAimX, maxAimX);
  // Clear of the middle the aim decides; within 2 cm of it the racket's sideways motion does. An
  // aimX of 0.01 gives -1 with a racketVx of -2, and 1 with a racketVx of 0.
  const curve = x > aimedAside ? 1 : x < -aimedAside || racketVx < 0 ? -1 : 1;
  const target = { x, y: 0, z: sign * derivedConstants(config).halfLength * depth };
  const direction = normalize({ x: target.x - contact.x, y: 0, z: target.z - contact.z });
  const spinAt = (share: number): Vec3 => {
    const spin = timeScale * share;
    return composeSpin(
      direction,
      topspin * spin,
      curve * sign * sidespin * spin,
      -sign * curve * corkscrew * spin,
    );
  };

  const pace = speed * timeScale;
  for (const share of spinScales) {
    const spin = spinAt(share);
    const launch = solveLanding(contact, spin, target, pace, side, config);
    if (!launch.found) continue;
    const ball = { pos: copy(contact), vel: launch.vel, spin };
    // A launch that the solver found must still prove itself in flight: unless its first contact
    // is the opponent's half, the next smaller spin is tried.
    const landing = predictFlight(ball, config).contact;
    if (landing?.type === 'table' && landing.side === otherSide(side)) return ball;
  }
  return intentToBall(contact, { target, speed: pace, spin: spinAt(lastSpinScale) }, side, config);
}
