/*
 * Runs the ambience on a `SoundEngine` over a fake graph, whose time the tests move on with
 * `passTo`. Rendering waits in `steps` until `renderAll`, so the state can be compared before and
 * after the loops are ready. What should sound is read from `debugState`, and what does sound from
 * `graph.sounding`.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { CityAmbienceOptions } from '#audio/ambienceHost';
import { FakeGraph } from '#audio/fakeGraph';
import { SoundEngine } from '#audio/SoundEngine';
import { CityAmbience } from './CityAmbience';

const evening: CityAmbienceOptions = { crowd: 0.5, timeOfDay: 'dusk', boss: false };

let graph: FakeGraph;
let engine: SoundEngine;
let steps: (() => void)[];

beforeEach(() => {
  graph = new FakeGraph();
  steps = [];
  // A plain function, as an arrow function can't be called with `new`; the object it returns takes
  // the place of the new instance.
  vi.stubGlobal('AudioContext', function AudioContext() {
    return graph;
  });
  engine = new SoundEngine();
  engine.unlock();
});

function ambience(weakDevice = false): CityAmbience {
  return new CityAmbience(engine, { weakDevice, schedule: (step) => steps.push(step) });
}

function renderAll(): void {
  // A step may schedule the next one, so this goes on until the queue stays empty.
  for (let step = steps.shift(); step; step = steps.shift()) step();
}

const point = { rallyHits: 8, scoreFor: 5, scoreAgainst: 5, gamePoint: false, boss: false };

it('starts the bed once its loops are rendered, and gives everything back when the city is left', () => {
  const city = ambience();
  city.setCity('tokyo', evening);
  expect(city.debugState()).toMatchObject({ rig: true, bed: false });
  renderAll();
  expect(city.debugState()).toMatchObject({ rig: true, bed: true });
  city.crowd.point('player', point);
  expect(city.crowd.counts.applause).toBe(1);
  city.setCity(null);
  city.crowd.matchEnd(true); // nobody is there to hear it
  expect(city.debugState()).toMatchObject({ rig: false, bed: false });
  expect(city.debugState().liveNodes).toBeGreaterThan(0); // still fading
  // The rig is told to stop only when the bed has ended, so its own end may need a second move of
  // the clock.
  graph.passTo(10);
  graph.passTo(11);
  expect(city.debugState().liveNodes).toBe(0);
  expect(graph.sounding).toEqual([]);
});

it('falls silent with the engine, and comes back without rendering again', () => {
  const city = ambience();
  city.setCity('rio', evening);
  renderAll();
  const { renders } = city.debugState();
  engine.muted = true;
  expect(city.debugState()).toMatchObject({ rig: false, bed: false });
  engine.muted = false;
  // The same count of renders shows that the new bed took its loops from the store.
  expect(city.debugState()).toMatchObject({ rig: true, bed: true, renders });
});

it('leaves weak devices the crowd only', () => {
  const city = ambience(true);
  city.prepare('rio', evening);
  // Preparing at low cost returns before it asks the store for anything.
  expect(steps).toEqual([]);
  city.setCity('rio', evening);
  renderAll();
  expect(city.debugState()).toMatchObject({ rig: true, bed: false });
  city.crowd.point('player', point);
  expect(city.crowd.counts).toMatchObject({ cheer: 1, applause: 1 });
});

it('plays the old bed on until the drums of the boss are ready', () => {
  const city = ambience();
  city.setCity('cairo', evening);
  renderAll();
  // A copy, to compare with the list after the change.
  const before = [...graph.sounding];
  city.setCity('cairo', { ...evening, boss: true });
  expect(graph.sounding).toEqual(before);
  renderAll();
  expect(graph.sounding.length).toBeGreaterThan(before.length); // both, for the length of the fade
  graph.passTo(2);
  expect(graph.sounding.length).toBeGreaterThan(0);
  expect(city.debugState().bed).toBe(true);
});
