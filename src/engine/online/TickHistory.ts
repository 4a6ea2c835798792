/** What the last ticks of a match began with, so that they can be played again. */
import type { MatchState, PlayerInput } from '#core/match/matchState';
import { copy } from '#core/maths/vec3';
import type { RacketPose } from '#core/physics/physicsConfig';
import { quantizePose } from './packets';

export interface TickRecord {
  readonly tick: number;
  before: MatchState;
  readonly local: PlayerInput; // of the player at this device
}

export class TickHistory {
  private readonly records: TickRecord[] = []; // a ring: each tick takes the place of the one `length` before

  constructor(private readonly length: number) {}

  at(tick: number): TickRecord | null {
    const record = this.records.at(tick % this.length);
    return record?.tick === tick ? record : null;
  }

  /** Keeps the input as the other device will read it. */
  add(tick: number, before: MatchState, { racket, ...asked }: PlayerInput): TickRecord {
    const { pos, vel, normal, curl } = racket;
    const pose: RacketPose = { pos: copy(pos), vel: copy(vel), normal: copy(normal) };
    if (curl !== undefined) pose.curl = curl;
    const record = { tick, before, local: { ...asked, racket: quantizePose(pose) } };
    this.records[tick % this.length] = record;
    return record;
  }
}
