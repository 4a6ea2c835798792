/** A match between two computer players: what tests, figures and the table of levels play. */
import { type AiLevel, aiPresets, scaleAiProfile } from '#core/opponent/aiProfile';
import { BotPlayer } from '#core/opponent/BotPlayer';
import { profileForEngine } from '#core/physics/artifact';
import {
  matchPhysicsConfig,
  type Side,
  spinResponseLevels,
  withSpinResponse,
} from '#core/physics/physicsConfig';
import { MatchSim } from './MatchSim';
import type { EngineName, MatchOptions } from './matchState';

export class ComputerMatch {
  readonly sim: MatchSim;
  readonly players: readonly [BotPlayer, BotPlayer];

  constructor(
    engine: EngineName,
    levels: readonly [AiLevel, AiLevel],
    seed: number,
    options: MatchOptions = {},
  ) {
    // The simulation and the scaling of both players' swings must use this same config.
    const config = withSpinResponse(matchPhysicsConfig, spinResponseLevels.full);
    const profile = profileForEngine(engine) ?? undefined;
    // `options` is spread first, so the engine, its profile and the seed win over options of the
    // same name.
    this.sim = new MatchSim({ ...options, physics: engine, profile, seed }, config);

    const player = (side: Side): BotPlayer => {
      const level = scaleAiProfile(aiPresets[levels[side]], config.racket.swingScale);
      // Gives each player a seed of their own that no other match seed shares: seed 3 makes 6 and
      // 7, seed 4 makes 8 and 9.
      const bot = new BotPlayer(side, level, seed * 2 + side, this.sim.physics);
      bot.measured = this.sim.profile;
      if (engine === 'measured') bot.useMeasuredArcade();
      return bot;
    };
    this.players = [player(0), player(1)];
  }

  step(): void {
    const { sim, players } = this;
    const { dt, physics, state } = sim;
    // Both inputs are worked out before the simulation moves, so player 1 answers the same tick as
    // player 0 and gains nothing by coming second.
    sim.step([players[0].update(state, dt, physics), players[1].update(state, dt, physics)]);
  }
}
