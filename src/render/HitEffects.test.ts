/*
 * Drives `HitEffects` through its public calls and reads the outcome from the debug info, the net
 * uniform and the `out` objects. An event only starts an effect; `update` moves its age on, so the
 * tests step the time by hand before they read a kick, a shake or the net. Speck counts come from
 * the slots taken, which makes them exact numbers that depend on the visual settings.
 */
import { PerspectiveCamera, Scene } from 'three';
import { expect, it } from 'vitest';
import type { HitFxRequest } from '#view/arenaFrame';
import { HitEffects } from './HitEffects';
import { SlotRing } from './SlotRing';

const renderer = {
  getDrawingBufferSize: <T extends { set(x: number, y: number): T }>(out: T) => out.set(1280, 720),
};

/**
 * Passing the wishes keeps the default from being read, which would need `location` and
 * `matchMedia`.
 */
function makeEffects(wishes: { forced?: boolean; saveData?: boolean; reducedMotion?: boolean } = {}) {
  const camera = new PerspectiveCamera(60, 16 / 9, 0.05, 60);
  camera.position.set(0, 1.6, 2.7);
  camera.lookAt(0, 0.3, 0);
  // Nothing renders here, so the matrices that `project` relies on must be brought up to date by
  // hand.
  camera.updateMatrixWorld();
  const fx = new HitEffects(new Scene(), renderer, camera, {
    forced: wishes.forced ?? null,
    saveData: wishes.saveData ?? false,
    reducedMotion: wishes.reducedMotion ?? false,
  });
  // The two callbacks serve only the debug `hit` and `point`, so dummies do for `info`.
  const info = fx.debugApi(
    () => null,
    () => 0,
  ).info;
  return { fx, launched: () => info().taken, info };
}

const stroke = (request: Partial<HitFxRequest>): HitFxRequest => ({
  side: 0,
  pos: { x: 0, y: 1, z: 1.5 },
  vel: { x: 0, y: 1, z: -5 },
  spin: null,
  speed: 4,
  ...request,
});

// At one speed the extras add up: 2 for the stroke, 2 more for a smash, and 10 on top for a
// tornado, which counts as a smash as well: 14.
it.each([
  { name: 'a soft stroke', request: { speed: 3 }, sparks: 2 },
  { name: 'a soft smash', request: { speed: 3, smash: true as const }, sparks: 4 },
  { name: 'a soft tornado', request: { speed: 3, tornado: true as const }, sparks: 14 },
  { name: 'a hard stroke', request: { speed: 10 }, sparks: 8 },
  { name: 'a stroke without a path', request: { speed: 3, vel: null }, sparks: 2 },
])('$name throws $sparks sparks and a flash', ({ request, sparks }) => {
  const { fx, launched } = makeEffects();
  fx.hit(stroke(request), true);
  expect(launched()).toBe(sparks + 1);
});

it('only the opponent bursts in its own colour', () => {
  const accent = {
    trail: { kind: 'glow', colors: [0xffffff], strength: 1 },
    burst: { color: 0xff5fa2, strength: 0.75 },
    signature: null,
    aura: null,
    boss: false,
  } as const;
  const bursts = [true, false].map((local) => {
    const { fx, launched } = makeEffects();
    fx.setAccent(0, accent);
    fx.hit(stroke({ speed: 3 }), local);
    // Takes off what the stroke throws without an accent: two sparks and a flash.
    return launched() - 3;
  });
  expect(bursts).toEqual([0, 8]); // a glow and seven sparks
});

// A tornado shakes the view whoever struck it, a smash only for the player who did.
it.each([
  { name: 'your smash', local: true, request: { smash: true as const }, shakes: true },
  { name: 'your soft stroke', local: true, request: {}, shakes: false },
  { name: "the opponent's smash", local: false, request: { smash: true as const }, shakes: false },
  { name: "the opponent's tornado", local: false, request: { tornado: true as const }, shakes: true },
  {
    name: 'your smash with reduced motion',
    local: true,
    request: { smash: true as const },
    reducedMotion: true,
    shakes: false,
  },
])('the camera shakes at $name: $shakes', ({ local, request, reducedMotion, shakes }) => {
  const { fx } = makeEffects({ reducedMotion });
  fx.hit(stroke(request), local);
  fx.update(0.02);
  const out = { pitch: 0, roll: 0 };
  fx.shake(out);
  expect(out.pitch !== 0 || out.roll !== 0).toBe(shakes);
});

it('the paddle that hits gives way toward its own end and comes back', () => {
  const { fx } = makeEffects();
  fx.hit(stroke({ side: 1, speed: 10 }), false);
  // The steps add up, so the kick is read at 18, 78 and 178 ms of age.
  const course = [0.018, 0.06, 0.1].map((dtS) => {
    fx.update(dtS);
    const out = { rot: 0, dz: 0 };
    fx.kick(1, out);
    return out.dz;
  });
  expect(course[0]).toBeCloseTo(-0.0035, 4);
  expect(Math.abs(course[1])).toBeLessThan(0.002);
  expect(course[2]).toBeCloseTo(0);
});

it('the net swings the way the ball flew, and comes to rest', () => {
  const { fx } = makeEffects();
  fx.net({ x: 0.3, y: 0.9, z: 0 }, { x: 0, y: 0, z: -7 });
  fx.update(0.02);
  expect(fx.netUniform.value.x).toBe(0.3);
  // A ball flying toward negative z gives the swing a negative sign.
  expect(fx.netUniform.value.y).toBeLessThan(-0.02);
  fx.update(0.5);
  expect(fx.netUniform.value.y).toBeCloseTo(0);
});

it.each([
  { wishes: { saveData: true }, slow: false, shown: false },
  { wishes: {}, slow: true, shown: false },
  { wishes: { forced: true, saveData: true }, slow: true, shown: true },
  { wishes: { forced: false }, slow: false, shown: false },
])('with $wishes on a slow device ($slow) effects show: $shown', ({ wishes, slow, shown }) => {
  const { fx, launched } = makeEffects(wishes);
  // The constructor leaves the effects on whatever the wishes say; this call applies them.
  fx.setGate(slow);
  fx.hit(stroke({ smash: true }), true);
  fx.bounce(0, 0.5, 3);
  fx.net({ x: 0, y: 0.9, z: 0 }, null);
  fx.update(0.01);
  const kick = { rot: 0, dz: 0 };
  fx.kick(0, kick);
  expect([launched() > 0, kick.dz !== 0, fx.netUniform.value.y !== 0]).toEqual([shown, shown, shown]);
});

it('a point shows where the ball last touched something, if the player can see the place', () => {
  const { fx, launched } = makeEffects();
  fx.point(true, null);
  fx.noteContact({ x: 0, y: 1, z: 5 }); // behind the camera
  fx.point(true, null);
  expect(launched()).toBe(0);

  fx.noteContact({ x: 0, y: 0.76, z: 0.5 });
  // One second is within the 1.5 s that a contact counts; the next step makes it two.
  fx.update(1);
  fx.point(true, null);
  expect(launched()).toBe(18); // sparks, a ring and a pool
  fx.update(1);
  fx.point(true, null); // too long ago
  expect(launched()).toBe(18);
});

it('the clock starts again between effects, and a kick under way goes on', () => {
  const { fx, info } = makeEffects();
  // With no speck alive the clock may go back to 0. Below, live sparks hold it at about 600.1
  // until they are gone.
  fx.update(601);
  expect(info().time).toBe(0);
  fx.update(599.9);
  fx.hit(stroke({}), true);
  fx.update(0.2);
  expect(info().time).toBeGreaterThan(600); // its sparks have hardly gone
  fx.update(2);
  expect(info().time).toBe(0);
  fx.hit(stroke({}), true);
  fx.update(0.01);
  expect(fx.active).toBe(true);
});

it('slots go round, and only the changed ones are uploaded', () => {
  const ring = new SlotRing(4);
  expect(ring.flush()).toBeNull();
  expect([ring.take(), ring.take(), ring.take()]).toEqual([0, 1, 2]);
  expect(ring.flush()).toEqual({ first: 0, count: 3 });
  expect([ring.take(), ring.take()]).toEqual([3, 0]);
  // Slots 3 and 0 changed, but the answer is a single span, so it covers 1 and 2 as well.
  expect(ring.flush()).toEqual({ first: 0, count: 4 });
  for (const capacity of [0, 2.5]) expect(() => new SlotRing(capacity)).toThrow('bad capacity');
});
