/**
 * Plays the computer opponents and prints how they fare. The seeds are fixed, so a change of a table is a change
 * of the game.
 *
 * - `npx tsx tools/opponents.ts [matches per pairing] [engine]`: the four levels against each other.
 * - `npx tsx tools/opponents.ts tour [matches per hand] [city…]`: the opponents of the World Tour against hands that
 *   fare as people do. All 120 take some minutes.
 */
import { fork } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { ComputerMatch } from '#core/match/ComputerMatch';
import type { EngineName, MatchEvent } from '#core/match/matchState';
import { type AiLevel, aiLevels } from '#core/opponent/aiProfile';
import { TOUR, tourPersona } from '#tour/data/index';
import { type Hand, type HandTally, handsFor, playHand } from './standInHands';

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

interface StageFixture {
  stage: string;
  hand: Hand;
  seed: number;
}

function playStage({ stage, hand, seed }: StageFixture): HandTally {
  const persona = tourPersona(stage);
  if (!persona) throw new Error(`nobody waits at ${stage}`);
  return playHand(hand, persona, seed);
}

/** Hands the matches out one by one, so that no process waits for another's long one. */
async function playAll<F extends object, T>(
  fixtures: F[],
  played: (fixture: F, tally: T) => void,
): Promise<void> {
  let next = 0;
  const work = (): Promise<void> =>
    new Promise((resolve, reject) => {
      const player = fork(new URL(import.meta.url), process.argv.slice(2));
      let fixture: F | undefined;
      const handOut = (): void => {
        fixture = fixtures[next++];
        if (fixture) player.send(fixture);
        else player.disconnect();
      };
      player.on('message', (tally) => {
        if (fixture) played(fixture, tally as T);
        handOut();
      });
      player.on('exit', (code) => (code === 0 ? resolve() : reject(new Error(`a match ended with ${code}`))));
      handOut();
    });
  await Promise.all(Array.from({ length: Math.min(processes, fixtures.length) }, work));
}

async function printLevels(matches: number): Promise<void> {
  const sums = new Map(pairings.map((levels) => [levels.join(), emptyTally()]));
  const fixtures = Array.from({ length: matches }, (_, i) =>
    pairings.map((levels): Fixture => ({ levels, seed: i + 1 })),
  ).flat();
  await playAll(fixtures, ({ levels }, tally: Tally) => {
    const sum = sums.get(levels.join());
    if (sum) add(sum, tally);
  });
  console.table(pairings.map((levels) => row(levels, sums.get(levels.join()) ?? emptyTally())));
}

async function printTour(matches: number, cityIds: string[]): Promise<void> {
  const cities = TOUR.filter(({ id }) => cityIds.length === 0 || cityIds.includes(id));
  const opponents = cities.flatMap((city) => city.opponents);
  const fixtures = opponents.flatMap(({ id, difficulty }) =>
    handsFor[difficulty].flatMap((hand) =>
      Array.from({ length: matches }, (_, i): StageFixture => ({ stage: id, hand, seed: i + 1 })),
    ),
  );
  const sums = new Map<string, HandTally>();
  await playAll(fixtures, ({ stage, hand }, tally: HandTally) => {
    const sum = sums.get(stage + hand) ?? { matches: 0, wins: 0, points: [0, 0] };
    sum.matches += tally.matches;
    sum.wins += tally.wins;
    sum.points = [sum.points[0] + tally.points[0], sum.points[1] + tally.points[1]];
    sums.set(stage + hand, sum);
  });

  const fared = (stage: string, hand: Hand): string => {
    const sum = sums.get(stage + hand);
    if (!sum) return '';
    const [won, lost] = sum.points;
    return `${Math.round((100 * won) / (won + lost))} %, ${sum.wins} of ${sum.matches}`;
  };
  console.log('What each hand gets: its share of the points, and the matches that it wins.');
  console.table(
    opponents.map(({ id, name, difficulty, style }) => ({
      stage: id,
      name,
      level: difficulty,
      style,
      beginner: fared(id, 'beginner'),
      average: fared(id, 'average'),
      good: fared(id, 'good'),
    })),
  );
}

const tour = process.argv[2] === 'tour';
const [matches, ...rest] = process.argv.slice(tour ? 3 : 2);
const engine = ((!tour && rest[0]) || 'measured') as EngineName;
const processes = Math.ceil(availableParallelism() / 2); // the machine has other work, too

if (process.send) {
  process.on('message', (fixture) =>
    process.send?.(tour ? playStage(fixture as StageFixture) : play(fixture as Fixture)),
  );
} else if (tour) {
  await printTour(Number(matches ?? 8), rest);
} else {
  await printLevels(Number(matches ?? 40));
}
