/*
 * Checks that stored settings are read member by member: a bad value falls back alone and leaves
 * its neighbours as stored.
 */
import { expect, it } from 'vitest';
import { defaultGameConfig, parseGameConfig } from './gameSettings';

it('stored settings keep what they say, and are as on a fresh server in all else', () => {
  expect([null, 'x', {}].map(parseGameConfig)).toEqual(Array(3).fill(defaultGameConfig));
  // Mixes good members with bad ones: "yes" is no boolean, null leaves `onlineLoss` at its
  // default, and `unknown` must not reach the result.
  const stored = {
    disabled: { ranked: true, guests: 'yes' },
    maintenance: { on: true, message: 'Back soon.' },
    banner: { text: 'Hello', link: '' },
    xp: { onlineWin: 120, onlineLoss: null, unknown: 3 },
    bannedWords: ['rude', 4],
  };
  expect(parseGameConfig(stored)).toEqual({
    ...defaultGameConfig,
    disabled: { ranked: true, guests: false, signUps: false, google: false, friendRooms: false },
    maintenance: { on: true, message: 'Back soon.', startsAt: null, endsAt: null },
    banner: { text: 'Hello', link: null, startsAt: null, endsAt: null },
    xp: { ...defaultGameConfig.xp, onlineWin: 120 },
    bannedWords: ['rude'],
  });
});
