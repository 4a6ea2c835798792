/**
 * Where the player's paddle was, at any moment of the last second.
 *
 * Poses come at the pace of the pointer, ticks at their own. The simulation asks for the pose at a tick's time and
 * gets one between the two samples around it.
 */

import { lerpInto, type Vec3, vec } from '#core/maths/vec3';
import type { RacketPose } from '#core/physics/physicsConfig';

interface Sample {
  t: number; // wall clock ms
  pose: RacketPose;
}

const mostSamples = 512;
const keptBefore = 64; // samples older than the one last asked for

export class PoseTrack {
  private readonly samples: Sample[] = []; // in the order of time
  private readonly between: RacketPose = { pos: vec(), vel: vec(), normal: vec() };

  get latest(): RacketPose | null {
    return this.samples.at(-1)?.pose ?? null;
  }

  /** A sample that comes late replaces the newest one: the paddle never jumps back. */
  push(t: number, pose: RacketPose): void {
    const { samples } = this;
    const newest = samples.at(-1);
    if (newest && newest.t >= t) {
      newest.pose = pose;
      return;
    }
    samples.push({ t, pose });
    if (samples.length > mostSamples) samples.shift();
  }

  /** The pose at that time, in a record that the next call may write anew. */
  at(t: number): RacketPose | null {
    const { samples } = this;
    if (samples.length === 0) return null;
    let index = samples.length - 1;
    while (index > 0 && samples[index].t > t) index--;
    while (index > keptBefore) {
      samples.shift();
      index--;
    }

    const found = samples[index];
    if (index === samples.length - 1 || t <= found.t) return found.pose;
    const next = samples[index + 1];
    return this.blend(found.pose.pos, next.pose, (t - found.t) / (next.t - found.t));
  }

  private blend(from: Vec3, to: RacketPose, share: number): RacketPose {
    const { between } = this;
    lerpInto(between.pos, from, to.pos, share);
    between.vel = to.vel;
    between.normal = to.normal;
    between.curl = to.curl || undefined;
    return between;
  }
}
