/**
 * The player's paddle: from where the pointer is and how it moves to a pose that the match can play with.
 *
 * The pointer says where the paddle stands and how it swings. How high it rides, how far it leans into an incoming
 * ball and how its face opens follow by themselves, since a pointer has only two dimensions.
 *
 * Metres, m/s, radians; times are wall-clock ms. Depth is the distance from the net into the player's own half.
 */

import { clientConfig } from '#clientConfig';
import { clamp, length2, length3 } from '#core/maths/detMath';
import { copyInto, setVec, vec } from '#core/maths/vec3';
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import { measuredTuning } from '#core/physics/measuredTuning';
import {
  basePhysicsConfig,
  derivedConstants,
  matchPhysicsConfig,
  otherSide,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { scaleTangential } from '#core/physics/racketContact';
import { serveBox } from '#core/strokes/toss';
import type { FrameView } from '#wire/engineProtocol';
import { BallForecast } from './BallForecast';
import { highestRide, lowestRide, passingBy, reachTarget, swingAim } from './ballMeeting';
import { type AimView, aimPlaneY, PaddleAim, type PaddleSample, type PadTable } from './PaddleAim';
import { applySway, pitchSway, rollSway, SwayFilter, whipSpin } from './paddleSway';
import { SwingTrace } from './SwingTrace';

const { controls } = clientConfig;
const tableHeight = basePhysicsConfig.table.height;
const { halfLength } = derivedConstants(basePhysicsConfig);
const idleDepth = halfLength + 0.3;
const passedBy = 0.3; // m behind the paddle's reach, where a ball is gone
const whipMemoryMs = 150;
const turnPerSpeed = 0.03; // how far the face turns with a sideways swing
const maxTurn = 0.2;

/** A touch serve: the swipe at its fastest, held at the ball for a moment, since a finger can't time it. */
interface SwipeKeep {
  on: boolean;
  spent: boolean; // one keep for each swing
  until: number;
  speed: number;
  readonly vel: RacketPose['vel'];
  readonly normal: RacketPose['normal'];
  curl: number | undefined;
}

export class PaddleController {
  measured: MeasuredProfile | null = null; // flight model of the predictions; null is the classic one
  keepSwipes = false; // hold a serve swipe at the tossed ball: touch only
  lastSampleTime = 0;
  meetY: number | null = null; // where the paddle aims to meet the incoming ball

  /** One record for the controller's life, rewritten by every sample and frame. */
  readonly current: Readonly<RacketPose>;
  private readonly pose: RacketPose;

  private readonly aim: PaddleAim;
  private readonly ndc = { x: 0, y: -0.6 };
  private readonly half: number; // sign of the own half's z
  private readonly play: number; // sign of the direction of play

  private height = tableHeight + controls.idleHeight;
  private reach = 0; // added depth toward an incoming ball
  private forward = 0; // swing speed toward the net, never negative
  private readonly forecast: BallForecast;
  private readonly trace = new SwingTrace();
  private readonly swing = { right: 0, forward: 0 };
  private readonly roll = new SwayFilter(rollSway);
  private readonly pitch = new SwayFilter(pitchSway);
  private whipPeak = 0;
  private whipT = Number.NEGATIVE_INFINITY;

  private serving = false;
  private holding = false; // the ball, before its toss
  private boxWas = false; // holding, at the last pose
  private readonly spot = { x: 0, z: 0 }; // where the aim puts the paddle, before it glides and leans
  private readonly shift = { x: 0, z: 0 }; // decays: the paddle glides where it would jump
  private readonly tossCol = { on: false, x: 0, z: 0 }; // where the tossed ball goes up and down
  private readonly kept: SwipeKeep = {
    on: false,
    spent: false,
    until: 0,
    speed: 0,
    vel: vec(),
    normal: vec(),
    curl: undefined,
  };

  constructor(
    readonly side: Side,
    public physics: PhysicsConfig = matchPhysicsConfig,
  ) {
    this.play = sideSign(side);
    this.half = -this.play;
    this.aim = new PaddleAim(side, idleDepth);
    this.forecast = new BallForecast(side);
    this.pose = {
      pos: vec(0, tableHeight + controls.idleHeight, this.half * idleDepth),
      vel: vec(),
      normal: vec(0, 0, this.play),
    };
    this.current = this.pose;
  }

  /** The measured engine's arcade layer: the paddle roams, and its swipes are tamed. */
  get arcade(): boolean {
    return this.aim.arcade;
  }

  set arcade(on: boolean) {
    this.aim.arcade = on;
  }

  /** While set, aims are places on the touch pad. */
  get padTable(): PadTable | null {
    return this.aim.padTable;
  }

  set padTable(table: PadTable | null) {
    this.aim.padTable = table;
  }

  get swayRoll(): number {
    return this.roll.angle;
  }

  get swayPitch(): number {
    return this.pitch.angle;
  }

  get whipRecent(): number {
    return this.lastSampleTime - this.whipT <= whipMemoryMs ? this.whipPeak : 0;
  }

  get pointer(): { x: number; y: number } {
    return { ...this.ndc };
  }

  get keeping(): boolean {
    return this.kept.on;
  }

  get planeY(): number {
    return aimPlaneY;
  }

  /** For every sample of the pointer, at its own time. An unmoved one places the paddle without a swing. */
  sample(arena: AimView, x: number, y: number, tMs: number, moved = true): Readonly<RacketPose> {
    this.ndc.x = x;
    this.ndc.y = y;
    this.lastSampleTime = tMs;
    if (!moved) {
      this.trace.clear();
      this.aim.fitStretch(arena, x, y); // the screen may be another one by now
    }
    return this.build(this.aim.locate(arena, x, y), tMs);
  }

  /** Once an animation frame while the match runs; `dt` in seconds. */
  frame(arena: AimView, view: FrameView | null, now: number, dt: number): Readonly<RacketPose> {
    const { x, y } = this.ndc;
    this.aim.fitStretch(arena, x, y);
    const aim = this.aim.locate(arena, x, y);
    this.followServe(view);
    const glide = Math.exp(-controls.serveGlide * dt);
    this.shift.x *= glide;
    this.shift.z *= glide;
    this.meetY = null;

    let height = tableHeight + controls.idleHeight;
    let reach = 0;
    let isTracking = this.serving;
    if (this.serving) {
      const { holdHeight, holdAbove } = this.physics.serve;
      height = tableHeight + holdHeight - holdAbove;
    } else if (view && this.isIncoming(view, aim.depth)) {
      const target = this.meetBall(view, aim);
      if (target) {
        isTracking = true;
        height = target.height;
        reach = target.reach;
      }
    }
    this.ride(height, isTracking, dt);
    const mostReach = this.arcade ? Math.min(reach, controls.measuredReachMax) : reach;
    this.reach += (mostReach - this.reach) * (1 - Math.exp(-controls.reachFollow * dt));
    return this.build(aim, now);
  }

  private followServe(view: FrameView | null): void {
    const phase = view?.phase;
    this.serving = (phase === 'serveReady' || phase === 'toss') && view?.rally.server === this.side;
    this.holding = this.serving && phase === 'serveReady';
    this.tossCol.on = this.serving && phase === 'toss';
    if (!this.tossCol.on || !view) return;
    this.tossCol.x = view.ball.pos.x;
    this.tossCol.z = view.ball.pos.z;
  }

  private isIncoming({ phase, rally, ball }: FrameView, depth: number): boolean {
    if (phase !== 'rally' || rally.lastHitter !== otherSide(this.side)) return false;
    const isPast = ball.pos.z * this.half > depth + controls.reachDepth + passedBy;
    return !(isPast && ball.vel.z * this.half > 0);
  }

  /** How high to ride and how far to reach for the ball; the faster the swing, the further in front it is met. */
  private meetBall(view: FrameView, aim: PaddleSample): { height: number; reach: number } | null {
    const { forecast } = this;
    const lead = Math.min(controls.swingLeadMax, this.forward * controls.swingLeadS);
    const leadDepth = Math.max(controls.minDepth, aim.depth - lead);
    forecast.see(view, this.physics, this.measured);

    const inReach = reachTarget(forecast, aim.x, leadDepth);
    const reach = inReach ? Math.max(0, inReach.depth - aim.depth) : 0;
    const target = inReach ?? passingBy(forecast, aim.x, leadDepth + this.reach);
    if (!target) return null;
    const { height, depth } = swingAim(forecast, aim.x, target);
    this.meetY = height;
    const lowest = lowestRide(aim.x, depth);
    const isFarOff = target.time > controls.lowLeadS;
    const floor = isFarOff ? Math.max(lowest, tableHeight + controls.tableClearance) : lowest;
    return { height: clamp(height, floor, highestRide), reach };
  }

  private ride(target: number, isTracking: boolean, dt: number): void {
    const swing = clamp(this.forward / controls.maxSpeed, 0, 1);
    const calm = isTracking ? controls.heightFollow : controls.heightRelax;
    const rate = calm + (controls.heightFollowSwing - calm) * swing;
    this.height += (target - this.height) * (1 - Math.exp(-rate * dt));
  }

  private build(aim: Readonly<PaddleSample>, t: number): Readonly<RacketPose> {
    const { pose, swing, half } = this;
    this.trace.add(t, aim.swingX * half, -aim.swingDepth);
    this.trace.speed(swing);
    const speed = length2(swing.right, swing.forward);
    const limit = speed > controls.maxSpeed ? controls.maxSpeed / speed : 1;
    const speedX = swing.right * limit * half;
    const speedForward = swing.forward * limit;

    this.place(aim);
    this.turnFace(speedX, speedForward);
    this.hangFromHand(speedX, speedForward, t);
    if (this.arcade) {
      const { swipeBrushScale, swipeSideScale } = measuredTuning;
      copyInto(pose.vel, scaleTangential(pose, swipeBrushScale, swipeSideScale).vel);
    }
    if (this.kept.on || (this.keepSwipes && this.tossCol.on)) this.keepSwipe(t);
    return pose;
  }

  /** Who holds the ball stays in the serve box; the paddle glides into it and out of it. */
  private place(aim: Readonly<PaddleSample>): void {
    const { spot, shift, holding } = this;
    const { pos } = this.pose;
    let depth = aim.depth + this.reach;
    spot.x = aim.x;
    if (holding) {
      const { maxX, near, far } = serveBox(this.physics);
      spot.x = clamp(aim.x, -maxX, maxX);
      depth = clamp(depth, near, far);
    }
    spot.z = depth * this.half;
    if (holding !== this.boxWas) {
      this.boxWas = holding;
      shift.x = pos.x - spot.x;
      shift.z = pos.z - spot.z;
    }
    setVec(pos, spot.x + shift.x, this.height, spot.z + shift.z);
  }

  /** A forward swing brushes up and closes the face, a pull backward chops down and opens it. */
  private turnFace(speedX: number, speedForward: number): void {
    const { normal, vel } = this.pose;
    const forward = Math.max(0, speedForward);
    const back = Math.max(0, -speedForward);
    const drive = diagonalDrive(forward, speedX);
    this.forward = forward;
    setVec(vel, speedX, controls.brushPerForward * drive - controls.chopPerBack * back, this.play * forward);

    const tilt =
      controls.faceTiltRest - controls.faceClosePerSpeed * drive + controls.chopOpenPerSpeed * back;
    const up = clamp(tilt, controls.faceTiltMin, controls.faceTiltMax);
    const turn = clamp(speedX * turnPerSpeed, -maxTurn, maxTurn);
    const size = length3(turn, up, 1);
    setVec(normal, turn / size, up / size, this.play / size);
  }

  private hangFromHand(speedX: number, speedForward: number, t: number): void {
    const { pose, roll, pitch } = this;
    pose.curl = this.trace.curl() || undefined;
    roll.step(speedX, t);
    pitch.step(-speedForward, t);
    applySway(pose, roll, pitch, speedX, speedForward, this.side);
    const whip = -whipSpin(pitch.rate, speedForward);
    if (whip < this.whipPeak && t - this.whipT <= whipMemoryMs) return;
    this.whipPeak = whip;
    this.whipT = t;
  }

  private keepSwipe(t: number): void {
    const { kept, tossCol, shift, spot, pose, forward } = this;
    if (kept.on && (!tossCol.on || t > kept.until)) {
      kept.on = false;
      shift.x = tossCol.x - spot.x;
      shift.z = tossCol.z - spot.z;
      pose.pos.x = tossCol.x;
      pose.pos.z = tossCol.z;
    }
    if (!tossCol.on || !this.keepSwipes) {
      kept.spent = false;
      return;
    }
    if (forward < basePhysicsConfig.serve.swipeSpeed) {
      kept.spent = false;
    } else if (kept.on ? forward > kept.speed : !kept.spent) {
      if (!kept.on) kept.until = t + controls.toss.keepMs;
      kept.on = true;
      kept.spent = true;
      kept.speed = forward;
      kept.curl = pose.curl;
      copyInto(kept.vel, pose.vel);
      copyInto(kept.normal, pose.normal);
    }
    if (!kept.on) return;
    setVec(pose.pos, tossCol.x, this.height, tossCol.z);
    copyInto(pose.vel, kept.vel);
    copyInto(pose.normal, kept.normal);
    pose.curl = kept.curl;
  }
}

/** A swing across the table drives the ball with its whole speed up to an angle, then less and less of it. */
function diagonalDrive(forward: number, speedX: number): number {
  if (forward === 0 || speedX === 0) return forward;
  const { full, none } = controls.diagonalDrive;
  const angle = (Math.atan2(Math.abs(speedX), forward) * 180) / Math.PI;
  const share = clamp((none - angle) / (none - full), 0, 1);
  return forward + (length2(forward, speedX) - forward) * share;
}
