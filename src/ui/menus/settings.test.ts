import { expect, it } from 'vitest';
import { formatLogDate } from './settings';
import { type GraphicsCourse, graphicsNote, isAutoLow } from './settingsGraphics';
import { versionTexts } from './settingsVersion';

const course = (change: Partial<GraphicsCourse>): GraphicsCourse => ({
  loaded: 'high',
  hadPicked: false,
  rememberedSlow: false,
  reverted: false,
  ...change,
});

it.each([
  ['high', {}, ''],
  ['low', {}, 'Applies the next time the game loads.'],
  ['low', { loaded: 'low' }, ''],
  ['low', { rememberedSlow: true }, 'Low on this device: High ran slowly here. Pick High to try it again.'],
  ['low', { reverted: true }, 'Low on this device: High ran slowly here. Pick High to try it again.'],
  ['high', { rememberedSlow: true }, 'Applies the next time the game loads.'],
  ['high', { hadPicked: true, reverted: true }, 'Your device switched to Low automatically.'],
  ['low', { hadPicked: true, reverted: true }, 'Applies the next time the game loads.'],
] as const)('explains %s marked after %o', (marked, change, note) => {
  expect(graphicsNote(marked, course(change))).toBe(note);
});

it('never overrules a quality that the player picked', () => {
  expect(isAutoLow(course({ hadPicked: true, rememberedSlow: true, reverted: true }))).toBe(false);
});

it.each([
  ['2026-03-05', '5 March 2026'],
  ['2026-13-01', '2026-13-01'],
  ['2026-00-01', '2026-00-01'],
  ['soon', 'soon'],
])('writes the date %s as %s', (text, date) => {
  expect(formatLogDate(text)).toBe(date);
});

it('shortens a version to its release, where it has one', () => {
  expect(versionTexts('1.4.2+abc', '3.0')).toEqual({
    short: 'Version 1.4.2',
    full: 'Game 1.4.2+abc · Server 3.0',
  });
  expect(versionTexts('local', '…').short).toBe('Game local · Server …');
});
