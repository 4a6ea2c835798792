import type { Vec3 } from '#core/maths/vec3';
import type { Side } from '#core/physics/physicsConfig';
import type { LooksTargets } from '#view/sceneLooks';
import type { LookTextures } from './LookTextures';
import type { LiveEffects } from './liveEffects';
import { PaddleAura } from './PaddleAura';
import type { PaddleFace } from './paddleFaces';
import { paddlePictureFx } from './pictureFx/pictureFxSpecs';
import { Renewed } from './Renewed';

/** One player's paddle. */
export class PaddleLook {
  owner: string | null = null; // of the texture; null for the arena's own

  private readonly aura = new Renewed<PaddleAura>();
  private readonly fx = new Renewed<ReturnType<LiveEffects['paddle']>>();

  constructor(
    private readonly targets: LooksTargets,
    private readonly textures: LookTextures,
    private readonly side: Side,
  ) {}

  /** Something see-through lies about it. */
  get isVeiled(): boolean {
    return this.aura.current !== null || this.fx.current !== null;
  }

  /** A face of null is the arena's own; an opponent's aura takes the place of the look's. */
  wear(face: PaddleFace | null, opponentAura: number | null, effects: LiveEffects | null): void {
    const { side, targets, textures } = this;
    targets.rackets[side].material.map = face
      ? textures.get(face.owner, 'paddle', face.paint)
      : targets.classic.rackets[side];
    this.owner = face?.owner ?? null;
    this.aura.from(opponentAura ?? face?.aura ?? null, (colour) => new PaddleAura(targets, side, colour));
    const fx = effects && face?.look ? paddlePictureFx(face.look) : null;
    this.fx.from(fx, (spec) => effects?.paddle(spec, targets, side) ?? null);
  }

  hit(at: Readonly<Vec3>, vel: Readonly<Vec3>): void {
    this.fx.current?.hit(at, vel);
  }

  update(timeS: number, dtS: number, viewSide: Side): void {
    this.aura.current?.update(timeS, viewSide);
    this.fx.current?.update(timeS, dtS);
  }
}
