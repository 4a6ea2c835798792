/**
 * What the engine worker has time for: a tick lasts 8.3 ms, and a serve is solved within one. All figures are of
 * the `measured` engine.
 */
import { ComputerMatch } from '#core/match/ComputerMatch';
import { Rng } from '#core/maths/Rng';
import { setActiveFlightProfile } from '#core/physics/activeProfile';
import { onlineProfile } from '#core/physics/artifact';
import { measuredStep, newContactBuffer } from '#core/physics/contactTimeline';
import { measuredSetup } from '#core/physics/measuredFlight';
import {
  type BallState,
  configForKind,
  hybridRacketConfig,
  type RacketPose,
} from '#core/physics/physicsConfig';
import { humanHitClassic } from '#core/strokes/humanStroke';
import { serveFromToss } from '#core/strokes/serveFromToss';
import type { Figure } from './run';

/**
 * Shared by the serves, the strokes and the free flight. The matches between computers are given
 * only the engine's name.
 */
const config = hybridRacketConfig(configForKind('ranked'));

function elapsed(work: () => void): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

/** The middle of many short runs: a pause of the machine doesn't count. */
function typical(runs: number, work: (run: number) => void): number {
  // The number of the run goes to the work, so that each run can take another input; the sorting
  // comes after all the timing.
  const times = Array.from({ length: runs }, (_, run) => elapsed(() => work(run)));
  // Of 7 runs this takes the fourth quickest, of 60 the 31st: with an even count, the slower of
  // the two in the middle.
  return times.sort((a, b) => a - b)[Math.floor(runs / 2)];
}

function swing(x: number, velX: number, velY: number, velZ: number): RacketPose {
  return {
    pos: { x, y: 0.95, z: 1.5 },
    vel: { x: velX, y: velY, z: velZ },
    normal: { x: 0, y: 0.12, z: -0.99 },
  };
}

function falling(x: number): BallState {
  return { pos: { x, y: 0.95, z: 1.5 }, vel: { x: 0, y: -2.2, z: 0 }, spin: { x: 0, y: 0, z: 0 } };
}

/**
 * The ball falls through the very place of the racket: both have the same x, and the same fixed
 * height and depth.
 */
function serve(racket: RacketPose): void {
  serveFromToss(0, falling(racket.pos.x), racket, config, 1, onlineProfile);
}

function usualServe(): number {
  const rng = new Rng(1);
  // Drawn before the clock starts, and from a fixed seed: every bench run times the same 60
  // serves.
  const swings = Array.from({ length: 60 }, () =>
    swing(rng.range(-0.5, 0.5), rng.range(-2, 2), rng.range(-2, 2), rng.range(-5, -1)),
  );
  // One round without the clock, so that the first calls, with code not yet compiled, stay out of
  // the figure.
  swings.forEach(serve);
  return typical(swings.length, (run) => serve(swings[run]));
}

/** From beside the table, with as much side and back spin as the arm gives, to every length. */
function worstServe(): number {
  let worst = 0;
  for (const x of [-1, 1]) {
    for (const velX of [-12, 12]) {
      for (const velZ of [-0.5, -2, -5]) {
        const racket = swing(x, velX, -12, velZ);
        // The middle of three runs of one swing, since a single pause would otherwise become the
        // maximum of all twelve swings.
        worst = Math.max(
          worst,
          typical(3, () => serve(racket)),
        );
      }
    }
  }
  return worst;
}

function rallyStroke(): number {
  const rng = new Rng(2);
  const incoming = Array.from({ length: 200 }, () => ({
    pos: { x: rng.range(-0.6, 0.6), y: 0.98, z: 1.45 },
    vel: { x: rng.range(-1, 1), y: 0.5, z: rng.range(3, 6) },
    spin: { x: rng.range(-150, 150), y: rng.range(-80, 80), z: 0 },
  }));
  // The racket is 3 cm below the ball and 5 cm behind it. These draws follow all those of the
  // balls, so another count of balls changes the strokes too.
  const strokes = incoming.map(({ pos }) =>
    swing(pos.x, rng.range(-2, 2), rng.range(-1, 4), rng.range(-7, -1)),
  );
  const play = (run: number): void => {
    humanHitClassic(incoming[run], strokes[run], 0, config, 1, { x: 0, y: 0, z: 0 });
  };
  // The stroke is handed no profile, unlike the serve, so it is set for the whole module and taken
  // back after the timing.
  setActiveFlightProfile(onlineProfile);
  for (const run of strokes.keys()) play(run);
  const time = typical(strokes.length, play);
  setActiveFlightProfile(null);
  return time;
}

function minuteOfPlay(): number {
  const ticks = 120 * 60;
  // Seven different matches, with seeds 1 to 7. The limit of 500 ms for 7200 ticks leaves about
  // 0.07 ms for each.
  return typical(7, (seed) => {
    const match = new ComputerMatch('measured', ['hard', 'pro'], seed + 1);
    for (let tick = 0; tick < ticks; tick++) {
      match.step();
      match.sim.drainEvents();
    }
  });
}

function snapshotAndRestore(): number {
  const match = new ComputerMatch('measured', ['hard', 'pro'], 1, {
    arcade: { wind: true, bigBall: false, slowMo: true },
  });
  const { sim } = match;
  // Steps on until a ball is in play, so that the snapshot is one of a rally.
  while (sim.state.phase !== 'rally') match.step();
  const times = 10000;
  const run = (): void => {
    for (let i = 0; i < times; i++) sim.restore(sim.snapshot());
  };
  // From ms for 10,000 rounds to µs for one: a run of 20 ms gives 2 µs.
  return (typical(9, run) / times) * 1000;
}

function freeFlight(): number {
  const setup = measuredSetup(config, onlineProfile);
  const buffer = newContactBuffer(4);
  const flights = 2000;
  const ticks = 30;
  const run = (): void => {
    for (let i = 0; i < flights; i++) {
      // A new ball for every flight, because the step moves it in place. In 30 ticks, a quarter of
      // a second, it covers at most about 1.25 m of the 1.4 m to the net, so it stays in free
      // flight.
      const ball: BallState = {
        pos: { x: 0, y: 1, z: 1.4 },
        vel: { x: 0.3, y: 1.6, z: -5 },
        spin: { x: -120, y: 30, z: 0 },
      };
      for (let tick = 0; tick < ticks; tick++) measuredStep(ball, 1 / 120, setup, [], buffer, null);
    }
  };
  // Per tick, of 60,000 in a run: 60 ms give 1 µs.
  return (typical(9, run) / (flights * ticks)) * 1000;
}

export async function run(): Promise<Figure[]> {
  // The measurements run one after the other in this order, and none shares the machine with
  // another.
  return [
    { name: 'a usual serve of a player', value: usualServe(), unit: 'ms', limit: 15 },
    { name: 'the hardest serve found', value: worstServe(), unit: 'ms', limit: 250 },
    { name: "a player's stroke in a rally", value: rallyStroke(), unit: 'ms', limit: 1 },
    { name: 'a minute between two computer players', value: minuteOfPlay(), unit: 'ms', limit: 500 },
    { name: 'a snapshot and its restoring', value: snapshotAndRestore(), unit: 'µs', limit: 10 },
    { name: 'a tick of free flight', value: freeFlight(), unit: 'µs', limit: 2.5 },
  ];
}
