/*
 * Checks that a saved match comes back whole from the storage it was written to, and that a stale
 * or malformed record reads as null. Each test gets fake timers and two empty storages, so the
 * record's age is set by hand.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { memoryStorage } from './memoryStorage';
import { loadRejoin, type RejoinRecord, saveRejoin } from './rejoinStore';

const player = (id: string) => ({ id, name: id, country: 'RO', rating: 1000, level: 1, resets: 0 });
const record: RejoinRecord = {
  token: 'room-1',
  side: 1,
  code: 'ABCDEF',
  opponent: player('bea'),
  me: player('ann'),
  kind: 'friend',
  arcade: { wind: true, bigBall: false, slowMo: false },
  hits: 12,
  points: [3, 4],
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('localStorage', memoryStorage());
  vi.stubGlobal('sessionStorage', memoryStorage());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([false, true])('a match can be rejoined after a reload (in the app: %s)', (isApp) => {
  saveRejoin(record, isApp);
  expect([loadRejoin(isApp), loadRejoin(!isApp)]).toEqual([record, null]);
  saveRejoin(null, isApp);
  expect(loadRejoin(isApp)).toBeNull();
});

// The app's record holds its own end time. At 60 s nothing is left of it, and a clock set back by
// 1 s leaves more than was ever granted, so both read as null.
it.each([
  ['59 s later', 59_000, record],
  ['a minute later', 60_000, null],
  ['after the clock was set back', -1000, null],
])('the app rejoins %s', (_, laterMs, found) => {
  saveRejoin(record, true);
  vi.setSystemTime(Date.now() + laterMs);
  expect(loadRejoin(true)).toEqual(found);
  // A record that is turned down is also removed, so a later load can't find it.
  expect(localStorage.length).toBe(found ? 1 : 0);
});

it.each(['{', '[]', '{"token":"t","side":2}', JSON.stringify({ ...record, opponent: null })])(
  '%s is no match',
  (text) => {
    sessionStorage.setItem('brimvale.online.v1', text);
    expect(loadRejoin(false)).toBeNull();
  },
);
