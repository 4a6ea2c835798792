/** All that stands in the arena, and how a frame moves it. */
import { Fog, type Object3D, Scene, type WebGLRenderer } from 'three';
import { clientConfig } from '#clientConfig';
import { arcadeTuning } from '#core/match/matchRules';
import { type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig, type RacketPose, type Side } from '#core/physics/physicsConfig';
import type { CityScene } from '#core/tour/tourTypes';
import { ballFaceTexture, classicBackdrop, shadowBlobTexture } from '#paint/arenaTextures';
import { makeBallTexture } from '#paint/ballPictures';
import { builtInBallStyles } from '#paint/builtInStyles';
import { classicPaddleTexture } from '#paint/paddlePainter';
import type { ArenaFrame } from '#view/arenaFrame';
import { classicFog } from '#view/cityScenery';
import type { LooksMaker, SceneLooksPort } from '#view/sceneLooks';
import { BallMesh, drawnBallRadius as ballRadius } from './BallMesh';
import { BlobShadow } from './BlobShadow';
import { CameraRig, type ViewPoint } from './CameraRig';
import { CityHost, type CityLoader } from './CityHost';
import { buildClassicTable, type ClassicTable } from './classicTable';
import { EventEffects } from './eventEffects';
import { HitEffects } from './HitEffects';
import { bladeDiameter, PaddleSprites } from './PaddleSprites';
import { buildPlainRoom, type PlainRoom } from './plainRoom';
import { RimTrail } from './RimTrail';
import { ShowcaseCamera } from './ShowcaseCamera';
import { squashBall } from './squashBall';
import { buildNet, type TableNet } from './tableNet';
import { isTableTopLit, syncTableTopLook, updateTableTopShadows } from './tableTopMaterial';

export interface ArenaMakers {
  looks: LooksMaker;
  city?: CityLoader; // none: the plain room everywhere
  cityScene?: (id: string) => Promise<CityScene | null>; // of the tour's cities, for `__brimTour`
}

const { visuals } = clientConfig;
const bigBallScale = arcadeTuning.bigBall.radius / basePhysicsConfig.ball.radius;

export class ArenaScene {
  readonly scene = new Scene();
  readonly rig = new CameraRig();
  readonly showcase = new ShowcaseCamera();
  readonly fx: HitEffects;
  readonly room: PlainRoom;
  readonly table: ClassicTable;
  readonly net: TableNet;
  readonly ball: BallMesh;
  readonly events: EventEffects;
  readonly looks: SceneLooksPort;
  readonly matchOnly: readonly Object3D[]; // what the menus never show
  readonly city: CityHost;
  readonly cityScene: (id: string) => Promise<CityScene | null>;
  viewSide: Side = 0;

  private readonly ballShadow: BlobShadow;
  private readonly paddles: PaddleSprites;
  private ballScale = 1;
  private cheapLooks = false;

  // Scratch of the frame.
  private readonly shownPose: RacketPose = { pos: vec(), vel: vec(), normal: vec(0, 0, 1) };
  private readonly shake = { pitch: 0, roll: 0 };
  private readonly casters: {
    viewSign: number;
    ball: Readonly<Vec3> | null;
    paddles: [Readonly<Vec3> | null, Readonly<Vec3> | null];
  } = { viewSign: 1, ball: null, paddles: [null, null] };

  constructor(
    private readonly canvas: HTMLCanvasElement,
    renderer: WebGLRenderer,
    makers: ArenaMakers,
  ) {
    const { scene } = this;
    const camera = this.rig.view;
    const backdrop = classicBackdrop();
    scene.background = backdrop;
    scene.fog = new Fog(classicFog, 7, 22);
    this.fx = new HitEffects(scene, renderer, camera);
    this.room = buildPlainRoom(scene);
    this.table = buildClassicTable(scene, renderer, camera);
    this.net = buildNet(scene, this.fx.netUniform);

    const ballTexture = makeBallTexture(builtInBallStyles['ball-classic']);
    this.ball = new BallMesh(ballTexture);
    scene.add(this.ball.mesh);
    const blob = shadowBlobTexture();
    this.ballShadow = new BlobShadow(scene, blob, 0.06);
    const paddleTexture = classicPaddleTexture(visuals.rubberColor, visuals.handleColor);
    this.paddles = new PaddleSprites(scene, paddleTexture, blob, this.fx);
    const ghostTexture = ballFaceTexture(visuals.ballColor);
    const trail = new RimTrail(scene, ghostTexture);

    const { floor, walls, underShadow } = this.room;
    const { cords, tape, posts, texture: netTexture } = this.net;
    const { topMaterial, apronMaterial, texture: tableTexture } = this.table;
    this.looks = makers.looks({
      scene,
      camera,
      renderer,
      ball: this.ball.mesh,
      ballLook: (shading, rotate) => this.ball.setLook(shading, rotate),
      ballAxis: (axis) => this.ball.setTurnAxis(axis),
      ballSize: 2 * ballRadius,
      rackets: this.paddles.sprites,
      bladeSize: bladeDiameter,
      trailGhosts: trail.ghosts,
      tableTop: topMaterial,
      apron: apronMaterial,
      netCords: cords.material,
      netTape: tape.material,
      netPosts: posts,
      floor,
      walls,
      classic: {
        ball: ballTexture,
        ghost: ghostTexture,
        rackets: [paddleTexture, paddleTexture],
        table: tableTexture,
        apron: apronMaterial.color.getHex(),
        backdrop,
        net: netTexture,
      },
    });
    this.events = new EventEffects(scene, this.fx, this.looks, trail);
    this.city = new CityHost(makers.city ?? null, { scene, floor, walls, underShadow });
    this.cityScene = makers.cityScene ?? (() => Promise.resolve(null));
    this.matchOnly = [
      this.ball.mesh,
      this.ballShadow.mesh,
      ...trail.ghosts,
      ...this.events.cues,
      this.fx.warmObject,
    ];
  }

  setViewSide(side: Side): void {
    this.viewSide = side;
    this.rig.between = true;
    this.paddles.setViewSide(side);
    this.city.scenery?.setViewSide(side);
    this.looks.setViewSide(side);
    this.placeCamera(0);
  }

  resize(cssWidth: number, cssHeight: number): void {
    this.rig.resize(cssWidth, cssHeight);
    this.city.scenery?.setFov(this.rig.baseFov);
    this.looks.setFov(this.rig.baseFov);
  }

  /** For devices that don't cope: fewer effects in play, cheaper looks. */
  setEconomy(fewEffects: boolean, cheapLooks: boolean): void {
    this.cheapLooks = cheapLooks;
    this.fx.setGate(fewEffects);
    this.looks.setLowCost(cheapLooks);
  }

  setArcade(on: boolean, bigBall: boolean): void {
    this.ballScale = on && bigBall ? bigBallScale : 1;
    this.ball.mesh.scale.setScalar(this.ballScale);
    this.looks.setArcade(on, 2 * this.drawnBallRadius);
  }

  get drawnBallRadius(): number {
    return ballRadius * this.ballScale;
  }

  async showCity(scene: CityScene | null, id: string | null): Promise<void> {
    await this.city.show(scene, (scenery) => {
      if (scene) this.looks.setCityActive(true);
      scenery.set(scene, id, this.cheapLooks, this.viewSide);
      scenery.setFov(this.rig.baseFov);
      if (!scene) this.looks.setCityActive(false);
    });
  }

  async preloadCity(file: string): Promise<void> {
    await this.city.preload(file);
  }

  /** `still`: the paddles stand exactly at their poses. `view` takes the place of the player's view. */
  move(given: Readonly<ArenaFrame>, dtS: number, still: boolean, view: ViewPoint | null): void {
    const { events, fx, looks, rig } = this;
    const { mesh } = this.ball;
    this.endLostPreview();
    const frame = looks.demoFrame(given);
    const tableShades = isTableTopLit(this.table.topMaterial) && !looks.tableOverlay;
    rig.between = given.between === true;
    fx.update(dtS);
    this.placeBall(frame, tableShades);
    this.placePaddles(frame, dtS, still, tableShades);
    this.city.frame(given.between ?? !given.rally);
    looks.update(frame, dtS, fx.active);
    this.room.furnishing.update();
    events.update(dtS, mesh.position, frame.ballVisible);
    this.placeCamera(dtS);
    events.ringBall(mesh.position, frame.ballVisible, rig.view);
    if (view) rig.lookFrom(view);
    this.turnBall(frame, dtS);
    this.shadeTable(tableShades);
  }

  /** Another screen may take the place of the Store at any time. */
  private endLostPreview(): void {
    const { showcase, looks } = this;
    if (!showcase.stage || showcase.stage.isConnected) return;
    showcase.stage = null;
    looks.previewLook(null);
  }

  private placeBall({ ball, ballVisible }: ArenaFrame, tableShades: boolean): void {
    const { mesh } = this.ball;
    mesh.visible = ballVisible;
    mesh.position.set(ball.x, ball.y, ball.z);
    this.ballShadow.mesh.visible = ballVisible;
    if (ballVisible) this.ballShadow.place(ball.x, ball.y, ball.z, 0.85, tableShades, this.ballScale);
  }

  private placePaddles(frame: ArenaFrame, dtS: number, still: boolean, tableShades: boolean): void {
    const { paddles, viewSide, showcase, shownPose } = this;
    const isShowing = showcase.step(dtS);
    for (const side of [0, 1] as const) {
      let pose = frame.rackets[side];
      if (isShowing) {
        showcase.paddleSpot(pose.pos, side, viewSide, shownPose.pos);
        pose = shownPose;
      }
      if (side === viewSide)
        paddles.pose(side, pose, dtS, viewSide, still, frame.localRoll, frame.localPitch);
      else paddles.pose(side, pose, dtS, viewSide, still);
      paddles.placeShadow(side, tableShades);
    }
  }

  private get viewSign(): 1 | -1 {
    return this.viewSide === 0 ? 1 : -1;
  }

  private placeCamera(dtS: number): void {
    const { rig, shake, viewSign } = this;
    const { mesh } = this.ball;
    const ball = mesh.visible ? mesh.position : null;
    rig.place(dtS, viewSign, this.paddles.bases[this.viewSide], ball);
    this.showcase.apply(rig.view, this.canvas, rig.cssWidth, rig.cssHeight, viewSign, ball);
    this.fx.shake(shake);
    if (shake.pitch !== 0 || shake.roll !== 0) rig.shake(shake.pitch, shake.roll);
  }

  private turnBall({ ballVisible, ballVel, ballSpin }: ArenaFrame, dtS: number): void {
    const { mesh } = this.ball;
    mesh.matrixAutoUpdate = true;
    this.ball.update(ballVisible, ballVel ?? null, ballSpin ?? null, dtS, this.rig.view.position);
    if (ballVisible) squashBall(mesh, this.looks.ballSquash(), this.looks.ballScale());
  }

  private shadeTable(tableShades: boolean): void {
    const { casters, paddles } = this;
    const { topMaterial } = this.table;
    const { mesh } = this.ball;
    syncTableTopLook(topMaterial);
    casters.viewSign = this.rig.view.position.z;
    casters.ball = tableShades && mesh.visible ? mesh.position : null;
    casters.paddles[0] = tableShades ? paddles.sprites[0].position : null;
    casters.paddles[1] = tableShades ? paddles.sprites[1].position : null;
    updateTableTopShadows(topMaterial, casters);
  }
}
