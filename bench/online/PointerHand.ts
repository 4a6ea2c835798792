/**
 * A good player's hand on the pointer: it sees the newest picture, needs a moment to react, errs a little and moves no
 * faster than an arm. The game's own controller makes the paddle of it, so that its way and its speed are real ones.
 *
 * Metres and seconds, as the player sees the table: x to the right, depth from the net.
 */
import { PaddleController } from '#client/input/PaddleController';
import { clamp } from '#core/maths/detMath';
import { Rng } from '#core/maths/Rng';
import { type Side, sideSign } from '#core/physics/physicsConfig';
import { type MatchPhysicsDescriptor, setupMatchPhysics } from '#core/physics/physicsStamp';
import { interceptPoint } from '#core/physics/prediction';
import { type Device, type Hand, type Line, physicsOf, TwoDevices } from '#engine/online/TwoDevices';
import type { FrameView } from '#wire/engineProtocol';

const stepS = 0.008; // between two moves of the pointer
const halfSwingS = 0.1;
const handSpeed = 5; // outside of a swing
const reactionS = 0.22;
const earlyS = 0.04; // the blade meets the ball in front of its own place
const meetingDepth = 1.65;
const restDepth = 1.7;
const serveDepth = 1.63;
const screen = { width: 1.7, depth: 1.2 }; // from its middle to its edges
const heldTicks = 90; // before a serve

/** On the way through a place. */
interface Swing {
  at: number; // when it is there
  x: number;
  depth: number;
  right: number; // m/s
  forward: number; // m/s
}

class PointerHand implements Hand {
  private readonly rng: Rng;
  private readonly physics: ReturnType<typeof setupMatchPhysics>;
  private readonly paddle: PaddleController;
  private readonly half: number; // sign of the own half's z
  private x = 0;
  private depth = restDepth;
  private swing: Swing | null = null;
  private isServing = false;
  private reactAt: number | null = null; // to the ball that is coming
  private error = { x: 0, late: 0, right: 0, forward: 0 }; // at this ball
  private isEvenMove = false;

  constructor(
    private readonly side: Side,
    seed: number,
    physics: MatchPhysicsDescriptor,
  ) {
    this.rng = new Rng(seed);
    this.half = -sideSign(side);
    this.physics = setupMatchPhysics(physics);
    this.paddle = new PaddleController(side, this.physics.config);
    this.paddle.measured = this.physics.profile;
    this.paddle.arcade = true;
  }

  act({ loop, now }: Device, view: FrameView): void {
    const { phase, phaseTick } = view;
    if (phase === 'serveReady' && phaseTick > heldTicks) loop.control({ k: 'serve', toss: 0 }, now);
    this.plan(view, now / 1000);
    this.move(now / 1000);

    const { paddle, arena, x, depth } = this;
    const pose = paddle.sample(arena, x / screen.width, 1 - depth / screen.depth, now);
    loop.pose(now, structuredClone(pose));
    this.isEvenMove = !this.isEvenMove;
    if (this.isEvenMove) loop.pose(now, structuredClone(paddle.frame(arena, view, now, 2 * stepS)));
  }

  private readonly arena: Parameters<PaddleController['sample']>[0] = {
    pointerToPlane: (x, y, planeY, out) => {
      out.x = this.half * x * screen.width;
      out.y = planeY;
      out.z = this.half * (1 - y) * screen.depth;
      return out;
    },
  };

  private plan(view: FrameView, now: number): void {
    const { phase, rally, ball } = view;
    this.isServing = phase !== 'rally' && rally.server === this.side;
    if (phase === 'toss' && this.isServing) {
      if (ball.vel.y < -0.9)
        this.swing ??= { at: now + halfSwingS, x: 0, depth: 1.3, right: 0, forward: 3.3 };
    } else if (phase !== 'rally' || rally.lastHitter === this.side) {
      this.swing = null;
      this.reactAt = null;
    } else if (this.reactAt === null) {
      this.reactAt = now + reactionS;
      this.error = this.newError();
    } else if (now >= this.reactAt) {
      this.aim(view, now);
    }
  }

  private newError(): PointerHand['error'] {
    const { rng } = this;
    return {
      x: rng.gauss() * 0.06,
      late: rng.gauss() * 0.03,
      right: rng.range(-0.9, 0.9),
      forward: rng.range(2.5, 5.5),
    };
  }

  /** Again with every picture, until the swing begins. */
  private aim({ ball, rally, time }: FrameView, now: number): void {
    const { side, half, physics, error, swing } = this;
    if (swing && now >= swing.at - halfSwingS) return;
    const hasBounced = rally.bounces[side] > 0;
    const meeting = interceptPoint(ball, side, physics.config, meetingDepth, hasBounced, physics.profile);
    if (!meeting) return;
    const { right, forward } = error;
    const at = time / 1000 + meeting.t - earlyS + error.late;
    this.swing = { at, x: half * meeting.pos.x + error.x, depth: half * meeting.pos.z, right, forward };
  }

  private move(now: number): void {
    const { swing } = this;
    if (!swing || now > swing.at + halfSwingS) {
      this.moveTo(0, this.isServing ? serveDepth : restDepth, handSpeed * stepS);
      return;
    }
    const since = clamp(now - swing.at, -halfSwingS, halfSwingS);
    const isSwinging = since > -halfSwingS;
    const farthest = isSwinging ? Number.POSITIVE_INFINITY : handSpeed * stepS;
    this.moveTo(swing.x + swing.right * since, swing.depth - swing.forward * since, farthest);
  }

  private moveTo(x: number, depth: number, farthest: number): void {
    const away = Math.hypot(x - this.x, depth - this.depth);
    const share = away > farthest ? farthest / away : 1;
    this.x += (x - this.x) * share;
    this.depth += (depth - this.depth) * share;
  }
}

/** A match of two such hands, before the devices are connected. */
export function twoHands(line: Line, seed: number): TwoDevices {
  const physics = physicsOf('ranked');
  return new TwoDevices(line, seed, physics, (side) => new PointerHand(side, 2 * seed + side, physics));
}
