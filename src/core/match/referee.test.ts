/*
 * Runs scripted ball events through the referee and checks the outcome it settles on. Each step
 * name stands for a ready-made event, and the steps are folded one by one over a fresh rally that
 * side 0 serves, so a case is just a list of names. The tests cover points with their reasons, the
 * let, events that must change nothing, and which side may strike after a given course of play.
 */
import { expect, it } from 'vitest';
import type { PointReason, RallyEvent, RallyState } from './matchState';
import { mayStrike, newRally, refereeRally } from './referee';

const events = {
  'hit 0': { type: 'hit', side: 0, overTable: false },
  'hit 1': { type: 'hit', side: 1, overTable: false },
  'volley 1': { type: 'hit', side: 1, overTable: true },
  'table 0': { type: 'table', side: 0 },
  'table 1': { type: 'table', side: 1 },
  net: { type: 'net' },
  floor: { type: 'floor' },
  side: { type: 'tableSide' },
  stall: { type: 'stall' },
} as const satisfies Record<string, RallyEvent>;

/**
 * The step names come from the keys of the events, so a misspelt step in a case fails the type
 * check.
 */
type Step = keyof typeof events;

/** A rally that side 0 serves. */
function play(...steps: Step[]): RallyState {
  // Each returned rally is the input of the next step. Without steps the fresh rally itself comes
  // back, which the empty case at the end uses.
  return steps.reduce((rally, step) => refereeRally(rally, events[step]), newRally(0));
}

/**
 * A good serve that nobody has answered: one bounce at home, then one on the far half.
 */
const serve: Step[] = ['hit 0', 'table 0', 'table 1'];
/**
 * Side 0 struck last and the bounce counts are cleared, so whatever follows judges that stroke of
 * side 0.
 */
const rally: Step[] = [...serve, 'hit 1', 'table 0', 'hit 0'];

/**
 * The same last event can go either way: a stall after the ball has bounced on half 1 wins for
 * side 0, and a stall before that bounce loses.
 */
const points: [what: string, steps: Step[], winner: 0 | 1, reason: PointReason][] = [
  ['the toss drops to the floor', ['floor'], 1, 'serve-missed'],
  ['the server never strikes', ['stall'], 1, 'serve-missed'],
  ['the serve lands on the far half first', ['hit 0', 'table 1'], 1, 'serve-fault'],
  ['the serve bounces twice at home', ['hit 0', 'table 0', 'table 0'], 1, 'serve-fault'],
  ['a serve off the net bounces twice at home', ['hit 0', 'net', 'table 0', 'table 0'], 1, 'serve-fault'],
  ['the serve misses the far half', ['hit 0', 'table 0', 'floor'], 1, 'serve-fault'],
  ['the serve dies before the net', ['hit 0', 'table 0', 'stall'], 1, 'serve-fault'],
  ['the serve is let go', [...serve, 'table 1'], 0, 'double-bounce'],
  ['the serve is an ace', [...serve, 'floor'], 0, 'not-returned'],
  ['the receiver strikes the serve too early', ['hit 0', 'table 0', 'volley 1'], 0, 'volley'],
  ['a ball that goes long is struck behind the table', [...rally, 'hit 1'], 1, 'missed-table'],
  ['a return flies long', [...rally, 'floor'], 1, 'missed-table'],
  ['a return hits the edge face', [...rally, 'side'], 1, 'missed-table'],
  ['a return drops on its own half', [...rally, 'table 0'], 1, 'own-side'],
  ['a side strikes twice', [...rally, 'hit 0'], 1, 'double-hit'],
  ['a good ball rolls along the table', [...rally, 'table 1', 'stall'], 0, 'stall'],
  ['a ball gets stuck on the way', [...rally, 'stall'], 1, 'stall'],
];

it.each(points)('%s', (_, steps, winner, reason) => {
  expect(play(...steps).outcome).toEqual({ kind: 'point', winner, reason });
});

it('replays a serve that clips the net and lands well', () => {
  expect(play('hit 0', 'net', 'table 0', 'table 1').outcome).toEqual({ kind: 'let' });
  // The return by side 1 ended the serve, so the net no longer leads to a let and the rally stays
  // open.
  expect(play(...rally, 'net', 'table 1').outcome).toBeNull();
});

it('ignores the receiver before the serve, and everything after the outcome', () => {
  expect(play('hit 1')).toEqual(newRally(0));
  const over = play(...rally, 'floor');
  // Compares identity: a finished rally is handed back as the same object, not as a copy.
  expect(refereeRally(over, events['table 1'])).toBe(over);
});

it('leaves the given rally as it was', () => {
  // A legal return changes the last hitter, the serving flag and both bounce records, so writing
  // to the input would show here.
  const before = play(...serve);
  const copy = structuredClone(before);
  refereeRally(before, events['hit 1']);
  expect(before).toEqual(copy);
});

it.each<[steps: Step[], sides: [boolean, boolean]]>([
  [[], [true, false]],
  [
    ['hit 0', 'table 0'],
    [false, false],
  ],
  [serve, [false, true]],
  [
    [...serve, 'hit 1'],
    [false, false],
  ],
  [
    [...serve, 'hit 1', 'table 0'],
    [true, false],
  ],
  [
    [...rally, 'floor'],
    [false, false],
  ],
])('after %j the sides may strike: %j', (steps, sides) => {
  const state = play(...steps);
  expect([mayStrike(state, 0), mayStrike(state, 1)]).toEqual(sides);
});
