/**
 * Stands between one engine worker and the player.
 *
 * The worker's frames arrive when they like. Their events are shown, heard and counted at once; their picture waits
 * for the next animation frame, which also takes the player's doing to the worker. The ball is drawn a little ahead
 * of the newest frame, because that one is already old.
 */

import { clientConfig } from '#clientConfig';
import type { HitEvent, MatchEvent, PointEvent } from '#core/match/matchState';
import { clamp } from '#core/maths/detMath';
import { setVec, type Vec3, vec } from '#core/maths/vec3';
import {
  type BallState,
  basePhysicsConfig,
  matchPhysicsConfig,
  otherSide,
  type RacketPose,
  type Side,
} from '#core/physics/physicsConfig';
import { wallClockMs } from '#engine/wallClock';
import type { ArenaFrame } from '#view/arenaFrame';
import { fillCrowdPointInfo, newCrowdPointInfo } from '#view/crowdPointInfo';
import type { EngineStats, FrameView } from '#wire/engineProtocol';
import type { EngineWorkerClient } from './EngineWorkerClient';
import { PaddleController } from './input/PaddleController';
import { ArcadePointPhysics } from './presenter/ArcadePointPhysics';
import type { MatchArena, MatchHud, MatchInput, MatchPlace, MatchSound } from './presenter/matchPlace';
import { PlayCalls } from './presenter/PlayCalls';
import { PlayEffects } from './presenter/PlayEffects';
import { type BounceEvent, PlayTally } from './presenter/PlayTally';
import type { PresenterOptions } from './presenter/presenterOptions';
import { ServeReach } from './presenter/ServeReach';
import { SmashChance } from './presenter/SmashChance';
import { TossHeight } from './presenter/TossHeight';
import { ViewCorrectionBlend } from './presenter/ViewCorrectionBlend';

const { net, controls } = clientConfig;
const longestLeadMs = 12.5; // one and a half ticks
const matchEndMs = 1400; // the last point sinks in before the result
const still: Readonly<Vec3> = vec();

/** A player's view of the two: 0 is the player, 1 the opponent. */
type Who = 0 | 1;

export class MatchPresenter {
  readonly local: PaddleController;
  readonly tally: PlayTally;
  view: FrameView | null = null; // the newest
  stats: EngineStats | null = null;
  tossRequests = 0; // serves that the player asked for when it was time

  onDecided: ((winner: Side, points: [number, number]) => void) | null = null; // the player's points first
  onMatchEnd: ((winner: Side, points: [number, number]) => void) | null = null; // the same, a moment later
  onFirstReturn: (() => void) | null = null; // forgotten after its call
  onPoint: ((winner: Who, server: Who, hits: number) => void) | null = null;
  onEvent: ((event: MatchEvent) => void) | null = null;

  private readonly arena: MatchArena;
  private readonly input: MatchInput;
  private readonly sfx: MatchSound;
  private readonly hud: MatchHud;
  private readonly calls: PlayCalls;
  private readonly effects: PlayEffects;

  private engine: EngineWorkerClient | null = null;
  private isDriven = false; // the player's hand moves the paddle
  private readonly pointPhysics: ArcadePointPhysics | null;
  private readonly blend = new ViewCorrectionBlend(net.correctionTauMs, net.correctionSnapM);
  private readonly toss: TossHeight;
  private readonly smashChance: SmashChance;
  private readonly serveReach: ServeReach;
  private readonly crowdPoint = newCrowdPointInfo();
  private ended = false;
  private endTimer: ReturnType<typeof setTimeout> | undefined;
  private end: (() => void) | null = null; // tells the result of a decided match; null once it is told

  // The picture, refilled every frame.
  private readonly ball = vec();
  private readonly rackets: [Readonly<RacketPose>, Readonly<RacketPose>];
  private readonly picture: ArenaFrame;

  constructor(
    private readonly options: PresenterOptions,
    ...[arena, input, sfx, hud]: MatchPlace
  ) {
    const { localSide, arcade = null, touch, physics = matchPhysicsConfig, measuredArcade = false } = options;
    this.arena = arena;
    this.input = input;
    this.sfx = sfx;
    this.hud = hud;

    this.local = new PaddleController(localSide, physics);
    this.local.measured = options.measured ?? null;
    this.local.arcade = measuredArcade;
    const { overshootX, overshootY } = controls.measuredRoam;
    input.overshootX = measuredArcade ? overshootX : 0;
    input.overshootY = measuredArcade ? overshootY : 0;
    arena.setWideFollow(measuredArcade);
    arena.setViewSide(localSide);

    hud.arcade.setMode(arcade !== null, touch != null, touch?.padSide ?? null);
    hud.arcade.onArm = () => input.queueArm();
    arena.setArcade(arcade !== null, arcade?.bigBall ?? false);
    this.pointPhysics = arcade && new ArcadePointPhysics(physics, arcade);
    input.consumeArm();

    const speedFactor = basePhysicsConfig.assist.maxShotSpeed / physics.assist.maxShotSpeed;
    this.tally = new PlayTally(localSide, speedFactor);
    this.calls = new PlayCalls(hud, options);
    this.effects = new PlayEffects(arena, sfx);
    this.toss = new TossHeight(options.physics ?? basePhysicsConfig);
    this.smashChance = new SmashChance(options.physics ?? basePhysicsConfig);
    this.serveReach = new ServeReach(physics.serve.reach);

    this.rackets = [this.local.current, this.local.current];
    this.picture = { ball: this.ball, ballVisible: false, rackets: this.rackets };
  }

  /** The engine didn't load: no frame will ever come. */
  get hasFailed(): boolean {
    return this.engine?.hasFailed ?? false;
  }

  /** How far corrections moved the drawn ball, in metres. */
  get drawnJump(): Readonly<Record<'last' | 'max', number>> {
    return this.blend.drawnJump;
  }

  /** Turns a pair by side into one with the player's part first. */
  mine<Item>(pair: readonly [Item, Item]): [Item, Item] {
    return this.calls.mine(pair);
  }

  attach(engine: EngineWorkerClient): void {
    this.engine = engine;
    this.input.onSample((x, y, timeMs, isMoved) => {
      const pose = this.local.sample(this.arena, x, y, timeMs, isMoved);
      if (this.isDriven) engine.pose(timeMs, pose);
    });
  }

  detach(): void {
    const { arena, input, hud } = this;
    clearTimeout(this.endTimer);
    input.onSample(null);
    input.overshootX = 0;
    input.overshootY = 0;
    this.engine = null;
    this.isDriven = false;
    hud.coach(null);
    hud.tossMeter(null);
    hud.setBallInPlay(false);
    hud.arcade.setMode(false);
    hud.arcade.onArm = null;
    arena.setSmashCue(false);
    arena.setTornado(null);
    arena.setArcade(false, false);
    arena.setWideFollow(false);
  }

  // The worker's frames

  onFrame(view: FrameView, events: readonly MatchEvent[], stats: EngineStats): void {
    this.view = view;
    this.stats = stats;
    this.tally.rallies.sample(stats.rttMs, stats.lastRollbackDepth, stats.lagTicks);
    this.blend.see(view);
    if (view.arcade && this.pointPhysics) {
      this.hud.arcade.update(view.arcade, this.local.side);
      this.arena.setTornado(view.arcade.tornado);
      this.local.physics = this.pointPhysics.inForce(view.arcade);
    }
    this.handleEvents(events, view);
  }

  private handleEvents(events: readonly MatchEvent[], view: FrameView): void {
    const { coach } = this.options;
    for (const event of events) {
      coach?.event(event);
      this.onEvent?.(event);
      this.handle(event, view);
    }
    if (coach && events.length > 0) this.hud.coach(coach.text);
  }

  private handle(event: MatchEvent, view: FrameView): void {
    const { calls, effects, tally, options } = this;
    switch (event.type) {
      case 'serveReady':
        tally.serveReady(event.server);
        calls.serveReady(event.server);
        break;
      case 'toss':
        this.toss.newToss();
        tally.toss(event);
        this.sfx.toss();
        calls.toss(event.side);
        break;
      case 'hit':
        this.onHit(event, view.ball);
        break;
      case 'armed':
        if (event.side === options.localSide) this.sfx.armed();
        break;
      case 'bounce':
        this.onBounce(event);
        break;
      case 'net':
        effects.net(event, view.ball.vel);
        break;
      case 'tableSide':
        effects.tableSide(event.pos);
        break;
      case 'floor':
        effects.floor(event.pos);
        break;
      case 'let':
        tally.let();
        calls.let();
        options.crowd?.sink.rally(0);
        break;
      case 'point':
        this.onPointPlayed(event);
        break;
      case 'game':
        calls.game(event.games);
        break;
      case 'match':
        this.onMatchWon(event.winner, view);
        break;
    }
  }

  private onHit(event: HitEvent, ball: BallState): void {
    const isWhip = this.local.whipRecent >= controls.sway.whipCallout;
    const stroke = this.tally.hit(event, ball, isWhip);
    this.options.crowd?.sink.rally(this.tally.rallyHits);
    this.effects.stroke(stroke);
    this.calls.stroke(stroke, this.arena.spinHints);
  }

  private onBounce(event: BounceEvent): void {
    const bounce = this.tally.bounce(event);
    this.effects.bounce(bounce);
    this.calls.bounce(bounce);
    if (!bounce.isReturn) return;
    const { onFirstReturn } = this;
    this.onFirstReturn = null;
    onFirstReturn?.();
  }

  private onPointPlayed(event: PointEvent): void {
    const { tally, options } = this;
    const { rallyHits } = tally;
    const isWon = event.winner === options.localSide;
    tally.point(event);
    this.onPoint?.(isWon ? 0 : 1, tally.rallyServer === options.localSide ? 0 : 1, rallyHits);
    if (options.crowd) {
      const { sink, boss } = options.crowd;
      const [own, theirs] = this.mine(event.score);
      const info = fillCrowdPointInfo(this.crowdPoint, isWon, own, theirs, rallyHits, boss);
      sink.point(isWon ? 'player' : 'opponent', info);
    }
    this.arena.pointFx(event.winner);
    if (!options.practice) this.sfx.point(isWon);
    this.calls.point(event);
  }

  private onMatchWon(winner: Side, view: FrameView): void {
    if (this.ended) return;
    this.ended = true;
    const isWon = winner === this.options.localSide;
    this.sfx.matchEnd(isWon);
    this.options.crowd?.sink.matchEnd(isWon);
    const points = this.mine(view.score.points);
    this.end = () => {
      this.end = null;
      this.onMatchEnd?.(winner, points);
    };
    this.endTimer = setTimeout(() => this.end?.(), matchEndMs);
    this.onDecided?.(winner, points);
  }

  /** At once, for a player who turns away right after the last point. False while the match isn't decided. */
  tellEnd(): boolean {
    this.end?.();
    return this.ended;
  }

  /** Play goes on after an interruption, which took the words away. */
  resumed(): void {
    const { calls, view } = this;
    if (view?.phase === 'serveReady') calls.callServe(view.rally.server);
  }

  // The animation frames

  /** `dt` in seconds. A running match may go on without the player's hand: `controls` is false then. */
  frame(dt: number, running: boolean, controls = running): void {
    const now = wallClockMs();
    this.isDriven = running && controls;
    if (running) this.engine?.expectNews(dt);
    if (this.isDriven) this.drive(now, dt);
    else this.rest();
    this.placeBall(now, dt, running);
    this.draw(running ? dt : 0);
    this.hud.setBallInPlay(running && !this.picture.between);
  }

  private drive(now: number, dt: number): void {
    const { arena, input, hud, local, view, engine } = this;
    const mayServe = view?.phase === 'serveReady' && view.rally.server === local.side;
    const action = input.consumeAction();
    if (action) this.sfx.unlock();
    if (action && mayServe) {
      this.tossRequests += 1;
      engine?.serve(action.toss);
    }
    const charge = mayServe ? input.charge() : null;
    if (mayServe && !this.options.quiet && (action || charge !== null)) hud.playStarted();
    hud.tossMeter(charge ?? this.tossHeight());

    if (input.consumeArm() && this.options.arcade) engine?.arm();
    engine?.swipe(input.held);
    local.keepSwipes = input.touch;
    const pose = local.frame(arena, view, now, dt);
    engine?.pose(now, pose);
    engine?.flushPoses();
    arena.setSmashCue(this.smashChance.isOn(view, local, now));
  }

  private rest(): void {
    this.input.consumeAction();
    this.input.consumeArm();
    this.engine?.swipe(false);
    this.hud.tossMeter(null);
    this.arena.setSmashCue(false);
  }

  private tossHeight(): number | null {
    const { view, local } = this;
    const isOwnToss = view?.phase === 'toss' && view.rally.server === local.side;
    return isOwnToss ? this.toss.level(view.ball.pos.y) : null;
  }

  private placeBall(now: number, dt: number, running: boolean): void {
    const { view, blend, ball } = this;
    blend.decay(dt);
    if (!view) {
      setVec(ball, 0, 1.2, 0);
      return;
    }
    const { pos, vel } = view.ball;
    const isFlying = running && view.phase !== 'serveReady';
    const lead = isFlying ? clamp(now - view.time, 0, longestLeadMs) / 1000 : 0;
    const { offset } = blend;
    setVec(
      ball,
      pos.x + vel.x * lead + offset.x,
      pos.y + vel.y * lead + offset.y,
      pos.z + vel.z * lead + offset.z,
    );
  }

  private draw(dt: number): void {
    const { view, local, picture, rackets } = this;
    const theirs = otherSide(local.side);
    rackets[theirs] = view ? this.serveReach.draw(view, theirs, dt) : local.current;
    picture.ballVisible = view !== null;
    picture.ballVel = view ? view.ball.vel : still;
    picture.ballSpin = view ? view.ball.spin : still;
    picture.rally = view?.rally;
    picture.between = view?.phase !== 'rally' && view?.phase !== 'toss';
    picture.localRoll = local.swayRoll;
    picture.localPitch = local.swayPitch;
    this.arena.render(picture, dt);
  }

  // For the debug interface

  debugFeed(...request: Parameters<EngineWorkerClient['debugFeed']>): void {
    this.engine?.debugFeed(...request);
  }

  debugScore(points: [number, number]): void {
    this.engine?.debugScore(points);
  }

  debugMeter(side: Side, value: number): void {
    this.engine?.debugMeter(side, value);
  }
}
