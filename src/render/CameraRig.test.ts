import { expect, it } from 'vitest';
import { vec } from '#core/maths/vec3';
import { fovForAspect } from '#view/fieldOfView';
import { CameraRig, pullBackTarget, swayTarget } from './CameraRig';

const atRest = vec(0, 0.98, 1.5);

it('sways after the paddle and part of the way to the ball, within a limit, and not between points', () => {
  expect(swayTarget(0.4, null, false)).toBe(0.4);
  expect(swayTarget(0, 0.4, false)).toBeCloseTo(0.3);
  expect(swayTarget(3, 3, false)).toBe(0.9);
  expect(swayTarget(0.4, 0.4, true)).toBe(0);
});

it.each([
  [1.5, false, 0],
  [2, false, 0.25],
  [3, false, 1.25],
  [3, true, 1.45],
])('a player %s m from the net (roaming: %s) draws the camera back by %s m', (depth, roaming, pull) => {
  expect(pullBackTarget(depth, roaming)).toBeCloseTo(pull);
});

it('keeps the lens on wide screens and opens it on narrow ones', () => {
  expect(fovForAspect(16 / 9)).toBe(60);
  expect(fovForAspect(3 / 4)).toBeCloseTo(79.6, 1);
  expect(fovForAspect(9 / 16)).toBe(95);
});

it('zooms out by moving back a quarter of its distance, and in by narrowing the lens', () => {
  const rig = new CameraRig();
  rig.place(0, 1, atRest, null);
  const distance = rig.view.position.distanceTo({ x: 0, y: 0.3, z: 0 });
  rig.setZoom(0.8);
  rig.place(0, 1, atRest, null);
  expect(rig.view.position.distanceTo({ x: 0, y: 0.3, z: 0 })).toBeCloseTo(1.25 * distance);
  rig.setZoom(1.25);
  rig.place(0, 1, atRest, null);
  expect(rig.view.fov).toBeCloseTo(49.6, 1);
});

it('holds the pointer still while the view pulls back, roams and zooms', () => {
  const rig = new CameraRig();
  rig.resize(1600, 900);
  rig.wideFollow = true;
  rig.place(0, 1, atRest, null);
  const before = rig.pointerToPlane(0.4, -0.3, 0.98, vec());
  rig.setZoom(0.75);
  rig.place(0, 1, vec(0, 0.98, 3.4), vec(0, 2.5, 0));
  expect(rig.view.position.z).toBeGreaterThan(4);
  expect(rig.pointerToPlane(0.4, -0.3, 0.98, vec())).toEqual(before);
});

it('finds no point where the ray runs along or away from the plane', () => {
  const rig = new CameraRig();
  rig.place(0, 1, atRest, null);
  expect(rig.pointerToPlane(0, 0, 5, vec())).toBeNull();
});

it('shows a point where the pointer finds it', () => {
  const rig = new CameraRig();
  rig.resize(800, 400);
  rig.place(0, -1, atRest, null);
  const point = rig.pointerToPlane(0.5, -0.5, 0.76, vec());
  expect(point).not.toBeNull();
  const shown = point && rig.project(point.x, point.y, point.z);
  expect(shown?.x).toBeCloseTo(600);
  expect(shown?.y).toBeCloseTo(300);
});
