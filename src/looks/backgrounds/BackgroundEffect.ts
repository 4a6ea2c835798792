/**
 * What moves in front of a background's picture: weather, or a haze.
 *
 * `layout` before the first frame and whenever the picture's place or the view has changed, `update` every frame.
 */
import type { PerspectiveCamera, Scene } from 'three';
import type { BackgroundFx, PictureBands } from '#core/catalogue/lookTypes';
import type { Side } from '#core/physics/physicsConfig';
import { Airspace } from '#looks/weather/Airspace';
import { WeatherParticles } from '#looks/weather/WeatherParticles';
import { imageTier } from '#paint/lookPictures';
import { textureDetail } from '#paint/textureUpgrade';
import type { BackdropPainting } from '#view/surround';
import { WallHaze } from './WallHaze';

export class BackgroundEffect {
  private readonly air = new Airspace();
  private readonly shown: WeatherParticles | WallHaze;

  constructor(
    scene: Scene,
    readonly fx: BackgroundFx,
    accent?: number,
  ) {
    const isLow = imageTier(textureDetail()) === 'low';
    const isHaze = fx === 'fog' || fx === 'smoke' || fx === 'fire' || fx === 'steam';
    this.shown = isHaze
      ? new WallHaze(scene, this.air, fx, accent, isLow)
      : new WeatherParticles(scene, this.air, fx, accent, isLow);
  }

  /** Field of view: vertical, in degrees. */
  layout(
    painting: Readonly<BackdropPainting>,
    bands: Readonly<PictureBands>,
    fovDeg: number,
    aspect: number,
  ): void {
    this.air.layout(painting, bands, fovDeg, aspect);
    this.shown.layout();
  }

  update(dtS: number, camera: PerspectiveCamera, viewSide: Side): void {
    const viewSign = viewSide === 0 ? 1 : -1;
    this.air.follow(camera, viewSign, dtS);
    this.shown.step(dtS, viewSign);
  }

  describe(): unknown {
    const { halfSpan, bottom, top } = this.air;
    const particles = this.shown instanceof WeatherParticles ? this.shown.count : 0;
    return { kind: this.fx, particles, air: { halfSpan, bottom, top } };
  }

  dispose(): void {
    this.shown.dispose();
  }
}
