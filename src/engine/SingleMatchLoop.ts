import { MatchSim } from '#core/match/MatchSim';
import type { MatchOptions, PlayerInput, StepOptions } from '#core/match/matchState';
import { clamp } from '#core/maths/detMath';
import { scaleAiProfile } from '#core/opponent/aiProfile';
import { BotPlayer } from '#core/opponent/BotPlayer';
import { labProfile } from '#core/physics/artifact';
import { matchPhysicsConfig, withSpinResponse } from '#core/physics/physicsConfig';
import type { InitSingle } from '#wire/engineProtocol';
import type { EngineControl } from './EngineLoop';
import { OfflineLoop } from './OfflineLoop';

function matchOptions({ practice, firstServer, arcade, seed, rubbers, physics }: InitSingle): MatchOptions {
  return {
    scoring: !practice,
    firstServer: practice ? 0 : firstServer,
    ...(practice && { fixedServer: 0 }),
    ...(arcade && !practice && { arcade, seed }),
    ...(rubbers && { rubbers }),
    ...(physics && { physics, profile: labProfile }),
  };
}

function makeOpponent(sim: MatchSim, init: InitSingle): BotPlayer {
  const { physics, profile } = sim;
  const opponent = new BotPlayer(1, scaleAiProfile(init.ai, physics.racket.swingScale), init.seed, physics);
  opponent.measured = profile;
  if (init.physics === 'measured') opponent.useMeasuredArcade();
  if (init.rubbers) {
    opponent.rubber = init.rubbers[1];
    opponent.oppRubber = init.rubbers[0];
  }
  opponent.passive = init.servePractice;
  return opponent;
}

/** A match or practice against the computer, which plays side 1. */
export class SingleMatchLoop extends OfflineLoop {
  private readonly opponent: BotPlayer;
  private readonly stepOptions: StepOptions;

  constructor(init: InitSingle, start: number, clock: () => number) {
    const config = withSpinResponse(matchPhysicsConfig, init.spinResponse);
    super(new MatchSim(matchOptions(init), config), start, clock);
    this.opponent = makeOpponent(this.sim, init);
    // Serves are practised alone: not even an idle racket sends them back.
    this.stepOptions = { allowHit: [true, !init.servePractice] };
  }

  override control(message: EngineControl, now: number): void {
    const { state } = this.sim;
    if (message.k === 'debugScore') {
      state.score.points = [message.points[0], message.points[1]];
    } else if (message.k === 'debugMeter') {
      if (state.arcade) state.arcade.meter[message.side] = clamp(message.value, 0, 1);
    } else {
      super.control(message, now);
    }
  }

  protected override playTick(player: PlayerInput): void {
    const { sim, opponent } = this;
    // Wind and slow motion change the physics from point to point.
    const physics = sim.state.arcade ? sim.physics : undefined;
    sim.step([player, opponent.update(sim.state, sim.dt, physics)], this.stepOptions);
  }
}
