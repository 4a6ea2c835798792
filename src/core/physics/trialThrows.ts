/**
 * Trial balls: thrown from one spot, a little harder or higher each time, until one comes down at the wanted depth.
 *
 * The answer is the one that halving a range step by step would give. But halving throws a ball at each step, and a
 * flight is what costs time. Where two balls came down on the same surface, a line through them tells nearly where
 * the answer lies, so most steps are settled without a throw.
 */
import { copy, copyInto, type Vec3 } from '#core/maths/vec3';
import { newBall } from './ballState';
import { type FlightModel, type FlightTrace, newFlightTrace, traceFlight } from './flightTrace';
import type { Side } from './physicsConfig';
import { xOnPlane } from './prediction';

/**
 * Where a ball counts as come down. One that flies on under the table ends far away: for a steep throw, such as a
 * serve from behind the table, only the table's level tells how far it went.
 */
export type ComesDown = 'at its first contact' | 'at the level of the table';

/** One search. A ball is thrown at `base` + `value` · `perUnit`. */
export interface Throw {
  readonly model: FlightModel;
  readonly from: Vec3;
  readonly spin: Vec3;
  readonly aim: Vec3;
  readonly forward: -1 | 1; // along z
  readonly reach: number; // m along z to the aim
  readonly horizon: number; // s
  readonly comesDown: ComesDown;
  readonly base: Vec3;
  readonly perUnit: Vec3;
}

/** Where a ball came down. */
export interface Thrown {
  vel: Vec3; // at the launch
  landing: Vec3; // first contact
  landsOn: Side | null; // half of the table; null: elsewhere
  netY: number | null; // height of the ball's centre over the net
  ex: number; // m beside the aim, toward +x
}

/** A value that was thrown, and where the ball came down. */
interface Throwing {
  value: number;
  depth: number; // m along z from the start
  on: FlightTrace['contact'] | 'unknown';
}

// The ends of the range in which the answer lies.
const short: Throwing = { value: 0.1, depth: 0.1, on: 'unknown' }; // falls short of the aim
const long: Throwing = { value: 0.1, depth: 0.1, on: 'unknown' }; // reaches it

const ball = newBall();
let trial = newFlightTrace();
let kept = newFlightTrace(); // the flight of `long`

/** Begins a search above a value that is known to fall short. */
export function searchAbove(value: number): void {
  short.value = value;
  short.on = 'unknown';
}

/** Throws a ball and narrows the range by it; true when it reaches the aim. */
export function reaches(search: Throw, value: number): boolean {
  const { model, from, forward, horizon, reach, comesDown } = search;
  launch(search, value);
  traceFlight(model, ball, horizon, trial);
  const z = trial.sank && comesDown === 'at the level of the table' ? trial.sankZ : trial.pos.z;
  const depth = (z - from.z) * forward;
  const far = depth >= reach;
  const end = far ? long : short;
  end.value = value;
  end.depth = depth;
  end.on = trial.contact;
  if (far) [kept, trial] = [trial, kept];
  return far;
}

function launch({ from, spin, base, perUnit }: Throw, value: number): void {
  copyInto(ball.pos, from);
  copyInto(ball.spin, spin);
  ball.vel.x = base.x + perUnit.x * value;
  ball.vel.y = base.y + perUnit.y * value;
  ball.vel.z = base.z + perUnit.z * value;
}

/** The least throw that reaches the aim, once one has been found that does. */
export function leastThrow(search: Throw, halvings: number): Thrown {
  let low = short.value;
  let high = long.value;
  if (short.on === 'unknown') {
    let lowest = high;
    for (let left = halvings; left > 0; left--) lowest = (low + lowest) / 2;
    reaches(search, lowest);
  }
  let settled = false;
  for (let left = halvings; left > 0; left--) {
    if (!settled && short.on === long.on) settled = closeIn(search, low, high, left);
    const middle = (low + high) / 2;
    if (middle >= long.value || (middle > short.value && reaches(search, middle))) high = middle;
    else low = middle;
  }
  launch(search, high);
  const x = xOnPlane(search.model, ball, search.aim.z) ?? kept.pos.x;
  return {
    vel: copy(ball.vel),
    landing: copy(kept.pos),
    landsOn: kept.contact === 'table' ? kept.side : null,
    netY: kept.crossed ? kept.netCrossY : null,
    ex: x - search.aim.x,
  };
}

const maxGuesses = 8;

/**
 * Throws where the line through the last two balls meets the aim's depth, always at a step of the halving. Done when
 * the line puts the answer right below a ball that reached the aim.
 */
function closeIn(search: Throw, low: number, high: number, halvings: number): boolean {
  let { value: lastValue, depth: lastDepth } = short;
  let { value, depth } = long;
  for (let i = 0; i < maxGuesses; i++) {
    const guess = value + ((search.reach - depth) * (value - lastValue)) / (depth - lastDepth);
    if (!(guess > short.value && guess < long.value)) return false;
    let below = low;
    let above = high;
    for (let left = halvings; left > 0; left--) {
      const middle = (below + above) / 2;
      if (middle >= guess) above = middle;
      else below = middle;
    }
    if (above >= long.value) {
      short.value = below;
      return true;
    }
    lastValue = value;
    lastDepth = depth;
    const end = reaches(search, above) ? long : short;
    if (short.on !== long.on) return false;
    value = end.value;
    depth = end.depth;
  }
  return false;
}
