/**
 * The part of a miss that the assist doesn't forgive: the solved launch is bent toward where the raw ball was going.
 */
import { length2 } from '#core/maths/detMath';
import { lerp, type Vec3 } from '#core/maths/vec3';
import type { BallState, PhysicsConfig } from '#core/physics/physicsConfig';
import { landingPoint } from '#core/physics/prediction';
import { liftAndTurn } from './shotShapes';

export interface HonestMiss {
  depth: number | null; // beyond the net, where the ball is to land; null: as solved
  aside: number; // m toward +x
}

const depthTolerance = 0.02; // m
const depthTries = 6;

interface Blend {
  share: number; // 0 the solved launch, 1 the raw one
  vel: Vec3;
  landing: Vec3;
  depth: number;
}

/** The velocity with which the ball misses as it should. */
export function bendToMiss(
  ball: BallState,
  rawVel: Vec3,
  miss: HonestMiss,
  sign: -1 | 1,
  config: PhysicsConfig,
): Vec3 {
  const blend = (share: number): Blend | null => {
    const vel = lerp(ball.vel, rawVel, share);
    const landing = landingPoint({ ...ball, vel }, config);
    return landing && { share, vel, landing, depth: landing.z * sign };
  };
  const solved = blend(0);
  if (!solved) return ball.vel;

  let { vel } = solved;
  let landing: Vec3 | null = solved.landing;
  if (miss.depth !== null) {
    const raw = blend(1);
    const reaches = raw && (miss.depth >= solved.depth ? raw.depth >= miss.depth : raw.depth <= miss.depth);
    const bent = reaches ? blendToDepth(solved, raw, miss.depth, blend) : raw;
    vel = bent?.vel ?? rawVel;
    landing = bent?.landing ?? null;
  }

  if (miss.aside === 0 || !landing) return vel;
  const distance = length2(landing.x - ball.pos.x, landing.z - ball.pos.z);
  return distance > 0.1 ? liftAndTurn(vel, 0, miss.aside / distance) : vel;
}

/** Regula falsi between two launches that land on either side of the depth. */
function blendToDepth(
  solved: Blend,
  raw: Blend,
  depth: number,
  blend: (share: number) => Blend | null,
): Blend {
  let low = solved;
  let high = raw;
  let best = Math.abs(solved.depth - depth) <= Math.abs(raw.depth - depth) ? solved : raw;
  for (let i = 0; i < depthTries && Math.abs(best.depth - depth) >= depthTolerance; i++) {
    const next = blend(
      low.share + ((high.share - low.share) * (depth - low.depth)) / (high.depth - low.depth),
    );
    if (!next) break;
    if (Math.abs(next.depth - depth) < Math.abs(best.depth - depth)) best = next;
    if (next.depth < depth === low.depth < depth) low = next;
    else high = next;
  }
  return best;
}
