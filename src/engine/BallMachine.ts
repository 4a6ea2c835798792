/**
 * The opponent of every drill: a racket on the far side that drifts to a new spot, punches forward and feeds the
 * next ball. The racket is for show. The ball is launched, never struck.
 */

import type { MatchState, PlayerInput } from '#core/match/matchState';
import { clamp } from '#core/maths/detMath';
import { Rng } from '#core/maths/Rng';
import { copy, normalize, type Vec3, vec } from '#core/maths/vec3';
import { setActiveFlightProfile } from '#core/physics/activeProfile';
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import {
  type BallState,
  derivedConstants,
  matchPhysicsConfig,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import type { Drill, DrillShot } from '#core/practice/drillTypes';
import { intentToBall } from '#core/strokes/computerStroke';
import { solveServe } from '#core/strokes/serveSolver';
import { composeSpin } from '#core/strokes/shotShapes';
import { serveSpot } from '#core/strokes/toss';

export const ballMachineConfig = {
  side: 1,
  feedDelay: 0.9, // s between the ready ball and its feed
  pointDelay: 1, // s between a point and the next ball
  feedSpread: 0.3, // m to either side of the centre line
  moveSpeed: 1.5, // m/s
  punchSpeed: 2.5, // m/s
  punchTicks: 10, // forward, and as many back
} as const;

const faceUp = 0.15; // the face looks at the player and a little up
const leastDepth = 0.2; // m from the net

interface MachineTurn {
  input: PlayerInput;
  feed: BallState | null;
  serve: boolean; // the feed is a serve
}

export class BallMachine {
  measured: MeasuredProfile | null = null; // the match's flight model; null under `classic`
  readonly racket: RacketPose;
  feeds = 0;

  private readonly rng: Rng;
  private readonly home: Vec3;
  private readonly turn: MachineTurn;
  private next: DrillShot | null = null;
  private feedX = 0; // m, where the next feed is played from
  private fedTick = Number.NEGATIVE_INFINITY;

  constructor(
    private readonly drill: Drill,
    seed = 1,
    private readonly cfg: PhysicsConfig = matchPhysicsConfig,
    private readonly side: Side = ballMachineConfig.side,
  ) {
    this.rng = new Rng(seed);
    this.home = serveSpot(side, cfg);
    this.racket = { pos: copy(this.home), vel: vec(), normal: vec(0, faceUp, sideSign(side)) };
    this.turn = { input: { racket: this.racket, serve: false }, feed: null, serve: false };
  }

  /** The machine's part in the next tick, in a record that the next call writes anew. */
  update(state: MatchState, dt: number): MachineTurn {
    const { turn, rng } = this;
    const serving = state.phase === 'serveReady' && state.rally.server === this.side;
    if (serving && !this.next) {
      this.next = this.drill.shot(rng);
      this.feedX = rng.range(-1, 1) * ballMachineConfig.feedSpread;
    }
    this.moveRacket(serving ? this.feedX : this.racket.pos.x, state.tick - this.fedTick, dt);

    turn.feed = null;
    turn.serve = false;
    if (serving && this.next && state.phaseTick * dt >= ballMachineConfig.feedDelay) {
      turn.feed = this.launch(this.next, state.ball.pos);
      turn.serve = this.next.serve === true;
      this.next = null;
      this.feeds += 1;
      this.fedTick = state.tick;
    }
    return turn;
  }

  /** Aims by the model that will fly the ball; by another one, heavy spin would carry it off the table. */
  private launch(shot: DrillShot, held: Vec3): BallState {
    setActiveFlightProfile(this.measured);
    try {
      return drillShotToBall(shot, held, this.side, this.cfg);
    } finally {
      setActiveFlightProfile(null);
    }
  }

  private moveRacket(targetX: number, sinceFeed: number, dt: number): void {
    const { pos, vel } = this.racket;
    const { moveSpeed, punchSpeed, punchTicks } = ballMachineConfig;
    const reach = moveSpeed * dt;
    const step = clamp(targetX - pos.x, -reach, reach);
    pos.x += step;
    vel.x = step / dt;

    const isPunching = sinceFeed >= 0 && sinceFeed < 2 * punchTicks;
    const direction = sinceFeed < punchTicks ? sideSign(this.side) : -sideSign(this.side);
    vel.z = isPunching ? direction * punchSpeed : 0;
    pos.z = isPunching ? pos.z + vel.z * dt : this.home.z;
  }
}

/** The launch that plays a drill's shot from where the ball is held. */
export function drillShotToBall(
  shot: DrillShot,
  held: Readonly<Vec3>,
  side: Side = 1,
  config: PhysicsConfig = matchPhysicsConfig,
): BallState {
  const { table, assist, racket } = config;
  const { halfWidth, halfLength } = derivedConstants(config);
  const sign = sideSign(side);
  const from = copy(held);
  if (shot.height !== undefined) from.y = table.height + shot.height;

  const widest = halfWidth - assist.edgeMargin;
  const depth = clamp(shot.depth, leastDepth, halfLength - assist.edgeMargin);
  const target = vec(clamp(sign * shot.x, -widest, widest), 0, sign * depth);

  const timeScale = racket.swingScale;
  const spin = composeSpin(
    normalize(vec(target.x - from.x, 0, target.z - from.z)),
    timeScale * shot.topspin,
    timeScale * sign * shot.sidespin,
    -timeScale * (shot.cork ?? 0),
  );
  if (shot.serve) return solveServe(from, spin, target, side, config);
  const intent = { target, speed: timeScale * shot.speed, spin };
  return intentToBall(from, shot.apex === undefined ? intent : { ...intent, apex: shot.apex }, side, config);
}
