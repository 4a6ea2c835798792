import { expect, it } from 'vitest';
import { chooseRoomQuality, isRememberedSlow, type RoomQualityInputs } from './roomQuality';

const usual: RoomQualityInputs = {
  forced: null,
  saveData: false,
  reducedData: false,
  graphics: 'high',
  picked: false,
  rememberedSlow: false,
};

it.each<[Partial<RoomQualityInputs>, string, string]>([
  [{}, 'high', 'default'],
  [{ graphics: 'low', saveData: true }, 'low', 'chosen-low'],
  [{ saveData: true, reducedData: true }, 'low', 'data-saver'],
  [{ reducedData: true, rememberedSlow: true }, 'low', 'reduced-data'],
  [{ rememberedSlow: true }, 'low', 'remembered-slow'],
  [{ rememberedSlow: true, picked: true }, 'high', 'default'],
  [{ picked: true, saveData: true }, 'low', 'data-saver'],
  [{ forced: 'high', graphics: 'low', saveData: true }, 'high', 'forced-high'],
  [{ forced: 'low', picked: true }, 'low', 'forced-low'],
])('%o: %s, %s', (inputs, quality, reason) => {
  expect(chooseRoomQuality({ ...usual, ...inputs })).toEqual({ quality, reason });
});

it('remembers a slow device for its days, and no time that has yet to come', () => {
  const day = 86_400_000;
  const now = 100 * day;
  const slowAt = [null, now, now - 30 * day + 1, now - 30 * day, now + 1];
  expect(slowAt.map((at) => isRememberedSlow(at, now, 30))).toEqual([false, true, true, false, false]);
});
