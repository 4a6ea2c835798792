import { expect, it } from 'vitest';
import type { MatchResult, PointsBySide } from '#wire/signalling';
import { judgeResults } from './judgeResults';

const won = (winner: 0 | 1, near: number, far: number, hits = 60): MatchResult => ({
  winner,
  score: [near, far],
  hits,
});
const least = { minMatchMs: 45_000, minHits: 10 };

it.each<[string, MatchResult | null, MatchResult | null, PointsBySide, number, 0 | 1, string | null]>([
  ['both agree', won(0, 11, 5), won(0, 11, 5), [0, 0], 100, 0, null],
  ['they name different winners', won(0, 11, 5), won(1, 5, 11), [0, 0], 100, 0, 'disputed'],
  ['they name different scores', won(0, 11, 5), won(0, 11, 6), [0, 0], 100, 0, 'disputed'],
  ['no game ends like that', won(0, 11, 10), won(0, 11, 10), [0, 0], 100, 0, 'disputed'],
  ['one is silent since match point', won(0, 11, 5), null, [10, 5], 100, 0, null],
  ['the silent one had led', won(0, 11, 5), null, [3, 9], 100, 1, 'disputed'],
  ['too many points in too little time', null, won(1, 2, 11), [2, 4], 100, 0, 'disputed'],
  ['hardly a stroke, says the loser', won(0, 11, 0, 500), won(0, 11, 0, 9), [0, 0], 100, 0, 'short'],
  ['hardly a stroke, said the loser who fell silent', won(1, 0, 11, 9), null, [0, 11], 100, 1, 'short'],
  ['the winner claims strokes that the loser never saw', null, won(1, 0, 11, 500), [0, 10], 100, 1, 'short'],
  ['hardly a minute', won(0, 11, 0), won(0, 11, 0), [0, 0], 44, 0, 'short'],
  ['a poor line', won(0, 11, 5), { ...won(0, 11, 5), doubted: 3 }, [0, 0], 100, 0, null],
  ['the host claims points', won(0, 11, 5), { ...won(0, 11, 5), doubted: 4 }, [0, 0], 100, 0, 'disputed'],
])('%s', (_, near, far, reported, playedS, winner, notCounted) => {
  const report = { score: reported, hits: reported[0] > 0 ? 60 : 9, agoMs: 5000 };
  const end = judgeResults([near, far], [report, report], playedS * 1000, least);
  expect(end).toMatchObject({ winner, notCounted, forfeit: null });
});
