import { expect, it } from 'vitest';
import { estimateOf, formatClock, guestOffer, playersOnline } from './searchTexts';

it.each([
  [-20, '0:00'],
  [999, '0:00'],
  [65_000, '1:05'],
  [750_400, '12:30'],
])('shows %i ms as %s', (ms, text) => {
  expect(formatClock(ms)).toBe(text);
});

const late = 'taking longer than usual';

it.each([
  ['nothing before the first news', null, 2000, '–', ''],
  ['that nobody can tell yet', { estimateMs: null }, 2000, '–', 'Finding an opponent…'],
  ['nothing of 0:00 while the search goes on', { estimateMs: 400 }, 2000, '–', 'Finding an opponent…'],
  ['the estimate', { estimateMs: 30_000 }, 2000, '0:30', ''],
  ['the estimate a little longer', { estimateMs: 30_000 }, 35_000, '0:30', ''],
  ['that it takes longer', { estimateMs: 30_000 }, 35_001, '–', late],
])('says of the wait: %s', (_, status, waitedMs, value, note) => {
  expect(estimateOf(status, waitedMs)).toEqual({ value, note });
});

it.each([
  [4, 3, null],
  [5, 0, '5'],
  [12, 1, '12'],
  [12, 3, '12 (3 searching)'],
])('tells of %i players online, %i of them searching: %s', (online, searching, text) => {
  expect(playersOnline({ online, searching })).toBe(text);
});

it.each([
  [0, 'Play the computer.'],
  [1, 'Play the computer, or sign in to reach 1 more player.'],
  [4, 'Play the computer, or sign in to reach 4 more players.'],
])('offers a guest an account only for the %i players it leads to', (signedIn, offer) => {
  expect(guestOffer(signedIn)).toBe(`No guests online right now. ${offer}`);
});
