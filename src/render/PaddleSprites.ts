/*
 * Draws the two paddles as camera-facing sprites whose place, size and rotation are worked out
 * anew in pose. It takes the hit kick from fx and the sway from that side's own PaddleMotion, and
 * adds both to the engine's pose. The kick, step and sway objects are scratch shared by both
 * sides, so their contents mean nothing after the call. placeShadow reads the position pose wrote,
 * so it belongs after pose in a frame.
 */
import { type Scene, Sprite, SpriteMaterial, type Texture } from 'three';
import { clientConfig } from '#clientConfig';
import { copyInto, type Vec3, vec } from '#core/maths/vec3';
import { type RacketPose, type Side, sideSign } from '#core/physics/physicsConfig';
import { PADDLE_CANVAS } from '#paint/lookStyles';
import { BlobShadow } from './BlobShadow';
import type { HitEffects } from './HitEffects';
import { PaddleMotion, type PaddleStep, type PaddleSway } from './paddleMotion';

const { visuals } = clientConfig;
const { paddleMotion } = visuals;

export const bladeDiameter = 0.16 * visuals.racketScale;
/**
 * Sized so that the painted blade, not the whole picture, is bladeDiameter wide: a canvas four
 * blade radii wide gives a sprite twice that diameter.
 */
const width = (bladeDiameter * PADDLE_CANVAS.width) / (2 * PADDLE_CANVAS.bladeRadius);
const height = (width * PADDLE_CANVAS.height) / PADDLE_CANVAS.width;

function paddleSprite(texture: Texture): Sprite {
  // Nearly transparent pixels are discarded, so the empty border writes no depth and hides nothing
  // behind it.
  const sprite = new Sprite(new SpriteMaterial({ map: texture, alphaTest: 0.02 }));
  sprite.center.set(0.5, PADDLE_CANVAS.bladeCenterV);
  return sprite;
}

/** Both paddles: painted pictures that face the camera, held by the middle of the blade, each with its shadow. */
export class PaddleSprites {
  readonly sprites: readonly [Sprite, Sprite];
  readonly bases: readonly [Vec3, Vec3] = [vec(), vec()]; // where the engine has them

  private readonly shadows: readonly [BlobShadow, BlobShadow];
  private readonly motions = [new PaddleMotion(), new PaddleMotion()] as const;
  private readonly kick = { rot: 0, dz: 0 };
  private readonly step: PaddleStep = { toOpponent: 1, viewSign: 1, gain: 1, kick: 0, tilts: true };
  private readonly sway: PaddleSway = { roll: 0, dy: 0, dz: 0, sx: 1, sy: 1 };

  constructor(
    scene: Scene,
    texture: Texture,
    shadow: Texture,
    private readonly fx: Pick<HitEffects, 'kick'>,
  ) {
    this.sprites = [paddleSprite(texture), paddleSprite(texture)];
    this.shadows = [
      new BlobShadow(scene, shadow, 0.2, paddleMotion.shadow),
      new BlobShadow(scene, shadow, 0.2, paddleMotion.shadow),
    ];
    scene.add(...this.sprites);
  }

  /** The player's own paddle lies over everything; the other one is part of the scene. */
  setViewSide(side: Side): void {
    for (const each of [0, 1] as const) {
      const own = each === side;
      this.sprites[each].material.depthTest = !own;
      // Order 9 falls between the two light layers of LightSpecks, 8.5 and 9.5.
      this.sprites[each].renderOrder = own ? 9 : 0;
      this.bases[each].x = 0;
    }
  }

  /**
   * `roll` and `pitch` come from the player's own control and replace what the springs would add.
   * `still` draws the paddle exactly at its pose.
   */
  pose(
    side: Side,
    pose: Readonly<RacketPose>,
    dtS: number,
    viewSide: Side,
    still: boolean,
    roll?: number,
    pitch?: number,
  ): void {
    const { kick, step, sway } = this;
    const viewSign = viewSide === 0 ? 1 : -1;
    copyInto(this.bases[side], pose.pos);
    this.fx.kick(side, kick);
    step.toOpponent = sideSign(side);
    step.viewSign = viewSign;
    step.gain = side === viewSide ? paddleMotion.local : paddleMotion.opponent;
    // The kick as a share of the configured one: dz of -0.01 m with a setting of 20 mm gives 0.5.
    step.kick = (Math.abs(kick.dz) * 1000) / visuals.fx.kick.mm;
    step.tilts = pitch === undefined;
    const motion = this.motions[side];
    if (still) motion.reset();
    // Runs even when still, with zero time, because sway may hold the other side's values.
    motion.step(pose.vel, step, still ? 0 : dtS, sway);

    const sprite = this.sprites[side];
    sprite.position.set(pose.pos.x, pose.pos.y + sway.dy, pose.pos.z + kick.dz + sway.dz);
    // A controlled pitch foreshortens the picture: at 60 degrees it is half as high.
    sprite.scale.set(width * sway.sx, height * sway.sy * (pitch === undefined ? 1 : Math.cos(pitch)), 1);
    // Mirrored with the view: at x 0.5 and a racketLean of 0.2, lean is 0.1 from side 0 and -0.1
    // from the other.
    const lean = viewSign * pose.pos.x * visuals.racketLean;
    const maxLean = visuals.racketLeanMax;
    sprite.material.rotation =
      kick.rot -
      Math.min(maxLean, Math.max(-maxLean, lean)) +
      (roll === undefined ? sway.roll : -viewSign * roll);
  }

  placeShadow(side: Side, tableShades: boolean): void {
    const { x, y, z } = this.sprites[side].position;
    this.shadows[side].place(x, y - 0.05, z, 0.3, tableShades);
  }
}
