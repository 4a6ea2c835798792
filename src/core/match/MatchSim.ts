/**
 * A table-tennis match, tick by tick.
 *
 * Each step takes what both sides do, moves the ball by 1/120 s, finds racket hits, lets the referee judge and
 * keeps the score. There is no clock and no chance in it: the same inputs give the same match on every device. An
 * online match relies on that when it goes back to an earlier state and plays the ticks again, so nothing that
 * changes the outcome may live outside `state`.
 */
import { setVec, vec } from '#core/maths/vec3';
import { setActiveFlightProfile } from '#core/physics/activeProfile';
import { measuredModel } from '#core/physics/artifact';
import { copyBallInto } from '#core/physics/ballState';
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import { paddleContactTuning } from '#core/physics/measuredTuning';
import {
  type BallState,
  basePhysicsConfig,
  type PhysicsConfig,
  type RacketPose,
  type Side,
} from '#core/physics/physicsConfig';
import { sanitizeRacket } from '#core/strokes/sanitizeRacket';
import { inServeReach, quantizeTossPower, serveHoldPosition, tossSpeed } from '#core/strokes/toss';
import { newArcade, startArcadePoint } from './arcadeRules';
import { copyBall, snapshotState } from './copyState';
import { hitEvent, traceChops } from './countHit';
import { enterPhase } from './enterPhase';
import { FreeBall } from './FreeBall';
import { type ArcadeFlags, defaultMatchRules, type MatchRules, usualRubbers } from './matchRules';
import type {
  ArcadeState,
  EngineName,
  ForcedEvent,
  LastHit,
  MatchEvent,
  MatchOptions,
  MatchState,
  PlayerInput,
  PointDecision,
  StepOptions,
} from './matchState';
import { PointPhysics } from './PointPhysics';
import type { Turn } from './racketHits';
import { newRally } from './referee';
import { restPose } from './restPose';
import { Scorekeeper } from './Scorekeeper';
import { StrokePlay } from './StrokePlay';
import { newScore, serverFor } from './scoring';
import { meetsToss } from './serving';

const sides = [0, 1] as const;
const bothMayHit = [true, true] as const;
const nothingForced: readonly ForcedEvent[] = [];
const handDrop = 0.5; // m/s, at which a ball struck straight from the hand falls

/**
 * A caller drives it with step and collects what happened with drainEvents. In a tick the rackets
 * are taken over first, then arming is settled, then the handler of the current phase moves the
 * ball and may change the phase.
 */
export class MatchSim {
  state: MatchState;
  /**
   * Taken from PointPhysics, not from the options, since the engine decides whether and in what
   * form the profile applies.
   */
  readonly profile: MeasuredProfile | null; // null in the classic engine

  private readonly engine: EngineName;
  private readonly arcade: ArcadeFlags | null;
  private readonly scoring: boolean;
  private readonly fixedServer: Side | null;
  private readonly pointDelay: number; // s
  private readonly minHold: number; // s
  private readonly variants: PointPhysics;
  private readonly keeper: Scorekeeper;
  private readonly freeBall: FreeBall;
  private readonly strokes: StrokePlay;
  private events: MatchEvent[] = [];
  /**
   * One object serves all ticks, so a reference kept past a tick would show the values of the next
   * one.
   */
  private readonly turn: Turn; // written anew each tick
  /**
   * Two pairs take turns: tick swaps this one into the state and writes the new poses there, which
   * leaves the old poses intact as racketsBefore until the next swap.
   */
  private spareRackets: [RacketPose, RacketPose] = [restPose(0), restPose(1)]; // those of the next tick

  constructor(
    options: MatchOptions = {},
    config: PhysicsConfig = basePhysicsConfig,
    private readonly rules: MatchRules = defaultMatchRules,
  ) {
    const { physics, profile = measuredModel, rubbers = usualRubbers, seed = 0 } = options;
    const { assist = paddleContactTuning.assist.level, scoreAuthority = true } = options;
    // Anything but the two named engines, a missing value included, plays the classic one.
    this.engine = physics === 'measured' || physics === 'lab' ? physics : 'classic';
    this.arcade = options.arcade ?? null;
    this.scoring = options.scoring ?? true;
    this.fixedServer = options.fixedServer ?? null;
    this.pointDelay = options.pointDelay ?? 1.3;
    this.minHold = options.minHold ?? 0.35;
    this.variants = new PointPhysics(config, this.engine, profile, rubbers, this.arcade);
    this.profile = this.variants.profile;

    // Looks up this.events at each call, because drainEvents and restore put a new array in its
    // place; a captured array would lose later events.
    const emit = (event: MatchEvent): void => {
      this.events.push(event);
    };
    const keeper = new Scorekeeper(rules, this.scoring, scoreAuthority, emit);
    const freeBall = new FreeBall(emit, keeper);
    this.keeper = keeper;
    this.freeBall = freeBall;
    this.strokes = new StrokePlay(this.engine, this.profile, rubbers, rules, assist, freeBall, keeper, emit);

    // Side 0 is a valid choice, so the fallbacks test for null or undefined and not for falsiness.
    const server = this.fixedServer ?? options.firstServer ?? 0;
    this.state = newMatchState(server, config, this.arcade && newArcade(seed));
    // Has to come before the turn is built, whose physics are looked up from the arcade state of
    // the first point.
    this.startArcadePoint();
    this.turn = {
      inputs: [{ racket: this.state.rackets[0] }, { racket: this.state.rackets[1] }],
      mayHit: bothMayHit,
      toss: null,
      hit: null,
      racketsBefore: this.state.rackets,
      physics: this.variants.inForce(this.state.arcade),
    };
    emit({ type: 'serveReady', server });
  }

  /** The hit of the last step, if there was one. */
  get lastHit(): LastHit | null {
    return this.strokes.lastHit;
  }

  get server(): Side {
    return this.state.rally.server;
  }

  /** The config in force in this point. */
  get physics(): PhysicsConfig {
    return this.variants.inForce(this.state.arcade).config;
  }

  get dt(): number {
    return this.variants.inForce(this.state.arcade).dt;
  }

  /**
   * Hands over the array itself and starts a new one, so a second call without a step between
   * returns an empty list.
   */
  drainEvents(): MatchEvent[] {
    const { events } = this;
    this.events = [];
    return events;
  }

  snapshot(): MatchState {
    return snapshotState(this.state);
  }

  /**
   * Replaces the state object, so references to the old one go stale. Undrained events and the
   * last hit belong to the ticks being left and are dropped. The physics need no reset, since each
   * tick looks them up from the arcade state.
   */
  restore(state: MatchState): void {
    this.state = snapshotState(state);
    this.events = [];
    this.strokes.lastHit = null;
  }

  applyRemotePoint(decision: PointDecision): void {
    this.keeper.apply(this.state, decision);
  }

  /** Scores a point that a restored state still waits for, if this match decides points. */
  settleAwaitingPoint(): void {
    this.keeper.settle(this.state);
  }

  /** Puts a ball into play as if this side had just struck it. */
  feed(side: Side, ball: BallState, serving = false): void {
    const { state } = this;
    // The side becomes the server of this rally as well as its last hitter, whoever was due to
    // serve. The score stays as it is, but a point still waiting for a decision is dropped below.
    state.rally = { ...newRally(side), lastHitter: side, serving };
    state.ball = copyBall(ball);
    state.awaitingPoint = false;
    state.spinFault = null;
    state.hitChop = 0;
    // Without this the idle time would count from before the feed, and the next tick could call a
    // stall.
    state.lastActivityTick = state.tick;
    enterPhase(this.state, 'rally');
    this.events.push(hitEvent(side, ball));
  }

  /** One tick. */
  step(inputs: readonly [PlayerInput, PlayerInput], options?: StepOptions): void {
    this.strokes.lastHit = null;
    // The active profile is held outside this object, so it is set for the length of this call
    // alone. The finally clause clears it even when the tick throws, or other flight code would go
    // on with this match's profile.
    setActiveFlightProfile(this.profile);
    try {
      this.tick(inputs, options?.allowHit ?? bothMayHit, options?.forced ?? nothingForced);
    } finally {
      setActiveFlightProfile(null);
    }
  }

  private tick(
    inputs: readonly [PlayerInput, PlayerInput],
    mayHit: readonly [boolean, boolean],
    forced: readonly ForcedEvent[],
  ): void {
    const { state } = this;
    // Looked up once for the whole tick. When finishPoint starts a new point, this still describes
    // the old one.
    const physics = this.variants.inForce(state.arcade);
    const { config } = physics;
    const racketsBefore = state.rackets;
    state.rackets = this.spareRackets;
    this.spareRackets = racketsBefore;
    for (const side of sides) sanitizeRacket(side, inputs[side].racket, config, state.rackets[side]);
    // Both counters move before the phase is played, so the first tick of a match already works
    // with phaseTick 1.
    state.tick += 1;
    state.phaseTick += 1;
    traceChops(state, config);
    if (state.arcade) this.arm(state.arcade, inputs, mayHit, forced);

    const { turn } = this;
    turn.inputs = inputs;
    turn.mayHit = mayHit;
    // The first toss and the first hit in the list count; further ones in the same tick are
    // ignored. Forced arming has been dealt with above.
    turn.toss = forced.find((event) => event.type === 'toss') ?? null;
    turn.hit = forced.find((event) => event.type === 'hit') ?? null;
    turn.racketsBefore = racketsBefore;
    turn.physics = physics;
    // One handler runs in a tick. A phase that it enters gets its own handler from the next tick
    // on.
    switch (state.phase) {
      case 'serveReady':
        this.holdBall(turn);
        break;
      case 'toss':
        this.playToss(turn);
        break;
      case 'rally':
        this.playRally(turn);
        break;
      case 'pointOver':
        this.finishPoint(turn);
        break;
      case 'matchOver':
        this.freeBall.flySilently(state, physics);
        break;
    }
  }

  /**
   * A side arms itself when it asks, may hit here and has a meter of at least 1. A forced arm
   * skips all three conditions, since it was decided elsewhere. A side that is already armed is
   * passed over, so the event is not repeated.
   */
  private arm(
    arcade: ArcadeState,
    inputs: readonly [PlayerInput, PlayerInput],
    mayHit: readonly [boolean, boolean],
    forced: readonly ForcedEvent[],
  ): void {
    for (const side of sides) {
      if (arcade.armed[side]) continue;
      const asked = mayHit[side] && inputs[side].arm === true && arcade.meter[side] >= 1;
      if (!asked && !forced.some((event) => event.type === 'arm' && event.side === side)) continue;
      arcade.armed[side] = true;
      this.events.push({ type: 'armed', side });
    }
  }

  private holdBall(turn: Turn): void {
    const { state } = this;
    const { server } = state.rally;
    const racket = state.rackets[server];
    const { config, dt } = turn.physics;
    // The ball is put back at the hold position on every tick and so follows the racket. This
    // comes before the reach test, which reads that position.
    this.restBall(server, config);

    const input = turn.inputs[server];
    // At 1/120 s a tick, the default hold of 0.35 s lasts about 42 ticks.
    const ready = turn.mayHit[server] && state.phaseTick * dt >= this.minHold;
    // A forced toss or hit takes precedence over a strike straight from the hand.
    const free = ready && !turn.toss && !turn.hit;
    if (free && input.serveStrike && inServeReach(state.ball.pos, racket, config)) {
      // The toss is announced although its phase is skipped: serve goes directly to the rally. No
      // intent is passed, so the swing of the racket shapes the serve.
      this.events.push({ type: 'toss', side: server });
      state.ball.vel.y = -handDrop;
      this.strokes.serve(state, state.ball, undefined, turn.physics);
      return;
    }

    // A forced toss waits for neither the minimum hold nor the permission to hit. A toss forced
    // for the other side is ignored, and the server's own input still counts.
    if (turn.toss?.side === server) this.toss(server, turn.toss.height ?? 0, config);
    else if (ready && input.serve) this.toss(server, input.toss ?? 0, config);
    // Comes after the toss, so that a toss and a hit forced in the same tick both take effect in
    // their order.
    if (turn.hit) this.strokes.force(state, turn.hit, turn.physics);
  }

  private restBall(server: Side, config: PhysicsConfig): void {
    const { ball, rackets } = this.state;
    const { x, y, z } = serveHoldPosition(server, rackets[server], config);
    setVec(ball.pos, x, y, z);
    setVec(ball.vel, 0, 0, 0);
    setVec(ball.spin, 0, 0, 0);
  }

  private toss(side: Side, power: number, config: PhysicsConfig): void {
    // As the other device will read it from its byte.
    const height = quantizeTossPower(power);
    setVec(this.state.ball.vel, 0, tossSpeed(height, config), 0);
    enterPhase(this.state, 'toss');
    // A height of 0 is left out of the event; whoever reads a forced toss here takes a missing
    // height as 0 again.
    this.events.push(height > 0 ? { type: 'toss', side, height } : { type: 'toss', side });
  }

  private playToss(turn: Turn): void {
    const { state, freeBall } = this;
    const { physics } = turn;
    if (turn.hit) {
      this.strokes.force(state, turn.hit, turn.physics);
      return;
    }
    const { server } = state.rally;
    // A server who may not hit here gets the stroke as a forced hit, so until then the ball just
    // flies.
    if (!turn.mayHit[server]) {
      freeBall.fly(state, physics, physics.dt);
      return;
    }

    // The ball as it will be at the end of this tick. The branches below decide whether it is
    // struck there, flown from the start of the tick, or simply taken over.
    const ahead = freeBall.lookAhead(state.ball, physics);
    const falling = ahead.vel.y < 0;
    const struck = falling && meetsToss(state, ahead, turn.racketsBefore[server], physics, this.engine);
    const { table, serve } = physics.config;
    if (struck) this.strokes.serve(state, ahead, turn.inputs[server].intent, physics);
    else if (falling && ahead.pos.y <= table.height + serve.holdHeight)
      freeBall.fly(state, physics, physics.dt);
    else copyBallInto(state.ball, ahead);
  }

  private playRally(turn: Turn): void {
    const { state } = this;
    if (turn.hit) {
      this.strokes.force(state, turn.hit, turn.physics);
      return;
    }
    this.strokes.rally(state, turn);
    const idle = (state.tick - state.lastActivityTick) * turn.physics.dt;
    // The phase is tested again because the strokes and flight above may have ended the rally, and
    // a finished rally must not hear a stall.
    if (state.phase === 'rally' && idle > this.rules.stallTimeout) this.keeper.hear(state, { type: 'stall' });
  }

  private finishPoint(turn: Turn): void {
    const { state } = this;
    const { physics } = turn;
    this.freeBall.fly(state, physics, physics.dt);
    // A match that does not decide points stays here, however long it takes, until the decision
    // arrives. Otherwise the default delay of 1.3 s is about 156 ticks at 1/120 s.
    if (state.awaitingPoint || state.phaseTick * physics.dt < this.pointDelay) return;
    if (state.score.winner !== null) {
      enterPhase(this.state, 'matchOver');
      return;
    }
    this.nextServe();
    const { server } = state.rally;
    // The toss may fall in the very tick that starts the serve. It uses this.physics, not the
    // turn's, because wind and slow motion may have changed with the new point.
    if (turn.toss?.side === server) this.toss(server, turn.toss.height ?? 0, this.physics);
  }

  private nextServe(): void {
    const { state } = this;
    const server = this.fixedServer ?? serverFor(state.score, this.rules);
    state.rally = newRally(server);
    state.spinFault = null;
    // Must precede restBall, whose config is looked up from the arcade state that this call
    // prepares.
    this.startArcadePoint();
    this.restBall(server, this.physics);
    state.lastActivityTick = state.tick;
    enterPhase(this.state, 'serveReady');
    this.events.push({ type: 'serveReady', server });
  }

  private startArcadePoint(): void {
    const { arcade, score } = this.state;
    if (arcade && this.arcade) startArcadePoint(arcade, this.arcade, score, this.rules, this.scoring);
  }
}

function newMatchState(server: Side, config: PhysicsConfig, arcade: ArcadeState | null): MatchState {
  // Made first, because the ball starts at the hold position of the server's racket.
  const rackets: [RacketPose, RacketPose] = [restPose(0, config), restPose(1, config)];
  return {
    tick: 0,
    phase: 'serveReady',
    phaseTick: 0,
    ball: { pos: serveHoldPosition(server, rackets[server], config), vel: vec(), spin: vec() },
    rackets,
    rally: newRally(server),
    score: newScore(server),
    lastActivityTick: 0,
    awaitingPoint: false,
    spinFault: null,
    chop: [[], []],
    hitChop: 0,
    arcade,
  };
}
