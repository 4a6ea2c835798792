import { type Scene, Sprite, SpriteMaterial } from 'three';
import { clientConfig } from '#clientConfig';
import type { Vec3 } from '#core/maths/vec3';
import { spinArrowsIcon } from '#paint/arenaTextures';
import { SPIN_COLORS } from '#paint/lookStyles';
import type { SpinKind } from '#view/spinKinds';

const { durationMs, corkRate } = clientConfig.visuals.spinBurst;
const turnRate = 14; // rad/s

/** Arrows that turn around the ball after a stroke with spin, in the colour of its kind. */
export class SpinSwirl {
  readonly sprite: Sprite;
  private at = Number.NEGATIVE_INFINITY; // ms
  private rate = 0; // rad/s

  constructor(scene: Scene) {
    const material = new SpriteMaterial({
      map: spinArrowsIcon(),
      opacity: 0,
      depthTest: false,
      depthWrite: false,
    });
    this.sprite = new Sprite(material);
    this.sprite.renderOrder = 12;
    this.sprite.visible = false;
    scene.add(this.sprite);
  }

  start(kind: SpinKind, direction: number, amount: number, now: number): void {
    const { material, scale } = this.sprite;
    material.color.setHex(SPIN_COLORS[kind]);
    this.at = now;
    this.rate = (direction >= 0 ? -1 : 1) * turnRate * (kind === 'cork' ? corkRate : 1);
    scale.setScalar(0.09 + 0.07 * Math.min(1, amount / 400));
  }

  stop(): void {
    this.at = Number.NEGATIVE_INFINITY;
  }

  update(now: number, dtS: number, ball: Readonly<Vec3>, ballVisible: boolean): void {
    const { sprite } = this;
    const strength = Math.max(0, 1 - (now - this.at) / durationMs);
    sprite.visible = strength > 0 && ballVisible;
    if (!sprite.visible) return;
    sprite.material.opacity = 0.9 * strength;
    sprite.material.rotation += this.rate * dtS;
    sprite.position.set(ball.x, ball.y, ball.z);
  }
}
