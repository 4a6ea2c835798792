/*
 * Plays whole matches between computer players and short staged scenes, and checks the events and
 * states that come out. Most tests work alike: build a simulation, step it with two inputs, and
 * read what happened through `drainEvents`, which also empties the queue, so each event is seen
 * once. The long matches check the scoring, exact replay from a snapshot, and a second simulation
 * that is only told of strokes. The scenes set up a serve, a rally or an arcade rule with `feed`
 * or by writing to the state. The last group damages snapshots to test `isMatchState`.
 */
import { describe, expect, it } from 'vitest';
import { vec } from '#core/maths/vec3';
import { matchPhysicsConfig } from '#core/physics/physicsConfig';
import { ComputerMatch } from './ComputerMatch';
import { isMatchState } from './isMatchState';
import { MatchSim } from './MatchSim';
import type {
  EngineName,
  ForcedEvent,
  MatchEvent,
  MatchOptions,
  MatchState,
  PlayerInput,
  StepOptions,
} from './matchState';
import { newRally, refereeRally } from './referee';
import { restPose } from './restPose';

const engines: EngineName[] = ['classic', 'measured', 'lab'];
const arcade = { wind: true, bigBall: true, slowMo: true };
/**
 * At 120 ticks a second this is 216,000 ticks.
 */
const halfAnHour = 120 * 60 * 30; // ticks

/**
 * Both paddles rest and nobody serves. Tests share these objects, so one that needs another pose
 * must build its own.
 */
const idle: readonly [PlayerInput, PlayerInput] = [{ racket: restPose(0) }, { racket: restPose(1) }];

/**
 * Throws away the events of the start, so that a test sees only what its own steps bring about.
 */
function newMatch(options: MatchOptions = {}): MatchSim {
  const sim = new MatchSim({ physics: 'measured', ...options }, matchPhysicsConfig);
  sim.drainEvents();
  return sim;
}

/** Steps until something of this type happens, and returns it with all that came before. */
function playUntil(
  sim: MatchSim,
  type: MatchEvent['type'],
  inputs = idle,
  options: StepOptions = {},
): MatchEvent[] {
  const events: MatchEvent[] = [];
  // 3000 ticks are 25 seconds of play.
  for (let tick = 0; tick < 3000; tick++) {
    sim.step(inputs, options);
    // The whole tick is kept, so other events of that tick may stand after the one waited for.
    events.push(...sim.drainEvents());
    if (events.some((event) => event.type === type)) return events;
  }
  // Throwing names the missing event; a plain return would let the test go on and fail somewhere
  // less clear.
  throw new Error(`no ${type} in 3000 ticks`);
}

/** Server 0 asks for a toss of this height as soon as it may, and holds still. */
function tossing(toss: number): readonly [PlayerInput, PlayerInput] {
  return [{ racket: restPose(0), serve: true, toss }, idle[1]];
}

describe('a match between two computer players', () => {
  it.each(engines)('is played from the first serve to match point under %s', (engine) => {
    const match = new ComputerMatch(engine, ['medium', 'hard'], 3);
    const { sim } = match;
    // Drained before the first step as well, so that events raised while the match was built are
    // counted.
    const events = sim.drainEvents();
    const strikes = [0, 0];
    // The limit ends a match that would never finish; the checks on the score then fail.
    while (sim.state.phase !== 'matchOver' && sim.state.tick < halfAnHour) {
      match.step();
      events.push(...sim.drainEvents());
    }
    const servers: number[] = [];
    let points = 0;
    for (const event of events) {
      // Filed under the number of points played so far, so a point that is served again overwrites
      // its own entry and doesn't shift the later ones.
      if (event.type === 'serveReady') servers[points] = event.server;
      if (event.type === 'hit') strikes[event.side]++;
      if (event.type === 'point') points++;
    }

    const { score } = sim.state;
    // Sorts a copy, so the state keeps its order: 11 to 9 gives loser 9 and winner 11.
    const [loser, winner] = [...score.points].sort((a, b) => a - b);
    expect(winner).toBeGreaterThanOrEqual(11);
    expect(winner - loser).toBeGreaterThanOrEqual(2);
    // Holds because the match is a single game: every point announced is still in the final score.
    expect(points).toBe(winner + loser);
    // The serve changes after every two points. A game has at least 11 points, so the first ten
    // are always there.
    expect(servers.slice(0, 10)).toEqual([0, 0, 1, 1, 0, 0, 1, 1, 0, 0]);
    // Floor sounds are left out, since the ball can still drop around the last call.
    const calls = events.filter(({ type }) => type !== 'floor').map(({ type }) => type);
    expect(calls.slice(-3)).toEqual(['point', 'game', 'match']);
    // Even the side with fewer strokes must average more than one a point, which rules out matches
    // decided by serves alone.
    expect(Math.min(...strikes)).toBeGreaterThan(points);
  });

  it.each(engines)('replays to the same bits from any tick under %s', (engine) => {
    const match = new ComputerMatch(engine, ['hard', 'pro'], 9, { arcade });
    const { sim } = match;
    sim.drainEvents();
    const ticks: { before: MatchState; inputs: readonly [PlayerInput, PlayerInput]; after: string }[] = [];
    // Calling this empties the event queue, so it must run exactly once after each step. JSON
    // writes a finite number so that it reads back as the same one, so equal text means equal
    // values but for the sign of zero.
    const shown = (): string => JSON.stringify([sim.state, sim.lastHit, sim.drainEvents()]);
    while (ticks.length < 6000) {
      const { dt, physics, state } = sim;
      // Cloned so that a later `update` can't change the inputs recorded for this tick.
      const inputs = match.players.map((player) => structuredClone(player.update(state, dt, physics)));
      const both = [inputs[0], inputs[1]] as const;
      // Taken after the players have answered and before the step, so it is exactly the state that
      // the step starts from.
      const before = sim.snapshot();
      sim.step(both);
      ticks.push({ before, inputs: both, after: shown() });
    }

    // Replays 180 ticks, a second and a half, from ticks 0, 271, 542 and so on; the last start,
    // 5962, has only 38 left. As 271 is odd, the starts alternate between even and odd, and with
    // them the two ways of restoring.
    for (let start = 0; start < ticks.length; start += 271) {
      // Some of the states travel to the other device as text.
      const { before } = ticks[start];
      sim.restore(start % 2 === 0 ? before : JSON.parse(JSON.stringify(before)));
      for (const { inputs, after } of ticks.slice(start, start + 180)) {
        sim.step(inputs);
        expect(shown()).toBe(after);
      }
    }
  });

  // Not the lab engine, which is never played online: it tells a contact's time more exactly than a packet can.
  it.each(['classic', 'measured'] as const)(
    'is the same on a device that is only told of its strokes, under %s',
    (engine) => {
      const match = new ComputerMatch(engine, ['pro', 'hard'], 4, { arcade });
      // Same seed and options, but only the simulation is used; its own players never move.
      const told = new ComputerMatch(engine, ['pro', 'hard'], 4, { arcade }).sim;
      for (let tick = 0; tick < 6000; tick++) {
        match.step();
        const { lastHit, state } = match.sim;
        const forced: ForcedEvent[] = [];
        for (const event of match.sim.drainEvents()) {
          // The simulation's `armed` event goes in as a forced `arm`; a toss keeps its name.
          if (event.type === 'toss' || event.type === 'armed') {
            forced.push({ ...event, type: event.type === 'toss' ? 'toss' : 'arm' });
          }
          if (event.type !== 'hit' || !lastHit) continue;
          const { shape, rim, shot, tornado = false } = event;
          // Read after the step, so the other side is told the meter's value once the stroke has
          // been counted, not the change.
          const meter = state.arcade?.meter[event.side] ?? 0;
          // `lastHit` supplies the stroke itself, and the event adds how it was made.
          forced.push({ ...lastHit, type: 'hit', shape, rim, shot, arcade: { meter, tornado } });
        }
        // Only the rackets are passed on. Serving and arming are left out, so they can reach the
        // told simulation through `forced` alone.
        const inputs = [{ racket: match.players[0].racket }, { racket: match.players[1].racket }] as const;
        // With both sides barred from hitting, a stroke can come only from the forced list, even
        // where the paddle meets the ball.
        told.step(inputs, { allowHit: [false, false], forced });
        expect(told.state).toEqual(state);
      }
    },
  );
});

it('keeps its hands off the events that it gave away', () => {
  const sim = newMatch();
  // Two drains in a row with nothing to give. If either handed out the live queue, or an empty
  // list that is filled later, the toss below would turn up in it.
  const taken = [sim.drainEvents(), sim.drainEvents()];
  playUntil(sim, 'toss', tossing(0));
  expect(taken).toEqual([[], []]);
});

describe('the serve', () => {
  it('can be tossed from the 42nd tick on, as high as one byte can say', () => {
    const sim = newMatch();
    // The height is rounded to steps of 1/255: 0.5 × 255 = 127.5 becomes 128, hence the 128 / 255
    // below.
    const inputs = tossing(0.5);
    // The serve is asked for from the first tick, yet 41 steps pass without a toss; the 42nd
    // brings it, 0.35 s after the start.
    for (let tick = 1; tick < 42; tick++) sim.step(inputs);
    expect(sim.state.phase).toBe('serveReady');
    sim.step(inputs);
    expect(sim.drainEvents()).toEqual([{ type: 'toss', side: 0, height: 128 / 255 }]);
  });

  it.each(engines)('is lost when the tossed ball drops, under %s', (engine) => {
    const sim = newMatch({ physics: engine });
    // Far enough to the side and back that the falling ball can't touch the paddle.
    const far = { ...restPose(0), pos: vec(1.5, 0.3, 3) };
    const events = playUntil(sim, 'point', [{ racket: far, serve: true }, idle[1]]);
    expect(events.at(-1)).toEqual({ type: 'point', winner: 1, reason: 'serve-missed', score: [0, 1] });
  });

  it.each(engines)('bounces on both halves when a player swings at the toss, under %s', (engine) => {
    const sim = newMatch({ physics: engine });
    const ready = restPose(0);
    ready.pos = vec(0.2, 0.88, 1.6);
    // The paddle keeps its place and only reports a speed: forward towards the other half, and
    // downwards so that the ball bounces on the server's own half first.
    const swing = { ...ready, vel: vec(0.5, -1, -4) };
    // The receiver stands clear, so the serve comes back from nobody and the point goes to side 0.
    const away = { racket: { ...restPose(1), pos: vec(-1.5, 0.96, -3) } };
    playUntil(sim, 'toss', [{ racket: ready, serve: true }, away]);
    const events = playUntil(sim, 'point', [{ racket: swing }, away]);
    const order = events.flatMap((event) => (event.type === 'bounce' ? [event.side] : []));
    expect(order.slice(0, 2)).toEqual([0, 1]);
    expect(events.at(-1)).toMatchObject({ winner: 0 });
  });
});

describe('a rally', () => {
  const smash = { pos: vec(0, 1, 1.2), vel: vec(0, 0, -5), spin: vec() };

  it('ends when nothing has happened to the ball for six seconds', () => {
    const sim = newMatch();
    // Five kilometres up, the ball can't come down to anything within six seconds.
    sim.feed(0, { ...smash, pos: vec(0, 5000, 0) });
    // 720 ticks are the full six seconds and the rally still stands; the next tick ends it. Side 0
    // sent the ball, so side 1 gets the point.
    for (let tick = 0; tick < 720; tick++) sim.step(idle);
    expect(sim.state.phase).toBe('rally');
    sim.step(idle);
    expect(sim.drainEvents().at(-1)).toMatchObject({ type: 'point', winner: 1, reason: 'stall' });
  });

  it('waits for the host where points are decided elsewhere', () => {
    const sim = newMatch({ scoreAuthority: false });
    // Fed long, so that it flies past the table and the rally is over well within the 600 ticks.
    sim.feed(0, { ...smash, vel: vec(0, 3, -9) });
    for (let tick = 0; tick < 600; tick++) sim.step(idle);
    expect(sim.drainEvents().map(({ type }) => type)).not.toContain('point');
    // The simulation knows that the rally has ended but holds the point back until it is told.
    expect(sim.state).toMatchObject({ phase: 'pointOver', awaitingPoint: true });

    const score = { points: [0, 0], games: [0, 1], firstServer: 1, winner: 1 } as const;
    // One message closes the point, the game and the match; the events must come out in that
    // order.
    sim.applyRemotePoint({
      kind: 'point',
      winner: 1,
      reason: 'missed-table',
      score: { ...score, points: [9, 11], games: [0, 1] },
      shown: [9, 11],
      gameWon: 1,
      matchWon: 1,
    });
    expect(sim.drainEvents()).toEqual([
      { type: 'point', winner: 1, reason: 'missed-table', score: [9, 11] },
      { type: 'game', winner: 1, games: [0, 1] },
      { type: 'match', winner: 1 },
    ]);
    // The events come at once, but the phase changes only with the next step.
    sim.step(idle);
    expect(sim.state.phase).toBe('matchOver');
  });

  it('is announced but not counted in practice', () => {
    const sim = newMatch({ scoring: false, fixedServer: 1 });
    sim.feed(0, { ...smash, vel: vec(0, 3, -9) });
    // The winner is named while the score stays at nil. Reaching the next serve also shows that
    // the fixed server hasn't changed.
    expect(playUntil(sim, 'serveReady')).toContainEqual(
      expect.objectContaining({ type: 'point', winner: 1, score: [0, 0] }),
    );
    expect(sim.server).toBe(1);
  });
});

describe('arcade rules', () => {
  const flags = { wind: true, bigBall: false, slowMo: true };

  it('slow the ball down for match points alone, and blow anew for each point', () => {
    const sim = newMatch({ arcade: flags, seed: 5 });
    const plain = sim.physics.gravity;
    const winds = new Set<string>();
    // Each row gives the score before side 0 wins a point. 8:3 becomes 9:3, which is no match
    // point; 9:3 and 9:9 become 10:3 and 10:9, which are; 9:10 becomes 10:10, which isn't.
    const rallies = [
      { points: [8, 3], slowNext: false },
      { points: [9, 3], slowNext: true },
      { points: [9, 9], slowNext: true },
      { points: [9, 10], slowNext: false },
    ];
    for (const { points, slowNext } of rallies) {
      sim.state.score.points = [points[0], points[1]];
      sim.feed(1, { pos: vec(0, 1, 0.5), vel: vec(0, 3, 9), spin: vec() }); // long: a point for side 0
      // The wind and the speed belong to the coming point, so they are read once its serve is
      // ready.
      playUntil(sim, 'serveReady');
      // Running time at 0.72 of its speed scales an acceleration by the square, here about 0.518.
      expect(sim.physics.gravity).toBeCloseTo(plain * (slowNext ? 0.72 ** 2 : 1));
      winds.add(JSON.stringify(sim.state.arcade?.wind));
    }
    expect(winds.size).toBe(4);
  });

  it('let a full meter buy one power shot', () => {
    const sim = newMatch({ arcade: flags });
    const racket = { ...restPose(0), pos: vec(0, 0.95, 1.55), vel: vec(0, 1, -4) };
    const inputs = [{ racket, arm: true }, idle[1]] as const;
    // This is the state's own array, so writing to it fills the meter of the running match.
    const meter = sim.state.arcade?.meter ?? [0, 0];
    // Just short of full: asking to arm must do nothing yet.
    meter[0] = 0.99;
    sim.step(inputs);
    expect(sim.state.arcade?.armed).toEqual([false, false]);
    meter[0] = 1;
    sim.step(inputs);
    // The button is still held in a second step, and there must still be only one `armed` event.
    sim.step(inputs);
    expect(sim.drainEvents()).toEqual([{ type: 'armed', side: 0 }]);

    // A ball from side 1 towards the waiting paddle. The events of feeding it are dropped before
    // the hit is looked for.
    sim.feed(1, { pos: vec(0, 1, -1.2), vel: vec(0, 1.6, 4.6), spin: vec() });
    sim.drainEvents();
    const hit = playUntil(sim, 'hit', inputs).at(-1);
    expect(hit).toMatchObject({ type: 'hit', side: 0, tornado: true });
    // The shot has used up the whole meter and the arming.
    expect(sim.state.arcade).toMatchObject({ meter: [0, 0], armed: [false, false], tornado: 0 });
  });
});

describe('a state from another device', () => {
  // Forty snapshots, 50 ticks apart, reach 2000 ticks into a match and so catch different moments
  // of play. Each call plays anew, so a test may damage what it gets.
  const states = (): MatchState[] => {
    const match = new ComputerMatch('measured', ['hard', 'pro'], 2, { arcade });
    return Array.from({ length: 40 }, () => {
      for (let tick = 0; tick < 50; tick++) match.step();
      return match.sim.snapshot();
    });
  };

  it('is taken as it was sent', () => {
    for (const state of states()) expect(isMatchState(JSON.parse(JSON.stringify(state)))).toBe(true);
  });

  it('is taken while a serve that spun back over the net dribbles on', () => {
    const [state] = states();
    state.rally = refereeRally(newRally(0), { type: 'hit', side: 0, overTable: false });
    // The serve bounces on side 0, then on side 1, then a hundred times on side 0 again.
    for (const side of [0, 1, ...Array<0>(100).fill(0)] as const) {
      state.rally = refereeRally(state.rally, { type: 'table', side });
    }
    // The referee leaves such a rally open, so `isMatchState` must not refuse it for the number of
    // bounces.
    expect(state.rally.outcome).toBeNull();
    expect(isMatchState(state)).toBe(true);
  });

  it('is refused when any part of it is missing or of another kind', () => {
    const [state] = states();
    // Walks through the state and damages one part at a time: takes it away, then puts a wrong
    // value in its place, then restores it before going deeper. The path names the part in the
    // message of a failed check.
    const spoil = (part: object, path: string): void => {
      for (const [key, value] of Object.entries(part)) {
        // Items of a list are only replaced, not taken away.
        if (path === '' || !Array.isArray(part)) {
          Reflect.deleteProperty(part, key);
          expect(isMatchState(state), `without ${path}${key}`).toBe(false);
        }
        // A string that is also the name of a property every plain object inherits, so a check
        // that looks names up carelessly in an object would let it pass.
        Reflect.set(part, key, 'constructor');
        expect(isMatchState(state), `bad ${path}${key}`).toBe(false);
        Reflect.set(part, key, value);
        if (typeof value === 'object' && value !== null) spoil(value, `${path}${key}.`);
      }
    };
    spoil(state, '');
    // Everything has been put back, so each refusal above was due to its one damaged part.
    expect(isMatchState(state)).toBe(true);
    expect(isMatchState({})).toBe(false);
  });
});
