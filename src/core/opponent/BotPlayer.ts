/**
 * The computer opponent: one side of a match, played from what a player would see.
 *
 * Once a tick it looks at the match and answers with that side's input. It reacts late, predicts where it will
 * meet the ball, decides on a shot or on a mistake, and brings its racket there. The shot travels as an intent,
 * which the match turns into a ball at the contact. All its chance comes from one seed.
 */

import type { RubberKind } from '#core/match/matchRules';
import type { MatchState, PlayerInput } from '#core/match/matchState';
import { clamp, length3 } from '#core/maths/detMath';
import { Rng } from '#core/maths/Rng';
import { copy, copyInto, distance, length, setVec, type Vec3, vec } from '#core/maths/vec3';
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import {
  type BallState,
  basePhysicsConfig,
  derivedConstants,
  otherSide,
  type PhysicsConfig,
  type RacketPose,
  rubberTable,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { type Intercept, interceptPoint, predictFlight, sampleTrajectory } from '#core/physics/prediction';
import { serveSpot, tossSpeed } from '#core/strokes/toss';
import { type AiProfile, footworkSkill, withMeasuredArcade } from './aiProfile';
import { Footwork } from './Footwork';
import {
  type ChosenShot,
  isAtServeSpot,
  isFastBall,
  isKnownForShortGame,
  type OpponentBody,
  type OpponentMind,
  type ShotPlan,
} from './opponentMind';
import { chooseRallyShot } from './rallyShot';
import { chooseServe } from './serveShot';
import { drawNoise } from './shotNoise';
import { misreadSpin, missDirection, spinFaultChance } from './spinReading';
import { addSwing } from './swing';

const arcadeAiTuning = {
  tornadoPressure: 2.3, // of returning a power shot
  armEasyBall: 0.6, // pressure below which a ball invites the power shot
  armWaitMax: 4, // plans a skilled opponent waits for such a ball
} as const;

/** Pips and anti spin are troubled less by the other side's spin. */
const spinPressure: Readonly<Record<RubberKind, number>> = {
  inverted: 1,
  shortPips: 0.75,
  longPips: 0.75,
  anti: 0.65,
};
const lightBall = { pressure: 0.12, spin: 100 }; // with a passive rubber, a ball without spin is the hard one

const roam = 0.9; // m beyond the side lines
const everyBounce = 1e9; // sampling interval, in ticks, that leaves only the samples with a contact

export class BotPlayer implements OpponentMind, OpponentBody {
  passive = false; // serve practice: it lets every ball go
  rubber: RubberKind = 'inverted';
  oppRubber: RubberKind = 'inverted';
  measured: MeasuredProfile | null = null; // the match's flight model; null under `classic`

  readonly rng: Rng;
  readonly shapeRng: Rng;
  readonly noiseRng: Rng;
  readonly home: Readonly<Vec3>;
  readonly serveSpot: Readonly<Vec3>;
  readonly spine: Vec3; // the body, which moves straight toward its goal
  readonly racket: RacketPose;
  plan: ShotPlan | null = null;
  incomingBounce: number | null = null; // m from the net, of the coming ball's first bounce on this half

  private readonly input: PlayerInput;
  private readonly footwork: Footwork;
  private readonly bodyVel = vec();
  private readonly tossGoal = vec(); // under the tossed ball
  private readonly lastOffset = vec(); // of the racket from the body

  private incomingSinceTick: number | null = null;
  private wasIncoming = false;
  private pendingServe: ChosenShot | null = null;
  private tossPlan: number | null = null; // height, 0 to 1
  private fullFor = 0; // plans made with a full meter since it was last armed

  constructor(
    readonly side: Side,
    public profile: Readonly<AiProfile>,
    seed = 1,
    public cfg: PhysicsConfig = basePhysicsConfig,
  ) {
    this.rng = new Rng(seed);
    this.shapeRng = new Rng(seed ^ 1540483477);
    this.noiseRng = new Rng(seed ^ 739982445);

    const { halfLength } = derivedConstants(cfg);
    this.home = vec(0, cfg.table.height + 0.25, -sideSign(side) * (halfLength + 0.35));
    this.serveSpot = serveSpot(side, cfg);
    this.spine = copy(this.home);
    this.racket = { pos: copy(this.home), vel: vec(), normal: vec() };
    this.faceNormal(0);
    this.input = { racket: this.racket };
    this.footwork = new Footwork(this, new Rng(seed ^ 2135587861));
  }

  /** Plays with the profile's numbers for the `measured` engine. */
  useMeasuredArcade(): void {
    this.profile = withMeasuredArcade(this.profile);
  }

  /**
   * This side's input to the next tick, in a record that the next call writes anew. A config is given when each
   * point has its own physics.
   */
  update(state: MatchState, dt: number, config?: PhysicsConfig): PlayerInput {
    if (config) this.cfg = config;
    const { footwork, side } = this;
    const lastPlan = this.plan;
    const lastServe = this.pendingServe;
    this.input.serve = false;
    this.input.toss = undefined;
    this.input.arm = undefined;

    let goal = this.serve(state, dt);
    const incoming = this.isIncoming(state);
    if (!incoming) {
      this.incomingSinceTick = null;
      this.plan = null;
    } else if (!this.passive) {
      goal = this.receive(state, dt);
    }
    this.input.intent = this.plan?.intent ?? this.pendingServe?.intent;

    if (state.phase === 'rally' && state.rally.lastHitter === side) {
      if (lastPlan) footwork.beginFollow(state, lastPlan, false);
      else if (lastServe) footwork.beginFollow(state, lastServe, true);
    }
    if (incoming && !this.wasIncoming) footwork.beginIncoming(state);
    this.wasIncoming = incoming;
    if (this.plan && this.plan !== lastPlan) footwork.beginApproach(this.plan);

    const moved = this.moveBody(goal, dt);
    footwork.step(state, dt, incoming, moved, this.bodyVel);
    this.moveRacket(state, dt);
    return this.input;
  }

  /** Serves when it is this side's turn. Returns where the body has to be. */
  private serve(state: MatchState, dt: number): Readonly<Vec3> {
    const { input, profile, shapeRng } = this;
    const mine = state.rally.server === this.side;
    if (mine && state.phase === 'toss') {
      this.pendingServe ??= this.chooseServe();
      // Wind carries a high toss out of reach of a server who stands still.
      const { pos } = state.ball;
      setVec(this.tossGoal, pos.x, this.serveSpot.y, pos.z);
      return this.tossGoal;
    }
    this.pendingServe = null;

    if (!mine || state.phase !== 'serveReady') {
      this.tossPlan = null;
      return this.home;
    }
    if (!isAtServeSpot(this) || state.phaseTick * dt < profile.serveDelay) {
      this.tossPlan = null;
      return this.serveSpot;
    }
    this.tossPlan ??= shapeRng.next() < profile.highToss ? profile.tossHeight * shapeRng.range(0.8, 1) : 0;
    input.serve = true;
    if (this.tossPlan > 0) input.toss = this.tossPlan;
    return this.serveSpot;
  }

  private chooseServe(): ChosenShot {
    const shot = chooseServe(this, this.tossPlan ?? 0);
    if (this.measured) shot.intent.noise = drawNoise(this, true);
    return shot;
  }

  private isIncoming({ ball, phase, rally }: MatchState): boolean {
    if (phase !== 'rally' || rally.lastHitter !== otherSide(this.side)) return false;
    return ball.vel.z * sideSign(this.side) < 0 || rally.bounces[this.side] > 0;
  }

  /** Deals with a coming ball. Returns where the body has to be. */
  private receive(state: MatchState, dt: number): Readonly<Vec3> {
    if (this.incomingSinceTick === null) {
      this.incomingSinceTick = state.tick;
      this.incomingBounce = this.predictBounce(state);
      this.plan = null;
    }
    if ((state.tick - this.incomingSinceTick) * dt < this.profile.reactionDelay) return this.spine;
    this.plan ??= this.planReturn(state, dt);
    return this.plan?.target ?? this.home;
  }

  private predictBounce({ ball, rally }: MatchState): number | null {
    const { cfg, measured, profile, side } = this;
    if (rally.bounces[side] > 0) return null;
    if (measured) {
      const samples = sampleTrajectory(ball, cfg, 3, everyBounce, measured);
      const readsServes = isKnownForShortGame(profile); // a serve bounces on the other half first
      const first = samples.find(
        ({ bounces }) => bounces[side] > 0 || (!readsServes && bounces[otherSide(side)] > 0),
      );
      return first && first.bounces[side] > 0 ? Math.abs(first.pos.z) : null;
    }
    const { contact } = predictFlight(ball, cfg, 3, null);
    return contact?.type === 'table' && contact.side === side ? Math.abs(contact.pos.z) : null;
  }

  private planReturn(state: MatchState, dt: number): ShotPlan | null {
    const { cfg, profile, rng, side } = this;
    const { ball, rally } = state;
    const lob = isFastBall(ball, cfg) && this.shapeRng.next() < profile.lob;
    const depth = lob ? cfg.shapes.lobDepth + 0.15 : derivedConstants(cfg).halfLength + 0.1;
    const meeting = interceptPoint(ball, side, cfg, depth, rally.bounces[side] > 0, this.measured);
    if (!meeting) return null;

    const facesPowerShot = state.arcade?.tornado === otherSide(side);
    const pressure = this.pressureOf(ball, meeting, facesPowerShot);
    if (state.arcade && state.arcade.meter[side] >= 1 && !state.arcade.armed[side]) {
      if (this.wantsArm(pressure)) this.input.arm = true;
    }

    const plannedMiss = rng.next() < profile.errorRate + profile.pressureError * pressure;
    const target = copy(meeting.pos);
    target.x += rng.gauss() * profile.positionError;
    target.y += rng.gauss() * profile.positionError * 0.6;

    const misread = misreadSpin(this, state);
    const spinFault = rng.next() < spinFaultChance(misread, cfg) * spinPressure[this.rubber];
    const shot = chooseRallyShot(this, {
      contact: target,
      incomingSpin: ball.spin,
      facesPowerShot,
      lob,
      bounce: this.incomingBounce,
      other: state.rackets[otherSide(side)],
      plannedMiss,
    });
    if (spinFault && !shot.intent.miss) Object.assign(shot.intent, missDirection(this, misread, 'net', 0));
    if (this.measured) shot.intent.noise = drawNoise(this, false);
    return { ...shot, target, contactTick: state.tick + Math.round(meeting.t / dt) };
  }

  /** How hard the coming ball is to return; 0 for an easy one, about 1 for a hard one. */
  private pressureOf(ball: BallState, meeting: Intercept, facesPowerShot: boolean): number {
    const { cfg, rubber, spine } = this;
    const spin = length(ball.spin);
    const pace = clamp((length(meeting.vel) - 4.5) / 5, 0, 1);
    const reach = clamp(Math.abs(meeting.pos.x - spine.x) / 1.2, 0, 1);
    let pressure = pace + 0.7 * reach + clamp(spin / 250, 0, 1.6) * spinPressure[rubber];
    if (facesPowerShot) pressure += arcadeAiTuning.tornadoPressure;
    if (rubberTable[rubber].passive) {
      const light = lightBall.spin * (cfg.ball.maxSpin / basePhysicsConfig.ball.maxSpin);
      pressure += lightBall.pressure * (1 - clamp(spin / light, 0, 1));
    }
    return pressure;
  }

  /** A skilled player waits longer for an easy ball, and then seldom lets it pass. */
  private wantsArm(pressure: number): boolean {
    const skill = footworkSkill(this.profile);
    this.fullFor++;
    const easyBall = pressure < arcadeAiTuning.armEasyBall + 2 * (1 - skill);
    const waitedEnough = this.fullFor > 1 + arcadeAiTuning.armWaitMax * skill;
    if (!easyBall && !waitedEnough) return false;
    if (this.rng.next() >= 0.5 + 0.5 * skill) return false;
    this.fullFor = 0;
    return true;
  }

  /** Moves the body toward the goal and returns how far it went. */
  private moveBody(goal: Readonly<Vec3>, dt: number): number {
    const { bodyVel, cfg, profile, spine } = this;
    const { x, y, z } = spine;
    const away = distance(spine, goal);
    const share = Math.min(1, (profile.moveSpeed * dt) / Math.max(away, 1e-9));
    const limit = derivedConstants(cfg).halfWidth + roam;
    setVec(
      spine,
      clamp(x + (goal.x - x) * share, -limit, limit),
      y + (goal.y - y) * share,
      z + (goal.z - z) * share,
    );
    setVec(bodyVel, (spine.x - x) / dt, (spine.y - y) / dt, (spine.z - z) / dt);
    return length(bodyVel) * dt;
  }

  private moveRacket(state: MatchState, dt: number): void {
    const { bodyVel, cfg, lastOffset, racket, spine } = this;
    const { offset } = this.footwork;
    const limit = derivedConstants(cfg).halfWidth + roam;
    setVec(racket.pos, clamp(spine.x + offset.x, -limit, limit), spine.y + offset.y, spine.z + offset.z);
    setVec(
      racket.vel,
      bodyVel.x + (offset.x - lastOffset.x) / dt,
      bodyVel.y + (offset.y - lastOffset.y) / dt,
      bodyVel.z + (offset.z - lastOffset.z) / dt,
    );
    copyInto(lastOffset, offset);

    if (this.plan) {
      const { contactTick, motion } = this.plan;
      addSwing(racket.vel, motion, contactTick - state.tick, dt, sideSign(this.side));
    } else if (this.pendingServe) {
      const flight = (2 * tossSpeed(this.tossPlan ?? 0, cfg)) / cfg.gravity; // s, up and back to the hand
      const ticksLeft = Math.round(flight * cfg.tickRate) - state.phaseTick;
      addSwing(racket.vel, this.pendingServe.motion, ticksLeft, dt, sideSign(this.side));
    }
    this.faceNormal(racket.pos.x);
  }

  /** Turns the racket's face to the other side, a little up and toward the middle. */
  private faceNormal(x: number): void {
    const across = -0.15 * x;
    const up = 0.12;
    const size = length3(across, up, 1);
    setVec(this.racket.normal, across / size, up / size, sideSign(this.side) / size);
  }
}
