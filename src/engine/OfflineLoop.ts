/**
 * A match on one device, played by the clock.
 *
 * Tick n is due n tick lengths after `start`. Pauses push `start` forward, and so does a stall: a machine that slept
 * or a tab that was held back goes on where it was, instead of racing through the time it missed.
 */

import type { MatchSim } from '#core/match/MatchSim';
import type { MatchEvent, PlayerInput } from '#core/match/matchState';
import { basePhysicsConfig, type RacketPose } from '#core/physics/physicsConfig';
import type { EngineFrame, EngineStats } from '#wire/engineProtocol';
import type { EngineControl, EngineLoop } from './EngineLoop';
import { PlayerHand } from './PlayerHand';
import { snapshotView } from './snapshotView';

const { tickRate } = basePhysicsConfig;
const tickMs = 1000 / tickRate;
const longestBacklog = 30; // ticks

const offlineStats: Omit<EngineStats, 'stepMs'> = {
  ticksPerSecond: tickRate,
  rttMs: null,
  jitterMs: null,
  rollbacks: 0,
  lastRollbackDepth: 0,
  mispredictions: 0,
  predictedHits: 0,
  lagTicks: 0,
};

export abstract class OfflineLoop implements EngineLoop {
  private readonly player = new PlayerHand(0);
  private pausedAt: number | null = null; // null while the match runs
  private events: MatchEvent[]; // not yet posted

  constructor(
    protected readonly sim: MatchSim,
    private start: number, // wall clock ms of tick 0
    private readonly clock: () => number,
  ) {
    this.events = sim.drainEvents();
  }

  pose(time: number, pose: RacketPose): void {
    this.player.pose(time, pose);
  }

  control(message: EngineControl, now: number): void {
    if (message.k === 'pause') {
      this.setPaused(message.paused, now);
    } else if (message.k === 'debugFeed') {
      const { side, ball, serve, tornado } = message;
      this.sim.feed(side, ball, serve);
      const { arcade } = this.sim.state;
      if (tornado && arcade) arcade.tornado = side;
    } else {
      this.player.control(message, this.sim.state);
    }
  }

  pump(now: number): EngineFrame | null {
    if (this.pausedAt !== null) return null;
    const { sim } = this;
    let due = Math.floor((now - this.start) / tickMs);
    if (due - sim.state.tick > longestBacklog) {
      this.start = now - sim.state.tick * tickMs;
      due = sim.state.tick;
    }
    if (due <= sim.state.tick && this.events.length === 0) return null;

    const begun = this.clock();
    while (sim.state.tick < due) {
      this.playTick(this.player.play(this.timeOf(sim.state.tick + 1), sim.state));
      this.collectEvents();
    }
    const stats = { stepMs: this.clock() - begun, ...offlineStats };
    const view = snapshotView(sim.state, this.timeOf(sim.state.tick), sim.state.rackets, 0);
    const { events } = this;
    this.events = [];
    return { view, events, stats };
  }

  /** Steps the simulation once, with the player on side 0. */
  protected abstract playTick(player: PlayerInput): void;

  private timeOf(tick: number): number {
    return this.start + tick * tickMs;
  }

  private collectEvents(): void {
    for (const event of this.sim.drainEvents()) this.events.push(event);
  }

  private setPaused(paused: boolean, now: number): void {
    if (paused === (this.pausedAt !== null)) return;
    if (this.pausedAt === null) {
      this.pausedAt = now;
      return;
    }
    this.start += now - this.pausedAt;
    this.pausedAt = null;
  }
}
