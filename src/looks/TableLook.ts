/*
 * Dresses the table for a look id. `wear` sets the texture of the top and the colour of the apron,
 * then decides on three extras: an aurora overlay, a rim of light round the ball's shadow, and
 * picture effects. Each extra sits in a `Renewed`, so wearing the same look again leaves it
 * running, and a look without it disposes of it. `update` and `bounce` pass the play on to
 * whichever extras are there.
 */
import type { Vec3 } from '#core/maths/vec3';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import { builtInTableStyles } from '#paint/builtInStyles';
import { colourLuminance } from '#paint/colours';
import { resolveTableStyle } from '#paint/lookStyles';
import { imageTableTexture } from '#paint/pictureTextures';
import { tableTexture } from '#paint/tablePainter';
import type { LooksTargets } from '#view/sceneLooks';
import { AuroraOverlay } from './AuroraOverlay';
import type { LookTextures } from './LookTextures';
import type { LiveEffects } from './liveEffects';
import { tablePictureFx } from './pictureFx/pictureFxSpecs';
import { Renewed } from './Renewed';
import { ShadowRim } from './ShadowRim';

const { width, length } = basePhysicsConfig.table;
const classic = builtInTableStyles['table-classic'];
const darkest = 0.04; // luminance below which a shadow is lost

export class TableLook {
  private readonly aurora = new Renewed<AuroraOverlay>();
  private readonly rim = new Renewed<ShadowRim>();
  private readonly fx = new Renewed<ReturnType<LiveEffects['table']>>();

  constructor(
    private readonly targets: LooksTargets,
    private readonly textures: LookTextures,
  ) {}

  /** Something lies over the table top, where no shadow falls. */
  get isCovered(): boolean {
    return this.aurora.current !== null || this.fx.current?.overlay === true;
  }

  /** The ball may be behind something see-through. */
  get isVeiled(): boolean {
    return this.fx.current?.coversBall === true;
  }

  wear(id: string, effects: LiveEffects | null): void {
    const { targets, textures } = this;
    const style = resolveTableStyle(id);
    const isPicture = style.pattern === 'image';
    const paint = () => (isPicture ? imageTableTexture(id, style) : tableTexture(style, width, length));
    // The classic is known by identity, not by id, so any id that resolves to that very style gets
    // the arena's own texture and apron.
    targets.tableTop.map = style === classic ? targets.classic.table : textures.get(id, 'top', paint);
    targets.apron.color.set(style === classic ? targets.classic.apron : style.apron);
    // Null means no aurora, while an aurora style without accents gives an empty list, which still
    // makes an overlay.
    const lights = style.pattern === 'aurora' ? (style.accents ?? []) : null;
    this.aurora.from(lights, (colours) => new AuroraOverlay(targets.scene, colours));
    const isDark = colourLuminance(style.surface) < darkest;
    // False would count as a source and make a rim, so it is turned into null. A luminance of 0.03
    // gets a rim, 0.04 doesn't.
    this.rim.from(isDark || null, () => new ShadowRim(targets.scene));
    this.fx.from(effects && tablePictureFx(id), (spec) => effects?.table(spec, targets) ?? null);
  }

  bounce(x: number, z: number): void {
    this.fx.current?.bounce(x, z);
  }

  update(timeS: number, dtS: number, ball: Readonly<Vec3> | null, viewSide: Side): void {
    this.aurora.current?.update(timeS, this.targets.apron.color);
    this.rim.current?.update(ball);
    // Told on each frame, so effects that `wear` has just made know the side before their first
    // update.
    this.fx.current?.setViewSide(viewSide);
    this.fx.current?.update(timeS, dtS, ball);
  }
}
