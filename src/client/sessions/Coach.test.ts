import { expect, it, vi } from 'vitest';
import type { MatchEvent, PointReason } from '#core/match/matchState';
import { vec } from '#core/maths/vec3';
import type { Side } from '#core/physics/physicsConfig';
import { Coach } from './Coach';

const serveReady = (server: Side): MatchEvent => ({ type: 'serveReady', server });
const hit = (side: Side): MatchEvent => ({ type: 'hit', side, speed: 5, spin: 0, pos: vec() });
const bounce = (side: Side): MatchEvent => ({ type: 'bounce', side, pos: vec(), vIn: vec(), vOut: vec() });
const net: MatchEvent = { type: 'net', pos: vec(), cord: false };
const point = (winner: Side, reason: PointReason): MatchEvent => ({
  type: 'point',
  winner,
  reason,
  score: [0, 0],
});

function coachWith(touch = false, learned = { serves: 0, returns: 0 }) {
  const onLearned = vi.fn();
  const coach = new Coach(learned, { side: 0, touch, goal: 2, passesBeforeReturn: 2 }, onLearned);
  const see = (...events: MatchEvent[]): void => {
    for (const event of events) coach.event(event);
  };
  return { coach, onLearned, see };
}

const goodServe = [serveReady(0), hit(0), bounce(0), bounce(1)];

it('teaches the serve until two have come in, whatever becomes of the point', () => {
  const { coach, onLearned, see } = coachWith();
  see(serveReady(0));
  expect(coach.text).toBe('Click (or Space) to toss, then swipe forward through the ball');
  see(...goodServe, hit(1), bounce(0), point(1, 'not-returned'));
  see(...goodServe);
  expect(onLearned.mock.lastCall).toEqual([{ serves: 2, returns: 0 }]);
  see(...goodServe);
  expect(onLearned).toHaveBeenCalledTimes(2);
  expect(coach.text).toBeNull();
});

it.each<[string, MatchEvent[], string]>([
  ['never struck', [point(1, 'serve-missed')], 'Missed it: swipe through the ball as it falls'],
  ['in the net', [hit(0), bounce(0), net, point(1, 'own-side')], 'Into the net: swipe a little higher'],
  ['straight over', [hit(0), point(1, 'serve-fault')], 'Fault: bounce it on your side, then theirs'],
])('says what was wrong with a serve that was %s, once', (_, events, line) => {
  const { coach, see } = coachWith();
  see(serveReady(0), ...events);
  expect(coach.takeFault()).toBe(line);
  expect(coach.takeFault()).toBeNull();
});

it('tells how to return in the break after the second ball that was let pass', () => {
  const { coach, see } = coachWith();
  const passed = [serveReady(1), hit(1), bounce(1), bounce(0), point(1, 'not-returned')];
  see(...passed);
  expect(coach.text).toBeNull();
  see(...passed);
  const line = "Move your paddle into the ball's path and swipe forward";
  expect(coach.text).toBe(line);
  see(serveReady(1));
  expect(coach.text).toBe(line);
  see(hit(1), bounce(1), bounce(0), hit(0));
  expect(coach.text).toBeNull();
});

it('keeps quiet about the return while a player who can serve has the ball', () => {
  const { coach, see } = coachWith(false, { serves: 2, returns: 0 });
  const passed = [serveReady(1), hit(1), bounce(1), bounce(0), point(1, 'not-returned')];
  see(...passed, ...passed);
  expect(coach.text).not.toBeNull();
  see(serveReady(0));
  expect(coach.text).toBeNull();
});

it('asks a finger back down after the serve', () => {
  const { coach, see } = coachWith(true);
  see(serveReady(0), hit(0));
  expect(coach.text).toBe('Now bring your finger back down for the return');
  see(bounce(0), point(1, 'serve-fault'));
  expect(coach.text).toBeNull();
  const mouse = coachWith();
  mouse.see(serveReady(0), hit(0));
  expect(mouse.coach.text).toBeNull();
});
