import { MatchSim } from '#core/match/MatchSim';
import type { MatchOptions, PlayerInput, StepOptions } from '#core/match/matchState';
import { clamp } from '#core/maths/detMath';
import { scaleAiProfile } from '#core/opponent/aiProfile';
import { BotPlayer } from '#core/opponent/BotPlayer';
import { labProfile } from '#core/physics/artifact';
import {
  basePhysicsConfig,
  matchPhysicsConfig,
  type RacketPose,
  sideSign,
  withSpinResponse,
} from '#core/physics/physicsConfig';
import type { InitSingle } from '#wire/engineProtocol';
import type { EngineControl } from './EngineLoop';
import { OfflineLoop } from './OfflineLoop';

const { swipeSpeed } = basePhysicsConfig.serve; // m/s toward the opponent that strike the ball from the hand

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
  private readonly input: PlayerInput;
  private readonly stepOptions: StepOptions;
  private swipeOk = false; // the pointer is held: a forward swipe may strike the ball from the hand
  private serve = false; // asked for, until the toss
  private toss = 0; // height, 0 to 1
  private arm = false; // on the next tick

  constructor(init: InitSingle, start: number, clock: () => number) {
    const config = withSpinResponse(matchPhysicsConfig, init.spinResponse);
    super(new MatchSim(matchOptions(init), config), start, clock);
    this.opponent = makeOpponent(this.sim, init);
    this.input = { racket: this.sim.state.rackets[0] };
    // Serves are practised alone: not even an idle racket sends them back.
    this.stepOptions = { allowHit: [true, !init.servePractice] };
  }

  override control(message: EngineControl, now: number): void {
    const { state } = this.sim;
    switch (message.k) {
      case 'serve':
        if (state.phase !== 'serveReady' || state.rally.server !== 0) return;
        this.serve = true;
        this.toss = message.toss;
        break;
      case 'swipe':
        this.swipeOk = message.on;
        break;
      case 'arm':
        this.arm = true;
        break;
      case 'debugScore':
        state.score.points = [message.points[0], message.points[1]];
        break;
      case 'debugMeter':
        if (state.arcade) state.arcade.meter[message.side] = clamp(message.value, 0, 1);
        break;
      default:
        super.control(message, now);
    }
  }

  protected override playTick(racket: RacketPose): void {
    const { sim, input, opponent } = this;
    // Wind and slow motion change the physics from point to point.
    const physics = sim.state.arcade ? sim.physics : undefined;
    const answer = opponent.update(sim.state, sim.dt, physics);

    input.racket = racket;
    input.serve = this.serve;
    input.toss = this.toss;
    input.serveStrike = this.swipeOk && racket.vel.z * sideSign(0) >= swipeSpeed;
    input.arm = this.arm;
    this.arm = false;
    sim.step([input, answer], this.stepOptions);
    if (sim.state.phase !== 'serveReady') this.serve = false;
  }
}
