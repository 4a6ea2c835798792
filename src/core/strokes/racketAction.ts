/**
 * How a computer player moves the racket when the contact itself is simulated.
 *
 * A wished shot can't just be given a launch velocity there: it needs a face and a swing that the contact turns into
 * that ball. The laws of the contact, turned round, give a first guess. A search around it flies every candidate and
 * keeps the cheapest. When even that one fails, a safer shot is tried, then a soft one into the middle.
 *
 * Racket speeds are real ones, before the time scale; balls are in game units.
 */
import { clamp } from '#core/maths/detMath';
import { add, addScaled, cross, dot, normalize, scale, sub, type Vec3, vec } from '#core/maths/vec3';
import {
  contactImpulse,
  type ElasticResponse,
  restitutionAt,
  tangentialAt,
} from '#core/physics/measuredContacts';
import type { MeasuredSetup } from '#core/physics/measuredFlight';
import { type BallState, derivedConstants, type Side, sideSign } from '#core/physics/physicsConfig';
import { checkFlight, type FlightStatus, type FlightVerdict } from './flightCheck';
import type { ShotIntent } from './shotShapes';

interface RacketAction {
  lateral: number; // turn of the face, as a tangent; positive is to the hitter's right
  lift: number; // tilt of the face, as a tangent
  push: number; // m/s along the face's normal
  brush: number; // m/s up the face
  sweep: number; // m/s across the face
}

const fields = ['lateral', 'lift', 'push', 'brush', 'sweep'] as const;

const bounds = {
  lateral: [-0.7, 0.7],
  lift: [-0.8, 1.6],
  push: [0, 9],
  brush: [-8, 8],
  sweep: [-6, 6],
} as const;

const tuning = {
  grid: { lift: 0.3, pushShare: 0.35, brush: 2 }, // spacing around the first guess
  liftSeed: { rally: 0.15, serve: -0.25 },
  // Steps of the two passes that refine the best of the grid.
  refine: {
    lateral: [0.1, 0.05],
    lift: [0.15, 0.075],
    push: [0.75, 0.375],
    brush: [1, 0.5],
    sweep: [1, 0.5],
  },
  servePace: 4, // m/s, for a serve without a wished speed
  // What a candidate costs. A metre off the target costs 1.
  penalty: { good: 0, out: 50, net: 100, wrongWay: 200, serveFault: 120, none: 150 },
  netMargin: 0.035, // m of clearance below which it costs more
  netMarginWeight: 4,
  serveLow: 0.04, // m of clearance above which a serve costs more
  serveLowWeight: 2,
  spinWeight: 0.002, // per rad/s of topspin
  sideSpinShare: 0.5,
  speedWeight: 0.04, // per m/s
  effort: 0.001, // per squared racket speed
  safer: { xShare: 0.3, depth: 0.55, spinWeight: 0.25, paceShare: 0.85 },
  safe: { depth: 0.5, pace: 3.5, speedWeight: 5 },
  miss: { long: 0.3, wide: 0.2, netBelow: 0.03 }, // m
  aimSteps: 3,
} as const;

interface Goal {
  readonly target: Vec3;
  readonly speed: number; // 0: any
  readonly spin: Vec3;
  readonly spinWeight: number;
  readonly speedWeight: number;
  readonly isServe: boolean;
  readonly miss: ShotIntent['miss'] | null;
}

/** The ball and the racket that are to meet. */
interface Meeting {
  readonly ball: BallState;
  readonly side: Side;
  readonly rubber: ElasticResponse;
  readonly setup: MeasuredSetup;
}

interface StrokePlan {
  readonly action: RacketAction;
  readonly ball: BallState; // as it leaves the racket
  readonly status: FlightStatus;
  readonly feasible: boolean;
  readonly landing: Vec3; // the target, when the ball doesn't land
  readonly netClearance: number | null; // m
  readonly target: 'wish' | 'safer' | 'safe';
}

const worldUp: Vec3 = vec(0, 1, 0);

function clampAction(action: RacketAction): RacketAction {
  for (const field of fields) action[field] = clamp(action[field], bounds[field][0], bounds[field][1]);
  return action;
}

/** The face of an action: its normal and the directions up and across it. */
function faceOf({ lateral, lift }: RacketAction, side: Side): { normal: Vec3; up: Vec3; across: Vec3 } {
  const sign = sideSign(side);
  const normal = normalize(vec(-sign * lateral, lift, sign));
  const up = normalize(addScaled(worldUp, normal, -normal.y));
  return { normal, up, across: cross(normal, up) };
}

/** The ball that an action makes. */
function play(action: RacketAction, { ball, side, rubber, setup }: Meeting): BallState {
  const { normal, up, across } = faceOf(action, side);
  const swing = addScaled(addScaled(scale(normal, action.push), up, action.brush), across, action.sweep);
  const out: BallState = { pos: vec(), vel: vec(), spin: vec() };
  contactImpulse(ball, normal, scale(swing, setup.profile.timeScale), rubber, setup.profile, out);
  return out;
}

function costOf(
  { push, brush, sweep }: RacketAction,
  ball: BallState,
  { status, clearance, landing }: FlightVerdict,
  goal: Goal,
  { setup }: Meeting,
): number {
  const { penalty } = tuning;
  const effort = tuning.effort * (push * push + brush * brush + sweep * sweep);
  if (goal.miss === 'net') {
    return effort + (clearance === null ? penalty.out : Math.abs(clearance + tuning.miss.netBelow));
  }

  const s = setup.profile.timeScale;
  let cost = effort + (status === 'out' && goal.miss ? 0 : penalty[status]);
  if (landing) {
    const dx = landing.x - goal.target.x;
    const dz = landing.z - goal.target.z;
    cost += Math.sqrt(dx * dx + dz * dz);
  }
  if (clearance !== null) {
    if (status === 'net') cost -= clearance;
    if (clearance < tuning.netMargin) cost += (tuning.netMargin - clearance) * tuning.netMarginWeight;
    if (goal.isServe && clearance > tuning.serveLow) {
      cost += (clearance - tuning.serveLow) * tuning.serveLowWeight;
    }
  }
  if (goal.spinWeight > 0) {
    const topspinError = Math.abs(ball.spin.x - goal.spin.x);
    const sidespinError = Math.abs(ball.spin.y - goal.spin.y);
    const error = (topspinError + tuning.sideSpinShare * sidespinError) / s;
    cost += tuning.spinWeight * goal.spinWeight * error;
  }
  if (goal.speed > 0) {
    const speed = Math.sqrt(ball.vel.x * ball.vel.x + ball.vel.z * ball.vel.z);
    cost += (goal.speedWeight * Math.abs(speed - goal.speed)) / s;
  }
  return cost;
}

/** Fills push, brush and sweep with what the contact laws say the goal needs, for the face the action has. */
function guessSwing(action: RacketAction, goal: Goal, { ball, side, rubber, setup }: Meeting): void {
  const sign = sideSign(side);
  const s = setup.profile.timeScale;
  const { normal, up, across } = faceOf(action, side);
  const incoming = Math.max(0, -dot(ball.vel, normal) / s);
  const restitution = restitutionAt(rubber, incoming, 0);
  const speed = goal.speed === 0 ? tuning.servePace : goal.speed / s;
  const grip = Math.max(tangentialAt(rubber, incoming, 0), 0.05);
  const radius = setup.profile.ball.radius;
  const surface = scale(sub(ball.vel, scale(cross(ball.spin, normal), radius)), 1 / s); // of the ball
  const perSpin = ((2 / 3) * radius) / grip;
  const topspin = (sign * (goal.spin.x - ball.spin.x)) / s;
  const sidespin = (goal.spin.y - ball.spin.y) / s;
  action.push = (speed - restitution * incoming) / (1 + restitution);
  action.brush = dot(surface, up) + topspin * perSpin;
  action.sweep = dot(surface, across) + (sidespin * perSpin) / Math.max(up.y, 0.2);
  clampAction(action);
}

/** Turns the face until the ball leaves along the line to the target. */
function aimFace(action: RacketAction, wanted: number, meeting: Meeting): void {
  const sign = sideSign(meeting.side);
  const turnTo = (lateral: number) => clamp(lateral, bounds.lateral[0], bounds.lateral[1]);
  const errorAt = (lateral: number): number | null => {
    const { vel } = play({ ...action, lateral }, meeting);
    const forward = vel.z * sign;
    return forward > 0.001 ? (-sign * vel.x) / forward - wanted : null;
  };

  let previous = turnTo(wanted);
  action.lateral = previous;
  let previousError = errorAt(previous);
  if (previousError === null) return;
  let lateral = turnTo(previous - 0.5 * previousError);
  for (let i = 0; i < tuning.aimSteps; i++) {
    const error = errorAt(lateral);
    if (error === null) {
      lateral = previous;
      break;
    }
    const change = error - previousError;
    const next = change === 0 ? lateral : turnTo(lateral - (error * (lateral - previous)) / change);
    previous = lateral;
    previousError = error;
    lateral = next;
  }
  action.lateral = lateral;
}

function firstGuess(goal: Goal, meeting: Meeting): RacketAction {
  const { ball, side } = meeting;
  const sign = sideSign(side);
  const forward = (goal.target.z - ball.pos.z) * sign;
  const lateral = forward > 1e-6 ? (-sign * (goal.target.x - ball.pos.x)) / forward : 0;
  const lift = goal.isServe ? tuning.liftSeed.serve : tuning.liftSeed.rally;
  const action = clampAction({ lateral, lift, push: 0, brush: 0, sweep: 0 });
  guessSwing(action, goal, meeting);
  if (forward > 1e-6) {
    aimFace(action, lateral, meeting);
    guessSwing(action, goal, meeting);
  }
  return action;
}

const around = [-1, 0, 1] as const;

/** The cheapest action for a goal. */
function search(goal: Goal, meeting: Meeting): RacketAction {
  let best = firstGuess(goal, meeting);
  let lowest = Number.POSITIVE_INFINITY;
  const consider = (action: RacketAction) => {
    clampAction(action);
    const ball = play(action, meeting);
    const verdict = checkFlight(ball, meeting.side, goal.isServe, meeting.setup, 'quick');
    const cost = costOf(action, ball, verdict, goal, meeting);
    if (!(cost < lowest)) return;
    lowest = cost;
    best = action;
  };

  const seed = best;
  const { grid, refine } = tuning;
  for (const i of around) {
    for (const j of around) {
      for (const k of around) {
        consider({
          ...seed,
          brush: seed.brush + i * grid.brush,
          lift: seed.lift + j * grid.lift,
          push: seed.push * (1 + k * grid.pushShare),
        });
      }
    }
  }
  for (const pass of [0, 1] as const) {
    for (const field of fields) {
      const step = refine[field][pass];
      consider({ ...best, [field]: best[field] - step });
      consider({ ...best, [field]: best[field] + step });
    }
  }
  return best;
}

function planOf(
  action: RacketAction,
  goal: Goal,
  meeting: Meeting,
  target: StrokePlan['target'],
): StrokePlan {
  const ball = play(action, meeting);
  const { status, clearance, landing } = checkFlight(
    ball,
    meeting.side,
    goal.isServe,
    meeting.setup,
    'exact',
  );
  return {
    action,
    ball,
    status,
    feasible: status === 'good',
    landing: landing ?? goal.target,
    netClearance: clearance,
    target,
  };
}

/** Finds the racket motion for a goal, or for a safer one when that can't be played. */
function solveRacketAction(wish: Goal, meeting: Meeting): StrokePlan {
  const planned = planOf(search(wish, meeting), wish, meeting, 'wish');
  if (planned.feasible || wish.miss) return planned;

  const { safer, safe } = tuning;
  const sign = sideSign(meeting.side);
  const { halfLength } = derivedConstants(meeting.setup.cfg);
  const saferGoal: Goal = {
    ...wish,
    target: vec(wish.target.x * safer.xShare, 0, sign * halfLength * safer.depth),
    speed: wish.speed * safer.paceShare,
    spinWeight: wish.spinWeight * safer.spinWeight,
  };
  const saferPlan = planOf(search(saferGoal, meeting), saferGoal, meeting, 'safer');
  if (saferPlan.feasible) return saferPlan;

  const safeGoal: Goal = {
    ...wish,
    target: vec(0, 0, sign * halfLength * safe.depth),
    speed: safe.pace * meeting.setup.profile.timeScale,
    spinWeight: 0,
    speedWeight: tuning.speedWeight * safe.speedWeight,
  };
  return planOf(search(safeGoal, meeting), safeGoal, meeting, 'safe');
}

function goalOf(
  { target, speed, spin, miss, wideSide, noise }: ShotIntent,
  side: Side,
  isServe: boolean,
  setup: MeasuredSetup,
): Goal {
  const aim = vec(target.x, 0, target.z);
  if (miss === 'long') aim.z += sideSign(side) * tuning.miss.long;
  if (miss === 'wide') {
    const toward = wideSide ?? (target.x < 0 ? -1 : 1);
    aim.x = toward * (derivedConstants(setup.cfg).halfWidth + tuning.miss.wide);
  }
  return {
    target: aim,
    speed,
    spin: scale(spin, noise?.spinShare ?? 1),
    spinWeight: noise?.spinWeight ?? 1,
    speedWeight: tuning.speedWeight,
    isServe,
    miss: miss ?? null,
  };
}

/**
 * Plays a computer's stroke: chosen for the ball as the player reads it, carried out with the player's error, and
 * met by the ball as it is.
 */
export function solveIntentStroke(
  ball: BallState,
  intent: ShotIntent,
  side: Side,
  rubber: ElasticResponse,
  setup: MeasuredSetup,
  isServe = false,
): StrokePlan {
  const { noise } = intent;
  const s = setup.profile.timeScale;
  const goal = goalOf(intent, side, isServe, setup);
  const meeting: Meeting = { ball, side, rubber, setup };
  if (!noise) return solveRacketAction(goal, meeting);

  const seen: BallState = {
    pos: ball.pos,
    vel: add(ball.vel, scale(noise.vel, s)),
    spin: add(ball.spin, scale(noise.spin, s)),
  };
  const { action, target } = solveRacketAction(goal, { ...meeting, ball: seen });
  const played = clampAction({
    lateral: action.lateral + noise.lateral,
    lift: action.lift + noise.lift,
    push: action.push * (1 + noise.push),
    brush: action.brush + noise.brush,
    sweep: action.sweep + noise.sweep,
  });
  return planOf(played, goal, meeting, target);
}
