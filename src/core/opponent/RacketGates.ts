/**
 * How much of the footwork reaches the racket: one gate for the floor plane, one for the height. They close
 * before every contact, near the ball and for a serve, so that the racket strikes where the plan put it.
 */

import type { MatchState } from '#core/match/matchState';
import { clamp, length3 } from '#core/maths/detMath';
import { distance } from '#core/maths/vec3';
import { footworkTuning as tuning } from './footworkTuning';
import type { OpponentBody } from './opponentMind';

export class RacketGates {
  xz = 1; // 0 closed to 1 open
  y = 1;

  /** `toContact` is in seconds; without a plan it is an estimate. */
  move(
    { plan, profile, side, spine }: OpponentBody,
    { ball, phase, phaseTick, rally }: MatchState,
    dt: number,
    incoming: boolean,
    toContact: number,
  ): void {
    let wantXZ = 1;
    let wantY = 1;
    let closedXZ = false;
    let closedY = false;

    if (rally.server === side && (phase === 'serveReady' || phase === 'toss')) {
      const left = profile.serveDelay - tuning.serveSettle - phaseTick * dt;
      wantXZ = phase === 'toss' ? 0 : clamp(left / tuning.fade, 0, 1);
      wantY = wantXZ;
      closedXZ = wantXZ === 0;
      closedY = closedXZ;
    }

    if (incoming) {
      wantXZ = clamp((toContact - tuning.holdXZ) / tuning.fade, 0, 1);
      wantY = clamp((toContact - tuning.holdY) / tuning.fade, 0, 1);
      closedXZ = plan !== null && wantXZ === 0;

      const speed = Math.max(1, length3(ball.vel.x, ball.vel.y, ball.vel.z));
      const room = distance(spine, ball.pos) - tuning.ballClear - speed * tuning.chopGuard;
      closedY = room <= 0 || (plan !== null && wantY === 0);
      wantY = Math.min(wantY, clamp(room / (speed * tuning.fade), 0, 1));
    }

    this.xz = closedXZ ? 0 : ease(this.xz, wantXZ, dt);
    this.y = closedY ? 0 : ease(this.y, wantY, dt);
  }

  /** Keeps an offset of this length, in metres, inside the room that the ball leaves. */
  narrow(offset: number, room: number): void {
    const reach = offset * Math.max(this.xz, this.y);
    if (room > 0 && reach <= room) return;
    const keep = room > 0 ? room / reach : 0;
    this.xz *= keep;
    this.y *= keep;
  }
}

/** A closed gate has brought the racket back to the body, so it may open at once. */
function ease(gate: number, wanted: number, dt: number): number {
  if (wanted < gate) return Math.max(wanted, gate - dt / tuning.fall);
  return gate === 0 ? wanted : Math.min(wanted, gate + dt / tuning.rise);
}
