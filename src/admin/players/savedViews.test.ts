import { expect, it } from 'vitest';
import { parseSavedViews, type SavedView, withView } from './savedViews';

it('reads what it can of the stored views', () => {
  const stored = [
    { name: ' Cheats ', values: { q: 'x'.repeat(300), banned: 1 }, sort: 'rating' },
    { name: '  ', values: {} },
    { name: 'No values' },
    { name: 'Old', values: {}, sort: 'karma' },
  ];
  expect(parseSavedViews(stored)).toEqual([
    { name: 'Cheats', values: { q: 'x'.repeat(200) }, sort: 'rating' },
    { name: 'Old', values: {}, sort: 'newest' },
  ]);
  expect(parseSavedViews({ name: 'Not a list' })).toEqual([]);
});

it('a view replaces the one of its name, and the 31st drops the oldest', () => {
  const view = (name: string): SavedView => ({ name, values: {}, sort: 'newest' });
  const full = Array.from({ length: 30 }, (_, index) => view(`View ${index}`));
  const names = (list: readonly SavedView[]) => list.map(({ name }) => name);
  expect(names(withView(full, view(' View 7 '))).slice(0, 2)).toEqual(['View 7', 'View 0']);
  expect(withView(full, view('View 7'))).toHaveLength(30);
  expect(names(withView(full, view('New'))).at(-1)).toBe('View 28');
});
