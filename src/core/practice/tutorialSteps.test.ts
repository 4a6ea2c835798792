/*
 * Checks the counters behind the tutorial's goals and the wording of its rules. Scripted match
 * events go through a fresh ServeCounter and paddle positions through a MoveTracker, while the
 * last test holds the rule texts against literal numbers and looks up the hidden drill by its id.
 */
import { expect, it } from 'vitest';
import type { MatchEvent } from '#core/match/matchState';
import type { Side } from '#core/physics/physicsConfig';
import { drillById } from './drills';
import { MoveTracker } from './MoveTracker';
import { ServeCounter } from './ServeCounter';
import { ruleLines, tutorialDrillId, tutorialSteps } from './tutorialSteps';

const pos = { x: 0, y: 0, z: 0 };
const ready = (server: Side): MatchEvent => ({ type: 'serveReady', server });
const hit = (side: Side): MatchEvent => ({ type: 'hit', side, speed: 5, spin: 0, pos });
const bounce = (side: Side): MatchEvent => ({ type: 'bounce', side, pos, vIn: pos, vOut: pos });
const net: MatchEvent = { type: 'net', pos, cord: true };

// The last number is the expected total for side 0. In the net row the serve that touches the cord
// adds nothing and the next one adds 1. The rally row repeats the bounces of a serve without a new
// serveReady, so its total stays 1.
it.each<[string, MatchEvent[], number]>([
  ['own half, then the other', [ready(0), hit(0), bounce(0), bounce(1)], 1],
  [
    'over the net cord, then clear of it',
    [ready(0), hit(0), bounce(0), net, bounce(1), ready(0), hit(0), bounce(0), bounce(1)],
    1,
  ],
  ['twice on the own half', [ready(0), hit(0), bounce(0), bounce(0), bounce(1)], 0],
  ['straight to the other half', [ready(0), hit(0), bounce(1), bounce(0), bounce(1)], 0],
  ["the opponent's serve", [ready(1), hit(1), bounce(1), bounce(0)], 0],
  ['a rally stroke', [ready(0), hit(0), bounce(0), bounce(1), hit(1), hit(0), bounce(0), bounce(1)], 1],
])('serves: %s', (_, events, good) => {
  const counter = new ServeCounter();
  expect(counter.feed(events)).toBe(good);
  // An empty batch returns the same total: feed reports the running count, not what the latest
  // events added.
  expect(counter.feed([])).toBe(good);
});

it('the move step is done once the paddle has been to both sides', () => {
  const tracker = new MoveTracker();
  // Only 0.35 completes the pair, and the step stays done when the paddle comes back to 0.
  expect([-0.34, -0.35, 0, 0.35, 0].map((x) => tracker.feed(x))).toEqual([false, false, false, true, true]);
  tracker.reset();
  expect(tracker.reached).toBe(0);
});

it('the rules are told with the numbers that the match is played by', () => {
  expect(ruleLines[0]).toMatch(/\b11 points\b.*\b2\b/);
  expect(ruleLines[1]).toContain('every 2 points');
  // toBe asks for the same array, so a copy would fail.
  expect(tutorialSteps.find((step) => step.id === 'rules')?.lines).toBe(ruleLines);
  expect(drillById(tutorialDrillId)).not.toBeNull();
});
