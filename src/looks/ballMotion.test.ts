/*
 * Pins the ball's motions at chosen moments, with the client's real configuration, so retuning
 * that can break these numbers.
 */
import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { Rng } from '#core/maths/Rng';
import { flickerAt, heartbeatAt, tumbleOn, turnRate, wobbleAfter } from './ballMotion';

test('a contact flattens the ball, which swings and is round again after 200 ms', () => {
  const after = (ms: number) => wobbleAfter(ms / 1000, 1);
  expect(after(0)).toBeCloseTo(-0.12);
  expect(after(50)).toBeGreaterThan(0.05);
  expect([after(200), after(Number.POSITIVE_INFINITY)]).toEqual([0, 0]);
});

test('a heart beats twice in each 1.2 s, the second time more softly', () => {
  // The second peak comes 0.28 s after the first, and 1.305 is 0.105 one period later.
  expect([0.105, 0.385, 0.8, 1.305].map((s) => heartbeatAt(s).toFixed(2))).toEqual([
    '1.00',
    '0.70',
    '0.00',
    '1.00',
  ]);
});

test('a flame never goes out', () => {
  const levels = Array.from({ length: 500 }, (_, i) => flickerAt(i / 60));
  expect(Math.min(...levels)).toBeGreaterThanOrEqual(0.7);
  expect(Math.max(...levels)).toBeLessThanOrEqual(1);
});

test('a ball that tumbles turns by itself, at its own pace if it has one', () => {
  expect([turnRate({}, 'tumble'), turnRate({ rotate: 30 }, 'tumble'), turnRate({}, null)]).toEqual([
    220, 30, 0,
  ]);
});

test('every stroke gives a tumbling ball an axis that the eye can tell from the last', () => {
  const rng = new Rng(1);
  const axis = new Vector3(0, 1, 0);
  for (let i = 0; i < 200; i++) {
    const last = axis.clone();
    tumbleOn(axis, () => rng.next());
    // The absolute value also rules out an axis that is nearly the reverse of the last, since it
    // lies along the same line.
    expect(Math.abs(axis.dot(last))).toBeLessThanOrEqual(Math.cos((35 * Math.PI) / 180));
  }
  // A constant 1 gives height 1 and no width, so all eight tries return the same axis and the
  // fallback must turn it to x.
  tumbleOn(axis.set(0, 0, 1), () => 1); // chance offers nothing but the same one
  expect(axis.x).toBe(1);
});
