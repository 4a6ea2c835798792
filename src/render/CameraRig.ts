/**
 * Two cameras, one picture.
 *
 * The view camera stands behind the player's end and follows the play: it sways after paddle and ball, pulls back when
 * the player steps back, looks up at high balls, zooms and shakes. The pick camera does none of that but sway, because
 * a paddle must never drift under a finger that holds still.
 */
import { PerspectiveCamera, Raycaster, Vector2, Vector3 } from 'three';
import { clientConfig } from '#clientConfig';
import { clamp } from '#core/maths/detMath';
import { setVec, type Vec3 } from '#core/maths/vec3';
import { fovForAspect } from '#view/fieldOfView';
import { clampZoom, smoothZoom, zoomDolly, zoomFov } from '#view/zoom';

const cfg = clientConfig.camera;

/** Where the sway heads: after the paddle, and part of the way to the ball. */
export function swayTarget(paddleX: number, ballX: number | null, between: boolean): number {
  if (between) return 0;
  const x = ballX === null ? paddleX : paddleX + (ballX - paddleX) * cfg.followBall;
  return clamp(x, -cfg.swayLimit, cfg.swayLimit);
}

/** How far the camera draws back from a player who stands this far from the net. */
export function pullBackTarget(depth: number, wideFollow: boolean): number {
  const pull = Math.max(0, depth - cfg.pullBackFrom) * cfg.pullBack;
  const roaming = wideFollow ? Math.max(0, depth - cfg.roamPullFrom) * cfg.roamPullBack : 0;
  return pull + roaming;
}

function wideFollowTarget(paddleX: number): number {
  return Math.sign(paddleX) * Math.max(0, Math.abs(paddleX) - cfg.wideFollowFrom) * cfg.wideFollow;
}

/** The share of the way to a target that a frame covers. A frame without time jumps there. */
function easing(rate: number, dtS: number): number {
  return dtS > 0 ? 1 - Math.exp(-rate * dtS) : 1;
}

export interface ViewPoint {
  from: Readonly<Vec3>;
  at: Readonly<Vec3>;
}

export class CameraRig {
  readonly view = new PerspectiveCamera(cfg.fov, 1, 0.05, 60);
  readonly pick = new PerspectiveCamera(cfg.fov, 1, 0.05, 60);
  baseFov: number = cfg.fov; // before the zoom
  between = true; // no ball in play
  wideFollow = false;
  cssWidth = 1;
  cssHeight = 1;
  zoom: number = cfg.zoom.default; // as drawn

  private zoomTarget: number = cfg.zoom.default;
  private sway = 0;
  private pull = 0;
  private lookUp = 0;
  private wide = 0;

  private readonly pointer = new Vector2();
  private readonly ray = new Raycaster();
  private readonly point = new Vector3();

  setZoom(zoom: number): void {
    this.zoomTarget = clampZoom(zoom);
  }

  resize(cssWidth: number, cssHeight: number): void {
    this.cssWidth = cssWidth;
    this.cssHeight = cssHeight;
    const aspect = cssWidth / cssHeight;
    this.baseFov = fovForAspect(aspect);
    setLens(this.view, zoomFov(this.baseFov, this.zoom), aspect);
    setLens(this.pick, this.baseFov, aspect);
  }

  /** `sign`: +1 with the camera at +z. Without time, every movement ends at once. */
  place(dtS: number, sign: 1 | -1, paddle: Readonly<Vec3>, ball: Readonly<Vec3> | null): void {
    const swayStep =
      (swayTarget(paddle.x, ball ? ball.x : null, this.between) - this.sway) * easing(cfg.swaySmoothing, dtS);
    const maxSwayStep = dtS > 0 ? cfg.swayMaxSpeed * dtS : Number.POSITIVE_INFINITY;
    this.sway += clamp(swayStep, -maxSwayStep, maxSwayStep);
    this.pull +=
      (pullBackTarget(paddle.z * sign, this.wideFollow) - this.pull) * easing(cfg.pullBackSmoothing, dtS);
    const above = ball ? (ball.y - cfg.highFrom) * cfg.highLook : 0;
    this.lookUp += (clamp(above, 0, cfg.highMax) - this.lookUp) * easing(cfg.highSmoothing, dtS);
    const wide = this.wideFollow ? wideFollowTarget(paddle.x) : 0;
    this.wide += (wide - this.wide) * easing(cfg.wideFollowSmoothing, dtS);
    this.zoom = smoothZoom(this.zoom, this.zoomTarget, dtS);
    this.aim(sign);
  }

  private aim(sign: 1 | -1): void {
    const { view, pick, pull, wide } = this;
    const x = this.sway * cfg.swayX;
    const lookX = x * cfg.lookFollow;
    const lookZ = sign * cfg.lookAtZ;

    pick.position.set(x, cfg.height, sign * cfg.distance);
    pick.lookAt(lookX, cfg.lookAtY, lookZ);
    pick.updateMatrixWorld();

    const height = cfg.height + pull * 0.45;
    const z = sign * (cfg.distance + pull);
    const dolly = 1 + zoomDolly(this.zoom);
    view.position.set(
      lookX + wide + (x - lookX) * dolly,
      cfg.lookAtY + (height - cfg.lookAtY) * dolly,
      lookZ + (z - lookZ) * dolly,
    );
    view.lookAt(lookX + wide, cfg.lookAtY + this.lookUp, lookZ);
    const fov = zoomFov(this.baseFov, this.zoom);
    if (fov !== view.fov) {
      view.fov = fov;
      view.updateProjectionMatrix();
    }
  }

  shake(pitch: number, roll: number): void {
    this.view.rotateX(pitch);
    this.view.rotateZ(roll);
  }

  lookFrom({ from, at }: ViewPoint): void {
    this.view.position.set(from.x, from.y, from.z);
    this.view.lookAt(at.x, at.y, at.z);
  }

  /** Where a point shows on the canvas, in CSS pixels. */
  project(x: number, y: number, z: number): { x: number; y: number } {
    this.view.updateMatrixWorld();
    const { x: ndcX, y: ndcY } = this.point.set(x, y, z).project(this.view);
    return { x: ((ndcX + 1) / 2) * this.cssWidth, y: ((1 - ndcY) / 2) * this.cssHeight };
  }

  pointerToPlane(ndcX: number, ndcY: number, planeY: number, out: Vec3): Vec3 | null {
    this.ray.setFromCamera(this.pointer.set(ndcX, ndcY), this.pick);
    const { origin, direction } = this.ray.ray;
    const distance = (planeY - origin.y) / direction.y;
    if (!(distance >= 0 && distance < Number.POSITIVE_INFINITY)) return null;
    setVec(out, origin.x + direction.x * distance, planeY, origin.z + direction.z * distance);
    return out;
  }

  get state(): { sway: number; pull: number; lookUp: number; zoom: number } {
    const { sway, pull, lookUp, zoom } = this;
    return { sway, pull, lookUp, zoom };
  }
}

function setLens(camera: PerspectiveCamera, fov: number, aspect: number): void {
  camera.fov = fov;
  camera.aspect = aspect;
  camera.updateProjectionMatrix();
}
