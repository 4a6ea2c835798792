/**
 * What the two devices of a match say to each other, as bytes.
 *
 * Each packet begins with its type. Numbers are little-endian; a missing side is 255. Poses travel as 32 bit
 * floats, which `quantizePose` anticipates, a struck ball as it is. Whatever comes in is either a sound record
 * or null.
 */
import type { ForcedArm, ForcedHit, ForcedToss, PointDecision } from '#core/match/matchState';
import { pointReasons } from '#core/match/referee';
import { clamp } from '#core/maths/detMath';
import { length, type Vec3 } from '#core/maths/vec3';
import type { BallState, RacketPose, Side } from '#core/physics/physicsConfig';
import type { ShotShape } from '#core/strokes/shotShapes';

interface AtTick {
  tick: number;
}

type RacketPacket = AtTick & { type: 'racket'; pose: RacketPose };
/** What a player did, for the other device to repeat. */
export type ActionPacket = AtTick & (ForcedToss | ForcedArm | ForcedHit);
export type PointPacket = { type: 'point'; index: number; point: PointDecision }; // index 1 for the first
/** What a running match is made of. */
export type PlayPacket = RacketPacket | ActionPacket | PointPacket;

export type Packet =
  | PlayPacket
  | { type: 'ping'; id: number; t: number } // t: the asker's clock, ms
  | { type: 'pong'; id: number; t: number; tRemote: number } // tRemote: the host's clock, as the other knows it
  | { type: 'start'; startAt: number; firstServer: Side; seed: number } // startAt: host time of tick 0, ms
  | (AtTick & { type: 'sync'; resumeAt: number; state: string }) // resumeAt: host time, ms; state: JSON
  | { type: 'sync-request' }
  | { type: 'ident'; hash: string }; // of the physics that the sender runs

/**
 * The position in this list plus one is the type byte, from 1 for a racket to 11 for an ident.
 * Reordering or inserting changes what existing bytes mean, so a new type belongs at the end.
 */
const packetTypes: readonly Packet['type'][] = [
  'racket',
  'toss',
  'hit',
  'point',
  'ping',
  'pong',
  'start',
  'sync',
  'sync-request',
  'arm',
  'ident',
];

/**
 * Whole sizes in bytes, type included: a racket is 1 + 4 for the tick + 9 * 4 for three vectors +
 * 4 for the curl = 45. These must change together with the writers and readers, since `fits`
 * demands an exact match. Hit and sync vary in length and are measured separately.
 */
const sizes: Readonly<Record<Exclude<Packet['type'], 'hit' | 'sync'>, number>> = {
  racket: 45,
  toss: 7,
  point: 18,
  ping: 11,
  pong: 19,
  start: 16,
  'sync-request': 1,
  arm: 6,
  ident: 33,
};
/**
 * 1 type + 4 tick + 3 for side, table and flags + 72 for the ball + 2 subtick + 1 ordinal; the
 * arcade meter adds 8.
 */
const hitSize = 83;
const arcadeHitSize = 91;
/**
 * Type, tick and resumeAt: 1 + 4 + 8. The text takes up the rest.
 */
const syncHead = 13;
const mostSyncBytes = 65536;

/**
 * Sent as position plus one in three bits, with 0 for no shape, so the order is part of the format
 * and at most seven shapes fit.
 */
const hitShapes: readonly ShotShape[] = ['smash', 'lob', 'drop', 'push', 'flick'];
const arcadeFlag = 1;
const tornadoFlag = 2;
const mostRim = 7;
const mostContacts = 4; // of a tick
const tickEnd = 65535; // subticks
const noSide = 255;

// No stroke comes near these, and the simulation stays sound up to them.
const farthest = 100; // m
const fastest = 100; // m/s
const mostSpin = 2000; // rad/s
const latestTime = 1e14; // ms

/**
 * A type that is not named here counts as reliable, including one added later.
 */
export function isReliablePacket({ type }: Packet): boolean {
  return type !== 'racket' && type !== 'ping' && type !== 'pong';
}

/** Rounds a pose in place to the precision it travels with, so that both devices play the same one. */
export function quantizePose(pose: RacketPose): RacketPose {
  // Changes the caller's vectors: 0.1 becomes 0.10000000149011612. Rounding a second time changes
  // nothing.
  for (const vector of [pose.pos, pose.vel, pose.normal]) {
    vector.x = Math.fround(vector.x);
    vector.y = Math.fround(vector.y);
    vector.z = Math.fround(vector.z);
  }
  if (pose.curl !== undefined) pose.curl = Math.fround(pose.curl);
  return pose;
}

/**
 * The limits apply to the length of each vector, not to its components. A NaN fails every
 * comparison and so counts as implausible.
 */
export function isPlausibleBall({ pos, vel, spin }: BallState): boolean {
  return length(pos) <= farthest && length(vel) <= fastest && length(spin) <= mostSpin;
}

/** Packets are put together here; only what is sent is allocated. */
const draft = new DataView(new ArrayBuffer(arcadeHitSize));
/**
 * Where the next byte goes in the draft. The write helpers below all advance it, so the order of
 * their calls is the layout of the packet.
 */
let end = 0;

function u8(value: number): void {
  draft.setUint8(end, value);
  end += 1;
}

function u16(value: number): void {
  draft.setUint16(end, value, true);
  end += 2;
}

function u32(value: number): void {
  draft.setUint32(end, value, true);
  end += 4;
}

function f32(value: number): void {
  draft.setFloat32(end, value, true);
  end += 4;
}

function f64(value: number): void {
  draft.setFloat64(end, value, true);
  end += 8;
}

function vector(write: (value: number) => void, { x, y, z }: Vec3): void {
  write(x);
  write(y);
  write(z);
}

/** Throws for what no honest match produces. */
export function encodePacket(packet: Packet): ArrayBuffer {
  // Starting over here also discards what a packet that threw halfway has left behind.
  end = 0;
  u8(packetTypes.indexOf(packet.type) + 1);
  switch (packet.type) {
    case 'racket':
      u32(packet.tick);
      vector(f32, packet.pose.pos);
      vector(f32, packet.pose.vel);
      vector(f32, packet.pose.normal);
      // No curl travels as 0, and the reader leaves a 0 out again.
      f32(packet.pose.curl ?? 0);
      break;
    case 'toss':
      u32(packet.tick);
      u8(packet.side);
      // One byte for 0 to 1: a height of 0.5 becomes 128 and is read as 128 / 255, about 0.502. A
      // height that rounds to 0 arrives as no height.
      u8(Math.round(clamp(packet.height ?? 0, 0, 1) * 255));
      break;
    case 'arm':
      u32(packet.tick);
      u8(packet.side);
      break;
    case 'hit':
      writeHit(packet);
      break;
    case 'point':
      writePoint(packet);
      break;
    case 'ping':
    case 'pong':
      u16(packet.id);
      f64(packet.t);
      if (packet.type === 'pong') f64(packet.tRemote);
      break;
    case 'start':
      f64(packet.startAt);
      u8(packet.firstServer);
      u32(packet.seed);
      // Two filler bytes that the reader skips but the size of 16 includes.
      u16(0);
      break;
    case 'sync':
      u32(packet.tick);
      f64(packet.resumeAt);
      // Leaves before the common ending, because the text may be far longer than the draft.
      return withText(packet.state);
    case 'ident':
      // Capitals are refused because the reader writes the digits in lower case, and the hash must
      // come back unchanged.
      if (!/^[0-9a-f]{64}$/.test(packet.hash)) throw new Error('IDENT: the hash must be 64 hex digits');
      for (let at = 0; at < 64; at += 2) u8(Number.parseInt(packet.hash.slice(at, at + 2), 16));
      break;
  }
  // A copy, so the next packet can overwrite the draft while this one is still in use.
  return draft.buffer.slice(0, end);
}

/**
 * Joins the head already in the draft, `end` bytes of it, with the text in UTF-8. The length
 * counts bytes, not characters.
 */
function withText(text: string): ArrayBuffer {
  const bytes = new TextEncoder().encode(text);
  const whole = new Uint8Array(end + bytes.length);
  whole.set(new Uint8Array(draft.buffer, 0, end));
  whole.set(bytes, end);
  return whole.buffer;
}

function writeHit({ tick, side, ball, overTable, shape, rim, arcade, ...contact }: AtTick & ForcedHit): void {
  const { subtick = tickEnd, contactOrdinal = 0 } = contact;
  // Checked before writing, because a DataView would not complain: 65536 would be stored as 0 and
  // 0.5 cut down to 0.
  if (!Number.isInteger(subtick) || subtick < 0 || subtick > tickEnd) {
    throw new Error('HIT: subtick must be an integer in 0..65535');
  }
  if (!Number.isInteger(contactOrdinal) || contactOrdinal < 0 || contactOrdinal >= mostContacts) {
    throw new Error('HIT: contact ordinal out of range');
  }
  const shapeIndex = shape ? hitShapes.indexOf(shape) + 1 : 0;
  // Eight levels: a rim of 0.5 gives 3.5, rounds to 4 and is read as 4 / 7.
  const rimLevel = Math.round(clamp(rim ?? 0, 0, 1) * mostRim);
  const flags = (arcade ? arcadeFlag : 0) | (arcade?.tornado ? tornadoFlag : 0);
  u32(tick);
  u8(side);
  u8(overTable ? 1 : 0);
  // Bit 0 is arcade, bit 1 tornado, bits 2 to 4 the shape and bits 5 to 7 the rim level.
  u8(flags | (shapeIndex << 2) | (rimLevel << 5));
  vector(f64, ball.pos);
  vector(f64, ball.vel);
  vector(f64, ball.spin);
  u16(subtick);
  u8(contactOrdinal);
  // The arcade bit and these eight bytes go together; `fits` refuses one without the other.
  if (arcade) f64(arcade.meter);
}

/**
 * `readPoint` takes the fields in this same order. Each count gets one byte, so it has to stay
 * within 0 to 255.
 */
function writePoint({ index, point }: PointPacket): void {
  const { kind, winner, reason, score, shown, gameWon, matchWon } = point;
  u16(index);
  u8(kind === 'let' ? 1 : 0);
  u8(winner);
  // A reason missing from the list gives -1, which is raised to 0 and so sent as the first reason.
  u8(Math.max(0, pointReasons.indexOf(reason)));
  for (const count of [...score.points, ...score.games]) u8(count);
  u8(score.firstServer);
  u8(score.winner ?? noSide);
  for (const count of shown) u8(count);
  u8(gameWon ?? noSide);
  u8(matchWon ?? noSide);
  u16(0);
}

/** Reads a packet from front to back. */
class Reader {
  private readonly view: DataView;
  private at = 1; // behind the type

  constructor(buffer: ArrayBuffer) {
    this.view = new DataView(buffer);
  }

  /**
   * Moves on first and then reads where it was. Reading past the end would throw, which is why the
   * size is checked before a Reader is made.
   */
  u8(): number {
    this.at += 1;
    return this.view.getUint8(this.at - 1);
  }

  u16(): number {
    this.at += 2;
    return this.view.getUint16(this.at - 2, true);
  }

  u32(): number {
    this.at += 4;
    return this.view.getUint32(this.at - 4, true);
  }

  /**
   * An arrow function, like `f64`, so that it keeps its `this` when handed to `readVector`.
   */
  readonly f32 = (): number => {
    this.at += 4;
    return this.view.getFloat32(this.at - 4, true);
  };

  readonly f64 = (): number => {
    this.at += 8;
    return this.view.getFloat64(this.at - 8, true);
  };

  /**
   * Any byte other than 1 gives side 0; `readHit` is stricter and reads the raw byte.
   */
  side(): Side {
    return this.u8() === 1 ? 1 : 0;
  }

  sideOrNull(): Side | null {
    const value = this.u8();
    if (value === noSide) return null;
    return value === 1 ? 1 : 0;
  }

  pair(): [number, number] {
    return [this.u8(), this.u8()];
  }
}

function readVector(read: () => number): Vec3 {
  // Properties are evaluated in the order they are written, so x is read first. The object
  // literals in `decodePacket` rely on this too, and sorting their keys would break them.
  return { x: read(), y: read(), z: read() };
}

/** Null for anything that isn't a whole and sound packet. */
export function decodePacket(buffer: ArrayBuffer): Packet | null {
  const bytes = new Uint8Array(buffer);
  // An empty buffer gives NaN as the index and a type byte of 0 gives -1; neither finds a type.
  const type = packetTypes[bytes[0] - 1];
  if (!type || !fits(type, bytes)) return null;

  const reader = new Reader(buffer);
  switch (type) {
    case 'racket':
      return readRacket(reader);
    case 'toss': {
      const toss = { type, tick: reader.u32(), side: reader.side() };
      const height = reader.u8() / 255;
      return height > 0 ? { ...toss, height } : toss;
    }
    case 'arm':
      return { type, tick: reader.u32(), side: reader.side() };
    case 'hit':
      return readHit(reader);
    case 'point':
      return readPoint(reader);
    case 'ping': {
      const ping = { type, id: reader.u16(), t: reader.f64() };
      return isTime(ping.t) ? ping : null;
    }
    case 'pong': {
      const pong = { type, id: reader.u16(), t: reader.f64(), tRemote: reader.f64() };
      return isTime(pong.t) && isTime(pong.tRemote) ? pong : null;
    }
    case 'start': {
      const start = { type, startAt: reader.f64(), firstServer: reader.side(), seed: reader.u32() };
      return isTime(start.startAt) ? start : null;
    }
    case 'sync': {
      const sync = { type, tick: reader.u32(), resumeAt: reader.f64() };
      // Malformed UTF-8 turns into replacement characters instead of throwing. Whether the text is
      // a match is for `parseSharedMatch` to tell.
      const state = new TextDecoder().decode(bytes.subarray(syncHead));
      return isTime(sync.resumeAt) ? { ...sync, state } : null;
    }
    case 'sync-request':
      return { type };
    case 'ident':
      return { type, hash: Array.from(bytes.subarray(1), hexPair).join('') };
  }
}

/**
 * Byte 7 holds the flags of a hit. In a shorter packet it is undefined, which counts as no flags,
 * and the size then fails to match.
 */
function fits(type: Packet['type'], { length: size, 7: flags }: Uint8Array): boolean {
  if (type === 'hit') return size === (flags & arcadeFlag ? arcadeHitSize : hitSize);
  if (type === 'sync') return size >= syncHead && size <= mostSyncBytes;
  return size === sizes[type];
}

function isTime(ms: number): boolean {
  // False for NaN and for both infinities as well.
  return Math.abs(ms) <= latestTime;
}

function hexPair(byte: number): string {
  return byte.toString(16).padStart(2, '0');
}

function readRacket(reader: Reader): RacketPacket | null {
  const tick = reader.u32();
  const pose: RacketPose = {
    pos: readVector(reader.f32),
    vel: readVector(reader.f32),
    normal: readVector(reader.f32),
  };
  const curl = reader.f32();
  if (curl !== 0) pose.curl = curl;
  // A single NaN or infinity among the ten numbers makes the whole sum non-finite, so one test
  // covers them all.
  const sum = length(pose.pos) + length(pose.vel) + length(pose.normal) + curl;
  return Number.isFinite(sum) ? { type: 'racket', tick, pose } : null;
}

function readHit(reader: Reader): ActionPacket | null {
  const tick = reader.u32();
  const side = reader.u8();
  const overTable = reader.u8();
  const flags = reader.u8();
  const isArcade = (flags & arcadeFlag) !== 0;
  const tornado = (flags & tornadoFlag) !== 0;
  const shapeIndex = (flags >> 2) & 7;
  const rimLevel = flags >> 5;
  // Three bits can name shapes 6 and 7, which the list of five does not have.
  if ((side !== 0 && side !== 1) || overTable > 1 || shapeIndex > hitShapes.length) return null;
  if (tornado && !isArcade) return null;

  const ball: BallState = {
    pos: readVector(reader.f64),
    vel: readVector(reader.f64),
    spin: readVector(reader.f64),
  };
  const subtick = reader.u16();
  const contactOrdinal = reader.u8();
  if (!isPlausibleBall(ball) || contactOrdinal >= mostContacts) return null;
  const hit: ActionPacket = {
    type: 'hit',
    tick,
    side,
    overTable: overTable === 1,
    ball,
    subtick,
    contactOrdinal,
  };
  if (shapeIndex > 0) hit.shape = hitShapes[shapeIndex - 1];
  if (rimLevel > 0) hit.rim = rimLevel / mostRim;
  if (isArcade) {
    const meter = reader.f64();
    // Put as a negation so that NaN is refused too; `meter < 0 || meter > 1` would let it pass.
    if (!(meter >= 0 && meter <= 1)) return null;
    hit.arcade = { meter, tornado };
  }
  return hit;
}

function readPoint(reader: Reader): PointPacket {
  const index = reader.u16();
  const kind = reader.u8() === 1 ? 'let' : 'point';
  const winner = reader.side();
  // An index beyond the known reasons falls back to 'stall' rather than refusing the point.
  const reason = pointReasons[reader.u8()] ?? 'stall';
  const points = reader.pair();
  const games = reader.pair();
  const score = { points, games, firstServer: reader.side(), winner: reader.sideOrNull() };
  const shown = reader.pair();
  const gameWon = reader.sideOrNull();
  const matchWon = reader.sideOrNull();
  return { type: 'point', index, point: { kind, winner, reason, score, shown, gameWon, matchWon } };
}
