/** What a stroke changes beside the ball: chop, spin fault and power meter, and the event that tells of it. */
import { copy, length } from '#core/maths/vec3';
import type { BallState, PhysicsConfig, Side } from '#core/physics/physicsConfig';
import type { ShotShape } from '#core/strokes/shotShapes';
import { countPowerShot, rewardReturn } from './arcadeRules';
import type { HitEvent, MatchState, ShotLabel, SpinFaultKind } from './matchState';

/** What the match has to know of a stroke, beside the ball that it sends. */
export interface StrokeFacts {
  side: Side;
  overTable: boolean; // the contact lay above the table's top
  incoming: BallState | null; // the ball that a legal return answered
  tornado: boolean;
  spinFault: SpinFaultKind | null;
  shot: ShotLabel | null;
  shape: ShotShape | null;
  rim: number; // 0 clean to 1 on the rim
}

/** The facts of a plain serve; strokes start from them. */
export function plainStroke(side: Side): StrokeFacts {
  return {
    side,
    overTable: false,
    incoming: null,
    tornado: false,
    spinFault: null,
    shot: null,
    shape: null,
    rim: 0,
  };
}

/** Call it once the ball has its new flight. The hitter's own device may know the meter better. */
export function countHit(
  state: MatchState,
  stroke: StrokeFacts,
  timeScale: number,
  knownMeter?: number,
): HitEvent {
  const { side, incoming, spinFault } = stroke;
  const { arcade, ball, rally } = state;
  state.spinFault = spinFault && { side, kind: spinFault };
  state.hitChop = fastestChop(state.chop[side]);
  if (arcade) {
    arcade.tornado = null;
    if (stroke.tornado) countPowerShot(arcade, side);
    else if (incoming && rally.lastHitter !== null) rewardReturn(arcade, side, incoming, timeScale);
    if (knownMeter !== undefined) arcade.meter[side] = knownMeter;
  }

  const event = hitEvent(side, ball);
  if (stroke.shot) event.shot = stroke.shot;
  if (stroke.tornado) event.tornado = true;
  if (stroke.shape) event.shape = stroke.shape;
  if (stroke.rim > 0) event.rim = stroke.rim;
  return event;
}

export function hitEvent(side: Side, ball: BallState): HitEvent {
  return { type: 'hit', side, speed: length(ball.vel), spin: length(ball.spin), pos: copy(ball.pos) };
}

/** Remembers how fast each racket came down lately: a chop shows before the contact, not at it. */
export function traceChops(state: MatchState, { racket, tickRate }: PhysicsConfig): void {
  const window = Math.max(1, Math.round(racket.floatWindow * tickRate));
  for (let side = 0; side < 2; side++) {
    const speeds = state.chop[side];
    speeds.push(Math.max(0, -state.rackets[side].vel.y));
    while (speeds.length > window) speeds.shift();
  }
}

export function fastestChop(speeds: readonly number[]): number {
  let fastest = 0;
  for (const speed of speeds) fastest = Math.max(fastest, speed);
  return fastest;
}
