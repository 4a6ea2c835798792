import { afterEach, expect, it, vi } from 'vitest';
import { loadCoachProgress } from './coachProgress';
import { loadGfxMemory } from './gfxMemory';
import { advanceHowToProgress, loadHowToProgress } from './howToProgress';
import { isInternalBrowser } from './internalBrowser';
import { loadLabProgress, recordLabBest, saveLabProgress } from './labProgress';
import { loadLooksCache } from './looksCache';
import { memoryStorage } from './memoryStorage';
import { loadPadAnchors, savePadAnchors } from './padAnchors';
import { countPlayedMatch, playedMatches } from './playedMatches';
import {
  defaultSettings,
  loadSettings,
  saveSettings,
  settingsArcade,
  settingsRubber,
} from './playerSettings';
import { hasTourProgress } from './tourTrace';

afterEach(() => vi.unstubAllGlobals());

function stored(records: Record<string, unknown>): Storage {
  const texts = Object.entries(records).map(([key, value]) => [`brimvale.${key}`, JSON.stringify(value)]);
  const storage = memoryStorage(Object.fromEntries(texts));
  vi.stubGlobal('localStorage', storage);
  return storage;
}

it('settings of an older and of a newer version both load, and what only the newer knows survives a save', () => {
  const storage = stored({ 'settings.v1': { volume: 0.4, rubber: 'shortPips', fromTheFuture: 7 } });
  const settings = loadSettings();
  expect(settings).toMatchObject({ ...defaultSettings, volume: 0.4, rubber: 'shortPips' });
  saveSettings({ ...settings, muted: true });
  expect(JSON.parse(storage.getItem('brimvale.settings.v1') ?? '')).toMatchObject({
    fromTheFuture: 7,
    muted: true,
  });
});

it('what two open tabs store stays, of a drill the better result', () => {
  stored({ 'spinlab.v1': { push: { best: 3, done: false } } });
  saveSettings({ muted: true });
  saveSettings({ volume: 0.4 });
  expect(loadSettings()).toEqual({ ...defaultSettings, muted: true, volume: 0.4 });

  saveLabProgress({ push: { best: 8, done: true }, backspin: { best: 2, done: false } });
  saveLabProgress({ push: { best: 4, done: false } });
  expect(loadLabProgress()).toEqual({ push: { best: 8, done: true }, backspin: { best: 2, done: false } });
});

it('a setting that makes no sense reads as its default, and nothing else does', () => {
  const damaged = {
    volume: 'loud',
    arcade: null,
    spinHints: 'yes',
    difficulty: 'insane',
    lastControl: 'ask',
  };
  stored({ 'settings.v1': { ...damaged, ballTrailMs: 120, controls: 'pad' } });
  expect(loadSettings()).toEqual({ ...defaultSettings, ballTrailMs: 120, controls: 'pad' });
});

it.each([
  ['a whole choice', { on: true, wind: true, bigBall: false, slowMo: false }, true],
  ['an extra key', { on: true, wind: true, bigBall: false, slowMo: false, fire: true }, false],
  ['no switch', { wind: true, bigBall: false, slowMo: false }, false],
])('arcade with %s', (_, arcade, wind) => {
  stored({ 'settings.v1': { arcade, rubber: 'soft' } });
  expect(settingsArcade(loadSettings()).wind).toBe(wind);
  expect(settingsRubber(loadSettings())).toBe('inverted');
});

it('hand-edited progress is cut to what the game can mean', () => {
  stored({
    'played.v1': { matches: 2.5 },
    'coach.v1': { serves: 250, returns: 1.8 },
    'spinlab.v1': { Capital: { best: 3 }, backspin: { best: 12345.6, done: 1 }, push: 4 },
    'howto.v1': { done: true, step: 'no-such-step' },
    'gfx.v1': { slowAt: '12' },
  });
  expect(playedMatches()).toBe(0);
  countPlayedMatch();
  expect(playedMatches()).toBe(1);
  expect(loadCoachProgress()).toEqual({ serves: 99, returns: 1 });
  expect(loadLabProgress()).toEqual({ backspin: { best: 9999, done: false } });
  expect(loadHowToProgress()).toEqual({ done: true, step: null });
  expect(loadGfxMemory()).toEqual({ slowAt: null });
});

it('progress never goes back', () => {
  const lab = recordLabBest({ push: { best: 8, done: true } }, 'push', 3, false);
  expect(recordLabBest(lab, 'constructor', 2, false)).toEqual({
    push: { best: 8, done: true },
    constructor: { best: 2, done: false },
  });
  const reached = advanceHowToProgress({ done: false, step: null }, 'serve');
  expect(advanceHowToProgress(reached, 'move', true)).toEqual({ done: true, step: 'serve' });
});

it('cached looks are known, bought and worn in their own slot', () => {
  stored({
    'looks.v1': {
      owned: ['paddle-classic', 'no-such-look', 'trail-sparks', 'trail-sparks', 5],
      equipped: { paddle: 'trail-sparks', trail: 'trail-sparks' },
    },
  });
  const looks = loadLooksCache();
  expect(looks?.owned).toEqual(['trail-sparks']);
  expect(looks?.equipped).toMatchObject({ paddle: 'paddle-classic', trail: 'trail-classic' });
});

it.each([
  ['an account has some', { 'tour.v2:u1': {} }, true],
  ['the device has a country', { 'tour.v2': { country: 'RO' } }, true],
  ['the device has none', { 'tour.v2': { country: '' } }, false],
  ['the first version was started', { 'tour.v1': { started: true, country: 'RO' } }, true],
  ['the first version holds no country', { 'tour.v1': { started: true, country: 'ro' } }, false],
])('tour progress: %s', (_, records, expected) => {
  stored(records);
  expect(hasTourProgress()).toBe(expected);
});

it('the touch pad keeps six screen sizes, the present one first', () => {
  stored({});
  const insets = { top: 40, right: 0, bottom: 20, left: 0 };
  const sizes = ['1x1', '2x2', '3x3', '4x4', '5x5', '6x6', '7x7'];
  savePadAnchors(new Map(sizes.map((size) => [size, insets])), '7x7');
  expect([...loadPadAnchors().keys()]).toEqual(['7x7', '1x1', '2x2', '3x3', '4x4', '5x5']);
});

it('a visit marks the browser as the team’s until another clears it', () => {
  const storage = memoryStorage();
  const visits = ['', '?internal=1', '', '?internal=0', ''];
  expect(visits.map((query) => isInternalBrowser(query, () => storage))).toEqual([
    false,
    true,
    true,
    false,
    false,
  ]);
});

it('the game runs where storage is blocked', () => {
  vi.stubGlobal('localStorage', undefined);
  saveSettings(loadSettings());
  countPlayedMatch();
  expect(loadSettings()).toEqual(defaultSettings);
  expect([playedMatches(), hasTourProgress(), isInternalBrowser('?internal=1')]).toEqual([0, false, false]);
});
