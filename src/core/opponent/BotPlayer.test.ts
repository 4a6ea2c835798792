import { expect, it } from 'vitest';
import { MatchSim } from '#core/match/MatchSim';
import type { MatchEvent, MatchOptions, PlayerInput } from '#core/match/matchState';
import { restPose } from '#core/match/restPose';
import { distance, type Vec3, vec } from '#core/maths/vec3';
import { labProfile } from '#core/physics/artifact';
import { matchPhysicsConfig, type Side, withSpinResponse } from '#core/physics/physicsConfig';
import { type AiLevel, type AiProfile, aiPresets, scaleAiProfile } from './aiProfile';
import { BotPlayer } from './BotPlayer';

const measured: MatchOptions = { physics: 'measured', profile: labProfile };

function newMatch(options: MatchOptions): MatchSim {
  return new MatchSim(options, withSpinResponse(matchPhysicsConfig, 0.8));
}

function opponent(sim: MatchSim, side: Side, profile: AiProfile, seed = 1): BotPlayer {
  const bot = new BotPlayer(side, scaleAiProfile(profile, sim.physics.racket.swingScale), seed, sim.physics);
  bot.measured = sim.profile;
  if (sim.profile) bot.useMeasuredArcade();
  return bot;
}

/** Steps the match, with these two players, until the test says so or the minutes are over. */
function play(
  sim: MatchSim,
  players: readonly [BotPlayer | PlayerInput, BotPlayer | PlayerInput],
  until: (events: MatchEvent[]) => boolean,
  minutes = 10,
): void {
  const inputOf = (player: BotPlayer | PlayerInput): PlayerInput =>
    player instanceof BotPlayer ? player.update(sim.state, sim.dt, sim.physics) : player;
  for (let tick = 0; tick < minutes * 7200; tick++) {
    sim.step([inputOf(players[0]), inputOf(players[1])]);
    if (until(sim.drainEvents())) return;
  }
}

it.each<[string, MatchOptions]>([
  ['classic', {}],
  ['measured', measured],
])('rallies go on for a while, and the stronger opponent wins most of them (%s)', (_, options) => {
  const sim = newMatch({ ...options, scoring: false });
  const points: [number, number] = [0, 0];
  let hits = 0;
  play(sim, [opponent(sim, 0, aiPresets.hard), opponent(sim, 1, aiPresets.easy, 2)], (events) => {
    for (const event of events) {
      if (event.type === 'hit') hits++;
      if (event.type === 'point') points[event.winner]++;
    }
    return points[0] + points[1] >= 24;
  });
  expect(points[0]).toBeGreaterThan(14);
  expect(points[1]).toBeGreaterThan(0);
  expect(hits).toBeGreaterThan(60);
});

/** How many of 40 such balls, struck by side 0 while the opponent stands at `from`, come back. */
function returned(level: AiLevel, vel: Vec3, topspin: number, from: number): number {
  let back = 0;
  for (let seed = 1; seed <= 40; seed++) {
    const sim = newMatch({ ...measured, scoring: false });
    const bot = opponent(sim, 1, aiPresets[level], seed * 131);
    bot.spine.x = from;
    sim.feed(0, { pos: vec(0, 1, 1.45), vel, spin: vec(-topspin, 0, 0) });
    play(sim, [{ racket: restPose(0) }, bot], (events) => {
      const point = events.find((event) => event.type === 'point');
      if (point?.winner === 1) back++;
      return point !== undefined;
    });
  }
  return back;
}

it.each<{ ball: string; vel: Vec3; topspin?: number; from?: number; beats: AiLevel; not: AiLevel }>([
  { ball: 'heavy topspin', vel: vec(0, 5.6, -6.5), topspin: 350, beats: 'easy', not: 'hard' },
  { ball: 'a drive into the corner', vel: vec(1.9, 1.6, -8), beats: 'easy', not: 'medium' },
  { ball: 'a smash away from the player', vel: vec(2.1, 1.1, -9), from: -0.6, beats: 'hard', not: 'pro' },
])('$ball beats $beats opponents, but not $not ones', ({ vel, topspin = 40, from = 0, beats, not }) => {
  expect(returned(beats, vel, topspin, from)).toBeLessThan(26);
  expect(returned(not, vel, topspin, from)).toBeGreaterThan(30);
});

it.each<{ shot: 'smash' | 'flick' | 'push'; on: string; vel?: Vec3 }>([
  { shot: 'smash', on: 'a ball just above the net', vel: vec(0, 1.5, -6) },
  { shot: 'flick', on: 'a ball that lands far from the end line', vel: vec(0, 1.5, -6) },
  { shot: 'push', on: 'a short serve' },
])('plays a $shot on $on only when it is known for it', ({ shot, vel }) => {
  const answerOf = (profile: AiProfile): string | null | undefined => {
    const sim = newMatch({ ...measured, scoring: false });
    const server = opponent(sim, 0, { ...aiPresets.hard, measuredArcade: undefined, serveShort: 1 });
    if (vel) sim.feed(0, { pos: vec(0, 1, 1.45), vel, spin: vec() });
    let answer: string | null | undefined;
    play(sim, [server, opponent(sim, 1, profile)], (events) => {
      const hit = events.find((event) => event.type === 'hit' && event.side === 1);
      if (hit?.type === 'hit') answer = hit.shape ?? null;
      return hit !== undefined;
    });
    return answer;
  };
  const eager: AiProfile = { ...aiPresets.hard, smash: 0, flick: 0, push: 0, shortPush: 0, [shot]: 1 };
  expect(answerOf(eager)).toBeNull();
  expect(answerOf({ ...eager, signature: shot })).toBe(shot);
});

it.each(['smash', 'push'] as const)('after a low %s the paddle swings on above the table', (shot) => {
  const sim = newMatch({ ...measured, scoring: false });
  sim.feed(0, { pos: vec(0, 1, 1.45), vel: vec(0, 1.5, -6), spin: vec() });
  const eager: AiProfile = { ...aiPresets.hard, smash: 0, flick: 0, push: 0, [shot]: 1, signature: shot };
  const bot = opponent(sim, 1, eager);
  const { height, length } = sim.physics.table;
  const heights: number[] = [];
  play(sim, [{ racket: restPose(0) }, bot], () => {
    const { pos } = bot.racket;
    const isOverTable = sim.state.rally.lastHitter === 1 && pos.z > -length / 2;
    if (isOverTable) heights.push(pos.y - height);
    return sim.state.phase === 'pointOver';
  });
  expect(Math.min(...heights)).toBeGreaterThan(0.05);
  expect(heights.length).toBeGreaterThan(10);
});

it('plays the same match from the same seed', () => {
  const finalState = (seed: number) => {
    const sim = newMatch(measured);
    play(
      sim,
      [opponent(sim, 0, aiPresets.hard, seed), opponent(sim, 1, aiPresets.hard, 2)],
      () => false,
      0.5,
    );
    return sim.snapshot();
  };
  expect(finalState(1)).toEqual(finalState(1));
  expect(finalState(3)).not.toEqual(finalState(1));
});

it('holds the racket still where it will meet the ball', () => {
  const sim = newMatch(measured);
  const bot = opponent(sim, 0, aiPresets.hard);
  let seen = 0;
  play(
    sim,
    [bot, opponent(sim, 1, aiPresets.hard, 2)],
    () => {
      if (!bot.plan || bot.plan.contactTick - sim.state.tick > 11) return false;
      seen++;
      expect(distance(bot.racket.pos, bot.spine)).toBe(0);
      return seen > 50;
    },
    2,
  );
  expect(seen).toBeGreaterThan(50);
});

it.each<[string, MatchOptions]>([
  ['classic', {}],
  ['measured', measured],
])('strikes with the middle of its blade, at the moment it planned (%s)', (_, options) => {
  const sim = newMatch({ ...options, scoring: false });
  const players = [opponent(sim, 0, aiPresets.hard), opponent(sim, 1, aiPresets.hard, 2)] as const;
  let strokes = 0;
  play(sim, players, (events) => {
    for (const event of events) {
      const plan = event.type === 'hit' && players[event.side].plan;
      if (!plan) continue;
      strokes++;
      expect(Math.abs(plan.contactTick - sim.state.tick)).toBeLessThan(4);
      expect(distance(event.pos, sim.state.rackets[event.side].pos)).toBeLessThan(0.12);
    }
    return strokes >= 200;
  });
  expect(strokes).toBe(200);
});

it('serves when it has waited in place, and reaches a high toss in the wind', () => {
  const profile: AiProfile = { ...aiPresets.pro, highToss: 1, tossHeight: 1 };
  const arcade = { wind: true, bigBall: false, slowMo: false };
  const sim = newMatch({ ...measured, arcade, seed: 5, fixedServer: 0, scoring: false, pointDelay: 0.1 });
  const away = { ...restPose(1), pos: { x: 0, y: 1, z: -3.8 } };
  const served: string[] = [];
  let waited = 0;
  play(sim, [opponent(sim, 0, profile), { racket: away }], (events) => {
    if (sim.state.phase === 'serveReady') waited = sim.state.phaseTick * sim.dt;
    for (const event of events) {
      if (event.type === 'toss') expect(waited).toBeGreaterThanOrEqual(profile.serveDelay - sim.dt);
      if (event.type === 'point') served.push(event.reason);
    }
    return served.length >= 12;
  });
  expect(served).toHaveLength(12);
  expect(served).not.toContain('serve-missed');
});

it('lets every ball go while the player practises serves', () => {
  const sim = newMatch({ ...measured, fixedServer: 1, scoring: false });
  const receiver = opponent(sim, 0, aiPresets.pro);
  receiver.passive = true;
  let points = 0;
  play(sim, [receiver, opponent(sim, 1, aiPresets.easy)], (events) => {
    points += events.filter((event) => event.type === 'point').length;
    expect(receiver.plan).toBeNull();
    expect(distance(receiver.spine, receiver.home)).toBe(0);
    return points >= 3;
  });
  expect(points).toBe(3);
});
