/**
 * Would this ball be a good shot? The judge of the solvers that look for a racket motion.
 *
 * A search asks it many times within one tick, so it has a quick way, in coarse steps; the exact one flies the ball as
 * the match will. Posts, edges and the table's sides are left out.
 */
import { lerpInto, type Vec3, vec } from '#core/maths/vec3';
import { withOneSubstep } from '#core/physics/artifact';
import { copyBallInto, newBall } from '#core/physics/ballState';
import { contactImpulse } from '#core/physics/measuredContacts';
import { integrateMeasured, type MeasuredSetup } from '#core/physics/measuredFlight';
import { type BallState, derivedConstants, type Side, sideSign } from '#core/physics/physicsConfig';

export type FlightStatus =
  | 'good'
  | 'out'
  | 'net'
  | 'wrongWay' // does not leave toward the opponent
  | 'serveFault'
  | 'none'; // nothing happened in time

export interface FlightVerdict {
  readonly status: FlightStatus;
  readonly clearance: number | null; // m between the ball and the net's top; null when it didn't get there
  readonly landing: Vec3 | null; // on the level of the table top, also beside the table
}

const quickStep = 1 / 30; // s
const maxFlight = 1.6; // s, in real time

const up: Readonly<Vec3> = { x: 0, y: 1, z: 0 };
const still: Readonly<Vec3> = { x: 0, y: 0, z: 0 };
const ends = [newBall(), newBall()] as const;

/** Moves `from` to a share of its way to `to`. */
function goTo(from: BallState, to: BallState, share: number): void {
  lerpInto(from.pos, from.pos, to.pos, share);
  lerpInto(from.vel, from.vel, to.vel, share);
  lerpInto(from.spin, from.spin, to.spin, share);
}

/** Judges a ball just after the contact. A serve has to bounce on the server's half first. */
export function checkFlight(
  ball: BallState,
  side: Side,
  isServe: boolean,
  { cfg, profile, wind }: MeasuredSetup,
  precision: 'quick' | 'exact',
): FlightVerdict {
  const sign = sideSign(side);
  if (!(ball.vel.z * sign > 0)) return { status: 'wrongWay', clearance: null, landing: null };

  const { dt, halfWidth, halfLength, netTop } = derivedConstants(cfg);
  const { radius } = cfg.ball;
  const { height } = cfg.table;
  const isQuick = precision === 'quick';
  const step = isQuick ? quickStep : dt;
  const flown = isQuick ? withOneSubstep(profile) : profile;
  const horizon = maxFlight / profile.timeScale;
  let clearance: number | null = null;
  let mustBounce = isServe;
  let [from, to] = ends;
  copyBallInto(from, ball);

  for (let n = 0; n * step < horizon; n++) {
    integrateMeasured(from, step, wind, flown, to);
    const a = from.pos;
    const b = to.pos;
    if (a.z * sign < 0 && b.z * sign >= 0) {
      if (mustBounce) return { status: 'serveFault', clearance, landing: null };
      const share = a.z / (a.z - b.z);
      const x = a.x + (b.x - a.x) * share;
      clearance = a.y + (b.y - a.y) * share - radius - netTop;
      const meetsNet = clearance < 0 && Math.abs(x) <= halfWidth + cfg.net.overhang + radius;
      if (meetsNet) return { status: 'net', clearance, landing: null };
    }

    const contactHeight = height + radius;
    if (a.y >= contactHeight && b.y < contactHeight) {
      const share = (a.y - contactHeight) / (a.y - b.y);
      const x = a.x + (b.x - a.x) * share;
      const z = a.z + (b.z - a.z) * share;
      const isOnTable = Math.abs(x) <= halfWidth && Math.abs(z) <= halfLength;
      const isAcross = z * sign > 0;
      if (!mustBounce) {
        const status = isOnTable && isAcross ? 'good' : 'out';
        return { status, clearance, landing: vec(x, height, z) };
      }
      if (!isOnTable || isAcross) return { status: 'serveFault', clearance, landing: null };
      mustBounce = false;
      goTo(from, to, share);
      from.pos.y = contactHeight;
      contactImpulse(from, up, still, profile.table, profile, from);
      continue;
    }
    if (b.y < radius) return { status: 'out', clearance, landing: null };
    const spare = from;
    from = to;
    to = spare;
  }
  return { status: 'none', clearance, landing: null };
}
