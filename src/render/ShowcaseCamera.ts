/**
 * Shows a look inside a rectangle of the page.
 *
 * The arena keeps drawing behind the store's screen. The camera glides to a view of the previewed thing, and its lens
 * shifts so that this thing fills the stage element: the canvas shows one window of a larger picture, in whose middle
 * the thing stands.
 */
import { type PerspectiveCamera, Vector3 } from 'three';
import type { LookType } from '#core/catalogue/lookTypes';
import { type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';

interface Preset {
  readonly from: Readonly<Vec3>; // seen from side 0
  readonly at: Readonly<Vec3>;
  readonly radius: number; // of what is to fill the stage, m
  readonly paddle?: Readonly<Vec3>; // where the player's goes; all others leave the picture
  readonly follows?: true; // the camera flies along with the ball, which takes the place of `at`
}

const top = basePhysicsConfig.table.height;
const fill = 0.8; // share of the stage's smaller side
const glideRate = 5; // 1/s
const followRate = 18; // 1/s
const resizeRate = 12; // 1/s
const outOfSight = vec(0, top + 8, 1.5);

/** All look toward the end of the hall, where it is furnished: it has no side walls. */
const presets: Readonly<Record<LookType | 'set' | 'setWithoutPaddle', Preset>> = {
  paddle: {
    from: vec(0.05, top + 0.36, 2.02),
    at: vec(0, top + 0.3, 1.45),
    radius: 0.17,
    paddle: vec(0, top + 0.32, 1.45),
  },
  ball: { from: vec(0.25, top + 0.35, 0.8), at: vec(0, top + 0.22, 0), radius: 0.075, follows: true },
  trail: { from: vec(0.75, top + 0.6, 0.75), at: vec(0, top + 0.22, 0), radius: 0.19, follows: true },
  table: { from: vec(0.9, top + 1.3, 2.7), at: vec(0.05, top - 0.1, 0.05), radius: 1.05 },
  net: { from: vec(0.62, top + 0.17, 0.72), at: vec(0.68, top + 0.07, 0), radius: 0.18 },
  background: { from: vec(0, top + 0.9, 4.1), at: vec(0, top + 1.2, -3), radius: 2.4 },
  /** Paddle, ball, net and table together. */
  set: {
    from: vec(0.75, top + 0.7, 2.6),
    at: vec(0.1, top + 0.1, 0.7),
    radius: 0.65,
    paddle: vec(0.42, top + 0.24, 1.45),
  },
  setWithoutPaddle: { from: vec(0.7, top + 0.55, 1.95), at: vec(0.06, top + 0.17, 0), radius: 0.58 },
};

const smooth = (share: number): number => share * share * (3 - 2 * share);

export class ShowcaseCamera {
  stage: Element | null = null;
  subject: keyof typeof presets = 'paddle';

  private blend = 0; // 0 the play's camera, 1 the preset
  private dtS = 0;
  private readonly calm = matchMedia('(prefers-reduced-motion: reduce)');
  private readonly follow = new Vector3(0, top + 0.22, 0);
  private readonly frame = { x: 0, y: 0, half: 1 }; // the stage as it is filled now, in CSS pixels
  private readonly from = new Vector3();
  private readonly at = new Vector3();
  private readonly look = new Vector3();

  /** Whether the preview shows, in part at least. */
  step(dtS: number): boolean {
    this.dtS = dtS;
    const target = this.stage ? 1 : 0;
    this.blend += (target - this.blend) * (this.calm.matches ? 1 : this.stepOf(glideRate));
    if (Math.abs(target - this.blend) < 0.001) this.blend = target;
    return this.blend > 0;
  }

  /** Where a side's paddle stands now, between its own place and the one in the preview. */
  paddleSpot(own: Readonly<Vec3>, side: Side, viewSide: Side, out: Vec3): void {
    const { paddle } = presets[this.subject];
    const spot = (side === viewSide && paddle) || outOfSight;
    const share = smooth(this.blend);
    const sign = side === 0 ? 1 : -1;
    out.x = own.x + (spot.x * sign - own.x) * share;
    out.y = own.y + (spot.y - own.y) * share;
    out.z = own.z + (spot.z * sign - own.z) * share;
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
    const { frame } = this;
    this.moveFrame(canvas);

    const focalNow = height / 2 / Math.tan((camera.fov * Math.PI) / 360);
    const focalWanted = (frame.half * distance * fill) / radius;
    const focal = focalNow + (focalWanted - focalNow) * share;
    const x = width / 2 + (frame.x - width / 2) * share;
    const y = height / 2 + (frame.y - height / 2) * share;
    const fullWidth = 2 * Math.max(x, width - x);
    const fullHeight = 2 * Math.max(y, height - y);
    camera.fov = (Math.atan(fullHeight / 2 / focal) * 360) / Math.PI;
    camera.setViewOffset(fullWidth, fullHeight, fullWidth / 2 - x, fullHeight / 2 - y, width, height);
  }

  /**
   * The stage gives way when a question opens below it: what stands there shrinks, and doesn't jump. When the stage is
   * gone, the picture glides back from where it was.
   */
  private moveFrame(canvas: HTMLCanvasElement): void {
    if (!this.stage) return;
    const { frame } = this;
    const page = canvas.getBoundingClientRect();
    const stage = this.stage.getBoundingClientRect();
    const half = Math.max(1, Math.min(stage.width, stage.height)) / 2;
    const step = this.blend < 1 || this.calm.matches ? 1 : this.stepOf(resizeRate);
    frame.x += (stage.left + stage.width / 2 - page.left - frame.x) * step;
    frame.y += (stage.top + stage.height / 2 - page.top - frame.y) * step;
    frame.half += (half - frame.half) * step;
  }

  /** The share of the way that a frame covers. A frame without time jumps there. */
  private stepOf(rate: number): number {
    return this.dtS > 0 ? 1 - Math.exp(-rate * this.dtS) : 1;
  }

  /** Moves the camera toward the preset; its distance there to what it looks at. */
  private glide(camera: PerspectiveCamera, share: number, sign: 1 | -1, ball: Readonly<Vec3> | null): number {
    const preset = presets[this.subject];
    const { from, at, look, follow } = this;
    from.set(preset.from.x * sign, preset.from.y, preset.from.z * sign);
    at.set(preset.at.x * sign, preset.at.y, preset.at.z * sign);
    if (preset.follows) {
      const step = this.stepOf(followRate);
      const { x, y, z } = ball ?? follow;
      follow.x += (x - follow.x) * step;
      follow.y += (y - follow.y) * step;
      follow.z += (z - follow.z) * step;
      from.sub(at).add(follow);
      at.copy(follow);
    }
    const distance = from.distanceTo(at);
    camera.getWorldDirection(look).multiplyScalar(distance).add(camera.position);
    camera.position.lerp(from, share);
    camera.lookAt(look.lerp(at, share));
    return distance;
  }
}
