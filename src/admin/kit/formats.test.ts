import { expect, it } from 'vitest';
import { chipText } from './filterBar';
import { describeUserAgent, formatBytes, formatDuration, parseNumber } from './formats';
import { dayEnd, fromLocalDateTime, parseDay, toLocalDateTime } from './times';

it.each([
  [-5, '0s'],
  [59_999, '59s'],
  [61_000, '1m 01s'],
  [3_600_000, '1h 00m'],
  [86_400_000, '1d 0h'],
  [90_000_000, '1d 1h'],
])('%i ms last %s', (ms, text) => expect(formatDuration(ms)).toBe(text));

it.each([
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [20_480, '20 KB'],
  [10_485_760, '10 MB'],
  [2 ** 50, '1024 TB'],
])('%i bytes are %s', (bytes, text) => expect(formatBytes(bytes)).toBe(text));

const like = 'Mozilla/5.0 (KHTML, like Gecko)';
it.each([
  [`${like} (Linux; Android 15) Chrome/140.0 Mobile Safari/537.36`, 'Chrome 140 · Android'],
  [`${like} (iPhone; CPU iPhone OS 18_1 like Mac OS X) Version/18.1 Safari/604.1`, 'Safari 18 · iOS'],
  [`${like} (Windows NT 10.0) Chrome/141.0 Safari/537.36 Edg/141.0`, 'Edge 141 · Windows'],
  [
    'a program of one’s own that names neither browser nor system',
    'a program of one’s own that names neithe',
  ],
  ['', '—'],
])('%s reads as %s', (agent, text) => expect(describeUserAgent(agent)).toBe(text));

it('reads whole days, and no day that does not exist', () => {
  expect(parseDay('2026-02-31')).toBeUndefined();
  expect(parseDay('1 March')).toBeUndefined();
  expect(parseDay('2026-03-29')).toBe(new Date(2026, 2, 29).getTime());
  expect(dayEnd('2026-03-29')).toBe(new Date(2026, 2, 30).getTime()); // where clocks change, a day of 23 hours
});

it('takes a local time there and back', () => {
  const time = new Date(2026, 0, 5, 7, 3).getTime();
  expect(toLocalDateTime(time)).toBe('2026-01-05T07:03');
  expect(fromLocalDateTime(toLocalDateTime(time))).toBe(time);
  expect([fromLocalDateTime(''), fromLocalDateTime('soon')]).toEqual([null, null]);
});

it('tells no number from nought', () => {
  expect([parseNumber(' '), parseNumber('x'), parseNumber('0'), parseNumber('-2.5')]).toEqual([
    undefined,
    undefined,
    0,
    -2.5,
  ]);
});

it('names a filter by what was chosen', () => {
  const options = [{ value: '1', label: 'Voided only' }];
  const voided = { key: 'voided', label: 'Voided', type: 'select', options } as const;
  expect([chipText(voided, '1'), chipText(voided, '7')]).toEqual(['Voided: Voided only', 'Voided: 7']);
  expect(chipText({ key: 'banned', label: 'Banned now', type: 'check' }, '1')).toBe('Banned now');
});
