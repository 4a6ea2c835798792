/** What the player at this device does: where the paddle is, and what was asked for since the last tick. */

import type { MatchState, PlayerInput } from '#core/match/matchState';
import { restPose } from '#core/match/restPose';
import { basePhysicsConfig, type RacketPose, type Side, sideSign } from '#core/physics/physicsConfig';
import type { EngineControl } from './EngineLoop';
import { PoseTrack } from './PoseTrack';

const { swipeSpeed } = basePhysicsConfig.serve; // m/s toward the opponent that strike the ball from the hand

export class PlayerHand {
  private readonly poses = new PoseTrack();
  private readonly rest: RacketPose;
  private readonly input: PlayerInput; // written anew each tick
  private swipeOk = false; // the pointer is held: a forward swipe may strike the ball from the hand
  private serve = false; // asked for, until the toss
  private toss = 0; // height, 0 to 1
  private arm = false; // on the next tick

  constructor(private readonly side: Side) {
    this.rest = restPose(side);
    this.input = { racket: this.rest };
  }

  /** The paddle as last seen; null before the player moved it. */
  get latest(): RacketPose | null {
    return this.poses.latest;
  }

  /** `time` is wall clock ms. */
  pose(time: number, pose: RacketPose): void {
    this.poses.push(time, pose);
  }

  /** `state` is null before the match. */
  control(message: EngineControl, state: MatchState | null): void {
    if (message.k === 'serve') {
      if (state?.phase !== 'serveReady' || state.rally.server !== this.side) return;
      this.serve = true;
      this.toss = message.toss;
    } else if (message.k === 'swipe') {
      this.swipeOk = message.on;
    } else if (message.k === 'arm') {
      this.arm = true;
    }
  }

  /** What the player does in the tick at that time, which follows on `state`. The next call writes it anew. */
  play(time: number, state: MatchState): PlayerInput {
    const { input } = this;
    const racket = this.poses.at(time) ?? this.rest;
    if (state.phase !== 'serveReady') this.serve = false;
    input.racket = racket;
    input.serve = this.serve;
    input.toss = this.toss;
    input.serveStrike = this.swipeOk && racket.vel.z * sideSign(this.side) >= swipeSpeed;
    input.arm = this.arm;
    this.arm = false;
    return input;
  }
}
