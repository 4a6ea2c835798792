/**
 * A ball flown ahead to the first thing it meets: the ground under all predictions and launch solvers.
 *
 * A stroke tries thousands of launches within one tick. So a trace allocates nothing, works out the response to a
 * contact only for the flight that is kept, and flies the measured model in steps of two ticks. What it leaves out
 * to be quick are the table's edges and sides and the net's posts.
 *
 * In the classic model a trace is the match's own steps, with every contact in it.
 */
import { copyInto, type Vec3 } from '#core/maths/vec3';
import { activeFlightProfile } from './activeProfile';
import { withOneSubstep } from './artifact';
import { copyBallInto, newBall } from './ballState';
import { flightStep, stepBallWithContacts } from './classicBall';
import { arcadeBounceKick, contactImpulse } from './measuredContacts';
import { integrateMeasured, type MeasuredProfile, type MeasuredSetup, measuredSetup } from './measuredFlight';
import { type BallState, derivedConstants, type PhysicsConfig, type Side, sideOfZ } from './physicsConfig';

/** What a flight needs to know, worked out once for a config and a profile. */
export interface FlightModel {
  readonly config: PhysicsConfig;
  readonly measured: MeasuredFlightModel | null; // null: the classic model
  readonly tick: number; // s
  readonly radius: number; // of the ball
  readonly netTop: number;
  readonly contactHeight: number; // of the ball's centre when it touches the table
}

interface MeasuredFlightModel {
  readonly setup: MeasuredSetup;
  readonly fine: MeasuredProfile; // as the match flies it
  readonly coarse: MeasuredProfile; // with a single substep
  readonly wind: Vec3 | null;
  readonly netHalfWidth: number; // with its overhang
  readonly netLow: number; // heights of the ball's centre at which it touches the net
  readonly netHigh: number;
  readonly cordFrom: number;
  readonly innerHalfWidth: number; // of the table top without its rounded edge
  readonly innerHalfLength: number;
}

/** Where a flight ended. `ball` is the ball at the contact; `bounceTraced` adds the response. */
export interface FlightTrace {
  contact: 'none' | 'table' | 'tableSide' | 'net' | 'floor';
  side: Side; // of a table contact
  edge: boolean;
  cord: boolean;
  post: boolean;
  time: number; // s from the start
  crossed: boolean; // the net plane
  netCrossY: number; // height of the centre there
  sank: boolean; // beside the table, below the height at which a ball lies on it
  sankZ: number; // where it did so
  pos: Vec3; // centre at the contact, or at the end
  ball: BallState;
}

export function newFlightTrace(): FlightTrace {
  return {
    contact: 'none',
    side: 0,
    edge: false,
    cord: false,
    post: false,
    time: 0,
    crossed: false,
    netCrossY: 0,
    sank: false,
    sankZ: 0,
    pos: { x: 0, y: 0, z: 0 },
    ball: newBall(),
  };
}

const models = new WeakMap<PhysicsConfig | MeasuredSetup, FlightModel>();

/** The model of a profile, of the classic engine for null, and of the match that is being stepped by default. */
export function flightModel(
  config: PhysicsConfig,
  profile: MeasuredProfile | null = activeFlightProfile(),
): FlightModel {
  const setup = profile && measuredSetup(config, profile);
  let model = models.get(setup ?? config);
  if (!model) {
    model = makeFlightModel(config, setup);
    models.set(setup ?? config, model);
  }
  return model;
}

function makeFlightModel(config: PhysicsConfig, setup: MeasuredSetup | null): FlightModel {
  const { table, net, ball } = config;
  const { dt, netTop, halfWidth, halfLength } = derivedConstants(config);
  const measured = setup && {
    setup,
    fine: setup.profile,
    coarse: withOneSubstep(setup.profile),
    wind: setup.wind,
    netHalfWidth: halfWidth + net.overhang,
    netLow: table.height - ball.radius,
    netHigh: netTop + ball.radius,
    cordFrom: netTop - net.tapeDepth,
    innerHalfWidth: halfWidth - table.edgeRadius,
    innerHalfLength: halfLength - table.edgeRadius,
  };
  return {
    config,
    measured,
    tick: dt,
    radius: ball.radius,
    netTop,
    contactHeight: table.height + ball.radius,
  };
}

/** Flies a ball for one tick through air and anything else. */
export function flyFree(model: FlightModel, ball: BallState, out: BallState): void {
  const { measured, tick } = model;
  if (measured) integrateMeasured(ball, tick, measured.wind, measured.fine, out);
  else flightStep(ball, tick, model.config, out);
}

/** Flies a ball to its first contact or for `horizon` seconds. */
export function traceFlight(model: FlightModel, ball: BallState, horizon: number, out: FlightTrace): void {
  out.edge = false;
  out.cord = false;
  out.post = false;
  out.crossed = false;
  out.sank = false;
  if (model.measured) traceMeasured(model, model.measured, ball, horizon, out);
  else traceClassic(model, ball, horizon, out);
}

const flown = [newBall(), newBall()] as const;

function traceClassic(model: FlightModel, start: BallState, horizon: number, out: FlightTrace): void {
  const { tick, config, contactHeight } = model;
  const [ball] = flown;
  copyBallInto(ball, start);
  for (let n = 0; n * tick < horizon; n++) {
    const { y, z } = ball.pos;
    const { contact } = stepBallWithContacts(ball, tick, config, ball);
    if (!out.crossed && Math.sign(z) !== Math.sign(ball.pos.z)) {
      out.crossed = true;
      out.netCrossY = y + ((ball.pos.y - y) * z) / (z - ball.pos.z);
    }
    if (!contact) {
      if (y >= contactHeight && ball.pos.y < contactHeight) {
        out.sank = true;
        out.sankZ = ball.pos.z;
      }
      continue;
    }
    out.contact = contact.type;
    out.time = (n + 1) * tick;
    out.side = sideOfZ(contact.pos.z);
    if (contact.type === 'table') out.edge = contact.edge === true;
    if (contact.type === 'net') {
      out.cord = contact.cord;
      out.post = contact.post === true;
    }
    copyInto(out.pos, contact.pos);
    copyBallInto(out.ball, ball);
    return;
  }
  endInTheAir(ball, horizon, out);
}

function traceMeasured(
  model: FlightModel,
  measured: MeasuredFlightModel,
  start: BallState,
  horizon: number,
  out: FlightTrace,
): void {
  const { contactHeight, radius } = model;
  const { coarse, wind } = measured;
  const step = 2 * model.tick;
  let [from, to] = flown;
  copyBallInto(from, start);

  for (let n = 0; n * step < horizon; n++) {
    integrateMeasured(from, step, wind, coarse, to);
    const { x: x0, y: y0, z: z0 } = from.pos;
    const { x: x1, y: y1, z: z1 } = to.pos;

    let netAt = 2; // share of the step; above 1 is none
    if ((z0 > 0 && z1 <= 0) || (z0 < 0 && z1 >= 0)) {
      const share = z0 / (z0 - z1);
      const y = y0 + (y1 - y0) * share;
      if (!out.crossed) {
        out.crossed = true;
        out.netCrossY = y;
      }
      const x = x0 + (x1 - x0) * share;
      if (Math.abs(x) <= measured.netHalfWidth && y >= measured.netLow && y <= measured.netHigh)
        netAt = share;
    }

    let tableAt = 2;
    if (y0 >= contactHeight && y1 < contactHeight) {
      const share = (y0 - contactHeight) / (y0 - y1);
      const x = x0 + (x1 - x0) * share;
      const z = z0 + (z1 - z0) * share;
      if (Math.abs(x) <= measured.innerHalfWidth && Math.abs(z) <= measured.innerHalfLength) tableAt = share;
      else {
        out.sank = true;
        out.sankZ = z;
      }
    }

    if (netAt < tableAt) {
      touch(from, to, netAt, out);
      out.contact = 'net';
      out.cord = out.pos.y > measured.cordFrom;
      out.time = (n + netAt) * step;
      return;
    }
    if (tableAt <= 1) {
      touch(from, to, tableAt, out);
      out.contact = 'table';
      out.side = sideOfZ(out.pos.z);
      out.pos.y = contactHeight;
      out.ball.pos.y = contactHeight;
      out.time = (n + tableAt) * step;
      return;
    }
    if (y1 < radius && to.vel.y < 0) {
      const floorAt = y0 > radius ? (y0 - radius) / (y0 - y1) : 0;
      touch(from, to, floorAt, out);
      out.contact = 'floor';
      out.pos.y = radius;
      out.ball.pos.y = radius;
      out.time = (n + floorAt) * step;
      return;
    }
    [from, to] = [to, from];
  }
  endInTheAir(from, horizon, out);
}

function touch(from: BallState, to: BallState, share: number, out: FlightTrace): void {
  const { pos, vel, spin } = out.ball;
  pos.x = from.pos.x + (to.pos.x - from.pos.x) * share;
  pos.y = from.pos.y + (to.pos.y - from.pos.y) * share;
  pos.z = from.pos.z + (to.pos.z - from.pos.z) * share;
  vel.x = from.vel.x + (to.vel.x - from.vel.x) * share;
  vel.y = from.vel.y + (to.vel.y - from.vel.y) * share;
  vel.z = from.vel.z + (to.vel.z - from.vel.z) * share;
  copyInto(spin, from.spin);
  copyInto(out.pos, pos);
}

function endInTheAir(ball: BallState, horizon: number, out: FlightTrace): void {
  out.contact = 'none';
  out.time = horizon;
  copyInto(out.pos, ball.pos);
  copyBallInto(out.ball, ball);
}

const up: Vec3 = { x: 0, y: 1, z: 0 };
const still: Vec3 = { x: 0, y: 0, z: 0 };
const beforeBounce = newBall();

/** Lets a ball that was traced to the table bounce off it. The classic model has done so already. */
export function bounceTraced(model: FlightModel, trace: FlightTrace): void {
  const { measured } = model;
  if (!measured || trace.contact !== 'table') return;
  const { fine } = measured;
  copyBallInto(beforeBounce, trace.ball);
  const bounced = contactImpulse(beforeBounce, up, still, fine.table, fine, trace.ball, null);
  if (bounced && fine.arcade) arcadeBounceKick(beforeBounce, trace.ball, fine);
}
