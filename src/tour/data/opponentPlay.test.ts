import { expect, it } from 'vitest';
import { MatchSim } from '#core/match/MatchSim';
import { aiPresets, scaleAiProfile } from '#core/opponent/aiProfile';
import { BotPlayer } from '#core/opponent/BotPlayer';
import { tourProfile } from '#core/opponent/traits';
import { labProfile } from '#core/physics/artifact';
import { matchPhysicsConfig, type Side } from '#core/physics/physicsConfig';
import type { TourPersona } from '#core/tour/tourTypes';
import { TOUR } from './index';

interface Rival {
  readonly id: string;
  readonly strokes: Iterator<string, 'over'>;
}

/** The speed and the spin of an opponent's strokes in a match, always from the same seed and against the same player. */
function* strokesOf(persona: TourPersona): Generator<string, 'over'> {
  const sim = new MatchSim({ physics: 'measured', profile: labProfile, firstServer: 1 }, matchPhysicsConfig);
  const [player, opponent] = [aiPresets.hard, tourProfile(persona)].map((profile, index) => {
    const side: Side = index === 0 ? 0 : 1;
    const bot = new BotPlayer(side, scaleAiProfile(profile, sim.physics.racket.swingScale), 1, sim.physics);
    bot.measured = sim.profile;
    bot.useMeasuredArcade();
    return bot;
  });
  while (sim.state.score.winner === null) {
    const { dt, physics, state } = sim;
    sim.step([player.update(state, dt, physics), opponent.update(state, dt, physics)]);
    const hasHit = sim.drainEvents().some((event) => event.type === 'hit' && event.side === 1);
    if (hasHit) yield JSON.stringify([state.ball.vel, state.ball.spin]);
  }
  return 'over';
}

/** Parts them at the first stroke that differs, so hardly anybody has to play on for long. */
function doublesAmong(rivals: readonly Rival[], lastStroke = ''): string[] {
  if (rivals.length < 2) return [];
  if (lastStroke === 'over') return [rivals.map(({ id }) => id).join(' = ')];
  const alike = new Map<string, Rival[]>();
  for (const rival of rivals) {
    const stroke = rival.strokes.next().value;
    alike.set(stroke, [...(alike.get(stroke) ?? []), rival]);
  }
  return [...alike].flatMap(([stroke, group]) => doublesAmong(group, stroke));
}

it('no two opponents play the same match', () => {
  const opponents = TOUR.flatMap((city) => city.opponents);
  const rivals = opponents.map((persona) => ({ id: persona.id, strokes: strokesOf(persona) }));
  expect(doublesAmong(rivals)).toEqual([]);
});
