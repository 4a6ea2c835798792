/**
 * The classic ball: tuned by hand, not by measurement.
 *
 * Drag, gravity and a Magnus lift that is capped, because real lift at high spin would carry the ball off the table,
 * and stronger sideways, because a curve should be seen. A tick is one midpoint step and meets one contact at most;
 * what is left of the tick after a bounce is flown straight.
 *
 * Functions return new balls. Those that run every tick write into `out` when it is given; it may be the ball itself.
 */
import { clamp, detExp, length2 } from '#core/maths/detMath';
import {
  add,
  addScaled,
  clampLength,
  copy,
  copyInto,
  cross,
  dot,
  length,
  lerpInto,
  scale,
  type Vec3,
  vec,
} from '#core/maths/vec3';
import { newBall } from './ballState';
import {
  type BallState,
  basePhysicsConfig,
  type DerivedConstants,
  derivedConstants,
  type PhysicsConfig,
  type Side,
  sideOfZ,
} from './physicsConfig';
import { netPostContact, tableEdgeContact } from './slabTouch';

/** What the ball touched. `pos` is its centre at that moment. */
export type FlightContact =
  | { type: 'table'; side: Side; pos: Vec3; edge?: boolean } // edge: the rounded top edge
  | { type: 'tableSide'; pos: Vec3 }
  | { type: 'net'; pos: Vec3; cord: boolean; post?: boolean } // cord: the tape; neither: the mesh
  | { type: 'floor'; pos: Vec3 };

interface BallStep {
  ball: BallState;
  contact: FlightContact | null;
}

/** Written by `flightAccel`. */
const acceleration = { x: 0.1, y: 0.1, z: 0.1 };

function flightAccel(
  vx: number,
  vy: number,
  vz: number,
  spin: Readonly<Vec3>,
  { ball, gravity }: PhysicsConfig,
  { dragK, magnusK, maxLiftK, maxSideLiftK }: DerivedConstants,
): void {
  const { wind } = ball;
  const x = wind ? vx - wind.x : vx;
  const y = wind ? vy - wind.y : vy;
  const z = wind ? vz - wind.z : vz;
  const speed = Math.sqrt(x * x + y * y + z * z);
  const speedSquared = speed * speed;
  const drag = -dragK * speed;

  const lift = clamp((spin.z * x - spin.x * z) * magnusK, -maxLiftK * speedSquared, maxLiftK * speedSquared);
  let sideX = (spin.y * z - spin.z * y) * magnusK * ball.sideLiftGain;
  let sideZ = (spin.x * y - spin.y * x) * magnusK * ball.sideLiftGain;
  const side = length2(sideX, sideZ);
  const maxSide = maxSideLiftK * speedSquared;
  if (side > maxSide) {
    sideX *= maxSide / side;
    sideZ *= maxSide / side;
  }
  acceleration.x = x * drag + sideX;
  acceleration.y = y * drag + lift - gravity;
  acceleration.z = z * drag + sideZ;
}

/** The ball after dt, meeting nothing. */
export function flightStep(
  ball: Readonly<BallState>,
  dt: number,
  config: PhysicsConfig = basePhysicsConfig,
  out: BallState = newBall(),
): BallState {
  const derived = derivedConstants(config);
  const { pos, vel, spin } = ball;
  flightAccel(vel.x, vel.y, vel.z, spin, config, derived);
  const middleX = vel.x + acceleration.x * (dt / 2);
  const middleY = vel.y + acceleration.y * (dt / 2);
  const middleZ = vel.z + acceleration.z * (dt / 2);
  flightAccel(middleX, middleY, middleZ, spin, config, derived);
  const spinLeft = detExp(-dt / config.ball.spinDecay);

  out.pos.x = pos.x + middleX * dt;
  out.pos.y = pos.y + middleY * dt;
  out.pos.z = pos.z + middleZ * dt;
  out.vel.x = vel.x + acceleration.x * dt;
  out.vel.y = vel.y + acceleration.y * dt;
  out.vel.z = vel.z + acceleration.z * dt;
  out.spin.x = spin.x * spinLeft;
  out.spin.y = spin.y * spinLeft;
  out.spin.z = spin.z * spinLeft;
  return out;
}

/**
 * What friction changes while a surface pushes the ball off with `push` (impulse per mass). It stops at the limit of
 * the surface's grip, or when the ball has begun to roll.
 */
export function frictionImpulse(
  vel: Vec3,
  spin: Vec3,
  normal: Vec3,
  push: number,
  friction: number,
  radius: number,
  grip = 1,
): { vel: Vec3; spin: Vec3 } {
  const toContact = scale(normal, -radius);
  const sliding = add(addScaled(vel, normal, -dot(vel, normal)), cross(spin, toContact));
  const speed = length(sliding);
  if (speed < 1e-9) return { vel: vec(), spin: vec() };
  const untilRolling = 0.4 * speed * grip;
  const change = scale(sliding, -Math.min(friction * push, untilRolling) / speed);
  return { vel: change, spin: scale(cross(toContact, change), 1.5 / (radius * radius)) };
}

/** Returns the ball itself when it isn't moving into the surface. */
function bounceOffSurface(
  ball: BallState,
  normal: Vec3,
  restitution: number,
  friction: number,
  config: PhysicsConfig,
): BallState {
  const approach = dot(ball.vel, normal);
  if (approach >= 0) return ball;
  const push = (1 + restitution) * -approach;
  const change = frictionImpulse(ball.vel, ball.spin, normal, push, friction, config.ball.radius);
  return {
    pos: copy(ball.pos),
    vel: addScaled(add(ball.vel, change.vel), normal, push),
    spin: clampLength(add(ball.spin, change.spin), config.ball.maxSpin),
  };
}

const up: Vec3 = { x: 0, y: 1, z: 0 };

/** Returns the ball itself when it isn't coming down. */
export function bounceOffTable(ball: BallState, config: PhysicsConfig = basePhysicsConfig): BallState {
  const { restitution, friction, sideKick } = config.table;
  const fall = ball.vel.y;
  if (fall >= 0) return ball;
  const push = (1 + restitution) * -fall;
  const change = frictionImpulse(ball.vel, ball.spin, up, push, friction, config.ball.radius);
  const vel = add(ball.vel, change.vel);
  vel.y = -restitution * fall;

  const forward = length2(vel.x, vel.z);
  if (forward > 1e-6 && sideKick > 0) {
    const kick = sideKick * ball.spin.y;
    const { x, z } = vel;
    vel.x = x + (kick * z) / forward;
    vel.z = z - (kick * x) / forward;
  }
  return {
    pos: copy(ball.pos),
    vel,
    spin: clampLength(add(ball.spin, change.spin), config.ball.maxSpin),
  };
}

/**
 * The ball touches the tape: it rolls over or drops back. Height decides, and topspin helps it climb.
 * `direction` is where it goes along z.
 */
export function bounceOffNetCord(
  pos: Vec3,
  vel: Vec3,
  spin: Vec3,
  direction: -1 | 1,
  { net, ball }: PhysicsConfig,
  netTop: number,
): BallState {
  const height = (pos.y - netTop) / ball.radius; // in ball radii, as all of the balance
  const forward = Math.abs(vel.z);
  const climbed = height + net.cordSpinClimb * spin.x * direction;
  const balance = clamp((climbed - net.cordBalance) / (1 - net.cordBalance), -1, 1);
  const rollsOver = balance >= 0;
  const centred = 1 - Math.min(1, Math.abs(height));
  return {
    pos: vec(pos.x, pos.y, rollsOver ? direction * 0.0001 : -direction * (ball.radius + 0.001)),
    vel: vec(
      vel.x * net.cordSideKeep,
      net.cordLift + net.cordPop * forward * centred + Math.max(0, vel.y) * net.cordKeep,
      direction * forward * ((rollsOver ? net.cordKeep : net.cordBack) * balance),
    ),
    spin: scale(spin, 0.5),
  };
}

/** The mesh catches the ball, which drops back on the side it came from. */
export function bounceOffNetMesh(
  pos: Vec3,
  vel: Vec3,
  spin: Vec3,
  direction: -1 | 1,
  { net, ball }: PhysicsConfig,
): BallState {
  return {
    pos: vec(pos.x, pos.y, -direction * (ball.radius + 0.001)),
    vel: vec(vel.x * 0.4, vel.y * 0.4, -vel.z * net.restitution),
    spin: scale(spin, 0.3),
  };
}

const start = newBall(); // of the tick
const met = newBall(); // the ball at the contact

/** The ball one tick on, with the first contact on its way. */
export function stepBallWithContacts(
  ball: Readonly<BallState>,
  dt: number,
  config: PhysicsConfig = basePhysicsConfig,
  out: BallState = newBall(),
): BallStep {
  copyInto(start.pos, ball.pos);
  copyInto(start.vel, ball.vel);
  flightStep(ball, dt, config, out);

  const derived = derivedConstants(config);
  const { pos: from, vel: velFrom } = start;
  const { pos: to, vel: velTo } = out;
  const top = tableTopAt(from, out, config, derived);
  const slab = tableEdgeContact(from, to, velFrom, velTo, config, derived);
  const post = netPostContact(from, to, velFrom, velTo, config, derived);
  const net = netAt(from, to, config, derived);
  const floor = floorAt(from, out, config.ball.radius);

  const t = Math.min(top, slab ? slab.t : never, post ? post.t : never, net, floor);
  if (t === never) return { ball: out, contact: null };

  lerpInto(met.pos, from, to, t);
  lerpInto(met.vel, velFrom, velTo, t);
  copyInto(met.spin, out.spin);
  const left = dt * (1 - t);
  const { table } = config;

  // On a tie the first of these counts.
  if (t === top) {
    met.pos.y = table.height + config.ball.radius;
    const contact: FlightContact = { type: 'table', side: sideOfZ(met.pos.z), pos: copy(met.pos) };
    return leave(out, bounceOffTable(met, config), left, contact);
  }
  if (slab && t === slab.t) {
    const { pos, normal, edge } = slab;
    const restitution = edge ? table.restitution : table.sideRestitution;
    const contact: FlightContact = edge
      ? { type: 'table', side: sideOfZ(pos.z), pos, edge }
      : { type: 'tableSide', pos };
    return leave(out, bounceOffSurface(met, normal, restitution, table.friction, config), left, contact);
  }
  if (post && t === post.t) {
    const { postRestitution, postFriction } = config.net;
    const contact: FlightContact = { type: 'net', pos: post.pos, cord: false, post: true };
    return leave(
      out,
      bounceOffSurface(met, post.normal, postRestitution, postFriction, config),
      left,
      contact,
    );
  }
  if (t === net) return meetNet(out, from.z > 0 ? -1 : 1, config, derived.netTop);
  return meetFloor(out, config.ball);
}

const never = Number.POSITIVE_INFINITY;

function tableTopAt(
  from: Vec3,
  { pos: to, vel }: BallState,
  { table, ball }: PhysicsConfig,
  { halfWidth, halfLength }: DerivedConstants,
): number {
  const contactHeight = table.height + ball.radius;
  // The last bounce may have left the ball a rounding error too low.
  if (from.y < contactHeight - 1e-6 || to.y >= Math.min(from.y, contactHeight) || vel.y >= 0) return never;
  const t = (from.y - contactHeight) / (from.y - to.y);
  const x = from.x + (to.x - from.x) * t;
  const z = from.z + (to.z - from.z) * t;
  const onTop = Math.abs(x) <= halfWidth - table.edgeRadius && Math.abs(z) <= halfLength - table.edgeRadius;
  return onTop ? t : never;
}

function netAt(
  from: Vec3,
  to: Vec3,
  { table, net, ball }: PhysicsConfig,
  { halfWidth, netTop }: DerivedConstants,
): number {
  const crosses = (from.z > 0 && to.z <= 0) || (from.z < 0 && to.z >= 0);
  if (!crosses) return never;
  const t = from.z / (from.z - to.z);
  const x = from.x + (to.x - from.x) * t;
  const y = from.y + (to.y - from.y) * t;
  const touches =
    Math.abs(x) <= halfWidth + net.overhang && y >= table.height - ball.radius && y <= netTop + ball.radius;
  return touches ? t : never;
}

function floorAt(from: Vec3, { pos: to, vel }: BallState, radius: number): number {
  if (to.y >= radius || vel.y >= 0) return never;
  return from.y > radius ? (from.y - radius) / (from.y - to.y) : 0;
}

/** Flies a bounced ball straight on for the time that is left of the tick. */
function leave(out: BallState, bounced: BallState, left: number, contact: FlightContact): BallStep {
  out.pos.x = bounced.pos.x + bounced.vel.x * left;
  out.pos.y = bounced.pos.y + bounced.vel.y * left;
  out.pos.z = bounced.pos.z + bounced.vel.z * left;
  copyInto(out.vel, bounced.vel);
  copyInto(out.spin, bounced.spin);
  return { ball: out, contact };
}

function meetNet(out: BallState, direction: -1 | 1, config: PhysicsConfig, netTop: number): BallStep {
  const { pos, vel, spin } = met;
  const cord = pos.y > netTop - config.net.tapeDepth;
  const bounced = cord
    ? bounceOffNetCord(pos, vel, spin, direction, config, netTop)
    : bounceOffNetMesh(pos, vel, spin, direction, config);
  return leave(out, bounced, 0, { type: 'net', pos: copy(pos), cord });
}

function meetFloor(out: BallState, { radius, floorRestitution }: PhysicsConfig['ball']): BallStep {
  const { pos, vel, spin } = met;
  pos.y = radius;
  const contact: FlightContact = { type: 'floor', pos: copy(pos) };
  vel.x *= 0.8;
  vel.y *= -floorRestitution;
  vel.z *= 0.8;
  met.spin = scale(spin, 0.5);
  return leave(out, met, 0, contact);
}
