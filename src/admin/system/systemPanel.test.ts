import { expect, test } from 'vitest';
import { loadText, resultSummary } from './systemPanel';

test('a load that isn’t known keeps its place among the others', () => {
  expect(loadText([0.5, 'x', 2])).toBe('0.50 · – · 2.00');
  expect(loadText([])).toBe('—');
  expect(loadText(undefined)).toBe('—');
});

test('an action’s answer fits on one line', () => {
  expect(resultSummary({ removed: 1234, file: 'x', more: { a: 1 }, ok: true })).toBe(
    'removed 1,234 · file x',
  );
  for (const answer of [null, 7, 'text', {}, [1]]) expect(resultSummary(answer)).toBe('Done.');
});
