import { expect, it } from 'vitest';
import type { MatchResult, PointsBySide } from '#wire/signalling';
import { judgeResults } from './judgeResults';

const won = (winner: 0 | 1, near: number, far: number, hits = 60): MatchResult => ({
  winner,
  score: [near, far],
  hits,
});

it.each<[string, MatchResult | null, MatchResult | null, PointsBySide, 0 | 1, 'disputed' | null]>([
  ['both agree', won(0, 11, 5), won(0, 11, 5), [0, 0], 0, null],
  ['they name different winners', won(0, 11, 5), won(1, 5, 11), [0, 0], 0, 'disputed'],
  ['they name different scores', won(0, 11, 5), won(0, 11, 6), [0, 0], 0, 'disputed'],
  ['no game ends like that', won(0, 11, 10), won(0, 11, 10), [0, 0], 0, 'disputed'],
  ['one is silent since match point', won(0, 11, 5), null, [10, 5], 0, null],
  ['the silent one had led', won(0, 11, 5), null, [3, 9], 1, 'disputed'],
  ['too many points in too little time', null, won(1, 2, 11), [2, 4], 0, 'disputed'],
  ['a poor line', won(0, 11, 5), { ...won(0, 11, 5), doubted: 3 }, [0, 0], 0, null],
  ['the host claims points', won(0, 11, 5), { ...won(0, 11, 5), doubted: 4 }, [0, 0], 0, 'disputed'],
])('%s', (_, near, far, score, winner, notCounted) => {
  const report = { score, hits: 60, agoMs: 5000 };
  const end = judgeResults([near, far], [report, report], 100_000);
  expect(end).toMatchObject({ winner, notCounted, forfeit: null });
});

it.each([
  ['has told the end', won(0, 11, 0, 500), won(0, 11, 0, 9)],
  ['fell silent', won(0, 11, 0, 500), null],
])('strokes are counted by the loser, who %s: a winner could make some up', (_, near, far) => {
  const report = { score: [10, 0] satisfies PointsBySide, hits: 9, agoMs: 5000 };
  expect(judgeResults([near, far], [report, report], 100_000)).toMatchObject({ hits: 9, notCounted: null });
});
