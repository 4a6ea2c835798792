/**
 * Shows a look inside a rectangle of the page.
 *
 * The arena keeps drawing behind the store's screen. The camera glides to a view of the previewed thing, and its lens
 * shifts so that this thing fills the stage element: the canvas shows one window of a larger picture, in whose middle
 * the thing stands.
 */
import { type PerspectiveCamera, Vector3 } from 'three';
import type { LookType } from '#core/catalogue/lookTypes';
import { copyInto, type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig } from '#core/physics/physicsConfig';

interface Preset {
  readonly from: Readonly<Vec3>; // seen from side 0
  readonly at: Readonly<Vec3>;
  readonly radius: number; // of what is to fill the stage, m
  readonly paddle?: Readonly<Vec3>; // where the player's paddle goes
  readonly rail?: number; // the camera keeps this far behind the ball, along z
}

const top = basePhysicsConfig.table.height;
const fill = 0.8; // share of the stage's smaller side
const glideRate = 5; // 1/s
const followRate = 18; // 1/s

const presets: Readonly<Record<LookType, Preset>> = {
  paddle: {
    from: vec(0.05, top + 0.36, 2.02),
    at: vec(0, top + 0.3, 1.45),
    radius: 0.2,
    paddle: vec(0, top + 0.32, 1.45),
  },
  ball: { from: vec(0.75, top + 0.55, 1.2), at: vec(0, top + 0.22, 0.6), radius: 0.24, rail: 0.3 },
  trail: { from: vec(1.25, top + 0.55, 1.9), at: vec(0, top + 0.22, 0), radius: 1.15 },
  table: { from: vec(0, top + 2.3, 2.6), at: vec(0, top, -0.1), radius: 1.45 },
  net: { from: vec(0.5, top + 0.22, 0.8), at: vec(0, top + 0.08, 0), radius: 1 },
  background: { from: vec(0, top + 0.9, 3.4), at: vec(0, top + 0.9, -3), radius: 2.4 },
};

const smooth = (share: number): number => share * share * (3 - 2 * share);

export class ShowcaseCamera {
  stage: Element | null = null;
  subject: LookType = 'paddle';

  private blend = 0; // 0 the play's camera, 1 the preset
  private dtS = 0;
  private readonly calm = matchMedia('(prefers-reduced-motion: reduce)');
  private readonly follow = new Vector3(0, top + 0.22, 0);
  private readonly from = new Vector3();
  private readonly at = new Vector3();
  private readonly look = new Vector3();

  /** Whether the preview shows, in part at least. */
  step(dtS: number): boolean {
    this.dtS = dtS;
    if (this.stage && !this.stage.isConnected) this.stage = null;
    const target = this.stage ? 1 : 0;
    if (this.calm.matches || dtS <= 0) this.blend = target;
    else this.blend += (target - this.blend) * (1 - Math.exp(-glideRate * dtS));
    if (Math.abs(target - this.blend) < 0.001) this.blend = target;
    return this.blend > 0;
  }

  /** Where the player's paddle stands now, between its own place and the one on show. */
  paddleSpot(own: Readonly<Vec3>, sign: 1 | -1, out: Vec3): void {
    const { paddle } = presets[this.subject];
    copyInto(out, own);
    if (!paddle) return;
    const share = smooth(this.blend);
    out.x += (paddle.x * sign - own.x) * share;
    out.y += (paddle.y - own.y) * share;
    out.z += (paddle.z * sign - own.z) * share;
  }

  /** After the play's camera has been placed. Sizes are CSS pixels. */
  apply(
    camera: PerspectiveCamera,
    canvas: HTMLCanvasElement,
    width: number,
    height: number,
    sign: 1 | -1,
    ball: Readonly<Vec3> | null,
  ): void {
    if (this.blend === 0) {
      if (!camera.view?.enabled) return;
      camera.clearViewOffset();
      camera.aspect = width / height;
      camera.updateProjectionMatrix();
      return;
    }
    const share = smooth(this.blend);
    const distance = this.glide(camera, share, sign, ball);
    const { radius } = presets[this.subject];
    const stage = this.stage?.getBoundingClientRect();
    const page = canvas.getBoundingClientRect();
    const stageWidth = Math.max(1, stage ? stage.width : width);
    const stageHeight = Math.max(1, stage ? stage.height : height);
    const stageX = stage ? stage.left + stage.width / 2 - page.left : width / 2;
    const stageY = stage ? stage.top + stage.height / 2 - page.top : height / 2;

    const focalNow = height / 2 / Math.tan((camera.fov * Math.PI) / 360);
    const focalWanted = (Math.min(stageWidth / 2, stageHeight / 2) * distance * fill) / radius;
    const focal = focalNow + (focalWanted - focalNow) * share;
    const x = width / 2 + (stageX - width / 2) * share;
    const y = height / 2 + (stageY - height / 2) * share;
    const fullWidth = 2 * Math.max(x, width - x);
    const fullHeight = 2 * Math.max(y, height - y);
    camera.fov = (Math.atan(fullHeight / 2 / focal) * 360) / Math.PI;
    camera.setViewOffset(fullWidth, fullHeight, fullWidth / 2 - x, fullHeight / 2 - y, width, height);
  }

  /** Moves the camera toward the preset; its distance there to what it looks at. */
  private glide(camera: PerspectiveCamera, share: number, sign: 1 | -1, ball: Readonly<Vec3> | null): number {
    const preset = presets[this.subject];
    const { from, at, look, follow } = this;
    from.set(preset.from.x * sign, preset.from.y, preset.from.z * sign);
    at.set(preset.at.x * sign, preset.at.y, preset.at.z * sign);
    if (preset.rail !== undefined && ball) {
      const step = this.dtS > 0 ? 1 - Math.exp(-followRate * this.dtS) : 1;
      follow.x += (ball.x - follow.x) * step;
      follow.y += (ball.y - follow.y) * step;
      follow.z += (ball.z - follow.z) * step;
      at.copy(follow);
      from.z = follow.z + preset.rail * sign;
    }
    const distance = from.distanceTo(at);
    camera.getWorldDirection(look).multiplyScalar(distance).add(camera.position);
    camera.position.lerp(from, share);
    camera.lookAt(look.lerp(at, share));
    return distance;
  }
}
