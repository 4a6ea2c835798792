/**
 * The life of a player on top of the opponent's path.
 *
 * The body (`spine`) walks straight to each contact point. This layer adds what a player does around it: the
 * follow-through, the stance, the split-step and the lean, the load before a stroke, swaying, fidgets, the
 * reaction to a point. It comes out as an offset of the racket from the body, which is faded out before every
 * contact. Nothing here changes a decision.
 */

import type { MatchState } from '#core/match/matchState';
import { clamp, detSin, length3 } from '#core/maths/detMath';
import type { Rng } from '#core/maths/Rng';
import { copy, copyInto, distance, setVec, type Vec3, vec } from '#core/maths/vec3';
import { derivedConstants, sideSign } from '#core/physics/physicsConfig';
import { footworkSkill } from './aiProfile';
import { type FootworkStyle, footworkStyles, footworkTuning as tuning } from './footworkTuning';
import {
  type ChosenShot,
  isAtServeSpot,
  isFastBall,
  isShortBall,
  type OpponentBody,
  type ShotPlan,
} from './opponentMind';
import { RacketGates } from './RacketGates';

const longAgo = -1e9; // a tick
const bladeRoom = 0.125; // m between the paddle's middle and the table, with what a swing overshoots

export class Footwork {
  readonly offset = vec(); // of the racket from the body
  private inPlaceTick = -1; // `phaseTick` at which the server reached its spot; -1 while it hasn't

  private readonly point: Vec3; // a damped spring that chases the stance
  private readonly velocity = vec();
  private readonly stance = vec(); // scratch: where the point is drawn to
  private readonly life = vec(); // scratch: sways, hops and fidgets
  private readonly gates = new RacketGates();

  private stanceX = 0; // chosen at the last stroke
  private stanceBack = 0;
  private pointDrift = 0; // sideways, while waiting for a serve
  private fidgetKind = 0;
  private leanX = 0;
  private leanBack = 0;
  private wrongFooted = false; // the lean went the wrong way
  private splitTick = longAgo;

  private strikeTick = longAgo;
  private readonly strikePos = vec();
  private readonly followThrough = vec(); // its full length

  private idleAmt = 0;
  private walkAmt = 0;
  private walkPhase = 0; // in steps, 0 to 1
  private readonly swayPhase: number;
  private readonly bobPhase: number;

  private lastPhase: MatchState['phase'] | null = null;
  private pointMood = 0; // 1 after a won point, -1 after a lost one
  private moodDrift = 0;

  constructor(
    private readonly owner: OpponentBody,
    private readonly footRng: Rng,
  ) {
    this.point = copy(owner.spine);
    this.swayPhase = footRng.next();
    this.bobPhase = footRng.next();
  }

  /** After each stroke and serve: where the racket swings on to, and the stance the player recovers to. */
  beginFollow(state: MatchState, { intent, motion }: ChosenShot, serve: boolean): void {
    const { cfg, racket, side } = this.owner;
    const style = this.style();
    const swing = tuning.follow[intent.shape === 'smash' ? 'smash' : motion];
    const size = style.follow * (serve ? tuning.follow.serve : 1);
    const inward = racket.pos.x > 0.05 ? -1 : racket.pos.x < -0.05 ? 1 : 0;
    const { followThrough, velocity } = this;
    const forward = sideSign(side) * swing.fwd * size;
    const isOverTable = Math.abs(racket.pos.z + forward) < derivedConstants(cfg).halfLength + bladeRoom;
    const room = racket.pos.y - cfg.table.height - bladeRoom; // to swing down in; below 0 it has to rise
    const up = Math.max(swing.up * size, isOverTable ? -room : -Infinity);
    setVec(followThrough, inward * swing.across * size, up, forward);
    this.strikeTick = state.tick;
    copyInto(this.strikePos, racket.pos);
    const start = 2 / tuning.follow.time;
    setVec(velocity, followThrough.x * start, followThrough.y * start, followThrough.z * start);

    const skill = footworkSkill(this.owner.profile);
    const drift = at(tuning.drift, skill);
    const kept = at(tuning.stay, skill) * racket.pos.x + tuning.crossBias * intent.target.x;
    this.stanceX = clamp(kept + this.footRng.gauss() * drift, -tuning.stanceMaxX, tuning.stanceMaxX);
    this.stanceBack = style.depth + this.footRng.gauss() * drift * 0.6;
  }

  /** The ball has started coming: a split-step, and a lean that may go the wrong way. */
  beginIncoming(state: MatchState): void {
    const { owner } = this;
    const { lean } = tuning;
    const { pos, vel } = state.ball;
    this.splitTick = state.tick;

    const approach = this.approachSpeed(state);
    const away = this.distanceToBall(state);
    const arrival = approach > 0.5 && away > 0 ? away / approach : 0;
    const across = pos.x + vel.x * arrival - owner.spine.x - this.stanceX;
    const toward = clamp(across * lean.share, -lean.max, lean.max);
    this.wrongFooted = this.footRng.next() < at(lean.wrong, footworkSkill(owner.profile));
    this.leanX = this.wrongFooted ? -toward : toward;

    if (isShortBall(owner.incomingBounce)) this.leanBack = -lean.short;
    else this.leanBack = isFastBall(state.ball, owner.cfg, lean.fastShare) ? lean.fast : 0;
  }

  /** A new plan: an unsure player may start the wrong way. */
  beginApproach(plan: ShotPlan): void {
    const { abort, abortSpeed } = tuning.confidence;
    if (this.footRng.next() >= abort * (1 - footworkSkill(this.owner.profile))) return;
    this.velocity.x -= plan.target.x - this.point.x >= 0 ? abortSpeed : -abortSpeed;
  }

  /** One tick. `moved` is how far the body went in it, in metres. */
  step(state: MatchState, dt: number, incoming: boolean, moved: number, bodyVel: Readonly<Vec3>): void {
    const { plan, profile, side, spine } = this.owner;
    const skill = footworkSkill(profile);
    const style = this.style();
    const serving = state.rally.server === side && (state.phase === 'serveReady' || state.phase === 'toss');
    const sinceStrike = (state.tick - this.strikeTick) * dt;
    const following = sinceStrike < tuning.follow.time + at(tuning.recover, skill);
    const toContact = plan ? (plan.contactTick - state.tick) * dt : this.estimateArrival(state);
    const idle = !following && !plan && !serving;

    this.noticePhase(state, skill);
    let loadXZ = 0;
    if (following) this.swingOn(sinceStrike);
    else if (plan) loadXZ = this.loadStroke(plan, toContact, style);
    else if (idle) this.standReady(state, dt, incoming, style);
    else copyInto(this.stance, spine);

    this.spring(state, dt, style, skill);

    this.idleAmt = approachTo(this.idleAmt, idle ? 1 : 0, dt / (idle ? 0.4 : 0.15));
    const walking = !plan && !following && !incoming && moved > 0.3 * profile.moveSpeed * dt;
    this.walkAmt = approachTo(this.walkAmt, walking ? 1 : 0, dt / (walking ? 0.1 : 0.2));

    this.live(state, dt, style, moved);
    if (loadXZ > 0) {
      const { shuffle, shuffleHz } = tuning.confidence;
      this.life.x += shuffle * (1 - skill) * loadXZ * wave(shuffleHz * state.tick * dt);
    }
    if (serving && state.phase === 'serveReady') this.fidget(state, dt, style);
    else this.inPlaceTick = -1;

    this.gates.move(this.owner, state, dt, incoming, toContact);
    this.applyGates(state, incoming, bodyVel);
  }

  private style(): FootworkStyle {
    return footworkStyles[this.owner.profile.style];
  }

  /** m/s toward this side's end of the table. */
  private approachSpeed(state: MatchState): number {
    return -sideSign(this.owner.side) * state.ball.vel.z;
  }

  /** m from the ball to the body, along the table. */
  private distanceToBall(state: MatchState): number {
    return -sideSign(this.owner.side) * (this.owner.spine.z - state.ball.pos.z);
  }

  private estimateArrival(state: MatchState): number {
    const beyond = this.distanceToBall(state) - tuning.estLead;
    return beyond > 0 ? beyond / Math.max(1, this.approachSpeed(state)) : 0;
  }

  private noticePhase(state: MatchState, skill: number): void {
    if (state.phase === this.lastPhase) return;
    this.lastPhase = state.phase;
    if (state.phase === 'serveReady') {
      this.pointDrift = this.footRng.gauss() * at(tuning.drift, skill);
      this.fidgetKind = Math.floor(this.footRng.next() * 3);
    } else if (isPointOver(state)) {
      const { outcome } = state.rally;
      this.pointMood = outcome?.kind === 'point' ? (outcome.winner === this.owner.side ? 1 : -1) : 0;
      this.moodDrift = this.footRng.gauss() * tuning.point.drift;
    }
  }

  private swingOn(sinceStrike: number): void {
    const progress = Math.min(1, sinceStrike / tuning.follow.time);
    const share = progress * (2 - progress);
    const { followThrough, strikePos } = this;
    setVec(
      this.stance,
      strikePos.x + followThrough.x * share,
      strikePos.y + followThrough.y * share,
      strikePos.z + followThrough.z * share,
    );
  }

  /** Draws the racket back before a stroke. Returns how much of the load is left, 1 to 0 at the contact. */
  private loadStroke(plan: ShotPlan, toContact: number, style: FootworkStyle): number {
    const { arc, confidence } = tuning;
    const loadXZ = clamp((toContact - tuning.holdXZ - tuning.fade) / tuning.loadFade, 0, 1);
    const loadY = clamp((toContact - tuning.holdY - tuning.fade) / tuning.loadFade, 0, 1);
    const kind = plan.intent.shape === 'smash' ? 'smash' : plan.motion === 'drive' ? 'drive' : 'chop';
    const load = tuning.load[kind];
    const reach = Math.min(1, Math.abs(plan.target.x - this.owner.spine.x));
    const stretched = this.wrongFooted ? 1 : 0;
    const up = load.up * style.load - arc.drop * reach - confidence.stretchDrop * stretched;
    const back = load.back * style.load + arc.back * reach - confidence.stretch * stretched;
    setVec(
      this.stance,
      plan.target.x,
      plan.target.y + loadY * up,
      plan.target.z - sideSign(this.owner.side) * loadXZ * back,
    );
    return loadXZ;
  }

  private standReady(state: MatchState, dt: number, incoming: boolean, style: FootworkStyle): void {
    const { side, spine } = this.owner;
    const sign = sideSign(side);
    let aside = this.stanceX;
    let back = this.stanceBack;
    let up = style.height - tuning.waitDrop * this.idleAmt;

    if (state.phase !== 'rally') {
      const receiving = state.rally.server !== side;
      aside = this.pointDrift + (receiving ? sign * tuning.receive.backhand : 0);
      back = style.depth + (receiving ? tuning.receive.depth : 0);
    } else if (incoming) {
      const limit = tuning.stanceMaxX + tuning.lean.max;
      aside = clamp(aside + this.leanX, -limit, limit);
      back += this.leanBack;
    }

    if (isPointOver(state)) {
      const { beat, flick, reset, sag } = tuning.point;
      const progress = (state.phaseTick * dt) / beat;
      if (progress >= 1) {
        up -= reset;
      } else {
        const pulse = 4 * progress * (1 - progress);
        if (this.pointMood < 0) {
          up -= sag * pulse;
          aside += this.moodDrift * pulse;
        } else if (this.pointMood > 0) {
          up += flick * pulse;
        }
      }
    }
    setVec(this.stance, spine.x + aside, spine.y + up, spine.z - sign * back);
  }

  private spring(state: MatchState, dt: number, style: FootworkStyle, skill: number): void {
    const { plan, profile, spine } = this.owner;
    const { point, stance, velocity } = this;
    const { confidence, size } = tuning;
    const stiffness = clamp(tuning.stiffness * profile.moveSpeed, tuning.omega[0], tuning.omega[1]);
    const rate = stiffness * style.quick * (1 - tuning.lateness * (1 - skill));
    const damping = 2 * (style.damping + confidence.damping * (2 * skill - 1)) * rate;

    const pull = rate * rate;
    let ax = pull * (spine.x + (stance.x - spine.x) * size - point.x) - damping * velocity.x;
    let ay = pull * (spine.y + (stance.y - spine.y) * size - point.y) - damping * velocity.y;
    let az = pull * (spine.z + (stance.z - spine.z) * size - point.z) - damping * velocity.z;
    const hardest = tuning.accel * profile.moveSpeed * style.quick;
    const force = length3(ax, ay, az);
    if (force > hardest) {
      const keep = hardest / force;
      ax *= keep;
      ay *= keep;
      az *= keep;
    }
    velocity.x += ax * dt;
    velocity.y += ay * dt;
    velocity.z += az * dt;

    let fastest = tuning.sprint * profile.moveSpeed;
    if (this.wrongFooted && plan) fastest *= confidence.scramble;
    if (state.phase === 'serveReady' || isPointOver(state)) fastest = Math.min(fastest, tuning.walk.speed);
    const speed = length3(velocity.x, velocity.y, velocity.z);
    const keep = speed > fastest ? fastest / speed : 1;
    setVec(velocity, velocity.x * keep, velocity.y * keep, velocity.z * keep);
    setVec(point, point.x + velocity.x * dt, point.y + velocity.y * dt, point.z + velocity.z * dt);
  }

  /** Swaying, breathing, walking and the hop of the split-step. */
  private live(state: MatchState, dt: number, style: FootworkStyle, moved: number): void {
    const { life } = this;
    const { breathHz, point, split, walk } = tuning;
    const time = state.tick * dt;
    const sway = this.idleAmt * style.sway;
    const swell = wave(breathHz[0] * time + this.swayPhase) * wave(breathHz[1] * time + this.bobPhase);
    const breath = clamp(0.5 + 0.9 * swell, 0, 1);
    setVec(
      life,
      sway * tuning.sway * wave(tuning.swayHz * time + this.swayPhase),
      sway * breath * tuning.bob * wave(tuning.bobHz * time + this.bobPhase),
      0,
    );

    const sincePoint = (state.phaseTick * dt) / point.beat;
    if (isPointOver(state) && this.pointMood > 0 && sincePoint < 1) {
      life.x += point.wiggle * (1 - sincePoint) * wave(3 * sincePoint);
    }

    if (this.walkAmt > 0) {
      const phase = this.walkPhase + moved / (2 * walk.stride);
      this.walkPhase = phase - Math.floor(phase);
      const step = wave(this.walkPhase);
      life.y -= this.walkAmt * walk.bob * Math.abs(step);
      life.x += this.walkAmt * walk.sway * step;
    }

    const hop = ((state.tick - this.splitTick) * dt) / split.time;
    if (hop >= 0 && hop < 1) life.y += split.hop * 4 * hop * (1 - hop) * wave(hop);
  }

  /** What a server does with its hands while it waits in place. */
  private fidget(state: MatchState, dt: number, style: FootworkStyle): void {
    const { profile, side } = this.owner;
    if (this.inPlaceTick < 0) {
      if (!isAtServeSpot(this.owner)) return;
      this.inPlaceTick = state.phaseTick;
    }
    const from = this.inPlaceTick * dt + tuning.fidget.start;
    const to = profile.serveDelay - tuning.serveSettle - tuning.fade;
    if (to - from < tuning.fidget.min) return;
    const progress = (state.phaseTick * dt - from) / (to - from);
    if (progress <= 0 || progress >= 1) return;

    const { life } = this;
    const swell = wave(progress / 2);
    const turn = wave(progress);
    const size = tuning.fidget.size * style.sway;
    if (this.fidgetKind === 0) {
      life.y -= size * turn * turn;
    } else if (this.fidgetKind === 1) {
      life.x += size * swell * turn;
      life.z -= sideSign(side) * 0.3 * size * swell * swell;
    } else {
      life.x += 0.7 * size * swell * turn;
      life.y += 0.5 * size * swell * (1 - 2 * progress);
    }
  }

  private applyGates(state: MatchState, incoming: boolean, bodyVel: Readonly<Vec3>): void {
    const { spine } = this.owner;
    const { gates, life, offset, point, velocity } = this;
    const { amount, size } = tuning;
    setVec(
      offset,
      point.x - spine.x + size * life.x,
      point.y - spine.y + size * life.y,
      point.z - spine.z + size * life.z,
    );

    if (incoming) {
      const room = distance(spine, state.ball.pos) - tuning.ballClear;
      gates.narrow(length3(offset.x, offset.y, offset.z), room);
    }

    if (gates.xz === 0) {
      point.x = spine.x;
      point.z = spine.z;
      velocity.x = bodyVel.x;
      velocity.z = bodyVel.z;
    }
    if (gates.y === 0) {
      point.y = spine.y;
      velocity.y = bodyVel.y;
    }
    setVec(offset, gates.xz * amount * offset.x, gates.y * amount * offset.y, gates.xz * amount * offset.z);
  }
}

function isPointOver(state: MatchState): boolean {
  return state.phase === 'pointOver' || state.phase === 'matchOver';
}

/** The value of a skill pair. */
function at([unskilled, skilled]: readonly [number, number], skill: number): number {
  return unskilled + (skilled - unskilled) * skill;
}

/** A sine whose period is 1. */
function wave(x: number): number {
  return detSin(2 * Math.PI * (x - Math.floor(x)));
}

function approachTo(value: number, wanted: number, step: number): number {
  return value < wanted ? Math.min(wanted, value + step) : Math.max(wanted, value - step);
}
