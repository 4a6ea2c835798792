/**
 * Plays the four levels of the computer opponent against each other and prints how they fare:
 * `npx tsx tools/opponents.ts [matches per pairing] [engine]`. The seeds are fixed, so a change of the table
 * is a change of the game.
 */
import { fork } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { ComputerMatch } from '#core/match/ComputerMatch';
import type { EngineName, MatchEvent } from '#core/match/matchState';
import { type AiLevel, aiLevels } from '#core/opponent/aiProfile';

interface Fixture {
  levels: [AiLevel, AiLevel]; // the weaker one first
  seed: number;
}

interface Tally {
  wins: [number, number]; // of the weaker and the stronger level
  unfinished: number;
  points: number;
  strokes: number; // serves included
  longest: number; // strokes in one rally
  faults: number; // serves that missed
  lets: number;
  aces: number; // serves that nobody returned
}

const longestMatch = 120 * 60 * 30; // ticks
const pairings = aiLevels.flatMap((weak, i) =>
  aiLevels.slice(i + 1).map((strong): [AiLevel, AiLevel] => [weak, strong]),
);

function emptyTally(): Tally {
  return { wins: [0, 0], unfinished: 0, points: 0, strokes: 0, longest: 0, faults: 0, lets: 0, aces: 0 };
}

function play({ levels, seed }: Fixture): Tally {
  // Each level has each end, and each end the first serve, equally often.
  const swapped = seed % 2 === 1;
  const ends: [AiLevel, AiLevel] = swapped ? [levels[1], levels[0]] : levels;
  const match = new ComputerMatch(engine, ends, seed, { firstServer: seed % 4 < 2 ? 0 : 1 });
  const tally = emptyTally();
  let strokes = 0;
  const count = (event: MatchEvent): void => {
    switch (event.type) {
      case 'serveReady':
        strokes = 0;
        break;
      case 'hit':
        strokes++;
        break;
      case 'let':
        tally.lets++;
        break;
      case 'point':
        tally.points++;
        tally.strokes += strokes;
        tally.longest = Math.max(tally.longest, strokes);
        if (event.reason === 'serve-fault' || event.reason === 'serve-missed') tally.faults++;
        else if (strokes === 1) tally.aces++;
        break;
    }
  };
  while (match.sim.state.score.winner === null && match.sim.state.tick < longestMatch) {
    match.step();
    match.sim.drainEvents().forEach(count);
  }
  const { winner } = match.sim.state.score;
  if (winner === null) tally.unfinished = 1;
  else tally.wins[swapped ? 1 - winner : winner] = 1;
  return tally;
}

function add(sum: Tally, one: Tally): void {
  sum.wins[0] += one.wins[0];
  sum.wins[1] += one.wins[1];
  sum.longest = Math.max(sum.longest, one.longest);
  for (const key of ['unfinished', 'points', 'strokes', 'faults', 'lets', 'aces'] as const)
    sum[key] += one[key];
}

function row(levels: [AiLevel, AiLevel], tally: Tally): Record<string, string | number> {
  const matches = tally.wins[0] + tally.wins[1] + tally.unfinished;
  const share = (part: number, whole: number): string => `${((100 * part) / whole).toFixed(1)} %`;
  const serves = tally.points + tally.lets;
  return {
    pairing: levels.join(' - '),
    'stronger wins': share(tally.wins[1], matches),
    unfinished: tally.unfinished,
    'strokes a rally': (tally.strokes / tally.points).toFixed(1),
    longest: tally.longest,
    faults: share(tally.faults, serves),
    lets: share(tally.lets, serves),
    aces: share(tally.aces, serves),
  };
}

/** Hands the matches out one by one, so that no process waits for another's long one. */
async function playAll(fixtures: Fixture[]): Promise<Map<string, Tally>> {
  const sums = new Map(pairings.map((levels) => [levels.join(), emptyTally()]));
  let next = 0;
  const work = (): Promise<void> =>
    new Promise((resolve, reject) => {
      const player = fork(new URL(import.meta.url), process.argv.slice(2));
      let fixture: Fixture | undefined;
      const handOut = (): void => {
        fixture = fixtures[next++];
        if (fixture) player.send(fixture);
        else player.disconnect();
      };
      player.on('message', (tally) => {
        const sum = sums.get(fixture?.levels.join() ?? '');
        if (sum) add(sum, tally as Tally);
        handOut();
      });
      player.on('exit', (code) => (code === 0 ? resolve() : reject(new Error(`a match ended with ${code}`))));
      handOut();
    });
  await Promise.all(Array.from({ length: Math.min(availableParallelism(), fixtures.length) }, work));
  return sums;
}

const matches = Number(process.argv[2] ?? 40);
const engine = (process.argv[3] ?? 'measured') as EngineName;

if (process.send) {
  process.on('message', (fixture) => process.send?.(play(fixture as Fixture)));
} else {
  const fixtures = Array.from({ length: matches }, (_, i) =>
    pairings.map((levels): Fixture => ({ levels, seed: i + 1 })),
  ).flat();
  const sums = await playAll(fixtures);
  console.table(pairings.map((levels) => row(levels, sums.get(levels.join()) ?? emptyTally())));
}
