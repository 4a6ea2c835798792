/*
 * Checks when `CityHost` loads its module, when it puts a city up and which request it drops.
 * Loaders are plain async functions, so the tests decide whether a load succeeds, and a stub
 * scenery stands in for the drawing. The first city waits for a frame between rallies, so a test
 * has to call `frame(true)` while it awaits `show`, or the promise stays open.
 */
import { Mesh, MeshBasicMaterial, Scene } from 'three';
import { expect, it } from 'vitest';
import type { CityScene } from '#core/tour/tourTypes';
import type { CityModule } from '#view/cityScenery';
import { CityHost } from './CityHost';

const lisbon: CityScene = {
  palette: { primary: '#3a2d2a', accent: '#b0563c', light: '#ffd9a8', floor: '#3a2a22' },
  backdrop: 'lisbon',
  props: [],
  timeOfDay: 'dusk',
  crowd: 0.5,
};
const tokyo: CityScene = { ...lisbon, backdrop: 'tokyo' };
const underShadow = new Mesh(undefined, new MeshBasicMaterial());
const targets = { scene: new Scene(), floor: new Mesh(), walls: [], underShadow };

class Scenery {
  describe(): void {}
  tryLayout(): void {}
  set(): void {}
  setFov(): void {}
  setViewSide(): void {}
  frame(): void {}
}
const module: CityModule = { CityScenery: Scenery, preloadCityScene: () => {} };

/** Draws frames until it is done. */
async function drawn<T>(host: CityHost, done: Promise<T>): Promise<T> {
  // `finally` stops the timer after a rejection too, so it can't keep calling a host whose test is
  // over.
  const drawing = setInterval(() => host.frame(true), 0);
  return done.finally(() => clearInterval(drawing));
}

it('shows only the latest of two cities asked for while the scenery loads', async () => {
  const shown: string[] = [];
  const host = new CityHost(async () => module, targets);
  const both = [host.show(lisbon, () => shown.push('lisbon')), host.show(tokyo, () => shown.push('tokyo'))];
  await drawn(host, Promise.all(both));
  expect(shown).toEqual(['tokyo']);
});

it('a city that arrives in a rally waits for its end', async () => {
  const host = new CityHost(async () => module, targets);
  const showing = host.show(lisbon, () => {});
  // Gives the load time to finish, so that `show` is held up by the rally alone.
  await new Promise((done) => setTimeout(done, 5));
  host.frame(false);
  expect(host.scenery).toBeNull();
  await drawn(host, showing);
  expect(host.scenery).not.toBeNull();
});

it('loads nothing to clear a city that never was, and tries again after a failed load', async () => {
  let loads = 0;
  const host = new CityHost(async () => {
    loads++;
    if (loads === 1) throw new Error('offline');
    return module;
  }, targets);
  await host.show(null, () => {});
  expect(loads).toBe(0);
  // Needs no frames: a failed load makes `show` return before it starts to wait for one.
  await host.show(lisbon, () => {});
  expect(host.scenery).toBeNull();
  await drawn(
    host,
    host.show(lisbon, () => {}),
  );
  expect(host.scenery).not.toBeNull();
});
