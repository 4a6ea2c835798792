/** What the arena shows of each event in play: its own marks and cues, the light effects and those of the looks. */
import type { Camera, Object3D, Scene } from 'three';
import { clientConfig } from '#clientConfig';
import { type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import type { HitFxRequest } from '#view/arenaFrame';
import type { SceneLooksPort } from '#view/sceneLooks';
import type { BounceKind, SpinKind } from '#view/spinKinds';
import { BounceMarker } from './BounceMarker';
import type { HitEffects } from './HitEffects';
import type { RimTrail } from './RimTrail';
import { SmashCue } from './SmashCue';
import { SpinSwirl } from './SpinSwirl';

const { ballTrail, fx: fxConfig } = clientConfig.visuals;
/**
 * Stands in for the velocity of a hit that has none. All such hits share this one object, so
 * nobody may write to it.
 */
const unmoved = vec();

/**
 * Passes each event on to whoever shows it: the marks and cues made here, the light effects, and
 * the looks through their port. Events only start things; update and ringBall then move them on,
 * once for each picture, on either side of placing the camera.
 */
export class EventEffects {
  readonly smashCue: SmashCue;
  spinHints = true;
  private readonly marker: BounceMarker;
  private readonly swirl: SpinSwirl;

  constructor(
    scene: Scene,
    private readonly fx: HitEffects,
    private readonly looks: SceneLooksPort,
    private readonly trail: RimTrail,
  ) {
    this.smashCue = new SmashCue(scene);
    this.marker = new BounceMarker(scene);
    this.swirl = new SpinSwirl(scene);
  }

  get cues(): readonly Object3D[] {
    return [this.marker.mesh, this.swirl.sprite, this.smashCue.mesh];
  }

  /**
   * The flag is kept here and in the looks, so both must be set together. A swirl already under
   * way is stopped here, since spinBurst only holds back new ones.
   */
  setSpinHints(on: boolean): void {
    this.spinHints = on;
    this.looks.spinHints = on;
    if (!on) this.swirl.stop();
  }

  setTrailLength(ms: number): void {
    // Keeps the length between minMs and maxMs, whatever is asked for.
    this.looks.trailMs = Math.min(ballTrail.maxMs, Math.max(ballTrail.minMs, ms));
    this.trail.clear();
  }

  rim(share: number): void {
    // A share of exactly minRim counts. Switched-off effects keep a new trail from starting, while
    // update still runs the trail.
    if (share >= fxConfig.rimTrail.minRim && this.fx.enabled) this.trail.start(performance.now());
  }

  hit(request: Readonly<HitFxRequest>, local: boolean): void {
    // Without hints, the effects get a copy that has no spin; the request belongs to the caller
    // and stays as it is.
    this.fx.hit(this.spinHints ? request : { ...request, spin: null }, local);
    const { pos, vel, speed, smash, tornado, side } = request;
    // Both flags may be absent, so they are compared with true to give a plain boolean. A tornado
    // counts as a smash for the trail.
    this.looks.trailHit(pos, vel ?? unmoved, speed, smash === true || tornado === true, side);
  }

  spinBurst(kind: SpinKind, direction: number, amount: number): void {
    if (this.spinHints) this.swirl.start(kind, direction, amount, performance.now());
  }

  bounce(
    x: number,
    z: number,
    outVy: number,
    kind: BounceKind | null,
    outVel: Readonly<Vec3> | null,
    ballRadius: number,
  ): void {
    this.marker.mark(x, z, performance.now());
    this.fx.bounce(x, z, outVy, kind, outVel);
    // The ball's centre at the moment of contact, one radius above the table top.
    this.looks.trailBounce({ x, y: basePhysicsConfig.table.height + ballRadius, z }, outVy);
  }

  net(pos: Readonly<Vec3>, vel: Readonly<Vec3> | null): void {
    this.fx.net(pos, vel);
    this.looks.netTouch(pos.x);
  }

  /** Before the camera is placed. */
  update(dtS: number, ball: Readonly<Vec3>, ballVisible: boolean): void {
    // One reading of the clock for all three, so they agree on the moment.
    const now = performance.now();
    this.trail.update(now, ball, ballVisible, this.looks.ghostScale);
    this.marker.update(now, this.fx.enabled);
    this.swirl.update(now, dtS, ball, ballVisible);
  }

  /** After the camera is placed: the cue turns to it. */
  ringBall(ball: Readonly<Vec3>, ballVisible: boolean, camera: Camera): void {
    this.smashCue.update(performance.now(), ball, ballVisible, camera);
  }
}
