/**
 * One tick of the measured ball, with every contact on its way, in order of time.
 *
 * Each pass flies the ball to the end of the tick, asks everything it could meet when that would be, goes back to the
 * earliest answer, lets the ball respond there, and flies on. Of answers at the same time the lower collider wins.
 * A tick resolves a few contacts at most; what is left of it then is dropped, and the next tick goes on from there.
 *
 * The state of a pass lies in this module, so a contact hook must not run a step itself.
 */
import { clamp } from '#core/maths/detMath';
import { copyInto, length, type Vec3, vec } from '#core/maths/vec3';
import { copyBallInto, newBall } from './ballState';
import { bounceOffNetCord, bounceOffNetMesh } from './classicBall';
import { arcadeBounceKick, type ContactInfo, contactImpulse, type ResponseModel } from './measuredContacts';
import { integrateMeasured, type MeasuredSetup } from './measuredFlight';
import { lateCatchSearch, newPaddleHit, type PaddleSweep, sweptPaddleContact } from './paddleSweep';
import { findSurfaceCrossing, hermitePos, netPlaneCrossing, type PassSegment } from './passSegment';
import { type BallState, derivedConstants, type Side, sideOfZ } from './physicsConfig';
import { netPostContact, tableEdgeContact } from './slabTouch';

type ContactKind = 'paddle' | 'table' | 'tableEdge' | 'tableSide' | 'netCord' | 'netMesh' | 'post' | 'floor';

/** The paddles are 0 and 1, as their sides. */
const colliders = { table: 2, slab: 3, net: 4, post: 5, floor: 6, none: 99 } as const;

export interface ContactRecord {
  kind: ContactKind;
  collider: number;
  side: Side; // half of the table, or the side that hit
  time: number; // s into the tick
  pos: Vec3; // centre of the ball
  normal: Vec3; // from the surface to the ball; zero at the net
  velIn: Vec3;
  spinIn: Vec3;
  velOut: Vec3;
  spinOut: Vec3;
  surfaceVel: Vec3;
  offset: Vec3; // on the blade, from its centre
  bladeRadius: number; // of that point; 1 is the blade's rim
  assist: number; // m by which the touch was pulled in
  assistPitch: number; // the contact hook writes these three
  assistBrush: number;
  assistPush: number;
  lateBy: number; // s since the blade met the ball
  normalSpeed: number; // real m/s
  restitution: number;
  edge: boolean;
}

interface StepResult {
  ball: BallState;
  contacts: number;
  budgetExhausted: boolean;
  droppedTime: number; // s
}

/** The records of a step are the first `count` items. */
interface ContactBuffer {
  readonly items: readonly ContactRecord[];
  count: number;
  budgetExhausted: boolean;
  droppedTime: number;
  readonly result: StepResult;
}

export interface ContactHooks {
  /** May this side's paddle touch the ball now? */
  mayHit(side: Side, ball: BallState): boolean;
  /** Told of each contact after the response; may change the ball. */
  contact(record: ContactRecord, ball: BallState): void;
}

function newContactRecord(): ContactRecord {
  return {
    kind: 'table',
    collider: colliders.table,
    side: 0,
    time: 0,
    pos: vec(),
    normal: vec(),
    velIn: vec(),
    spinIn: vec(),
    velOut: vec(),
    spinOut: vec(),
    surfaceVel: vec(),
    offset: vec(),
    bladeRadius: 0,
    assist: 0,
    assistPitch: 0,
    assistBrush: 0,
    assistPush: 1,
    lateBy: 0,
    normalSpeed: 0,
    restitution: 0,
    edge: false,
  };
}

export function newContactBuffer(size = 8): ContactBuffer {
  return {
    items: Array.from({ length: clamp(Math.floor(size), 1, 16) }, newContactRecord),
    count: 0,
    budgetExhausted: false,
    droppedTime: 0,
    result: { ball: newBall(), contacts: 0, budgetExhausted: false, droppedTime: 0 },
  };
}

const up: Readonly<Vec3> = { x: 0, y: 1, z: 0 };
const zero: Readonly<Vec3> = { x: 0, y: 0, z: 0 };

/** The ball at the end of the tick if it meets nothing more. */
const end = newBall();
const segment: PassSegment = { t0: 0, t1: 0, p0: zero, v0: zero, p1: zero, v1: zero };
const before = newBall();
const point = vec();
const info: ContactInfo = { normalSpeed: 0, slipSpeed: 0, restitution: 0, tangential: 0, sticking: false };
const paddleHits = [newPaddleHit(), newPaddleHit()] as const;

/** The earliest contact found in this pass. */
const next = {
  time: Number.POSITIVE_INFINITY,
  collider: colliders.none as number,
  kind: 'table' as ContactKind,
  normal: vec(),
  paddle: null as PaddleSweep | null,
};

const last = { collider: colliders.none as number, time: -1 };

/** What the ball lies or rolls on at the start of a pass. */
const resting = { table: false, floor: false };

/** Returns whether the touch is the earliest so far. */
function offerCandidate(time: number, collider: number, kind: ContactKind): boolean {
  const isEarlier = time < next.time || (time === next.time && collider < next.collider);
  if (!isEarlier) return false;
  next.time = time;
  next.collider = collider;
  next.kind = kind;
  return true;
}

/** A touch of what the ball has just left counts only after it has travelled a little. */
function sameContactAgain(collider: number, time: number, speed: number, separation: number): boolean {
  return collider === last.collider && (time - last.time) * speed < separation;
}

function settleOnSurface(ball: BallState, height: number): void {
  if (ball.pos.y >= height) return;
  ball.pos.y = height;
  if (ball.vel.y < 0) ball.vel.y = 0;
}

function settleWhereResting(ball: BallState, tableHeight: number, floorHeight: number): void {
  if (resting.table) settleOnSurface(ball, tableHeight);
  if (resting.floor) settleOnSurface(ball, floorHeight);
}

/** Flies the ball for `dt` game seconds, a tick or what is left of one. */
export function measuredStep(
  ball: BallState,
  dt: number,
  setup: MeasuredSetup,
  paddles: readonly PaddleSweep[],
  buffer: ContactBuffer,
  hooks: ContactHooks | null,
): StepResult {
  const { cfg, profile, wind } = setup;
  const floorHeight = cfg.ball.radius;
  const tableHeight = cfg.table.height + cfg.ball.radius;
  const budget = Math.min(profile.timeline.contactBudget, buffer.items.length);
  buffer.count = 0;
  buffer.budgetExhausted = false;
  buffer.droppedTime = 0;
  last.collider = colliders.none;
  last.time = -1;

  let now = 0;
  let passesLeft = budget + 4; // some passes end in a touch without a response
  while (now < dt) {
    if (passesLeft === 0) {
      giveUp(buffer, dt - now);
      break;
    }
    passesLeft--;

    integrateMeasured(ball, dt - now, wind, profile, end);
    segment.t0 = now;
    segment.t1 = dt;
    segment.p0 = ball.pos;
    segment.v0 = ball.vel;
    segment.p1 = end.pos;
    segment.v1 = end.vel;
    findNextContact(ball, dt, setup, paddles, hooks);
    if (next.collider === colliders.none) {
      copyBallInto(ball, end);
      settleWhereResting(ball, tableHeight, floorHeight);
      break;
    }

    const time = clamp(next.time, now, dt);
    const direction = ball.pos.z > 0 ? -1 : 1;
    integrateMeasured(ball, time - now, wind, profile, ball);
    settleWhereResting(ball, tableHeight, floorHeight);
    if (buffer.count === budget) {
      giveUp(buffer, dt - time);
      break;
    }
    resolveContact(ball, time, direction, setup, buffer, hooks);
    last.collider = next.collider;
    last.time = time;
    now = time;
  }

  const { result } = buffer;
  result.ball = ball;
  result.contacts = buffer.count;
  result.budgetExhausted = buffer.budgetExhausted;
  result.droppedTime = buffer.droppedTime;
  return result;
}

function giveUp(buffer: ContactBuffer, timeLeft: number): void {
  buffer.budgetExhausted = true;
  buffer.droppedTime = timeLeft;
}

/** Fills `next` with the earliest contact of the segment, and `resting`. */
function findNextContact(
  ball: BallState,
  dt: number,
  { cfg, profile }: MeasuredSetup,
  paddles: readonly PaddleSweep[],
  hooks: ContactHooks | null,
): void {
  const { table, net } = cfg;
  const { timeline, timeScale } = profile;
  const { separation } = timeline;
  const derived = derivedConstants(cfg);
  const { halfWidth, halfLength, netTop } = derived;
  const radius = cfg.ball.radius;
  const tableHeight = table.height + radius;
  const innerWidth = halfWidth - table.edgeRadius;
  const innerLength = halfLength - table.edgeRadius;
  const { pos, vel } = ball;
  const { t0, t1 } = segment;
  const speed = length(vel);

  const isSlow = Math.abs(vel.y) <= timeline.restSpeed * timeScale;
  const isOverTop = Math.abs(pos.x) <= innerWidth && Math.abs(pos.z) <= innerLength;
  resting.table = isSlow && isOverTop && Math.abs(pos.y - tableHeight) <= separation;
  resting.floor = isSlow && Math.abs(pos.y - radius) <= separation;
  next.time = Number.POSITIVE_INFINITY;
  next.collider = colliders.none;

  for (const sweep of paddles) {
    const { side } = sweep;
    if (!sweep.enabled || (hooks && !hooks.mayHit(side, ball))) continue;
    const hit = paddleHits[side];
    const isSame = last.collider === side && last.time === t0;
    const touches =
      sweptPaddleContact(sweep, segment, dt, radius, timeScale, timeline, hit, isSame) ||
      (!isSame && lateCatchSearch(sweep, segment, dt, radius, timeScale, hit, timeline.paddleSamples));
    if (!touches || sameContactAgain(side, hit.time, speed, separation)) continue;
    if (offerCandidate(hit.time, side, 'paddle')) next.paddle = sweep;
  }

  if (!resting.table) {
    const hasBounced = last.collider === colliders.table && last.time === t0;
    const time = findSurfaceCrossing(segment, tableHeight, timeline, hasBounced);
    if (Number.isFinite(time) && !sameContactAgain(colliders.table, time, speed, separation)) {
      hermitePos(segment, time, point);
      const isOnTop = Math.abs(point.x) <= innerWidth && Math.abs(point.z) <= innerLength;
      if (isOnTop) offerCandidate(time, colliders.table, 'table');
    }
  }

  const slab = tableEdgeContact(pos, end.pos, vel, end.vel, cfg, derived);
  if (slab) {
    const time = t0 + slab.t * (t1 - t0);
    const isNew = !sameContactAgain(colliders.slab, time, speed, separation);
    if (isNew && offerCandidate(time, colliders.slab, slab.edge ? 'tableEdge' : 'tableSide')) {
      copyInto(next.normal, slab.normal);
    }
  }

  const netTime = netPlaneCrossing(segment, timeline);
  if (Number.isFinite(netTime) && !sameContactAgain(colliders.net, netTime, speed, separation)) {
    const { x, y } = hermitePos(segment, netTime, point);
    const touches =
      Math.abs(x) <= halfWidth + net.overhang && y >= table.height - radius && y <= netTop + radius;
    if (touches) offerCandidate(netTime, colliders.net, y > netTop - net.tapeDepth ? 'netCord' : 'netMesh');
  }

  const post = netPostContact(pos, end.pos, vel, end.vel, cfg, derived);
  if (post) {
    const time = t0 + post.t * (t1 - t0);
    const isNew = !sameContactAgain(colliders.post, time, speed, separation);
    if (isNew && offerCandidate(time, colliders.post, 'post')) copyInto(next.normal, post.normal);
  }

  if (!resting.floor) {
    const hasBounced = last.collider === colliders.floor && last.time === t0;
    const time = findSurfaceCrossing(segment, radius, timeline, hasBounced);
    if (Number.isFinite(time) && !sameContactAgain(colliders.floor, time, speed, separation)) {
      offerCandidate(time, colliders.floor, 'floor');
    }
  }
}

/** Lets the ball respond to `next` and records it; a ball that turns out not to approach is left as it is. */
function resolveContact(
  ball: BallState,
  time: number,
  direction: -1 | 1,
  { cfg, profile }: MeasuredSetup,
  buffer: ContactBuffer,
  hooks: ContactHooks | null,
): void {
  const record = buffer.items[buffer.count];
  const { kind } = next;
  copyBallInto(before, ball);
  record.side = sideOfZ(ball.pos.z);
  record.bladeRadius = 0;
  record.assist = 0;
  record.assistPitch = 0;
  record.assistBrush = 0;
  record.assistPush = 1;
  record.lateBy = 0;
  record.edge = kind === 'tableEdge';
  copyInto(record.offset, zero);

  let normal: Readonly<Vec3> = next.normal;
  let surfaceVel = zero;
  let model: ResponseModel | null = null;
  switch (kind) {
    case 'paddle':
      if (next.paddle) {
        const hit = paddleHits[next.paddle.side];
        model = next.paddle.response;
        normal = hit.normal;
        surfaceVel = hit.surfaceVel;
        record.side = next.paddle.side;
        record.bladeRadius = hit.bladeRadius;
        record.assist = hit.assist;
        copyInto(record.offset, hit.offset);
        if (hit.lateBy > 0) {
          record.lateBy = hit.lateBy;
          copyInto(ball.pos, hit.pos);
          copyInto(before.pos, hit.pos);
        }
      }
      break;
    case 'table':
      ball.pos.y = cfg.table.height + cfg.ball.radius;
      normal = up;
      model = profile.table;
      break;
    case 'tableEdge':
      model = profile.table;
      break;
    case 'tableSide':
      model = profile.approximations.tableSide;
      break;
    case 'post':
      model = profile.approximations.post;
      break;
    case 'floor':
      ball.pos.y = cfg.ball.radius;
      normal = up;
      model = profile.approximations.floor;
      break;
    default:
      normal = zero;
  }

  if (model) {
    if (!contactImpulse(ball, normal, surfaceVel, model, profile, ball, info)) return;
    if (kind === 'table') arcadeBounceKick(before, ball, profile);
    const isLevel = kind === 'table' || kind === 'floor';
    if (isLevel && info.normalSpeed < profile.timeline.restSpeed) ball.vel.y = 0;
  } else {
    meetNet(ball, kind === 'netCord', direction, cfg);
    info.normalSpeed = Math.abs(before.vel.z) / profile.timeScale;
    info.restitution = 0;
  }

  record.kind = kind;
  record.collider = next.collider;
  record.time = time;
  record.normalSpeed = info.normalSpeed;
  record.restitution = info.restitution;
  copyInto(record.pos, before.pos);
  copyInto(record.velIn, before.vel);
  copyInto(record.spinIn, before.spin);
  copyInto(record.normal, normal);
  copyInto(record.surfaceVel, surfaceVel);
  copyInto(record.velOut, ball.vel);
  copyInto(record.spinOut, ball.spin);
  buffer.count++;
  if (hooks) {
    hooks.contact(record, ball);
    copyInto(record.velOut, ball.vel);
    copyInto(record.spinOut, ball.spin);
  }
  if (record.lateBy > 0) {
    ball.pos.x += ball.vel.x * record.lateBy;
    ball.pos.y += ball.vel.y * record.lateBy;
    ball.pos.z += ball.vel.z * record.lateBy;
  }
}

/** The net follows the classic rules: nobody has measured one. */
function meetNet(ball: BallState, cord: boolean, direction: -1 | 1, cfg: MeasuredSetup['cfg']): void {
  const { pos, vel, spin } = ball;
  const bounced = cord
    ? bounceOffNetCord(pos, vel, spin, direction, cfg, derivedConstants(cfg).netTop)
    : bounceOffNetMesh(pos, vel, spin, direction, cfg);
  copyBallInto(ball, bounced);
}
