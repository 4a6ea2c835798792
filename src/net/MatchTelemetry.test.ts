/*
 * Checks the exact events that MatchTelemetry sends, in order. The fixture records them and
 * supplies the clock and the match ids, so ids and times can be compared literally.
 */
import { expect, it } from 'vitest';
import type { EventProps } from './EventBatcher';
import { MatchTelemetry } from './MatchTelemetry';
import { roomRef } from './roomRef';

function fixture() {
  const world = { now: 0 };
  const ids = ['m1', 'm2'];
  const sent: [string, EventProps][] = [];
  const matches = new MatchTelemetry({
    send: (name, props) => sent.push([name, props]),
    now: () => world.now,
    newId: () => ids.shift() ?? '',
  });
  return { matches, sent, world };
}

it('a new match ends the one before', () => {
  const { matches, sent, world } = fixture();
  // Without a room, start() sends before its first await, so the test need not wait for it.
  void matches.start({ mode: 'quick' });
  void matches.start({ mode: 'online', kind: 'ranked' });
  // Both matches started at 0, so 1500.4 ms is rounded to 1500. The second return is ignored, and
  // abandon() after finish() finds no match to report.
  world.now = 1500.4;
  matches.firstReturn();
  matches.firstReturn();
  matches.finish('completed', { won: true });
  matches.abandon('quit');
  expect(sent).toEqual([
    ['match_started', { mode: 'quick', matchId: 'm1', matchIndex: 1 }],
    ['match_abandoned', { matchId: 'm1', matchIndex: 1, mode: 'quick', reason: 'quit' }],
    ['match_started', { mode: 'online', kind: 'ranked', matchId: 'm2', matchIndex: 2 }],
    ['first_return', { mode: 'online', kind: 'ranked', matchId: 'm2', msFromMatchStart: 1500 }],
    ['match_finished', { won: true, matchId: 'm2', matchIndex: 2, outcome: 'completed' }],
  ]);
});

it('a match taken up again has no number and no first return; a drill after it has one', () => {
  const { matches, sent } = fixture();
  matches.resume('online', 'friend');
  // A resumed match has index 0, so this return is skipped without being used up, and the drill's
  // return still counts as the page's first.
  matches.firstReturn();
  matches.untracked('spinlab');
  matches.firstReturn();
  expect(sent).toEqual([
    ['match_abandoned', { matchId: 'm1', resumed: true, mode: 'online', kind: 'friend', reason: 'quit' }],
    ['first_return', { mode: 'spinlab', msFromMatchStart: 0 }],
  ]);
});

it('names a room without giving its code away', async () => {
  const { matches, sent } = fixture();
  await matches.start({ mode: 'online' }, roomRef('ABC234'));
  // A reference that fails must not hold back the event: the rejection becomes null and `roomRef`
  // is left out.
  await matches.start({ mode: 'online' }, Promise.reject(new Error('no digest')));
  expect(sent.filter(([name]) => name === 'match_started').map(([, { roomRef: ref }]) => ref)).toEqual([
    expect.stringMatching(/^[0-9a-f]{12}$/),
    undefined,
  ]);
});
