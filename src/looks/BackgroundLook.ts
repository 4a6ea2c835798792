import { Color } from 'three';
import { clientConfig } from '#clientConfig';
import { defaultLookIds } from '#core/catalogue/lookTypes';
import type { Side } from '#core/physics/physicsConfig';
import { tintMaterial } from '#paint/backdrop/tintMaterial';
import { builtInBackgroundStyles } from '#paint/builtInStyles';
import { srgbToLinear } from '#paint/colours';
import { type BackgroundStyle, resolveBackgroundStyle } from '#paint/lookStyles';
import type { LooksTargets } from '#view/sceneLooks';
import type { LiveEffects } from './liveEffects';
import { PictureBackground, type Weather } from './PictureBackground';

const classic = builtInBackgroundStyles['background-classic'];

export class BackgroundLook {
  effects: LiveEffects | null = null; // none on a device that can't afford them
  forcedWeather: Weather | null = null; // for pictures and tests

  private id: string = defaultLookIds.background;
  private style: BackgroundStyle = classic;
  private picture: PictureBackground | null = null;
  private isInCity = false; // which has a backdrop of its own
  private viewSide: Side = 0;
  private fovDeg: number = clientConfig.camera.fov;
  private tinted: readonly unknown[] = [];

  constructor(private readonly targets: LooksTargets) {}

  wear(id: string): void {
    const style = resolveBackgroundStyle(id);
    if (style === this.style) return;
    this.id = id;
    this.style = style;
    this.dress();
  }

  setCityActive(on: boolean): void {
    if (on === this.isInCity) return;
    this.isInCity = on;
    this.dress();
  }

  setViewSide(side: Side): void {
    this.viewSide = side;
    this.picture?.setViewSide(side);
  }

  setFov(degrees: number): void {
    this.fovDeg = degrees;
    this.picture?.layout(degrees);
  }

  private dress(): void {
    const { targets, id, isInCity, viewSide, fovDeg } = this;
    const style = isInCity ? classic : this.style;
    targets.scene.background = style.sky === null ? targets.classic.backdrop : new Color(style.sky);
    this.picture?.dispose();
    this.picture = style.picture ? new PictureBackground(targets, id, style, viewSide, fovDeg) : null;
    if (!isInCity) this.tintRoom();
  }

  /** The arena may change to another room, with other materials. */
  private tintRoom(): void {
    const { floor, walls } = this.targets;
    tintMaterial(floor.material, srgbToLinear(this.style.floor));
    for (const wall of walls) tintMaterial(wall.material, srgbToLinear(this.style.wall));
    this.tinted = [floor.material, walls[0].material];
  }

  update(dtS: number): void {
    const { floor, walls } = this.targets;
    const [floorMaterial, wallMaterial] = this.tinted;
    const isRebuilt = floor.material !== floorMaterial || walls[0].material !== wallMaterial;
    if (isRebuilt && !this.isInCity) this.tintRoom();
    this.picture?.update(dtS, this.effects, this.forcedWeather);
  }

  describeWeather(): unknown {
    return this.picture?.describeWeather() ?? null;
  }
}
