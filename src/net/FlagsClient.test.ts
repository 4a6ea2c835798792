/*
 * Drives a FlagsClient whose clock, menu state and server answers are in the test's hands. Each
 * fetch leaves its resolver in `requests`, so a test decides when an answer comes and counts how
 * often the client asked.
 */
import { expect, it } from 'vitest';
import type { FlagsAnswer, FlagValue } from '#wire/flagsAnswer';
import { FlagsClient } from './FlagsClient';

/**
 * A timer runs after all pending promise callbacks, so the client has taken the answer, and
 * perhaps asked again, before the test goes on.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

function fixture() {
  const world = { idle: true, now: 0 };
  const requests: ((answer: FlagsAnswer) => void)[] = [];
  const exposed: unknown[] = [];
  const flags = new FlagsClient({
    fetch: () => new Promise((resolve) => requests.push(resolve)),
    sid: 's',
    platform: 'pc',
    version: '1',
    idle: () => world.idle,
    expose: (use) => exposed.push(use),
    now: () => world.now,
  });
  const answer = async (request: number, revision: number, values: Record<string, FlagValue>) => {
    requests[request]({ revision, values });
    await settle();
  };
  return { flags, world, requests, exposed, answer };
}

it('falls back until the server has set a flag of the right type', async () => {
  const { flags, exposed, answer } = fixture();
  // Not served yet, so this use is neither reported nor remembered; otherwise the later one would
  // be swallowed.
  flags.expose('menu.play_now', 'main-menu');
  expect([flags.get('menu.play_now'), flags.get('auth.apple_ios')]).toEqual([true, false]);
  void flags.load();
  await answer(0, 1, { 'menu.play_now': false, 'auth.apple_ios': 'true' });
  expect([flags.get('menu.play_now'), flags.get('auth.apple_ios')]).toEqual([false, false]);
  flags.expose('menu.play_now', 'main-menu');
  flags.expose('menu.play_now', 'elsewhere');
  expect(exposed).toEqual([{ key: 'menu.play_now', value: false, surface: 'main-menu' }]);
});

it('drops the answer that was meant for the last player', async () => {
  const { flags, requests, answer } = fixture();
  flags.subjectChanged('');
  // Request 0 is still running for the subject '', so load() waits for it, finds the generation
  // changed from 1 to 2 and only then asks again.
  flags.subjectChanged('ann|player|3|RO');
  expect(requests).toHaveLength(1);
  await answer(0, 1, { 'menu.play_now': false });
  expect([flags.get('menu.play_now'), requests.length]).toEqual([true, 2]);
  await answer(1, 1, { 'menu.play_now': false });
  expect(flags.get('menu.play_now')).toBe(false);
});

it('changes nothing during a match', async () => {
  const { flags, world, requests, answer } = fixture();
  let changes = 0;
  flags.onFlags(() => {
    changes += 1;
  });
  void flags.load();
  world.idle = false;
  await answer(0, 4, { 'tour.boss_intro': false });
  flags.check(5);
  expect([flags.get('tour.boss_intro'), changes, requests.length]).toEqual([true, 0, 1]);
  world.idle = true;
  // Takes the parked answer first, which makes the revision 4. It then equals the one passed in,
  // so no request follows; 5 differs and starts one.
  flags.check(4);
  expect([flags.get('tour.boss_intro'), changes, requests.length]).toEqual([false, 1, 1]);
  flags.check(5);
  expect(requests).toHaveLength(2);
});

it('asks again after a while', async () => {
  const { flags, world, requests, answer } = fixture();
  void flags.load();
  await answer(0, 1, {});
  // Asked at 0: an age of 57,999 ms is still fresh, 58,000 is stale.
  for (const now of [57_999, 58_000]) {
    world.now = now;
    flags.check(1);
  }
  expect(requests).toHaveLength(2);
});
