/**
 * The opponent's racket, as far as its poses have arrived: carried on from the newest one for the simulation, and
 * gliding between two of them for the eye.
 */
import { restPose } from '#core/match/restPose';
import { copyInto, lerpInto, setVec, vec } from '#core/maths/vec3';
import {
  basePhysicsConfig,
  type PhysicsConfig,
  type RacketPose,
  type Side,
} from '#core/physics/physicsConfig';
import { sanitizeRacket } from '#core/strokes/sanitizeRacket';

interface Sample {
  tick: number;
  pose: RacketPose;
}

const { tickRate } = basePhysicsConfig;
const mostSamples = 360;
const wayTicks = 4; // over which the racket's way is measured
const longestWay = 30; // ticks; poses further apart tell nothing of it

export class RemoteRacket {
  private readonly samples: Sample[] = []; // by tick
  private readonly rest: RacketPose;
  private readonly carried: RacketPose = { pos: vec(), vel: vec(), normal: vec() };
  private readonly drawn: RacketPose = { pos: vec(), vel: vec(), normal: vec() };

  constructor(
    private readonly side: Side,
    private readonly config: PhysicsConfig,
  ) {
    this.rest = restPose(side);
  }

  get latestTick(): number {
    return this.samples.at(-1)?.tick ?? 0;
  }

  /** Poses may come late and twice; the first one of a tick counts. */
  add(tick: number, pose: RacketPose): void {
    const { samples } = this;
    const before = this.indexAt(tick);
    if (samples[before]?.tick === tick) return;
    samples.splice(before + 1, 0, { tick, pose: sanitizeRacket(this.side, pose, this.config, pose) });
    if (samples.length > mostSamples) samples.shift();
  }

  /**
   * Where the racket should be at a tick, moved on for `farthest` ticks at most. The next call writes it anew.
   *
   * It goes on the way that it came. The velocity of a pose is the stroke's: a part of it brushes the ball upward
   * and moves no paddle.
   */
  predictedAt(tick: number, farthest: number): RacketPose {
    const { samples } = this;
    const sample = samples[this.indexAt(tick)];
    if (!sample) return this.rest;
    const before = samples[Math.max(0, this.indexAt(sample.tick - wayTicks))];
    const passed = sample.tick - before.tick;
    if (passed === 0 || passed > longestWay) return sample.pose;
    const { pos } = sample.pose;
    const from = before.pose.pos;
    const share = Math.min(tick - sample.tick, farthest) / passed;
    return this.carry(sample, pos.x - from.x, pos.y - from.y, pos.z - from.z, share);
  }

  /** The same while it serves: that swing begins too suddenly for the way to tell of it in time. */
  servingAt(tick: number, farthest: number): RacketPose {
    const sample = this.samples[this.indexAt(tick)];
    if (!sample) return this.rest;
    const { x, y, z } = sample.pose.vel;
    return this.carry(sample, x, y, z, Math.min(tick - sample.tick, farthest) / tickRate);
  }

  private carry({ pose }: Sample, x: number, y: number, z: number, share: number): RacketPose {
    const { pos } = pose;
    setVec(this.carried.pos, pos.x + x * share, pos.y + y * share, pos.z + z * share);
    return wear(this.carried, pose);
  }

  /** Where to draw the racket at a moment between ticks. The next call writes it anew. */
  drawnAt(tick: number): RacketPose {
    const { samples, drawn } = this;
    if (samples.length === 0) return this.rest;
    const index = Math.max(0, this.indexAt(tick));
    const from = samples[index];
    const to = samples[index + 1];
    if (!to || from.tick >= tick) return from.pose;
    lerpInto(drawn.pos, from.pose.pos, to.pose.pos, (tick - from.tick) / (to.tick - from.tick));
    return wear(drawn, to.pose);
  }

  /** Drops what is older than a tick, but keeps two poses to go by. */
  forgetBefore(tick: number): void {
    const { samples } = this;
    while (samples.length > 2 && samples[0].tick < tick) samples.shift();
  }

  forgetAfter(tick: number): void {
    this.samples.length = this.indexAt(tick) + 1;
  }

  /** Of the newest pose at or before the tick; -1 when there is none. */
  private indexAt(tick: number): number {
    let index = this.samples.length - 1;
    while (index >= 0 && this.samples[index].tick > tick) index--;
    return index;
  }
}

/** Everything of a pose but its place. */
function wear(out: RacketPose, { vel, normal, curl }: RacketPose): RacketPose {
  copyInto(out.vel, vel);
  copyInto(out.normal, normal);
  out.curl = curl;
  return out;
}
