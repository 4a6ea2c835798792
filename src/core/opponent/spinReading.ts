/**
 * How an opponent reads the spin of a coming ball, and what a misreading does to its return.
 *
 * The eye goes by the striker's racket: a chop promises backspin. A racket that stops at contact keeps the
 * promise from being true, and that is the disguise.
 */

import type { RubberKind } from '#core/match/matchRules';
import type { MatchState } from '#core/match/matchState';
import { clamp } from '#core/maths/detMath';
import { copy, scale, sub, type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig, type PhysicsConfig, sideSign } from '#core/physics/physicsConfig';
import type { ShotMiss } from '#core/strokes/shotShapes';
import type { OpponentMind } from './opponentMind';

const misreadByRubber: Readonly<Record<RubberKind, number>> = {
  inverted: 1,
  shortPips: 1.1,
  longPips: 1.5,
  anti: 1.3,
};
const maxMisread = 0.6;
const disguisedBelow = 0.4; // share of a real chop's backspin
const corkWeight = 0.6; // of spin about the line of flight, which turns the ball less

export interface Miss {
  miss: ShotMiss;
  wideSide?: -1 | 1;
}

/** The spin the opponent misjudged: the true one less the one it saw. */
export function misreadSpin(mind: OpponentMind, state: MatchState): Vec3 {
  const { profile, rng } = mind;
  const sign = sideSign(mind.side);
  const { spin } = state.ball;
  const draw = rng.next();
  const heads = rng.next() < 0.5;

  const chopSpin = chopSpinOf(state.hitChop, mind.cfg);
  if (chopSpin > 0 && sign * spin.x < disguisedBelow * chopSpin) {
    if (draw >= profile.disguiseMisread) return vec();
    return sub(spin, { ...copy(spin), x: sign * chopSpin });
  }

  const chance =
    mind.oppRubber === 'inverted'
      ? profile.misread
      : Math.min(maxMisread, profile.misread * misreadByRubber[mind.oppRubber]);
  if (draw >= chance) return vec();
  return sub(spin, scale(spin, heads ? 1.7 : 0.3));
}

/** The backspin that a chop of this speed promises, rad/s. */
function chopSpinOf(chopSpeed: number, { racket, ball }: PhysicsConfig): number {
  if (chopSpeed < racket.floatMinChop) return 0;
  const brush = Math.max(0, chopSpeed * racket.swingScale - racket.brushDeadzone);
  return (racket.brushSpin / ball.radius) * brush;
}

/** The chance that misjudged spin spoils the return outright. */
export function spinFaultChance(misread: Vec3, config: PhysicsConfig): number {
  const response = config.assist.spinResponse;
  if (response <= 0) return 0;
  const unit = config.ball.maxSpin / basePhysicsConfig.ball.maxSpin;
  const size = Math.max(Math.abs(misread.x), Math.abs(misread.y), corkWeight * Math.abs(misread.z));
  return response * clamp((size - 60 * unit) / (260 * unit - 60 * unit), 0, 1);
}

/** Where a ball of this spin goes when nothing answers it. Below the threshold it is the fallback. */
export function missDirection(mind: OpponentMind, spin: Vec3, fallback: ShotMiss, threshold = 120): Miss {
  const sign = sideSign(mind.side);
  const topspin = -sign * spin.x;
  const cork = corkWeight * spin.z;
  const sideways = Math.max(Math.abs(spin.y), Math.abs(cork));
  if (Math.max(Math.abs(topspin), sideways) < threshold) return { miss: fallback };
  if (Math.abs(topspin) >= sideways) return { miss: topspin > 0 ? 'long' : 'net' };
  const turn = Math.abs(spin.y) >= Math.abs(cork) ? spin.y * sign : -cork;
  return { miss: 'wide', wideSide: turn > 0 ? 1 : -1 };
}
