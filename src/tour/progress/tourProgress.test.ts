import { afterEach, expect, it, vi } from 'vitest';
import { memoryStorage } from '#device/memoryStorage';
import {
  addPendingResult,
  emptyTourProgress,
  mergedBest,
  metBitsAt,
  parseTourProgress,
  type TourResultEntry,
} from './tourProgress';
import { loadTourProgress } from './tourStorage';

afterEach(() => vi.unstubAllGlobals());

const entry = (id: string, opponent: string, stars: number): TourResultEntry => ({
  id,
  opponent,
  difficulty: 'easy',
  won: stars > 0,
  scoreFor: stars > 0 ? 11 : 4,
  scoreAgainst: stars > 0 ? 4 : 11,
  durationS: 90,
  challenge: false,
  stars,
  met: stars > 0 ? 1 : 0,
});

it('a damaged record loses its damaged fields and nothing else', () => {
  const won = entry('a', 'new-york-r1', 2);
  const stored = {
    country: 'ro',
    best: { 'new-york-r1': 2.7, 'new-york-r2': 5, 'new-york-r3': -1, havana: 3, 'havana-r1': '3' },
    wins: 4,
    losses: -1,
    lastCity: 'atlantis',
    intros: ['rio-boss', 'rio-r1', 'rio-boss', 7],
    met: { 'new-york-r1': 3, 'new-york-r2': 8, 'new-york-r3': 0 },
    pending: [
      won,
      { ...won, scoreFor: 99 },
      { ...won, id: 'b', scoreFor: 100 },
      { ...won, id: 'c', durationS: 1.5 },
      { ...won, id: 'd', won: false, stars: 3, met: 7 },
      null,
    ],
    other: true,
  };
  expect(parseTourProgress(stored)).toEqual({
    country: '',
    best: { 'new-york-r1': 2, 'new-york-r2': 3 },
    wins: 4,
    losses: 0,
    intros: ['rio-boss'],
    met: { 'new-york-r1': 3 },
    pending: [won, { ...won, id: 'd', won: false, stars: 0, met: 0 }],
  });
  expect([parseTourProgress('{}'), parseTourProgress([])]).toEqual([null, null]);
});

const fresh = emptyTourProgress();
const [own, device, first] = ['brimvale.tour.v2:ann', 'brimvale.tour.v2', 'brimvale.tour.v1'];

it.each([
  ['nothing', {}, fresh, []],
  ['an empty record', { [own]: '{}', [device]: '{"country":"FR"}' }, fresh, [own, device]],
  [
    'damaged text beside the record of the whole device',
    { [own]: '{"cou', [device]: '{"country":"FR","best":{"new-york-r1":3}}', [first]: 'null' },
    { ...fresh, country: 'FR', best: { 'new-york-r1': 3 } },
    [own],
  ],
  ['the oldest record', { [first]: '{"started":true,"country":"FR"}' }, { ...fresh, country: 'FR' }, [own]],
  ['the oldest record of nobody', { [first]: '{"country":"FR"}' }, fresh, [first]],
])('progress where the device holds %s', (_, stored, progress, keys) => {
  const storage = memoryStorage(stored);
  vi.stubGlobal('localStorage', storage);
  expect([loadTourProgress('ann'), loadTourProgress('ann')]).toEqual([progress, progress]);
  expect(Array.from({ length: storage.length }, (_, index) => storage.key(index))).toEqual(keys);
});

it('of too many waiting matches, only those go whose stars nobody would miss', () => {
  const played = [
    entry('1', 'new-york-r1', 1),
    entry('2', 'new-york-r2', 1),
    entry('3', 'new-york-r1', 1),
    entry('4', 'new-york-r3', 0),
    entry('5', 'new-york-r3', 2),
    entry('6', 'new-york-boss', 1),
  ];
  const ids = (most: number) =>
    played
      .reduce((progress, match) => addPendingResult(progress, match, most), fresh)
      .pending?.map(({ id }) => id);
  expect([ids(5), ids(0)]).toEqual([
    ['1', '2', '4', '5', '6'],
    ['1', '2', '5', '6'],
  ]);
  const progress = addPendingResult({ ...fresh, best: { 'new-york-r1': 3 } }, played[0]);
  expect(mergedBest(progress)).toEqual({ 'new-york-r1': 3 });
});

it.each([
  [0, 3, 0],
  [1, undefined, 1],
  [2, undefined, 1],
  [2, 5, 5],
  [3, 1, 7],
])('%i stars, with the criteria %s noted on this device, tell of the criteria %i', (stars, noted, bits) => {
  const stage = 'new-york-r1';
  const met = noted === undefined ? undefined : { [stage]: noted };
  expect(metBitsAt({ best: { [stage]: stars }, met }, stage)).toBe(bits);
});
