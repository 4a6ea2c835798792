import { expect, test } from 'vitest';
import { dayEnd, parseDay } from '#admin/kit/times';
import { matchFilters } from './matchFilters';
import { modeText, notCountedText, scoreText, signed } from './matchTexts';

test('a match in a few words', () => {
  expect([
    modeText({ mode: 'online', detail: '' }),
    modeText({ mode: 'single', detail: 'tour:rio-r1' }),
    modeText({ mode: 'doubles', detail: '' }),
  ]).toEqual(['Ranked', 'Single · tour:rio-r1', 'doubles']);
  expect([
    scoreText({ scoreA: 3, scoreB: 1 }, '–'),
    scoreText({ scoreA: 3, scoreB: null }, '–'),
    scoreText({ scoreA: 3, scoreB: null }, ' – '),
    scoreText({ scoreA: null, scoreB: 2 }, '–'),
  ]).toEqual(['3–1', '3––', '3 – –', '–']);
  expect([12, 0, -4, null].map(signed)).toEqual(['+12', '0', '-4', '–']);
  expect(['short', 'pair', 'disputed'].map(notCountedText)).toEqual([
    'not counted (too short)',
    'not counted (repeat pair)',
    'not counted (disputed)',
  ]);
});

test('only what is filled in narrows the list, and the last day counts whole', () => {
  const day = '2026-05-04';
  const cases: [values: Record<string, string>, filters: object][] = [
    [
      { mode: '', player: ' ', forfeit: '', voided: '' },
      { mode: '', player: '' },
    ],
    [
      { player: ' Ana ', voided: '0' },
      { player: 'Ana', voided: false },
    ],
    [
      { voided: '1', notCounted: '1' },
      { voided: true, notCounted: true },
    ],
    [
      { from: day, to: day },
      { from: parseDay(day), to: dayEnd(day) },
    ],
    [{ from: '2026-02-31' }, {}],
  ];
  for (const [values, filters] of cases) expect(matchFilters(values)).toEqual(filters);
});
