/**
 * A match between two devices without devices: what tests and figures play.
 *
 * Both loops run on one false clock, though each reads it differently, and talk over a line that is as bad as asked
 * for. Seeded, so that a match that went wrong goes wrong again.
 */

import { type MatchKind, spinModeForKind } from '#core/match/matchRules';
import type { MatchEvent } from '#core/match/matchState';
import { Rng } from '#core/maths/Rng';
import { vec } from '#core/maths/vec3';
import { type RacketPose, type Side, sideSign } from '#core/physics/physicsConfig';
import {
  approvedPhysicsStamp,
  descriptorHash,
  type MatchPhysicsDescriptor,
} from '#core/physics/physicsStamp';
import type { EngineFrame, FrameView, FromWorker, InitOnline, OnlineStatus } from '#wire/engineProtocol';
import { OnlineMatchLoop } from './OnlineMatchLoop';

export interface Line {
  rttMs: number;
  jitterMs: number; // more, at most, each way
  loss: number; // share of the packets; reliable ones are sent again
}

interface Delivery {
  due: number;
  to: Side;
  buf: ArrayBuffer;
}

const pumpMs = 2;
const linkLagMs = 200;
const noticedMs = 30;
const resendMs = 400;
const doubled = 0.03; // share of the unreliable packets that arrive twice
const clockDifference = 123_456; // ms
const missed = 0.3; // share of the balls
const shortestHold = 42; // ticks before a serve

export function physicsOf(
  kind: MatchKind,
  arcade: MatchPhysicsDescriptor['arcade'] = null,
): MatchPhysicsDescriptor {
  const equipment = ['inverted', 'inverted'] as const;
  return { ...approvedPhysicsStamp, v: 1, kind, spin: spinModeForKind(kind), equipment, arcade };
}

/** Who plays at a device, and sees only what its page would. */
export interface Hand {
  act(device: Device, view: FrameView): void;
}

/** Follows the ball, and now and then doesn't. */
class Follower implements Hand {
  private readonly rng: Rng;
  private readonly sign: number;
  private aside = 0; // m, from the ball that is coming
  private wasComing = false;

  constructor(
    private readonly side: Side,
    seed: number,
  ) {
    this.rng = new Rng(seed);
    this.sign = sideSign(side);
  }

  act({ loop, now, side }: Device, view: FrameView): void {
    loop.pose(now, this.paddle(view));
    if (view.phase === 'serveReady' && view.phaseTick > 60) loop.control({ k: 'serve', toss: 0 }, now);
    if (view.arcade?.meter[side] === 1) loop.control({ k: 'arm' }, now);
  }

  private paddle({ ball, phase, rally }: FrameView): RacketPose {
    const { sign } = this;
    const swing = { vel: vec(this.aside, 1.2, sign * 4.5), normal: vec(0, 0.1, sign) };
    if (phase === 'toss' && rally.server === this.side) return { ...swing, pos: { ...ball.pos } };

    const coming = ball.vel.z * sign < 0;
    if (coming && !this.wasComing) {
      this.aside = this.rng.next() < missed ? 0.7 : this.rng.range(-0.06, 0.06);
    }
    this.wasComing = coming;
    const plane = -sign * 1.6;
    const seconds = coming ? Math.max(0, (plane - ball.pos.z) / ball.vel.z) : 0;
    const height = ball.pos.y + ball.vel.y * seconds - 4 * seconds * seconds;
    const pos = vec(ball.pos.x + ball.vel.x * seconds + this.aside, Math.max(0.8, height), plane);
    return coming ? { ...swing, pos } : { ...swing, pos: vec(0, 1, plane), vel: vec() };
  }
}

export class Device {
  loop: OnlineMatchLoop;
  view: FrameView | null = null;
  stats: EngineFrame['stats'] | null = null;
  status: OnlineStatus | null = null;
  isAsleep = false; // time passes and nothing runs; what arrives waits
  readonly events: MatchEvent[] = [];
  /** By tick, between two rallies: the point is decided, and nobody may serve yet. Nothing corrects these any more. */
  readonly settled = new Map<number, FrameView>();
  onFrame: (frame: EngineFrame) => void = () => undefined;
  private stoodMs = 0; // by which the clock is behind
  private isDecided = false;

  constructor(
    readonly side: Side,
    private readonly init: Omit<InitOnline, 'side' | 'needsSync'>,
    private readonly hand: Hand,
    private readonly rng: Rng,
    private readonly clock: () => number,
    private readonly transmit: (buf: ArrayBuffer, reliable: boolean) => void,
  ) {
    this.loop = this.newLoop(false, [0, 0]);
  }

  get now(): number {
    return this.clock() + this.side * clockDifference - this.stoodMs;
  }

  /** As some clocks do while their device sleeps. */
  stopClock(ms: number): void {
    this.stoodMs += ms;
  }

  /** The page is loaded anew: whatever the worker knew but for the score is gone, and its clock is set. */
  reload(): void {
    this.stoodMs = 0;
    this.loop = this.newLoop(true, this.view?.score.points ?? [0, 0]);
    this.view = null;
    this.status = null;
  }

  act(): void {
    if (this.view) this.hand.act(this, this.view);
  }

  pump(): void {
    const frame = this.loop.pump(this.now);
    if (frame) this.take(frame);
  }

  private newLoop(needsSync: boolean, points: InitOnline['points']): OnlineMatchLoop {
    const post = (message: FromWorker): void => {
      if (message.k === 'send') this.transmit(message.buf, message.reliable);
      else if (message.k === 'online') this.status = message.status;
      else this.take(message);
    };
    const thread = { now: () => performance.now(), random: () => this.rng.next(), post };
    const init = { ...this.init, k: 'init-online', side: this.side, needsSync, points } as const;
    return new OnlineMatchLoop(init, thread);
  }

  private take(frame: EngineFrame): void {
    const { view, events, stats } = frame;
    this.onFrame(frame);
    this.view = view;
    this.stats = stats;
    for (const event of events) {
      this.events.push(event);
      if (event.type === 'hit') this.isDecided = false;
      if (event.type === 'point' || event.type === 'let') this.isDecided = true;
    }
    const isHeld = view.phase === 'serveReady' && view.phaseTick < shortestHold;
    if (this.isDecided && (isHeld || view.phase === 'pointOver')) this.settled.set(view.tick, view);
  }
}

export class TwoDevices {
  now = 1_000_000; // ms
  readonly devices: readonly [Device, Device];
  isCut = false; // nothing comes through, and nobody has noticed; what is reliable waits
  spoil = (buf: ArrayBuffer): ArrayBuffer => buf; // what the line makes of a packet
  private readonly rng: Rng;
  private inFlight: Delivery[] = [];
  private reliableDue: [number, number] = [0, 0]; // of the last one to each side

  constructor(
    private readonly line: Line,
    seed: number,
    physics: MatchPhysicsDescriptor = physicsOf('ranked'),
    newHand: (side: Side) => Hand = (side) => new Follower(side, 10 + side),
  ) {
    this.rng = new Rng(seed);
    const init = { k: 'init-online', physics, physicsHash: descriptorHash(physics) } as const;
    const device = (side: Side): Device =>
      new Device(
        side,
        init,
        newHand(side),
        this.rng,
        () => this.now,
        (buf, reliable) => this.transmit(side, buf, reliable),
      );
    this.devices = [device(0), device(1)];
  }

  /** One side learns of it before the other, which may hear from the peer first. */
  connect(first: Side = 0): void {
    this.reliableDue = [0, 0];
    this.setLink(first, true);
    this.run(linkLagMs);
    this.setLink(first === 0 ? 1 : 0, true);
  }

  disconnect(): void {
    this.setLink(0, false);
    this.setLink(1, false);
    this.inFlight = [];
  }

  /** Until `isOver`, at most for the given time; false when that ran out. */
  run(limitMs: number, isOver: () => boolean = () => false): boolean {
    const end = this.now + limitMs;
    while (this.now < end) {
      this.now += pumpMs;
      this.deliver();
      for (const device of this.devices) {
        if (device.isAsleep) continue;
        if (this.now % 8 === 0) device.act();
        device.pump();
      }
      if (isOver()) return true;
    }
    return false;
  }

  private setLink(side: Side, up: boolean): void {
    const { loop, now } = this.devices[side];
    loop.control({ k: 'link', up }, now);
  }

  private transmit(from: Side, buf: ArrayBuffer, reliable: boolean): void {
    const { rng, line } = this;
    const to = from === 0 ? 1 : 0;
    const delay = (): number => line.rttMs / 2 + rng.next() * line.jitterMs;
    const post = (due: number): void => {
      this.inFlight.push({ due, to, buf: this.spoil(buf.slice(0)) });
    };
    if (!reliable) {
      if (this.isCut || rng.next() < line.loss) return;
      post(this.now + delay());
      if (rng.next() < doubled) post(this.now + delay());
      return;
    }
    // The packets behind a lost one show that it is missing. Lost again, it takes a time-out, doubled each time.
    let due = this.now + delay();
    let wait = line.rttMs + noticedMs;
    while (rng.next() < line.loss) {
      due += wait;
      wait = Math.max(resendMs, 2 * wait);
    }
    this.reliableDue[to] = Math.max(this.reliableDue[to], due);
    post(this.reliableDue[to]);
  }

  private deliver(): void {
    if (this.isCut) return;
    const isDue = ({ due, to }: Delivery): boolean => due <= this.now && !this.devices[to].isAsleep;
    const due = this.inFlight.filter(isDue);
    if (due.length === 0) return;
    this.inFlight = this.inFlight.filter((delivery) => !isDue(delivery));
    due.sort((a, b) => a.due - b.due);
    for (const { to, buf } of due) {
      const { loop, now } = this.devices[to];
      loop.control({ k: 'net', buf }, now);
    }
  }
}
