import type { BufferGeometry, Mesh, MeshBasicMaterial, Scene } from 'three';
import type { Side } from '#core/physics/physicsConfig';
import type { CityScene } from '#core/tour/tourTypes';

export const classicFog = 0x5a3a24; // of the plain room

export interface CityTargets {
  readonly scene: Scene;
  readonly floor: Mesh;
  readonly walls: readonly Mesh[];
  readonly underShadow: Mesh<BufferGeometry, MeshBasicMaterial>;
}

/** The scenery of a tour city, as the arena drives it. */
export interface CitySceneryPort {
  set(scene: CityScene | null, id: string | null, lowCost: boolean, viewSide: Side): void;
  setFov(degrees: number): void;
  setViewSide(side: Side): void;
  frame(): void;
  describe(): unknown; // for `__brimTour`, as the next one
  tryLayout(overrides: Readonly<Record<string, number>>): void;
}

/** The module that draws the cities; it loads with the first one. */
export interface CityModule {
  readonly CityScenery: new (targets: CityTargets) => CitySceneryPort;
  preloadCityScene(backdrop: string): unknown;
}
