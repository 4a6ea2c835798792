/*
 * Runs a drill as an offline match without scoring, in which the ball machine has every serve. The
 * constructor gives the sim's flight profile to the machine and to the bot, if there is one, so
 * that they aim by the model that flies the ball. On each tick the near side's input comes from
 * the bot or the player, the machine decides whether to feed, and the sim takes the feed before it
 * steps.
 */
import { MatchSim } from '#core/match/MatchSim';
import type { PlayerInput } from '#core/match/matchState';
import { aiPresets, scaleAiProfile } from '#core/opponent/aiProfile';
import { BotPlayer } from '#core/opponent/BotPlayer';
import { labProfile } from '#core/physics/artifact';
import {
  matchPhysicsConfig,
  type PhysicsConfig,
  spinResponseLevels,
  withSpinResponse,
} from '#core/physics/physicsConfig';
import { drillById, spinLabDrills } from '#core/practice/drills';
import type { InitLab } from '#wire/engineProtocol';
import { BallMachine, ballMachineConfig } from './BallMachine';
import { OfflineLoop } from './OfflineLoop';

/**
 * Shared by sim, machine and bot: launches are scaled by its `swingScale`, so a different config
 * in one of them would spoil the aim.
 */
const config = withSpinResponse(matchPhysicsConfig, spinResponseLevels.gentle);
/**
 * By side: the player's racket may strike, the machine's can't touch the ball.
 */
const machineOnlyFeeds = { allowHit: [true, false] } as const;

/**
 * The server is fixed because the machine feeds only while its own side serves.
 */
function makeSim({ physics }: InitLab): MatchSim {
  const { side, pointDelay } = ballMachineConfig;
  return new MatchSim(
    {
      scoring: false,
      firstServer: side,
      fixedServer: side,
      pointDelay,
      ...(physics && { physics, profile: labProfile }),
    },
    config,
  );
}

/** A player for trying out drills: the best there is, with mistakes only as often as asked. */
function autoPlayer(errorRate: number, seed: number, physics: PhysicsConfig): BotPlayer {
  const steady = { ...aiPresets.pro, positionError: 0, pressureError: 0, errorRate };
  return new BotPlayer(0, scaleAiProfile(steady, physics.racket.swingScale), seed, physics);
}

/** A drill of the Spin Lab or a lesson: the ball machine feeds, the player returns. */
export class DrillLoop extends OfflineLoop {
  private readonly machine: BallMachine;
  private readonly bot: BotPlayer | null;

  constructor(init: InitLab, start: number, clock: () => number) {
    super(makeSim(init), start, clock);
    // An unknown drill id falls back to the first drill of the Spin Lab.
    this.machine = new BallMachine(drillById(init.drill) ?? spinLabDrills[0], init.seed, config);
    this.machine.measured = this.sim.profile;
    // Compared with undefined because 0 is a real error rate: it asks for a bot without random
    // mistakes.
    this.bot = init.bot === undefined ? null : autoPlayer(init.bot, init.seed, config);
    if (this.bot) this.bot.measured = this.sim.profile;
  }

  protected override playTick(player: PlayerInput): void {
    const { sim, machine } = this;
    // With a bot, the player's own input is ignored.
    const nearSide = this.bot?.update(sim.state, sim.dt) ?? player;
    const { input, feed, serve } = machine.update(sim.state, sim.dt);
    if (feed) sim.feed(ballMachineConfig.side, feed, serve);
    sim.step([nearSide, input], machineOnlyFeeds);
  }
}
