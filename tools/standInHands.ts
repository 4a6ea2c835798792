/**
 * Computer players that fare against the levels as people do, so that opponents of the World Tour can be measured.
 *
 * They stand in for people where levels, traits and mistakes are concerned. Backspin they misjudge: computers hardly
 * ever get a defender's balls or a boss's pushes over the net, people do. So every opponent plays them in the balanced
 * style, and a boss without the signature.
 */
import { MatchSim } from '#core/match/MatchSim';
import {
  type AiLevel,
  type AiProfile,
  aiPresets,
  scaleAiProfile,
  spinResponseFor,
} from '#core/opponent/aiProfile';
import { BotPlayer } from '#core/opponent/BotPlayer';
import { applyTraits } from '#core/opponent/traits';
import { profileForEngine } from '#core/physics/artifact';
import { matchPhysicsConfig, type Side, withSpinResponse } from '#core/physics/physicsConfig';
import type { TourPersona } from '#core/tour/tourTypes';

const longestMatch = 120 * 60 * 15; // ticks

/** The easy computer with its mistakes multiplied. */
function clumsy(mistakes: number, reactionDelay: number): AiProfile {
  const easy = { ...aiPresets.easy, ...aiPresets.easy.measuredArcade };
  return {
    ...easy,
    reactionDelay,
    errorRate: easy.errorRate * mistakes,
    pressureError: easy.pressureError * mistakes,
    misread: easy.misread * mistakes,
    measuredArcade: undefined,
  };
}

const hands = {
  beginner: clumsy(3, 0.315),
  average: clumsy(0.5, 0.25),
  good: aiPresets.pro,
} satisfies Record<string, Readonly<AiProfile>>;
export type Hand = keyof typeof hands;

/** Who has something to tell about a level: against the others, all or nothing is won. */
export const handsFor: Readonly<Record<AiLevel, readonly Hand[]>> = {
  easy: ['beginner', 'average'],
  medium: ['beginner', 'average'],
  hard: ['average', 'good'],
  pro: ['average', 'good'],
};

export interface HandTally {
  matches: number;
  wins: number; // of the hand
  points: [hand: number, opponent: number];
}

export function playHand(hand: Hand, { difficulty, traits }: TourPersona, seed: number): HandTally {
  const config = withSpinResponse(matchPhysicsConfig, spinResponseFor(difficulty, false));
  const firstServer: Side = seed % 2 === 0 ? 0 : 1;
  const profile = profileForEngine('measured') ?? undefined;
  const sim = new MatchSim({ physics: 'measured', profile, seed, firstServer }, config);
  const player = (side: Side, ai: Readonly<AiProfile>): BotPlayer => {
    const bot = new BotPlayer(
      side,
      scaleAiProfile(ai, config.racket.swingScale),
      seed * 2 + side,
      sim.physics,
    );
    bot.measured = sim.profile;
    bot.useMeasuredArcade();
    return bot;
  };
  const person = player(0, hands[hand]);
  const opponent = player(1, applyTraits(aiPresets[difficulty], traits));

  const tally: HandTally = { matches: 1, wins: 0, points: [0, 0] };
  while (sim.state.score.winner === null && sim.state.tick < longestMatch) {
    const { dt, physics, state } = sim;
    sim.step([person.update(state, dt, physics), opponent.update(state, dt, physics)]);
    for (const event of sim.drainEvents()) if (event.type === 'point') tally.points[event.winner]++;
  }
  if (sim.state.score.winner === 0) tally.wins = 1;
  return tally;
}
