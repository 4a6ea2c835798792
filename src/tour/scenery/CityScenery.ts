/**
 * The arena as a city: its venue stands where the room did, and what is left of the room takes on the city's light.
 *
 * The arena may change to another room meanwhile. Its floor goes on under the table, so each frame looks for new
 * materials.
 */
import { Fog, type Material, MeshBasicMaterial } from 'three';
import { clientConfig } from '#clientConfig';
import type { Side } from '#core/physics/physicsConfig';
import type { CityScene } from '#core/tour/tourTypes';
import { tintMaterial } from '#paint/backdrop/tintMaterial';
import { type CityTints, tourPalette } from '#paint/tourColours';
import { type CitySceneryPort, type CityTargets, classicFog } from '#view/cityScenery';
import type { TourTuning } from '#view/surround';
import { CityVenue } from './CityVenue';
import { cityPropLayout } from './propLayout';

export { preloadCityScene } from './backdrops';

interface Visit {
  readonly scene: CityScene;
  readonly cityId: string;
  readonly tints: CityTints;
  readonly venue: CityVenue;
  readonly buildMs: number;
}

const { camera, visuals } = clientConfig;
const matShadow = 0.75; // of the detailed room's shadow under the table, which would leave a hole in a dark mat

export class CityScenery implements CitySceneryPort {
  private visit: Visit | null = null;
  private tinted: readonly (Material | Material[])[] = []; // the room's materials as last seen; none before a city
  private fovDeg: number = camera.fov;
  private sizes: TourTuning = visuals.tour; // of the wall's picture

  constructor(private readonly targets: CityTargets) {}

  set(scene: CityScene | null, cityId: string | null, lowCost: boolean, viewSide: Side): void {
    if (!scene && !this.visit) return;
    this.visit?.venue.dispose();
    this.visit = null;
    if (scene && cityId !== null) {
      const startedAt = performance.now();
      const tints = tourPalette(scene, classicFog);
      const venue = new CityVenue(scene, cityId, lowCost, tints, this.targets.floor.material);
      this.targets.scene.add(venue.root);
      this.visit = { scene, cityId, tints, venue, buildMs: performance.now() - startedAt };
      this.setViewSide(viewSide);
      this.layOut();
    }
    for (const mesh of [this.targets.floor, ...this.targets.walls]) mesh.visible = this.visit === null;
    this.tintRoom();
  }

  /** The player looks at the middle of the picture from either end. */
  setViewSide(side: Side): void {
    this.visit?.venue.root.rotation.set(0, side === 0 ? 0 : Math.PI, 0);
  }

  setFov(degrees: number): void {
    this.fovDeg = degrees;
    this.layOut();
  }

  frame(): void {
    const { floor, walls } = this.targets;
    const [floorMaterial, wallMaterial] = this.tinted;
    const isRebuilt = floor.material !== floorMaterial || walls[0]?.material !== wallMaterial;
    if (this.tinted.length > 0 && isRebuilt) this.tintRoom();
  }

  /** Without a city, the room's own colours. */
  private tintRoom(): void {
    const { scene, floor, walls, underShadow } = this.targets;
    const tints = this.visit?.tints ?? null;
    tintMaterial(floor.material, tints?.floor ?? null);
    for (const wall of walls) tintMaterial(wall.material, tints?.wall ?? null);
    this.tinted = [floor.material, ...walls.map(({ material }) => material)];
    if (this.visit) this.visit.venue.floor.material = floor.material;
    const isPlainRoom = floor.material instanceof MeshBasicMaterial;
    underShadow.material.opacity = isPlainRoom ? 1 : visuals.room.contactShadow * (tints ? matShadow : 1);
    if (!(scene.fog instanceof Fog)) return;
    if (tints) scene.fog.color.setRGB(...tints.fog);
    else scene.fog.color.set(isPlainRoom ? classicFog : visuals.room.fogColor);
  }

  private layOut(): void {
    this.visit?.venue.wall.layout(this.fovDeg, this.sizes);
  }

  describe(): unknown {
    if (!this.visit) {
      return { city: null, backdrop: 'none', file: null, props: 0, meshes: 0, buildMs: 0, layout: null };
    }
    const { scene, cityId, venue, buildMs } = this.visit;
    const { state, file, tex } = venue.wall;
    return {
      city: cityId,
      backdrop: state,
      file,
      props: cityPropLayout(scene, cityId, false).length,
      meshes: venue.root.children.length,
      buildMs: Math.round(buildMs * 10) / 10,
      layout: { repeat: tex.repeat.toArray(), offset: tex.offset.toArray() },
    };
  }

  tryLayout(overrides: Readonly<Record<string, number>>): void {
    this.sizes = { ...visuals.tour, ...overrides };
    this.layOut();
  }
}
