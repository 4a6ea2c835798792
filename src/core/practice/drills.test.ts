/*
 * Checks what the machine relies on in the drill list: lookup, the number of random draws, the
 * side a curling ball is aimed at, and the order of the draws. Most tests throw balls from seeded
 * generators, so a failure can be repeated.
 */
import { expect, it } from 'vitest';
import { Rng } from '#core/maths/Rng';
import { drillById, spinLabDrills, visibleDrills } from './drills';

/**
 * Counts each number taken, provided that the generator's other methods draw through `next`.
 */
class CountingRng extends Rng {
  draws = 0;

  override next(): number {
    this.draws++;
    return super.next();
  }
}

it('the tutorial drill is there, but not in the list', () => {
  expect(spinLabDrills).toHaveLength(23);
  expect(visibleDrills).toHaveLength(22);
  expect(drillById('tutorial')?.hidden).toBe(true);
  // Plain objects inherit a `constructor`, so this guards against a lookup by key that would find
  // it.
  expect(drillById('constructor')).toBeNull();
});

it('a drill takes the same number of draws for each ball, and the same seed feeds the same balls', () => {
  // Only exceptions are listed. Other drills take 4, as `topspin` does: x, depth, speed, topspin.
  const draws = { 'side-left': 5, 'side-right': 5, 'top-side': 6, 'back-side': 6, 'cork-left': 5 };
  const others = { 'cork-right': 5, float: 5, ghost: 3, 'return-smash': 5, flick: 3, tutorial: 3 };
  const expected = new Map(Object.entries({ ...draws, ...others }));
  for (const drill of spinLabDrills) {
    for (let seed = 1; seed <= 20; seed++) {
      const rng = new CountingRng(seed);
      const shot = drill.shot(rng);
      expect([drill.id, rng.draws]).toEqual([drill.id, expected.get(drill.id) ?? 4]);
      expect(drill.shot(new Rng(seed))).toEqual(shot);
    }
  }
});

it('a combination ball curls away from the side it is aimed at', () => {
  const sides = new Set<number>();
  for (let seed = 0; seed < 50; seed++) {
    for (const id of ['top-side', 'back-side']) {
      const shot = drillById(id)?.shot(new Rng(seed));
      // Opposite signs give a negative product; x may be 0.
      expect(shot && shot.x * shot.sidespin).toBeLessThanOrEqual(0);
      expect(Math.abs(shot?.sidespin ?? 0)).toBeGreaterThanOrEqual(150);
      sides.add(Math.sign(shot?.sidespin ?? 0));
    }
  }
  expect(sides).toEqual(new Set([-1, 1]));
});

it('the first number drawn is where the ball lands, the last its extra', () => {
  const numbers = new Rng(5);
  // The lob has no speed range, so topspin is the third draw.
  const [x, depth, topspin, apex] = [numbers.next(), numbers.next(), numbers.next(), numbers.next()];
  expect(drillById('smash-lob')?.shot(new Rng(5))).toEqual({
    x: -0.35 + 0.7 * x,
    depth: expect.closeTo(0.95 + 0.2 * depth, 12),
    speed: 0,
    topspin: 110 + 50 * topspin,
    sidespin: 0,
    apex: expect.closeTo(1.05 + 0.15 * apex, 12),
  });
});
