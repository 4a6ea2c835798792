/**
 * The 3D arena: one renderer, one scene, one picture a frame.
 *
 * Metres, y up, the middle of the table above the origin; side 0 stands at +z. Work that could make a frame stutter
 * (another resolution, another table frame, a texture upload) waits for a quiet frame, one without a ball in play.
 */
import type { Object3D, Texture, WebGLRenderer } from 'three';
import { lookById } from '#core/catalogue/currentCatalogue';
import type { LookSet } from '#core/catalogue/lookTypes';
import type { RubberKind } from '#core/match/matchRules';
import { length, type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import type { CityScene, OpponentFx, TourPaddleSpec } from '#core/tour/tourTypes';
import { runTextureJobs, setTextureDetail, textureDetailForScreen } from '#paint/textureUpgrade';
import type { ArenaFrame, HitFxRequest } from '#view/arenaFrame';
import type {
  FrameStats,
  GraphicsDeviceInfo,
  GraphicsDiagnostics,
  GraphicsProfile,
  RenderScaleInfo,
} from '#view/graphicsDiagnostics';
import type { BounceKind, SpinKind } from '#view/spinKinds';
import { type ArenaMakers, ArenaScene } from './ArenaScene';
import type { CameraRig } from './CameraRig';
import { ContextWatch } from './ContextWatch';
import { installDebugHandles, type Staging } from './debugHandles';
import { makeRenderer } from './makeRenderer';
import { RenderResolution } from './RenderResolution';
import { RoomUpgrade } from './RoomUpgrade';
import { readGraphicsDevice } from './renderBudget';
import { drawablesIn, visibleDrawables, warmUpObjects } from './sceneWarmUp';

const stillBelow = 0.3; // m/s

function isQuiet({ rally, ballVel }: ArenaFrame): boolean {
  return !rally || (ballVel !== undefined && length(ballVel) < stillBelow);
}

export class Arena {
  readonly renderer: WebGLRenderer;
  readonly lowLatency: boolean;
  onContextLost: (() => void) | null = null;
  onContextRestored: (() => void) | null = null;

  private readonly stage: ArenaScene;
  private readonly resolution: RenderResolution;
  private readonly device: GraphicsDeviceInfo;
  private readonly context: ContextWatch;
  private readonly upgrade: RoomUpgrade;
  private readonly staging: Staging = { frame: null, view: null };
  private quiet = true;
  private pendingFrame: string | null = null; // id of the table frame to show next
  private plainTextures: boolean; // the looks are painted in less detail
  private unprepared: 'all' | 'looks' | null = 'all'; // of what only a match shows
  private drawCpuMs: number | null = null;

  private readonly upload = (texture: Texture): void => this.renderer.initTexture(texture);
  private readonly onVisibility = (): void => this.resolution.scaler.reset();

  /** Throws when the browser gives no 3D context. */
  constructor(
    private readonly canvas: HTMLCanvasElement,
    makers: ArenaMakers,
  ) {
    const query = new URLSearchParams(location.search);
    this.resolution = new RenderResolution(query);
    const { policy, texturePixelRatio } = this.resolution;
    this.lowLatency = policy.lowLatency;
    this.renderer = makeRenderer(canvas, policy);
    this.renderer.setPixelRatio(texturePixelRatio);
    this.device = readGraphicsDevice(this.renderer.getContext());
    this.context = new ContextWatch(canvas, {
      lost: () => this.onContextLost?.(),
      restored: () => {
        this.upgrade.restore();
        this.resolution.scaler.reset();
        this.onContextRestored?.();
      },
    });
    this.stage = new ArenaScene(canvas, this.renderer, makers);
    const { scene, rig, room, table, net } = this.stage;
    this.upgrade = new RoomUpgrade({
      ...room,
      netPosts: net.posts,
      tableTop: table.slab,
      tableFrame: table.frame,
      frames: table.frames,
      renderer: this.renderer,
      scene,
      camera: rig.view,
      table: basePhysicsConfig.table,
    });
    this.applyEconomy();
    this.plainTextures = this.upgrade.state === 'off';
    setTextureDetail(textureDetailForScreen(this.plainTextures, texturePixelRatio));
    document.addEventListener('visibilitychange', this.onVisibility);
    if (query.has('debug')) {
      const { renderer, stage, staging, upgrade } = this;
      installDebugHandles({ arena: this, renderer, stage, staging, upgrade, draw: () => this.draw() });
    }
    this.setViewSide(0);
  }

  /** For an arena that never gets to play because its context was lost at birth. */
  dispose(): void {
    document.removeEventListener('visibilitychange', this.onVisibility);
    this.context.dispose();
    this.renderer.dispose();
  }

  // The looks

  setLooks(side: Side, looks: Readonly<Partial<LookSet>>): void {
    this.stage.looks.setLooks(side, looks);
    this.unprepared ??= 'looks';
  }

  setOwnLooks(looks: Readonly<Partial<Pick<LookSet, 'table' | 'net' | 'background'>>>): void {
    this.stage.looks.setOwnLooks(looks);
  }

  setRubber(side: Side, rubber: RubberKind): void {
    this.stage.looks.setRubber(side, rubber);
  }

  setTourPaddle(side: Side, spec: TourPaddleSpec | null): void {
    this.stage.looks.setTourPaddle(side, spec);
  }

  setOpponentFx(side: Side, fx: OpponentFx | null): void {
    this.stage.looks.setOpponentFx(side, fx);
    this.stage.fx.setAccent(side, fx);
    this.unprepared ??= 'looks';
  }

  setOpponentAura(side: Side, colour: number | null): void {
    this.stage.looks.setOpponentAura(side, colour);
  }

  catalogChanged(): void {
    this.stage.looks.catalogChanged();
  }

  previewLook(id: string | null): void {
    this.stage.looks.previewLook(id);
    const look = id === null ? null : lookById(id);
    if (look) this.stage.showcase.subject = look.type; // else the camera glides back from where it is
  }

  previewLooks(ids: readonly string[]): void {
    this.stage.looks.previewLooks(ids);
    const types = ids.map((id) => lookById(id)?.type);
    this.stage.showcase.subject = types.includes('paddle') ? 'set' : 'setWithoutPaddle';
  }

  /** The page element that the previewed look fills; none for the plain view of the table. */
  setShowcaseStage(element: Element | null): void {
    this.stage.showcase.stage = element;
  }

  setTableFrame(id: string): void {
    this.pendingFrame = id;
    if (this.quiet) this.showPendingFrame();
  }

  private showPendingFrame(): void {
    if (this.pendingFrame === null) return;
    this.stage.table.frames.select(this.pendingFrame);
    this.pendingFrame = null;
  }

  async setCityScene(scene: CityScene | null, id: string | null): Promise<void> {
    await this.stage.showCity(scene, id);
    this.unprepared ??= 'looks';
  }

  preloadCityScene(file: string): Promise<void> {
    return this.stage.preloadCity(file);
  }

  // The view

  setViewSide(side: Side): void {
    this.stage.setViewSide(side);
  }

  resize(cssWidth: number, cssHeight: number): void {
    this.canvas.style.width = `${cssWidth}px`;
    this.canvas.style.height = `${cssHeight}px`;
    this.resolution.resize(this.renderer, cssWidth, cssHeight);
    this.stage.resize(cssWidth, cssHeight);
  }

  setResolution(mode: string): void {
    this.resolution.setMode(mode);
  }

  setWideFollow(on: boolean): void {
    this.stage.rig.wideFollow = on;
  }

  setZoom(zoom: number): void {
    this.stage.rig.setZoom(zoom);
  }

  get zoom(): number {
    return this.stage.rig.zoom;
  }

  /** Whether it spares a weak device: others should do the same. */
  get lowCost(): boolean {
    return this.upgrade.lowCost;
  }

  get cameraState(): CameraRig['state'] {
    return this.stage.rig.state;
  }

  /** Where a point of the scene shows on the canvas, in CSS pixels. */
  project(x: number, y: number, z: number): { x: number; y: number } {
    return this.stage.rig.project(x, y, z);
  }

  /** The point of a horizontal plane under a point of the view (−1 to 1, y up), whatever zoom and pull-back do. */
  pointerToPlane(ndcX: number, ndcY: number, planeY: number, out: Vec3 = vec()): Vec3 | null {
    return this.stage.rig.pointerToPlane(ndcX, ndcY, planeY, out);
  }

  // What happens in play

  setArcade(on: boolean, bigBall: boolean): void {
    this.stage.setArcade(on, bigBall);
    this.unprepared ??= 'looks';
  }

  /** The side whose power shot is in flight. */
  setTornado(side: Side | null): void {
    this.stage.looks.setTornado(side);
  }

  get spinHints(): boolean {
    return this.stage.events.spinHints;
  }

  setSpinHints(on: boolean): void {
    this.stage.events.setSpinHints(on);
  }

  setTrailLength(ms: number): void {
    this.stage.events.setTrailLength(ms);
  }

  setSmashCue(on: boolean): void {
    this.stage.events.smashCue.on = on;
  }

  get smashCueShown(): boolean {
    return this.stage.events.smashCue.shown;
  }

  rimTrail(rim: number): void {
    this.stage.events.rim(rim);
  }

  hitFx(request: Readonly<HitFxRequest>): void {
    this.stage.events.hit(request, request.side === this.stage.viewSide);
  }

  spinBurst(kind: SpinKind, direction: number, amount: number): void {
    this.stage.events.spinBurst(kind, direction, amount);
  }

  markBounce(
    x: number,
    z: number,
    outVy = 2,
    kind: BounceKind | null = null,
    outVel: Readonly<Vec3> | null = null,
  ): void {
    this.stage.events.bounce(x, z, outVy, kind, outVel, this.stage.drawnBallRadius);
  }

  netFx(pos: Readonly<Vec3>, vel: Readonly<Vec3> | null): void {
    this.stage.events.net(pos, vel);
  }

  floorFx(pos: Readonly<Vec3>): void {
    this.stage.fx.noteContact(pos);
  }

  pointFx(winner: Side): void {
    const { visible, position } = this.stage.ball.mesh;
    this.stage.fx.point(winner === this.stage.viewSide, visible ? position : null);
  }

  // The picture

  /** `dtS` 0 holds everything that moves by itself. */
  render(given: Readonly<ArenaFrame>, dtS: number): void {
    if (this.context.lost) return;
    const startedAt = performance.now();
    const { stage, staging, upgrade } = this;
    const frame = staging.frame ?? given;
    this.quiet = isQuiet(frame);
    this.resolution.frame(this.renderer, dtS * 1000, this.quiet, !upgrade.final);
    this.applyEconomy();
    stage.move(frame, dtS, staging.frame !== null, staging.view);
    this.draw();
    upgrade.frame(this.quiet, dtS);
    this.finishChanges();
    this.drawCpuMs = performance.now() - startedAt;
  }

  /** A staged frame may hide the ball in the picture only. */
  private draw(): void {
    const { scene, rig, ball } = this.stage;
    const { visible } = ball.mesh;
    if (this.staging.frame?.hideBall) ball.mesh.visible = false;
    this.renderer.render(scene, rig.view);
    ball.mesh.visible = visible;
  }

  /** What waits for a quiet frame. */
  private finishChanges(): void {
    if (this.quiet) this.showPendingFrame();
    if (this.quiet && this.unprepared === 'looks') void this.warmUpMatch();
    this.stage.table.frames.frame(this.quiet);
    if (this.upgrade.state === 'reverted' && !this.plainTextures) {
      this.plainTextures = true;
      setTextureDetail(textureDetailForScreen(true, this.resolution.texturePixelRatio));
    }
    runTextureJobs(this.quiet, this.upload);
  }

  private applyEconomy(): void {
    const { lowCost, state } = this.upgrade;
    this.stage.setEconomy(lowCost, lowCost || state === 'off');
  }

  // Figures and preparation

  get contextLost(): boolean {
    return this.context.lost;
  }

  /** The room won't change before the player's eyes any more. */
  get roomSettled(): boolean {
    return this.upgrade.settled;
  }

  renderScale(): RenderScaleInfo {
    return this.resolution.info(this.renderer, !this.upgrade.final);
  }

  graphicsProfile(): GraphicsProfile {
    return this.resolution.profile(this.upgrade);
  }

  frameStats(): FrameStats | null {
    return this.resolution.frameStats();
  }

  graphicsDiagnostics(): GraphicsDiagnostics {
    const { render, memory, programs } = this.renderer.info;
    return {
      device: this.device,
      room: this.upgrade,
      drawCpuMs: this.context.lost ? null : this.drawCpuMs,
      contextLost: this.context.lost,
      contextLosses: this.context.losses,
      textureLowCost: this.plainTextures,
      effectsReduced: this.upgrade.lowCost,
      scale: this.renderScale(),
      counters: {
        calls: render.calls,
        triangles: render.triangles,
        textures: memory.textures,
        geometries: memory.geometries,
        programs: programs?.length ?? 0,
      },
    };
  }

  /** Prepares what the menus show. */
  async warmUpMenu(budgetMs = 1500): Promise<void> {
    await this.prepare(visibleDrawables(this.stage.scene, this.stage.matchOnly), budgetMs);
  }

  /** Prepares what only a match shows, so that no first stroke stutters. Looks that change later are prepared in turn. */
  async warmUpMatch(budgetMs = 5000): Promise<void> {
    this.unprepared = null;
    await this.prepare(drawablesIn(this.stage.scene), budgetMs);
  }

  private async prepare(objects: readonly Object3D[], budgetMs: number): Promise<void> {
    const { renderer, context } = this;
    const { scene, rig } = this.stage;
    await warmUpObjects({ renderer, scene, camera: rig.view, isLost: () => context.lost }, objects, budgetMs);
  }
}
