/**
 * Help for a player whose paddle really touches the ball.
 *
 * Left alone, such strokes often go into the net, long or wide. The help changes the motion of the paddle by the
 * least it can find until the ball lands well: less sideways sweep, a face tilted by some degrees, brush along it,
 * less push or extra lift. Spin and pace are capped first.
 *
 * Speeds of the paddle's surface are in game units here; what the result reports is in real ones.
 */
import { detTan } from '#core/maths/detMath';
import {
  add,
  addScaled,
  clampLength,
  cross,
  dot,
  length,
  normalize,
  scale,
  sub,
  type Vec3,
  vec,
} from '#core/maths/vec3';
import { contactImpulse, type ElasticResponse } from '#core/physics/measuredContacts';
import type { MeasuredSetup } from '#core/physics/measuredFlight';
import { paddleContactTuning } from '#core/physics/measuredTuning';
import { type BallState, derivedConstants, type Side, sideSign } from '#core/physics/physicsConfig';
import { checkFlight, type FlightStatus, type FlightVerdict } from './flightCheck';

export type AssistLevel = 'full' | 'light' | 'off';

/** The ball as it comes, and the point of the paddle that it meets. */
interface PaddleContact {
  readonly ball: BallState;
  readonly normal: Vec3;
  readonly surfaceVel: Vec3; // game m/s
  readonly side: Side;
  readonly rubber: ElasticResponse;
}

interface AssistedHit {
  ball: BallState; // as it leaves the paddle
  status: FlightStatus;
  pitch: number; // degrees by which the face was opened; below 0, closed
  brush: number; // m/s added along the face
  push: number; // share of the paddle's speed kept
  sweep: number; // share of its sideways speed kept
  lift: number; // m/s added along the normal
}

const tuning = paddleContactTuning.assist;
const worldUp: Vec3 = vec(0, 1, 0);

/** Everything that stays the same while corrections are tried. */
interface Stroke {
  readonly contact: PaddleContact;
  readonly setup: MeasuredSetup;
  readonly sign: -1 | 1;
  readonly paceCap: number; // m/s, horizontal
}

/** The ball off a surface that moves so; null when the two don't meet. */
function strike({ contact, setup }: Stroke, normal: Vec3, surfaceVel: Vec3): BallState | null {
  const out: BallState = { pos: vec(), vel: vec(), spin: vec() };
  const meets = contactImpulse(contact.ball, normal, surfaceVel, contact.rubber, setup.profile, out);
  return meets ? out : null;
}

function capSpin(ball: BallState, { setup }: Stroke): BallState {
  const most = paddleContactTuning.humanSpinShare * setup.cfg.ball.maxSpin;
  return { ...ball, spin: clampLength(ball.spin, most) };
}

function strikeCapped(stroke: Stroke, normal: Vec3, surfaceVel: Vec3): BallState | null {
  const ball = strike(stroke, normal, surfaceVel);
  return ball && capSpin(ball, stroke);
}

function paceOf({ vel }: BallState): number {
  return Math.sqrt(vel.x * vel.x + vel.z * vel.z);
}

/** Sideways speed per forward speed. */
function slopeOf({ vel }: BallState): number {
  const forward = Math.abs(vel.z);
  if (forward > 1e-9) return vel.x / forward;
  return vel.x < 0 ? -1e9 : 1e9;
}

function judge({ contact, setup }: Stroke, ball: BallState): FlightVerdict {
  return checkFlight(ball, contact.side, false, setup, 'exact');
}

function judgeQuickly({ contact, setup, paceCap }: Stroke, ball: BallState): FlightVerdict {
  if (paceOf(ball) > paceCap) return { status: 'out', clearance: null, landing: null };
  return checkFlight(ball, contact.side, false, setup, 'quick');
}

function hasMargin({ clearance }: FlightVerdict): boolean {
  return clearance === null || clearance >= tuning.netMargin;
}

function landsWell(verdict: FlightVerdict): boolean {
  return verdict.status === 'good' && hasMargin(verdict);
}

/** Slows the paddle until the ball leaves no faster than a player may hit; returns the share of its speed. */
function capPace(stroke: Stroke, surfaceVel: Vec3): number {
  let share = 0;
  let tooFast = 1;
  for (let i = 0; i < tuning.ceilingIters; i++) {
    const middle = (share + tooFast) / 2;
    const ball = strikeCapped(stroke, stroke.contact.normal, scale(surfaceVel, middle));
    if (!ball || paceOf(ball) <= stroke.paceCap) share = middle;
    else tooFast = middle;
  }
  return share;
}

interface Reduced {
  readonly surfaceVel: Vec3;
  readonly ball: BallState;
  readonly share: number; // of the sweep that is left
}

/** Takes away the sideways sweep step by step, until the ball is accepted or no sweep is left. */
function reduceSweep(
  stroke: Stroke,
  surfaceVel: Vec3,
  faceUp: Vec3,
  accepts: (ball: BallState) => boolean,
): Reduced | null {
  const { normal } = stroke.contact;
  const across = cross(faceUp, normal);
  const sweep = dot(surfaceVel, across);
  for (let k = 1; k <= tuning.sweepSteps; k++) {
    const removed = k / tuning.sweepSteps;
    const reduced = addScaled(surfaceVel, across, -removed * sweep);
    const ball = strikeCapped(stroke, normal, reduced);
    if (ball && (k === tuning.sweepSteps || accepts(ball))) {
      return { surfaceVel: reduced, ball, share: 1 - removed };
    }
  }
  return null;
}

/** Helps a hit as much as the level allows. */
export function assistMeasuredHit(
  contact: PaddleContact,
  setup: MeasuredSetup,
  level: AssistLevel,
): AssistedHit {
  const { cfg, profile } = setup;
  const { normal, side } = contact;
  const s = profile.timeScale;
  const height = contact.ball.pos.y - cfg.table.height;
  const stroke: Stroke = {
    contact,
    setup,
    sign: sideSign(side),
    paceCap: height >= cfg.shapes.smashHeight ? cfg.assist.smashSpeed : cfg.assist.maxShotSpeed,
  };

  let surfaceVel = limitBrush(contact, s);
  const raw = strike(stroke, normal, surfaceVel) ?? contact.ball;
  const hit: AssistedHit = { ball: raw, status: 'none', pitch: 0, brush: 0, push: 1, sweep: 1, lift: 0 };
  if (level === 'off') {
    hit.status = judge(stroke, raw).status;
    return hit;
  }

  hit.ball = capSpin(raw, stroke);
  if (paceOf(hit.ball) > stroke.paceCap) {
    hit.push = capPace(stroke, surfaceVel);
    surfaceVel = scale(surfaceVel, hit.push);
    hit.ball = strikeCapped(stroke, normal, surfaceVel) ?? hit.ball;
  }
  let verdict = judge(stroke, hit.ball);
  hit.status = verdict.status;
  if (landsWell(verdict)) return hit;

  const faceUp = addScaled(worldUp, normal, -normal.y);
  const upLength = length(faceUp);
  if (upLength < 1e-6) return hit; // a level face has no up to tilt toward
  const up = scale(faceUp, 1 / upLength);
  const limits = tuning[level];

  const adopt = (reduced: Reduced) => {
    surfaceVel = reduced.surfaceVel;
    hit.ball = reduced.ball;
    hit.sweep *= reduced.share;
    verdict = judge(stroke, hit.ball);
    hit.status = verdict.status;
  };

  const { halfLength, halfWidth } = derivedConstants(cfg);
  const wideLine = halfWidth - tuning.sideMargin;
  const toDeep = Math.abs(stroke.sign * (halfLength - tuning.deepAim) - contact.ball.pos.z);
  const widthOf = (ball: BallState, { landing }: FlightVerdict) =>
    Math.abs(landing ? landing.x : contact.ball.pos.x + slopeOf(ball) * toDeep);
  const tooWide = widthOf(hit.ball, verdict) - wideLine;
  if (tooWide > 0 && tooWide <= limits.forgiveWide) {
    const reduced = reduceSweep(stroke, surfaceVel, up, (ball) => {
      const quick = judgeQuickly(stroke, ball);
      return quick.status === 'good' || widthOf(ball, quick) <= wideLine;
    });
    if (reduced) adopt(reduced);
    if (landsWell(verdict)) return hit;
  }

  const brushSign = dot(surfaceVel, up) < -0.3 * s ? -1 : 1; // a chop is helped downward
  if (Math.abs(slopeOf(hit.ball)) > tuning.maxAimSlope) {
    const reduced = reduceSweep(
      stroke,
      surfaceVel,
      up,
      (ball) => Math.abs(slopeOf(ball)) <= tuning.maxAimSlope,
    );
    if (reduced) adopt(reduced);
    if (landsWell(verdict)) return hit;
  }

  const slope = Math.min(Math.max(slopeOf(hit.ball), -tuning.maxAimSlope), tuning.maxAimSlope);
  const best = new FaceSearch(stroke, surfaceVel, up, brushSign, slope, verdict, limits).run();
  if (!best) return hit;
  const isTooFast = paceOf(best.ball) > stroke.paceCap;
  hit.ball = best.ball;
  hit.status = isTooFast ? 'out' : judge(stroke, best.ball).status;
  hit.pitch = best.pitch;
  hit.brush = best.brush;
  hit.push *= best.push;
  hit.lift = best.lift;
  return hit;
}

/** The paddle's surface velocity, with its part along the face held to what a rubber can use. */
function limitBrush({ normal, surfaceVel }: PaddleContact, s: number): Vec3 {
  const { brushGain, maxBrushSpeed } = paddleContactTuning;
  const straight = scale(normal, dot(surfaceVel, normal));
  const along = sub(surfaceVel, straight);
  const speed = length(along);
  if (!(speed > 1e-12)) return surfaceVel;
  return addScaled(straight, along, Math.min(speed * brushGain, maxBrushSpeed * s) / speed);
}

interface Correction {
  readonly pitch: number;
  readonly brush: number;
  readonly push: number;
  readonly lift: number;
  readonly ball: BallState;
  readonly status: FlightStatus | 'astray'; // astray: lands, but not where the stroke was going
  readonly landing: Vec3 | null;
}

type Limits = (typeof tuning)['full'] | (typeof tuning)['light'];

/** Looks for the smallest tilt and brush that make the ball land well, then for less push or more lift. */
class FaceSearch {
  private best: Correction | null = null;
  private lowest = Number.POSITIVE_INFINITY;
  private readonly opens: boolean; // a ball that falls short needs an open face
  private readonly maxPitch: number; // degrees, with its sign

  constructor(
    private readonly stroke: Stroke,
    private readonly surfaceVel: Vec3,
    private readonly up: Vec3,
    private readonly brushSign: -1 | 1,
    private readonly slope: number,
    { status, landing }: FlightVerdict, // of the ball as it is
    private readonly limits: Limits,
  ) {
    this.opens = this.isShort(status, landing);
    this.maxPitch = this.opens ? limits.openDeg : -limits.closeDeg;
  }

  run(): Correction | null {
    const { openSteps, closeSteps, brushSteps, pushSteps, pushScanSteps, liftSteps } = tuning;
    const { minPush, maxPush } = this.limits;
    this.scan(1, 0, this.opens ? openSteps : closeSteps, brushSteps);
    if (!this.opens && minPush < 1) {
      for (let k = 1; k <= pushSteps && !this.best; k++) {
        this.scan(1 - ((1 - minPush) * k) / pushSteps, 0, pushScanSteps, 2);
      }
    }
    if (this.opens && maxPush > 0) {
      for (let k = 1; k <= liftSteps && !this.best; k++)
        this.scan(1, (maxPush * k) / liftSteps, openSteps, 2);
    }
    return this.best;
  }

  private isShort(status: Correction['status'], landing: Vec3 | null): boolean {
    return status === 'net' || (status === 'out' && landing !== null && landing.z * this.stroke.sign <= 0);
  }

  /** Does a trial miss the other way than the ball as it is? Then the tilt was too much. */
  private overshoots({ status, landing }: Correction): boolean {
    return status !== 'wrongWay' && this.isShort(status, landing) !== this.opens;
  }

  private costOf(pitch: number, brush: number): number {
    const tilt = pitch / this.maxPitch;
    const rub = brush / this.limits.maxBrush;
    return tilt * tilt + rub * rub;
  }

  /** Plays a correction and keeps it if it is good and the smallest so far. */
  private attempt(pitch: number, brush: number, push: number, lift: number): Correction {
    const { stroke, surfaceVel, up, brushSign } = this;
    const { contact, setup } = stroke;
    const s = setup.profile.timeScale;
    const { normal } = contact;
    const tilted = normalize(addScaled(normal, up, detTan((pitch * Math.PI) / 180)));
    const tiltedUp = normalize(addScaled(worldUp, tilted, -tilted.y));
    const turned = addScaled(surfaceVel, sub(tilted, normal), dot(surfaceVel, normal));
    const moved = add(scale(turned, push), scale(tiltedUp, brush * s * brushSign));
    const ball = strikeCapped(stroke, tilted, addScaled(moved, tilted, lift * s));
    if (!ball) return { pitch, brush, push, lift, ball: contact.ball, status: 'wrongWay', landing: null };

    const verdict = judgeQuickly(stroke, ball);
    const status = this.strictStatus(verdict);
    const correction = { pitch, brush, push, lift, ball, status, landing: verdict.landing };
    const cost = this.costOf(pitch, brush);
    if (status === 'good' && cost < this.lowest) {
      this.best = correction;
      this.lowest = cost;
    }
    return correction;
  }

  /** A good ball must also clear the net well and keep to the line of the stroke. */
  private strictStatus(verdict: FlightVerdict): Correction['status'] {
    const { status, landing } = verdict;
    if (status !== 'good' || !landing) return status;
    if (!hasMargin(verdict)) return 'net';
    const { pos } = this.stroke.contact.ball;
    const depth = Math.abs(landing.z - pos.z);
    const stray = Math.abs(landing.x - (pos.x + this.slope * depth));
    return stray > tuning.aimTolerance + tuning.lateralTolerance * depth ? 'astray' : 'good';
  }

  private scan(push: number, lift: number, pitchSteps: number, brushLevels: number): void {
    for (let level = 0; level < brushLevels; level++) {
      const brush = (this.limits.maxBrush * level) / (brushLevels - 1);
      this.scanPitch(brush, push, lift, pitchSteps);
    }
  }

  private scanPitch(brush: number, push: number, lift: number, steps: number): void {
    let tried = 0; // the last pitch that was not enough
    for (let step = push === 1 && brush === 0 ? 1 : 0; step <= steps; step++) {
      const pitch = (this.maxPitch * step) / steps;
      if (this.costOf(pitch, brush) >= this.lowest) return;
      const trial = this.attempt(pitch, brush, push, lift);
      const isGood = trial.status === 'good';
      if (isGood && step === 0) return;
      if (isGood || (step > 0 && this.overshoots(trial))) {
        this.refine(tried, pitch, isGood, brush, push, lift);
        return;
      }
      tried = pitch;
    }
  }

  /** Halves the bracket between a pitch that was not enough and one that was good, or too much. */
  private refine(from: number, to: number, isGood: boolean, brush: number, push: number, lift: number): void {
    let less = from;
    let more = to;
    for (let i = 0; i < tuning.refineIters; i++) {
      const pitch = (less + more) / 2;
      const trial = this.attempt(pitch, brush, push, lift);
      const isEnough = isGood ? trial.status === 'good' : this.overshoots(trial);
      if (isEnough) more = pitch;
      else less = pitch;
    }
  }
}
