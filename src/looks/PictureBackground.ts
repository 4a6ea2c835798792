/** A place on a round wall, in front of which it may snow. It stands where the arena's own room did. */
import { Group } from 'three';
import { clientConfig } from '#clientConfig';
import type { Side } from '#core/physics/physicsConfig';
import { TourBackdrop } from '#paint/backdrop/TourBackdrop';
import { venueFloorMesh } from '#paint/backdrop/venueGeometry';
import { scaleLight, srgbToLinear, whiteLight } from '#paint/colours';
import { afterFirstFrames } from '#paint/frameGate';
import { tierPictures } from '#paint/lookPictureLoading';
import { lookImageUrl } from '#paint/lookPictures';
import type { BackgroundPicture, BackgroundStyle } from '#paint/lookStyles';
import { fetchBackdropPicture } from '#paint/pictureFetch';
import type { LooksTargets } from '#view/sceneLooks';
import { DEFAULT_BACKDROP_BANDS } from '#view/surround';
import type { LiveEffects } from './liveEffects';

const { dim, fade } = clientConfig.visuals.looks.backgroundPicture;

export type Weather = Pick<BackgroundPicture, 'fx' | 'accent'>;

/**
 * `targets.floor` and the walls are hidden for as long as this stands, and `dispose` shows them
 * again. The weather can't be made in the constructor, since it waits for the wall, so `update`
 * must run each frame to bring it on.
 */
export class PictureBackground {
  private readonly root = new Group(); // turned so that the player looks at the middle of the picture
  private readonly wall: TourBackdrop;
  private readonly floor;
  private weather: ReturnType<LiveEffects['background']> | null = null;
  private forecast: Weather | null = null; // what `weather` was made from
  private readonly withdraw: () => void; // the loading, before it has begun
  private readonly isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;

  constructor(
    private readonly targets: LooksTargets,
    id: string,
    private readonly style: BackgroundStyle,
    private viewSide: Side,
    private fovDeg: number,
  ) {
    const sky = style.sky ?? 0;
    this.wall = new TourBackdrop({
      name: 'look-backdrop',
      standIn: { top: sky, bottom: style.wall },
      color: scaleLight(whiteLight, dim),
      fade: scaleLight(srgbToLinear(sky), fade),
      bands: style.picture?.bands ?? DEFAULT_BACKDROP_BANDS,
    });
    this.floor = venueFloorMesh(targets.floor.material, 'look-venue-floor');
    this.root.add(this.wall.mesh, this.floor);
    targets.scene.add(this.root);
    // There is no weather yet, so this lays out the wall alone. The weather is laid out once
    // `setWeather` has made it.
    this.layout(fovDeg);
    this.setViewSide(viewSide);
    this.showRoom(false);
    this.withdraw = afterFirstFrames(() => {
      const files = tierPictures((tier) => lookImageUrl(id, tier));
      void this.wall.load(files, fetchBackdropPicture);
    });
  }

  setViewSide(side: Side): void {
    this.viewSide = side;
    this.root.rotation.y = side === 0 ? 0 : Math.PI;
  }

  layout(fovDeg: number): void {
    this.fovDeg = fovDeg;
    this.wall.layout(fovDeg);
    this.layOutWeather();
  }

  private layOutWeather(): void {
    const { wall, fovDeg, targets } = this;
    // An aspect of 0 or NaN, as a canvas without a size gives, becomes 16 / 9, about 1.78.
    this.weather?.layout(wall.painting(), wall.bands, fovDeg, targets.camera.aspect || 16 / 9);
  }

  /** `forced` takes the place of the look's own weather. */
  update(dtS: number, effects: LiveEffects | null, forced: Weather | null): void {
    const { targets, viewSide, wall } = this;
    this.floor.material = targets.floor.material; // which changes with the room
    const isPainted = wall.state === 'loaded' || wall.state === 'failed';
    const live = isPainted && !this.isStill ? effects : null;
    // Without live effects the forecast is null as well, not the picture. So when the effects
    // arrive the forecast changes, and `setWeather` makes the weather instead of returning early.
    this.setWeather(live, live && (forced ?? this.style.picture ?? null));
    this.weather?.update(dtS, targets.camera, viewSide);
  }

  private setWeather(effects: LiveEffects | null, forecast: Weather | null): void {
    // Compared by identity, once a frame: a caller that forces weather must hand over the same
    // object each time, or it would be disposed and made anew on every frame. A forecast without
    // `fx` is remembered too, and leaves no weather.
    if (forecast === this.forecast) return;
    this.forecast = forecast;
    this.weather?.dispose();
    this.weather =
      effects && forecast?.fx ? effects.background(forecast.fx, forecast.accent, this.targets) : null;
    // New weather has missed the earlier calls of `layout`, so it gets the present field of view
    // and bands here.
    this.layOutWeather();
  }

  describeWeather(): unknown {
    return this.weather?.describe() ?? null;
  }

  private showRoom(on: boolean): void {
    const { floor, walls } = this.targets;
    for (const mesh of [floor, ...walls]) mesh.visible = on;
  }

  dispose(): void {
    this.withdraw();
    this.weather?.dispose();
    this.wall.dispose();
    // Only the geometry belongs to this floor. Its material is the arena's own, lent by
    // `targets.floor`, and must outlive it.
    this.floor.geometry.dispose();
    this.root.removeFromParent();
    this.showRoom(true);
  }
}
