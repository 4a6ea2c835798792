import { Texture, Vector3 } from 'three';
import { expect, it } from 'vitest';
import { BallMesh, visualSpinRate } from './BallMesh';

const camera = { x: 0.4, y: 1.6, z: 2.7 };
const fast = { x: 0, y: 0, z: -6 };
const topspin = { x: -220, y: 0, z: 0 };

function face(ball: BallMesh): Vector3 {
  return new Vector3(0, 0, 1).applyQuaternion(ball.mesh.quaternion);
}

function ballAt(x: number, y: number, z: number): BallMesh {
  const ball = new BallMesh(new Texture());
  ball.mesh.position.set(x, y, z);
  ball.reset(camera);
  return ball;
}

it.each([
  { state: 'slow and hardly spinning', speed: 0.2, spin: 0.5, faces: true },
  { state: 'slow but spinning', speed: 0.2, spin: 2, faces: false },
  { state: 'fast', speed: 3, spin: 0.5, faces: false },
])('a ball that is $state faces the camera: $faces', ({ speed, spin, faces }) => {
  const ball = ballAt(-0.3, 0.8, -1);
  ball.mesh.quaternion.identity();
  ball.update(true, { x: speed, y: 0, z: 0 }, { x: 0, y: spin, z: 0 }, 1 / 60, camera);
  const toCamera = new Vector3(camera.x + 0.3, camera.y - 0.8, camera.z + 1).normalize();
  expect(face(ball).dot(toCamera) > 0.9999).toBe(faces);
});

it('a ball turns about its spin, never faster than the eye can follow', () => {
  expect(visualSpinRate(220)).toBeCloseTo(11.38, 2);
  expect(visualSpinRate(1e5)).toBeLessThanOrEqual(18);

  const ball = ballAt(0, 1, 0);
  ball.mesh.quaternion.identity();
  ball.update(true, fast, topspin, 0.05, camera);
  // Topspin toward −z: the face at the back of the ball rises.
  expect(face(ball).y).toBeCloseTo(Math.sin(11.38 * 0.05), 2);
});

it('a long frame turns the ball no further than a tenth of a second', () => {
  const [long, tenth, backward] = [0.5, 0.1, -0.2].map((dtS) => {
    const ball = ballAt(0, 1, 0);
    ball.update(true, fast, topspin, dtS, camera);
    return ball.mesh.quaternion;
  });
  expect(long.angleTo(tenth)).toBeCloseTo(0, 5);
  expect(backward.angleTo(ballAt(0, 1, 0).mesh.quaternion)).toBeCloseTo(0, 5);
});

it('a ball that turns by itself keeps its place while the game is paused', () => {
  const ball = ballAt(0, 1, 0);
  ball.setLook('matte', 90);
  ball.update(true, null, null, 0.1, camera);
  const shown = ball.mesh.quaternion.clone();
  ball.update(true, null, null, 0, camera);
  expect(ball.mesh.quaternion.angleTo(shown)).toBeCloseTo(0, 5);
});

it.each([
  { ball: 'held before the own serve', z: 1.5, velocity: null, over: true },
  { ball: 'tossed', z: 1.5, velocity: { x: 0, y: 3, z: 0 }, over: true },
  { ball: 'played', z: 1.5, velocity: fast, over: false },
  { ball: 'held on the far side', z: -1.5, velocity: null, over: false },
])('a ball that is $ball lies over the own paddle: $over', ({ z, velocity, over }) => {
  const ball = ballAt(0, 0.9, z);
  ball.update(true, velocity, null, 1 / 60, camera);
  expect(ball.mesh.renderOrder > 9 && ball.mesh.material.transparent).toBe(over);
});
