import { AdditiveBlending, Sprite, SpriteMaterial } from 'three';
import type { Side } from '#core/physics/physicsConfig';
import { auraRingTexture } from '#paint/lookSprites';
import type { LooksTargets } from '#view/sceneLooks';

/** A burning ring around a paddle. */
export class PaddleAura {
  private readonly texture = auraRingTexture();
  private readonly sprite = new Sprite(
    new SpriteMaterial({
      map: this.texture,
      transparent: true,
      blending: AdditiveBlending,
      depthWrite: false,
    }),
  );

  constructor(
    private readonly targets: LooksTargets,
    private readonly side: Side,
    colour: number,
  ) {
    this.sprite.material.color.set(colour);
    targets.scene.add(this.sprite);
  }

  update(timeS: number, viewSide: Side): void {
    const { side, sprite, targets } = this;
    const { material } = sprite;
    const racket = targets.rackets[side];
    const flare = 0.5 + 0.25 * Math.sin(13 * timeS + side) + 0.25 * Math.sin(7.3 * timeS);
    sprite.position.copy(racket.position);
    sprite.scale.setScalar(targets.bladeSize * 1.3 * (1 + 0.04 * flare));
    sprite.renderOrder = side === viewSide ? 10.5 : 1; // the player's own paddle lies over everything
    material.opacity = 0.4 + 0.3 * flare;
    material.rotation = (side === 0 ? 0.8 : -0.8) * timeS;
    material.depthTest = racket.material.depthTest;
  }

  dispose(): void {
    this.sprite.removeFromParent();
    this.sprite.material.dispose();
    this.texture.dispose();
  }
}
