/**
 * Dresses the arena.
 *
 * The wardrobe says which looks show, and a class for each kind of look puts them on. Every setter ends in `refresh`,
 * which puts on all of them anew: what shows already stays as it is.
 */
import { clientConfig } from '#clientConfig';
import { isBuiltinLook } from '#core/catalogue/builtInCatalogue';
import type { LookSet } from '#core/catalogue/lookTypes';
import type { RubberKind } from '#core/match/matchRules';
import type { Vec3 } from '#core/maths/vec3';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { OpponentFx, TourPaddleSpec } from '#core/tour/tourTypes';
import { afterFirstFrames, countLooksFrame } from '#paint/frameGate';
import { resolveTrailStyle } from '#paint/lookStyles';
import type { ArenaFrame } from '#view/arenaFrame';
import type { LooksTargets, SceneLooksPort } from '#view/sceneLooks';
import { BackgroundLook } from './BackgroundLook';
import { BallLook } from './BallLook';
import { DemoBall } from './DemoBall';
import { forcedLooks } from './forcedLooks';
import { LookTextures } from './LookTextures';
import type { LiveEffects } from './liveEffects';
import { makeLooksHandle } from './looksHandle';
import { NetLook } from './NetLook';
import { PaddleLook } from './PaddleLook';
import { lookOfOwner, paddleFace } from './paddleFaces';
import { TableLook } from './TableLook';
import type { BallTrails } from './trails/BallTrails';
import type { BallSquash } from './trails/trail';
import { type Looks, Wardrobe } from './Wardrobe';

type PerSide<T> = [T, T];
const sides = [0, 1] as const;

/**
 * State is kept here and in the wardrobe, and `refresh` derives from it what each part wears. A
 * new setter should store its value first and then refresh. For each frame, call `demoFrame`
 * before `update`, which relies on the `isDemo` it sets.
 */
export class SceneLooks implements SceneLooksPort {
  spinHints = true; // trails take the colour of the ball's spin
  trailMs = 90;

  private readonly wardrobe = new Wardrobe();
  private readonly textures = new LookTextures();
  private readonly paddles: Readonly<PerSide<PaddleLook>>;
  private readonly ball: BallLook;
  private readonly table: TableLook;
  private readonly net: NetLook;
  private readonly background: BackgroundLook;
  private readonly demoBall = new DemoBall();

  /**
   * While this is null, and `trails` with it, the looks are worn without moving effects. Code that
   * uses either must allow for null.
   */
  private effects: LiveEffects | null = null; // until they have loaded
  private trails: BallTrails | null = null;
  private timeS = 0;
  private viewSide: Side = 0;
  private isLowCost = false;
  private isArcade = false;
  private isDemo = false;
  private hasTornado = false; // a tornado stroke is in flight
  private readonly tourPaddles: PerSide<TourPaddleSpec | null> = [null, null];
  private readonly opponentFx: PerSide<OpponentFx | null> = [null, null];
  private readonly opponentAuras: PerSide<number | null> = [null, null];

  constructor(private readonly targets: LooksTargets) {
    const { textures } = this;
    this.paddles = [new PaddleLook(targets, textures, 0), new PaddleLook(targets, textures, 1)];
    this.ball = new BallLook(targets, textures);
    this.table = new TableLook(targets, textures);
    this.net = new NetLook(targets, textures);
    this.background = new BackgroundLook(targets);
    afterFirstFrames(() => void this.loadEffects());
    if (new URLSearchParams(location.search).has('debug')) {
      const { background, ball, paddles } = this;
      const { rackets } = targets;
      Object.assign(window, { __brimLooks: makeLooksHandle(this, { background, ball, paddles, rackets }) });
    }
  }

  private async loadEffects(): Promise<void> {
    try {
      this.effects = (await import('./liveEffects')).liveEffects;
    } catch {
      return; // looks that hold still are good to play with
    }
    // The trails must exist before `refresh`, which tells them their look, the opponent's trail
    // and whether this is an arcade match. What was set while loading was stored, so nothing is
    // lost.
    this.trails = this.effects.trails(this.targets);
    this.refresh();
  }

  /**
   * Forced looks are given as local and opponent, and the wardrobe turns these into sides by its
   * view side. So this has to run after the wardrobe knows the side, and again whenever it
   * changes.
   */
  private force(): void {
    const forced = forcedLooks(location.search);
    if (forced) this.wardrobe.force(forced);
  }

  setViewSide(side: Side): void {
    this.viewSide = side;
    this.ball.setViewSide(side);
    this.background.setViewSide(side);
    this.wardrobe.setViewSide(side);
    this.force();
    this.refresh();
  }

  // Who wears what

  setLooks(side: Side, looks: Looks): void {
    this.wardrobe.wear(side, looks);
    this.refresh();
  }

  setOwnLooks(looks: Readonly<Partial<Pick<LookSet, 'table' | 'net' | 'background'>>>): void {
    this.wardrobe.setRoom(looks);
    this.refresh();
  }

  setRubber(side: Side, rubber: RubberKind): void {
    // The wardrobe says whether the rubber is another one, so setting the same rubber again costs
    // no refresh.
    if (this.wardrobe.setRubber(side, rubber)) this.refresh();
  }

  setTourPaddle(side: Side, spec: TourPaddleSpec | null): void {
    this.tourPaddles[side] = spec;
    this.refresh();
  }

  setOpponentFx(side: Side, fx: OpponentFx | null): void {
    this.opponentFx[side] = fx;
    this.refresh();
  }

  setOpponentAura(side: Side, colour: number | null): void {
    this.opponentAuras[side] = colour;
    this.refresh();
  }

  previewLook(id: string | null): void {
    // Null takes off everything that is tried on, whatever its type, while an id is added to what
    // is tried on already.
    if (id === null) this.wardrobe.takeOff();
    else this.wardrobe.tryOn(id);
    this.refresh();
  }

  previewLooks(ids: readonly string[]): void {
    this.wardrobe.tryOnAll(ids);
    this.refresh();
  }

  /** Any look but the built-in ones may have changed. */
  catalogChanged(): void {
    // The order matters: first the ids are resolved against the new catalogue, then the forced
    // looks go on top, then textures of changeable looks are let go. Only after that does
    // `refresh` ask for textures, or it could be handed ones painted from the old styles.
    this.wardrobe.resolve();
    this.force();
    this.textures.keep((owner) => isBuiltinLook(lookOfOwner(owner)));
    this.refresh();
  }

  private refresh(): void {
    const { ball, opponentAuras, opponentFx, paddles, tourPaddles, trails, viewSide, wardrobe } = this;
    // At low cost the paddles, table and background are told there are no effects, just as before
    // loading. The trails are not held back by this.
    const effects = this.isLowCost ? null : this.effects;
    const { room, shown } = wardrobe;
    for (const side of sides) {
      const face = paddleFace(shown[side].paddle, tourPaddles[side], wardrobe.rubber(side));
      paddles[side].wear(face, opponentAuras[side], effects);
      // Both players' balls are announced here, though only one is worn, because `update` changes
      // between them when the other player serves.
      ball.pictures(shown[side].ball);
    }
    // The ball keeps its id here, since `update` picks it by who serves. It is worn again so that
    // changed textures or styles reach it.
    ball.wear(ball.id);
    this.table.wear(room.table, effects);
    this.net.wear(room.net, this.isLowCost);
    this.background.effects = effects;
    this.background.wear(room.background);
    // The viewer's look sets the trail for the whole scene. The other side's worn trail is not
    // used; an opponent has a trail of their own only through `opponentFx`.
    trails?.setLook(resolveTrailStyle(shown[viewSide].trail));
    trails?.setOpponent(opponentFx[otherSide(viewSide)]?.trail ?? null);
    trails?.setArcade(this.isArcade);
    // Last, because it reads `paddle.owner` and `ball.id`, which are settled only once everything
    // has been put on.
    this.collect();
  }

  /**
   * Lets go of textures that no one needs. Kept are those on show, those worn beneath a look that
   * is tried on, so that taking it off needs no repainting, and those tried on lately, so that
   * going back and forth between a few looks stays quick. A new kind of look that takes textures
   * from `textures` must have its owner in this set.
   */
  private collect(): void {
    const { ball, paddles, wardrobe } = this;
    const { room, shown } = wardrobe;
    const owners = new Set<string | null>([
      ...wardrobe.triedLately,
      ...wardrobe.worn.flatMap(Object.values<string>),
      ...paddles.map((paddle) => paddle.owner),
      ...shown.map((looks) => looks.ball),
      ball.id,
      room.table,
      room.net,
    ]);
    this.textures.keep((owner) => owners.has(owner));
  }

  // The match and the view

  /** Arcade matches may have a bigger ball. */
  setArcade(on: boolean, ballDiameter: number): void {
    this.targets.ballSize = ballDiameter;
    this.isArcade = on;
    this.hasTornado = false;
    this.refresh();
  }

  setTornado(side: Side | null): void {
    // Outside arcade matches a tornado stroke leaves this false. `setArcade` clears it as well, so
    // none is carried into the next match.
    this.hasTornado = this.isArcade && side !== null;
  }

  setCityActive(on: boolean): void {
    this.background.setCityActive(on);
  }

  setFov(degrees: number): void {
    this.background.setFov(degrees);
  }

  setLowCost(on: boolean): void {
    if (on === this.isLowCost) return;
    this.isLowCost = on;
    this.ball.isStill = on;
    this.refresh();
  }

  // Each frame

  /** What is tried on is shown in flight. */
  demoFrame(frame: ArenaFrame): ArenaFrame {
    const { ball, demoBall, timeS, viewSide, wardrobe } = this;
    // The demo flies only while the arena has no ball of its own to show, so trying on a look
    // never disturbs a rally. A table or paddle that is tried on doesn't start it.
    this.isDemo = !frame.ballVisible && (wardrobe.isTryingOn('ball') || wardrobe.isTryingOn('trail'));
    if (!this.isDemo) return frame;
    return demoBall.fly(frame, timeS, viewSide, () => ball.contact('hit', null, 0.8));
  }

  update(frame: ArenaFrame, dtS: number, hitFxActive: boolean): void {
    const { ball, paddles, table, trails, viewSide } = this;
    countLooksFrame();
    this.timeS += dtS;
    const { timeS } = this;
    // The ball is the server's: if side 1 serves, both players see the ball of side 1. Between
    // rallies it is the viewer's own.
    const served = this.wardrobe.shown[frame.rally?.server ?? viewSide].ball;
    if (served !== ball.id) {
      ball.wear(served);
      this.collect();
    }
    this.drawTrail(frame, dtS);
    // The table or either paddle may put something see-through before the ball, and then it has to
    // be drawn among the see-through things.
    const isVeiled = table.isVeiled || paddles.some((paddle) => paddle.isVeiled);
    this.layerBall(hitFxActive || isVeiled || trails?.inSight === true);
    ball.update(frame, timeS);
    for (const paddle of paddles) paddle.update(timeS, dtS, viewSide);
    // The table gets null for a hidden ball and for the demo ball, so its shadow rim and effects
    // answer only to a ball in play.
    table.update(timeS, dtS, frame.ballVisible && !this.isDemo ? frame.ball : null, viewSide);
    this.net.update(timeS);
    this.background.update(dtS);
  }

  private drawTrail(frame: ArenaFrame, dtS: number): void {
    const { trails } = this;
    if (!trails) return;
    trails.viewSide = this.viewSide;
    trails.spinHints = this.spinHints;
    trails.trailMs = this.isDemo ? clientConfig.visuals.ballTrail.maxMs : this.trailMs; // the demo ball is slow
    trails.tornado = this.hasTornado;
    trails.update(frame, dtS);
  }

  /** Among see-through things the ball is drawn in its turn, over its trail. */
  private layerBall(among: boolean): void {
    const { ball } = this.targets;
    // three.js draws all opaque things before the transparent ones and sorts by `renderOrder` only
    // within each group. So the order of 8 puts the ball over its trail only if its material
    // counts as transparent too.
    ball.material.transparent = among;
    ball.renderOrder = among ? 8 : 0;
  }

  // What happens in play

  /** `strong`: a smash or a tornado stroke. */
  trailHit(pos: Readonly<Vec3>, vel: Readonly<Vec3>, speed: number, strong: boolean, side: Side): void {
    // The strength runs from 0 to 1: a speed of 7 gives 0.5, 14 and above give 1, and a strong
    // stroke gives 1 at any speed.
    this.ball.contact('hit', vel, strong ? 1 : Math.min(1, speed / 14));
    this.paddles[side].hit(pos, vel);
    this.trails?.hit(pos, vel, speed, strong, side);
  }

  trailBounce(pos: Readonly<Vec3>, outVy: number): void {
    // The upward speed after the bounce sets the strength: 1 gives 0.25, and 4 or more gives 1.
    this.ball.contact('bounce', null, Math.min(1, Math.abs(outVy) / 4));
    this.table.bounce(pos.x, pos.z);
    this.trails?.bounce(pos, outVy);
  }

  netTouch(x: number): void {
    this.net.touch(x);
  }

  // What the arena draws of the ball itself

  get ghostScale(): number {
    return this.ball.ghostScale;
  }

  get tableOverlay(): boolean {
    return this.table.isCovered;
  }

  ballSquash(): BallSquash | null {
    // The trail's squash goes first. The ball look's own is used when the trail has none or the
    // trails haven't loaded.
    return this.trails?.squash() ?? this.ball.squash();
  }

  ballScale(): number {
    return this.ball.pulse;
  }

  describe(): unknown {
    const { ball, opponentAuras, textures, tourPaddles, trails, wardrobe } = this;
    return {
      sides: wardrobe.shown,
      ...wardrobe.room,
      rubbers: sides.map((side) => wardrobe.rubber(side)),
      tourPaddles,
      opponentAura: opponentAuras,
      ball: ball.id,
      trail: trails?.source && { source: trails.source, alive: trails.alive(trails.source) },
      textures: textures.describe(),
    };
  }
}
