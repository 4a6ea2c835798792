import { expect, it } from 'vitest';
import { visibleDrills } from '#core/practice/drills';
import { drillNote, firstOpenDrill, labSummary, nextDrill } from './drillProgress';

const ids = visibleDrills.map(({ id }) => id);
const done = (...drills: readonly string[]) =>
  Object.fromEntries(drills.map((id) => [id, { best: 10, done: true }]));
const first = ids[0] ?? '';
const last = ids.at(-1) ?? '';

it('counts the cleared drills and finds the first open one', () => {
  expect(labSummary({})).toBe('0 / 22 cleared');
  expect(labSummary(done(first, 'gone'))).toBe('1 / 22 cleared');
  expect(firstOpenDrill(done(first))?.id).toBe(ids[1]);
  expect(firstOpenDrill(done(...ids))).toBeNull();
});

it('notes how far a drill has been taken', () => {
  const progress = { a: { best: 7, done: false }, b: { best: 12, done: true }, c: { best: 0, done: false } };
  expect(['a', 'b', 'c', 'd'].map((id) => drillNote(progress, id))).toEqual([
    'Best 7 / 10',
    'Cleared · best 12',
    'New',
    'New',
  ]);
});

it.each([
  ['the next open one', ids[3], done(ids[4] ?? ''), ids[5]],
  ['the first one after the last', last, done(last), first],
  ['one before it, when only that is open', ids[5], done(...ids.filter((id) => id !== ids[2])), ids[2]],
  ['the very next with all cleared', ids[4], done(...ids), ids[5]],
  ['the first with all cleared, after the last', last, done(...ids), first],
  ['the first open one after an unknown drill', 'gone', done(first), ids[1]],
])('offers %s', (_, current, progress, next) => {
  expect(nextDrill(current ?? '', progress)?.id).toBe(next);
});
