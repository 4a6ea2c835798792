import { expect, it, test } from 'vitest';
import { defaultGameConfig, type GameConfig } from './gameSettings';
import {
  applyPatch,
  checkSettings,
  configPatch,
  mergeAdopted,
  parseBannedWords,
  parseSettingsPatch,
  type SettingsPatch,
} from './settingsRules';

const edited = (patch: SettingsPatch): GameConfig => applyPatch(defaultGameConfig, patch);
const banner = { text: 'Cup', link: null, startsAt: null, endsAt: null };
const badLink = 'The banner link must start with https:// or a single /.';

it.each<[SettingsPatch, string[]]>([
  [{}, []],
  [{ xp: { minMatchMs: 120_000 }, matchmaking: { baseWindow: 0 } }, []],
  [{ xp: { minMatchMs: 120_001 } }, ['Shortest match for XP (ms): 0 to 120000.']],
  [
    { xp: { minHits: 1.5 }, matchmaking: { openAfterMs: Number.NaN, baseWindow: -1 } },
    [
      'Start window (± rating): 0 to 3000.',
      'Open to everyone after (ms): 0 to 600000.',
      'Fewest hits for XP: 0 to 1000.',
    ],
  ],
  [{ maintenance: { startsAt: 5 }, banner: { ...banner, endsAt: 5 } }, []],
  [{ maintenance: { startsAt: 5, endsAt: 5 } }, ['Maintenance must end after it starts.']],
  [{ maintenance: { message: 'x'.repeat(501) } }, ['The maintenance message is over 500 characters.']],
  [
    { banner: { ...banner, text: ' ', startsAt: 6, endsAt: 5 } },
    ['The banner text is empty (or remove the banner).', 'The banner must end after it starts.'],
  ],
  [{ banner: { ...banner, text: 'x'.repeat(201) } }, ['The banner text is over 200 characters.']],
  [{ banner: { ...banner, link: '/store' } }, []],
  [{ banner: { ...banner, link: 'https://cup.example' } }, []],
  [{ banner: { ...banner, link: '//cup.example' } }, [badLink]],
  [{ banner: { ...banner, link: '/\\cup.example' } }, [badLink]],
  [{ banner: { ...banner, link: 'http://cup.example' } }, [badLink]],
  [{ banner: { ...banner, link: 'https://' } }, [badLink]],
  [
    { bannedWords: ['a', 'fine', 'b'] },
    ['Banned word "a": 2–32 characters.', 'Banned word "b": 2–32 characters.'],
  ],
  [{ bannedWords: Array(2001).fill('word') }, ['At most 2000 banned words.']],
])('settings with %j have the problems %j', (patch, problems) =>
  expect(checkSettings(edited(patch))).toEqual(problems),
);

test('banned words are read one a line or between commas, each once', () =>
  expect(parseBannedWords('Foo, bar\r\nfoo\n ,')).toEqual(['bar', 'foo']));

it.each<SettingsPatch>([
  {},
  { maintenance: { message: 'Back soon.' } },
  { disabled: { guests: true }, xp: { onlineWin: 0, minHits: 5 }, bannedWords: ['rude'], banner },
])('the patch between two records holds what differs: %j', (patch) => {
  expect(configPatch(defaultGameConfig, edited(patch))).toEqual(patch);
  expect(parseSettingsPatch(patch)).toEqual(patch);
});

test('a banner that is taken away is sent as null', () =>
  expect(configPatch(edited({ banner }), defaultGameConfig)).toEqual({ banner: null }));

test('edits outlive a newer record, which counts in all else', () => {
  const base = edited({ banner });
  const mine = { banner: { ...banner, text: 'Cup on Sunday' }, xp: { onlineWin: Number.NaN } };
  const theirs = { disabled: { ranked: true }, xp: { onlineLoss: 10 }, banner: null };
  expect(mergeAdopted(base, applyPatch(base, mine), applyPatch(base, theirs))).toEqual({
    ...defaultGameConfig,
    banner: mine.banner,
    disabled: { ...defaultGameConfig.disabled, ranked: true },
    xp: { ...defaultGameConfig.xp, onlineWin: Number.NaN, onlineLoss: 10 },
  });
});

it.each<unknown>([
  null,
  [],
  'disabled',
  { newRule: 1 },
  { xp: { newRule: 1 } },
  { xp: { onlineWin: null } },
  { xp: { onlineWin: '100' } },
  { disabled: null },
  { disabled: { ranked: 1 } },
  { maintenance: { startsAt: 'now' } },
  { banner: { text: 'Cup' } },
  { bannedWords: 'rude' },
  { bannedWords: ['rude', 4] },
])('%j is no patch', (value) => expect(parseSettingsPatch(value)).toBeNull());
