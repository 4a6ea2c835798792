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

const mostSamples = 360;
const { tickRate } = basePhysicsConfig;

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

  /** Where the racket should be at a tick, moved on for `farthest` ticks at most. The next call writes it anew. */
  predictedAt(tick: number, farthest: number): RacketPose {
    const sample = this.samples[this.indexAt(tick)];
    if (!sample) return this.rest;
    const { pos, vel } = sample.pose;
    const seconds = Math.min(tick - sample.tick, farthest) / tickRate;
    setVec(this.carried.pos, pos.x + vel.x * seconds, pos.y + vel.y * seconds, pos.z + vel.z * seconds);
    return wear(this.carried, sample.pose);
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
