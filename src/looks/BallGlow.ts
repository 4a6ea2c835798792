import { AdditiveBlending, Color, Sprite, SpriteMaterial } from 'three';
import { clientConfig } from '#clientConfig';
import type { BallGlow as GlowStyle } from '#core/catalogue/lookTypes';
import { ballPulseScale } from '#paint/ballShading';
import { ballGlowTexture } from '#paint/lookSprites';
import type { LooksTargets } from '#view/sceneLooks';
import type { LookTextures } from './LookTextures';

const widestBreath = 1 + clientConfig.visuals.ball.surface.pulse.amount;
const filled = 0.8; // share of the picture's width that the light fills

/** The light around a ball. It may breathe, or swing to another colour and back. */
export class BallGlow {
  private readonly sprite = new Sprite(
    new SpriteMaterial({ transparent: true, blending: AdditiveBlending, depthWrite: false }),
  );
  private style: GlowStyle | null = null;
  private swing: 'breath' | Color | null = null;
  private readonly colour = new Color();

  constructor(
    private readonly targets: LooksTargets,
    private readonly textures: LookTextures,
  ) {
    this.sprite.renderOrder = 4;
    this.sprite.visible = false;
    targets.scene.add(this.sprite);
  }

  /** `swing`: 24-bit colour, or its breath. */
  wear(id: string, style: GlowStyle | null, swing: 'breath' | number | null): void {
    const { material } = this.sprite;
    this.style = style;
    this.swing = typeof swing === 'number' ? new Color(swing) : swing;
    const widest = swing === 'breath' ? widestBreath : 1; // even then it begins at the ball's rim
    const paint = (size: number) => ballGlowTexture(1 / (size * widest));
    material.map = style && this.textures.get(id, 'glow', () => paint(style.size));
    material.needsUpdate = true;
    if (style) this.colour.set(style.color);
  }

  /** `pulse` is the ball's size, `light` its brightness. */
  update(ballVisible: boolean, timeS: number, pulse: number, light: number): void {
    const { sprite, style, swing, colour, targets } = this;
    const { material } = sprite;
    sprite.visible = style !== null && ballVisible;
    if (!style || !ballVisible) return;
    let size = pulse;
    let opacity = style.opacity * light;
    material.color.copy(colour);
    if (swing === 'breath') {
      const breath = ballPulseScale(timeS);
      size *= breath;
      opacity *= breath;
    } else if (swing) {
      const wave = 0.5 + 0.5 * Math.sin(5.2 * timeS);
      size *= 0.88 + 0.24 * wave;
      opacity *= 0.75 + 0.25 * wave;
      material.color.lerp(swing, 0.5 + 0.5 * Math.sin(1.9 * timeS));
      material.rotation = timeS % (2 * Math.PI);
    }
    material.opacity = Math.min(1, opacity);
    sprite.position.copy(targets.ball.position);
    sprite.scale.setScalar((targets.ballSize * style.size * size) / filled);
  }
}
