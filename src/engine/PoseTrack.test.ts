import { expect, it } from 'vitest';
import { vec } from '#core/maths/vec3';
import type { RacketPose } from '#core/physics/physicsConfig';
import { PoseTrack } from './PoseTrack';

const poseAt = (x: number, curl?: number): RacketPose => ({
  pos: vec(x, 1, 2),
  vel: vec(x),
  normal: vec(0, 0, -1),
  ...(curl !== undefined && { curl }),
});

function trackOf(...samples: [t: number, pose: RacketPose][]): PoseTrack {
  const track = new PoseTrack();
  for (const [t, pose] of samples) track.push(t, pose);
  return track;
}

it('has no pose before the first sample', () => {
  expect(new PoseTrack().at(0)).toBeNull();
});

it('finds the paddle between two samples, moving as in the later one', () => {
  const track = trackOf([100, poseAt(1)], [110, poseAt(2, 3)], [120, poseAt(4, 0)]);
  expect(track.at(105)).toMatchObject({ pos: vec(1.5, 1, 2), vel: vec(2), curl: 3 });
  expect(track.at(115)?.curl).toBeUndefined();
  expect(track.at(0)).toEqual(poseAt(1));
  expect(track.at(500)).toEqual(poseAt(4, 0));
});

it('never jumps back for a late sample', () => {
  const track = trackOf([100, poseAt(1)], [110, poseAt(2)], [105, poseAt(3)]);
  expect(track.at(110)).toEqual(poseAt(3));
  expect(track.at(100)).toEqual(poseAt(1));
});

it('forgets what lies far behind', () => {
  const track = new PoseTrack();
  for (let t = 0; t < 1000; t++) track.push(t, poseAt(t));
  expect(track.at(0)?.pos.x).toBe(1000 - 512);
  expect(track.at(900)?.pos.x).toBe(900);
  expect(track.at(0)?.pos.x).toBe(900 - 64);
});
