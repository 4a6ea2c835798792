import type { HitEvent, MatchEvent, PointEvent, PointReason } from '#core/match/matchState';
import { length2 } from '#core/maths/detMath';
import type { Vec3 } from '#core/maths/vec3';
import {
  type BallState,
  basePhysicsConfig,
  derivedConstants,
  type PhysicsConfig,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import type { ShotShape } from '#core/strokes/shotShapes';
import type { MissKind } from './drillTypes';

/** A stroke that counts: a shape, or spin on the ball that left the paddle. */
export type WantedStroke = ShotShape | 'topspin' | 'sidespin';

type DrillVerdict =
  | { kind: 'feed' } // the machine has put a new ball in play
  | { kind: 'return' } // the player's ball landed on the machine's half
  | { kind: 'miss'; miss: MissKind; reason: PointReason; spin: boolean }; // spin: misread spin spoiled the stroke

const wantedTopspin = 60; // rad/s
const wantedSidespin = 72; // rad/s

/** Follows a drill's rallies, one match event at a time, and says how each ball went. */
export class DrillJudge {
  private live = false; // a fed ball is in play
  private touched = false; // the player has hit it
  private counted = false; // it has landed, and was judged
  private floor: Vec3 | null = null; // where it last touched the floor or a side of the table
  private shape: ShotShape | null = null; // of the player's last stroke
  private top = 0; // topspin that this stroke gave, rad/s
  private side = 0; // size of its sidespin, rad/s

  constructor(
    private readonly player: Side = 0,
    private readonly cfg: PhysicsConfig = basePhysicsConfig,
    private readonly want: readonly WantedStroke[] | null = null,
  ) {}

  /** Takes the ball as it is in the event's frame; its position stands in where no floor contact was seen. */
  onEvent(
    event: MatchEvent,
    fallback: Vec3 | null = null,
    ball: BallState | null = null,
  ): DrillVerdict | null {
    switch (event.type) {
      case 'hit':
        return this.onHit(event, ball);
      case 'bounce':
        return event.side === this.player ? null : this.onLanding();
      case 'floor':
      case 'tableSide':
        if (this.live) this.floor = event.pos;
        return null;
      case 'point':
        return this.onPoint(event, fallback);
      default:
        return null;
    }
  }

  /** Whether the player's last stroke is one of these. */
  wanted(want: readonly WantedStroke[]): boolean {
    return want.some((stroke) => {
      if (stroke === 'topspin') return this.top >= wantedTopspin;
      if (stroke === 'sidespin') return this.side >= wantedSidespin;
      return stroke === this.shape;
    });
  }

  private onHit(event: HitEvent, ball: BallState | null): DrillVerdict | null {
    if (event.side !== this.player) {
      this.live = true;
      this.touched = false;
      this.counted = false;
      this.floor = null;
      return { kind: 'feed' };
    }
    this.touched = this.live;
    this.shape = event.shape ?? null;
    this.top = ball ? topspinOf(ball.spin, ball.vel) : 0;
    this.side = ball ? Math.abs(sidespinOf(ball.spin, ball.vel)) : 0;
    return null;
  }

  private onLanding(): DrillVerdict | null {
    if (!this.live || !this.touched || this.counted) return null;
    this.counted = true;
    if (this.want && !this.wanted(this.want)) {
      return { kind: 'miss', miss: 'shape', reason: 'not-returned', spin: false };
    }
    return { kind: 'return' };
  }

  private onPoint(point: PointEvent, fallback: Vec3 | null): DrillVerdict | null {
    if (!this.live) return null;
    this.live = false;
    if (this.counted || point.winner === this.player) return null;
    const { reason, spinFault } = point;
    if (spinFault) return { kind: 'miss', miss: spinFault, reason, spin: true };
    const miss = classifyMiss(reason, this.touched, this.floor ?? fallback, this.player, this.cfg);
    return { kind: 'miss', miss, reason, spin: false };
  }
}

/** How the player lost a ball that came down at this position. */
export function classifyMiss(
  reason: PointReason,
  touched: boolean,
  pos: Vec3 | null,
  player: Side = 0,
  cfg: PhysicsConfig = basePhysicsConfig,
): MissKind {
  if (!touched) return reason === 'double-bounce' ? 'late' : 'missed';
  if (reason === 'own-side') return 'net';
  if (!pos) return 'long';
  const pastNet = pos.z * sideSign(player);
  if (pastNet <= 0) return 'net';
  const { halfWidth, halfLength } = derivedConstants(cfg);
  return Math.abs(pos.x) - halfWidth > pastNet - halfLength ? 'wide' : 'long';
}

/** Positive when the top of the ball turns toward its flight. */
function topspinOf(spin: Vec3, vel: Vec3): number {
  const horizontal = length2(vel.x, vel.z);
  return horizontal > 1e-6 ? (spin.x * vel.z - spin.z * vel.x) / horizontal : 0;
}

function sidespinOf(spin: Vec3, vel: Vec3): number {
  return vel.x * vel.x + vel.z * vel.z > 1e-12 ? spin.y : 0;
}
