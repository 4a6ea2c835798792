/*
 * Runs background effects without a renderer: a scene, a camera at a player's place and a backdrop
 * sized from the client's configuration stand in for the game. The helper lays the effect out
 * once, then steps it at 30 frames a second, and the tests read particle places straight from the
 * geometry. They check where weather may drift, that disposal empties the scene, and how the air
 * adapts to the screen.
 */
import { type BufferGeometry, Mesh, PerspectiveCamera, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { clientConfig } from '#clientConfig';
import { type BackgroundFx, backgroundFx } from '#core/catalogue/lookTypes';
import type { Side } from '#core/physics/physicsConfig';
import { backdropSizing, DEFAULT_BACKDROP_BANDS, surroundSpan } from '#view/surround';
import { BackgroundEffect } from './BackgroundEffect';

const { camera, visuals } = clientConfig;
const { radius, centerZ, height } = visuals.tour.surround;
const { arc, farZ } = surroundSpan();
const hazes: readonly BackgroundFx[] = ['fog', 'smoke', 'fire', 'steam'];

/** A background with this effect, and a player who looks at it from his end of the table. */
function hall(fx: BackgroundFx, { viewSide = 0 as Side, fov = 60, aspect = 16 / 9 } = {}) {
  const scene = new Scene();
  const viewSign = viewSide === 0 ? 1 : -1;
  const view = new PerspectiveCamera(fov, aspect);
  view.position.set(0, camera.height, viewSign * camera.distance);
  view.lookAt(0, camera.lookAtY, viewSign * camera.lookAtZ);
  view.updateMatrixWorld();
  const painting = backdropSizing({
    fovDeg: fov,
    planeZ: farZ,
    planeW: arc,
    planeH: height,
    landWidth: 13.3,
  });
  const effect = new BackgroundEffect(scene, fx, 0xffa03a);
  effect.layout(painting, DEFAULT_BACKDROP_BANDS, fov, aspect);
  return {
    scene,
    effect,
    play(seconds: number) {
      // Fixed steps of a thirtieth of a second, so `play(0.1)` is 3 frames.
      for (let frame = 0; frame < seconds * 30; frame++) effect.update(1 / 30, view, viewSide);
    },
    /** Where particles are drawn now. */
    drawn(): Vector3[] {
      return scene.children.flatMap((child) => (child instanceof Mesh ? places(child.geometry) : []));
    },
  };
}

function places(geometry: BufferGeometry): Vector3[] {
  const { place } = geometry.attributes;
  // A geometry without an instance count, such as a haze's sheet, yields no places, and its
  // missing `place` attribute is then not read.
  const count = 'instanceCount' in geometry ? Number(geometry.instanceCount) : 0;
  return Array.from({ length: count }, (_, i) => new Vector3(place.getX(i), place.getY(i), place.getZ(i)));
}

const weathers = backgroundFx.filter((fx) => !hazes.includes(fx));

test.each(weathers)('%s goes on, between the wall and the table and within the view', (fx) => {
  for (const viewSide of [0, 1] as const) {
    const { drawn, play } = hall(fx, { viewSide });
    const isAstray = ({ x, y, z }: Vector3) => {
      const depth = viewSide === 0 ? z : -z;
      // The player on side 1 looks the other way along z, so flipping the sign lets the same
      // limits serve both ends.
      const inset = radius - Math.hypot(x, depth - centerZ);
      return inset < 0.119 || inset > 0.601 || depth > -1.5 || y < 1.1 || y > 2.4;
    };
    const seconds = Array.from({ length: 30 }, () => {
      play(1);
      return drawn();
    });
    // Looks once a second for 30 seconds; the last ten looks together must still find more than
    // ten particles, which an effect that dies out would fail.
    expect(seconds.flat().filter(isAstray)).toEqual([]);
    expect(seconds.slice(-10).flat().length).toBeGreaterThan(10);
  }
});

test.each(backgroundFx)('%s leaves nothing behind', (fx) => {
  const { scene, effect, play } = hall(fx);
  play(0.1);
  expect(scene.children.length).toBeGreaterThan(0);
  expect(scene.children.length).toBeLessThan(3);
  effect.dispose();
  expect(scene.children).toEqual([]);
});

test.each([
  { screen: 'a desktop', fov: 60, aspect: 16 / 9, air: { halfSpan: 5.28, bottom: 1.1, top: 2.39 } },
  { screen: 'a very wide screen', fov: 60, aspect: 4, air: { halfSpan: 5.28, bottom: 1.1, top: 2.39 } },
  { screen: 'an upright phone', fov: 95, aspect: 0.46, air: { halfSpan: 3.92, bottom: 1.2, top: 4.73 } },
])('weather fills the air that $screen shows', ({ fov, aspect, air }) => {
  const { effect, play } = hall('snow', { fov, aspect });
  // One digit of precision accepts a difference below 0.05.
  const near = Object.fromEntries(Object.entries(air).map(([key, value]) => [key, expect.closeTo(value, 1)]));
  expect(effect.describe()).toMatchObject({ air: near });
  // The same air is expected before and after a second of frames, so following a camera at rest
  // must not shift what the layout set.
  play(1);
  expect(effect.describe()).toMatchObject({ air: near });
});
