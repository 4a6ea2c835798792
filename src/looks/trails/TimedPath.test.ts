/*
 * Fills a path whose x equals its time, so a place read back shows at once whether the right pair
 * of entries was mixed.
 */
import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { TimedPath } from './TimedPath';

/** One metre along x every second. */
function walk(seconds: number): TimedPath {
  const path = new TimedPath();
  for (let time = 0; time < seconds; time++) path.push(time, new Vector3(time, 0, 0));
  return path;
}

const placeAt = (path: TimedPath, time: number) => {
  const place = new Vector3();
  return path.at(time, place) ? place.x : null;
};

// The path holds the times 0 to 3.
test.each([
  ['between two places', 1.25, 1.25],
  ['at the first', 0, 0],
  ['after the last, where it still is', 9, 3],
  ['before the first', -0.1, null],
])('knows the place %s', (_, time, x) => expect(placeAt(walk(4), time)).toBe(x));

test('forgets the oldest places when full, and those that nobody asks for any more', () => {
  const path = walk(200);
  // Of the times 0 to 199 the last 160 stay, so 40 is the oldest.
  expect([path.size, placeAt(path, 39), placeAt(path, 40)]).toEqual([160, null, 40]);
  path.prune(197.5);
  expect(placeAt(path, 197.5)).toBe(197.5);
  // 197 stays beside 198 and 199, since 197.5 lies between the first two.
  expect(path.size).toBe(3);
});

test('keeps its way while time stands still', () => {
  const path = walk(3);
  // More pushes than the path has slots: if each took one, the places of 0 and 1 would be lost.
  for (let frame = 0; frame < 500; frame++) path.push(2, new Vector3(2, 0, 0));
  expect([path.size, placeAt(path, 0.5)]).toEqual([3, 0.5]);
});
