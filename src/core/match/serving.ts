/** The strike of a serve: when a racket meets the tossed ball, and the serve that comes of it. */
import { clamp } from '#core/maths/detMath';
import { addScaled, dot, length, sub, type Vec3 } from '#core/maths/vec3';
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import { paddleContactTuning } from '#core/physics/measuredTuning';
import type { BallState, PhysicsConfig, RacketPose, Side } from '#core/physics/physicsConfig';
import { solveIntentStroke } from '#core/strokes/racketAction';
import { serveFromToss } from '#core/strokes/serveFromToss';
import { solveServe } from '#core/strokes/serveSolver';
import { applyRubberToServeSpin, type ShotIntent } from '#core/strokes/shotShapes';
import { highTossConfig, inServeReach, tossPowerOf, tossStrike } from '#core/strokes/toss';
import type { RubberKind } from './matchRules';
import type { EngineName, MatchState } from './matchState';
import type { PhysicsVariant } from './PointPhysics';
import { isFloatChop } from './racketHits';

/**
 * Whether the server's racket reaches the tossed ball within this tick. The measured engine also takes a swing
 * through it; the lab engine looks at the whole way of ball and racket.
 */
export function meetsToss(
  state: MatchState,
  ahead: BallState,
  racketBefore: RacketPose,
  { config }: PhysicsVariant,
  engine: EngineName,
): boolean {
  const { server } = state.rally;
  const racket = state.rackets[server];
  if (engine === 'lab') return crossesToss(state.ball.pos, ahead.pos, racketBefore.pos, racket.pos, config);
  if (ahead.pos.y >= config.table.height && inServeReach(ahead.pos, racket, config)) return true;
  return engine === 'measured' && tossStrike(state.ball, ahead, racketBefore, racket, server, config);
}

function crossesToss(ball0: Vec3, ball1: Vec3, racket0: Vec3, racket1: Vec3, config: PhysicsConfig): boolean {
  const lowest = config.table.height - paddleContactTuning.tossStrikeBelow;
  if (ball0.y < lowest) return false;
  const usable = ball1.y < lowest ? (ball0.y - lowest) / (ball0.y - ball1.y) : 1;
  const apart = sub(ball0, racket0);
  const way = sub(sub(ball1, racket1), apart);
  const wayLength = dot(way, way);
  const nearest = wayLength > 0 ? clamp(-dot(apart, way) / wayLength, 0, usable) : 0;
  return length(addScaled(apart, way, nearest)) <= config.serve.reach;
}

/** A player's serve, read from the swing. */
export function swungServe(
  ball: BallState,
  racket: RacketPose,
  chop: readonly number[],
  side: Side,
  config: PhysicsConfig,
  profile: MeasuredProfile | null,
): BallState {
  const spinKeep = isFloatChop(chop, racket, config) ? config.racket.floatSpinKeep : 1;
  return serveFromToss(side, ball, racket, config, spinKeep, profile);
}

/** A computer's serve: the one it intends, as far as this toss allows. */
export function intendedServe(
  ball: BallState,
  intent: ShotIntent,
  rubber: RubberKind,
  side: Side,
  { config, setup }: PhysicsVariant,
  profile: MeasuredProfile | null,
  engine: EngineName,
): BallState {
  if (engine === 'lab' && setup) {
    return solveIntentStroke(ball, intent, side, setup.profile.rubbers[rubber], setup, true).ball;
  }
  const spin = applyRubberToServeSpin(intent.spin, rubber);
  const raised = highTossConfig(config, tossPowerOf(ball, config));
  return solveServe(ball.pos, spin, intent.target, side, raised, profile);
}
