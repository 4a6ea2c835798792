/*
 * Plays scripted rallies through `DrillJudge` and compares its verdicts, then checks the streak
 * and the advice that follow from them. The small builders below make match events, and `verdicts`
 * feeds them in order to a fresh judge, so no state passes from one case to the next. Events must
 * come in the order of a real rally: a landing or a lost point counts only after a feed.
 */
import { expect, it } from 'vitest';
import type { MatchEvent, PointReason } from '#core/match/matchState';
import type { BallState, Side } from '#core/physics/physicsConfig';
import type { ShotShape } from '#core/strokes/shotShapes';
import { classifyMiss, DrillJudge, type WantedStroke } from './DrillJudge';
import { advanceStreak, drillFeedback, resetStreak } from './drillFeedback';
import { drillById } from './drills';

/**
 * Height is left at 0, since the judge reads only x and z of a position.
 */
const at = (x = 0, z = 0) => ({ x, y: 0, z });

/**
 * Without a shape the key is left out altogether, which the judge takes as null.
 */
const hit = (side: Side, shape?: ShotShape): MatchEvent => {
  const event = { type: 'hit', side, speed: 5, spin: 0, pos: at() } as const;
  return shape ? { ...event, shape } : event;
};
const bounce = (side: Side): MatchEvent => ({ type: 'bounce', side, pos: at(), vIn: at(), vOut: at() });
const floor = (x: number, z: number): MatchEvent => ({ type: 'floor', pos: at(x, z) });
/**
 * The score is a filler: the judge looks at winner, reason and `spinFault` only.
 */
const point = (winner: Side, reason: PointReason): MatchEvent => ({
  type: 'point',
  winner,
  reason,
  score: [0, 0],
});

/** The judge's words for the events of a drill, feeds left out. */
function verdicts(events: MatchEvent[], want?: WantedStroke[], ball?: BallState): string[] {
  // The judge watches side 0. An undefined config or `want` falls back to the constructor's
  // default, and with no wanted strokes any landed return counts.
  const judge = new DrillJudge(0, undefined, want);
  return events.flatMap((event) => {
    // The second argument stands in when no floor contact came before the point. It lies on the
    // centre line beyond the far end, so the return that nobody saw land is judged long, not wide.
    const verdict = judge.onEvent(event, at(0, -2), ball);
    if (!verdict || verdict.kind === 'feed') return [];
    return [verdict.kind === 'miss' ? `${verdict.miss} (${verdict.reason})` : verdict.kind];
  });
}

/**
 * The machine's side hits, then the ball bounces on the player's half. Only the hit gives a
 * verdict, the feed that `verdicts` drops.
 */
const fed = [hit(1), bounce(0)];

// Each case lists the words expected for the whole rally, so an extra verdict fails as surely as a
// wrong one. After a landed return, or after a first point, the closing point must add nothing.
it.each<[string, MatchEvent[], string[]]>([
  ['a landed return, then the point', [...fed, hit(0), bounce(1), point(0, 'not-returned')], ['return']],
  [
    'a return over the net cord',
    [...fed, hit(0), { type: 'net', pos: at(), cord: true }, bounce(1)],
    ['return'],
  ],
  ['a ball left alone', [...fed, floor(0, 2), point(1, 'not-returned')], ['missed (not-returned)']],
  ['a ball that bounced twice', [...fed, bounce(0), point(1, 'double-bounce')], ['late (double-bounce)']],
  ['a return onto the own half', [...fed, hit(0), bounce(0), point(1, 'own-side')], ['net (own-side)']],
  [
    'a return past the side',
    [...fed, hit(0), floor(0.9, -1.5), point(1, 'missed-table')],
    ['wide (missed-table)'],
  ],
  ['a return nobody saw land', [...fed, hit(0), point(1, 'missed-table')], ['long (missed-table)']],
  [
    'a return that misread the spin',
    [...fed, hit(0), { type: 'point', winner: 1, reason: 'missed-table', score: [0, 0], spinFault: 'wide' }],
    ['wide (missed-table)'],
  ],
  ['a point without a feed', [hit(0), bounce(1), point(1, 'serve-missed')], []],
  ['a second point', [...fed, point(1, 'not-returned'), point(1, 'stall')], ['missed (not-returned)']],
])('%s', (_, events, expected) => {
  expect(verdicts(events)).toEqual(expected);
});

// The larger overshoot decides. At x 0.9, depths of 1.5 and 1.6 give different answers, so the
// table's half length must exceed its half width by more than 0.6 m and at most 0.7 m.
it.each([
  [0.9, -1.5, 'wide'],
  [0.9, -1.6, 'long'],
  [0, 0.2, 'net'],
])('a ball that comes down at x %d, z %d went %s', (x, z, miss) => {
  expect(classifyMiss('missed-table', true, at(x, z))).toBe(miss);
  // Side 1 plays the other way, so the same miss has its z mirrored.
  expect(classifyMiss('missed-table', true, at(x, -z), 1)).toBe(miss);
});

it('a drill counts only the strokes that it asks for', () => {
  const rally = (shape?: ShotShape) => [...fed, hit(0, shape), bounce(1), point(0, 'not-returned')];
  expect(verdicts(rally('smash'), ['smash'])).toEqual(['return']);
  expect(verdicts(rally('push'), ['smash'])).toEqual(['shape (not-returned)']);
  // A stroke without a shape matches neither name, so the landed ball is a miss.
  expect(verdicts(rally(), ['drop', 'push'])).toEqual(['shape (not-returned)']);

  // Side 0 plays toward -z, where topspin turns about -x.
  const spinning = (x: number, y: number) => ({ pos: at(), vel: at(0, -5), spin: { x, y, z: 0 } });
  // Topspin is (-60 · -5) / 5 = 60 rad/s, which just meets the limit. A spin of -59 falls one
  // short, and +60 is backspin.
  expect(verdicts(rally(), ['topspin'], spinning(-60, 0))).toEqual(['return']);
  expect(verdicts(rally(), ['topspin'], spinning(-59, 0))).toEqual(['shape (not-returned)']);
  expect(verdicts(rally(), ['topspin'], spinning(60, 0))).toEqual(['shape (not-returned)']);
  // Only the size of sidespin counts, so -72 meets the limit of 72.
  expect(verdicts(rally(), ['sidespin'], spinning(0, -72))).toEqual(['return']);
});

it('the tenth return in a row clears a drill, once', () => {
  expect(advanceStreak({ streak: 9, best: 9 })).toEqual({ streak: 10, best: 10, cleared: true });
  // The streak has passed ten, so it doesn't clear again, and 11 leaves the better best of 12
  // alone.
  expect(advanceStreak({ streak: 10, best: 12 })).toEqual({ streak: 11, best: 12, cleared: false });
  expect(resetStreak({ streak: 4, best: 7 })).toEqual({ streak: 0, best: 7 });
});

it("a miss is answered by the drill's tip, its own line for that miss, or the general one", () => {
  // The lookup may give null. Throwing here narrows the type for the lines below.
  const short = drillById('short');
  if (!short) throw new Error('no short drill');
  // `late` is this drill's own fault, so the tip replaces the line while the title stays general.
  expect(drillFeedback(short, 'late')).toEqual({ title: 'Too late', line: short.tip });
  expect(drillFeedback(short, 'net').line).toBe(short.coach?.net);
  expect(drillFeedback(short, 'wide')).toEqual({ title: 'Wide', line: 'Aim back toward the middle' });
});
