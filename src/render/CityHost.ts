import type { Mesh, Scene } from 'three';
import type { Side } from '#core/physics/physicsConfig';
import type { CityScene } from '#core/tour/tourTypes';

interface CityTargets {
  scene: Scene;
  floor: Mesh;
  walls: readonly Mesh[];
}

/** The scenery of a tour city, as the arena drives it. */
interface CityScenery {
  set(scene: CityScene | null, id: string | null, lowCost: boolean, viewSide: Side): void;
  setFov(degrees: number): void;
  setViewSide(side: Side): void;
  frame(): void;
}

/** The module that draws the cities; it loads with the first one. */
export interface CityModule {
  CityScenery: new (targets: CityTargets) => CityScenery;
  preloadCityScene(file: string): unknown;
}

export type CityLoader = () => Promise<CityModule>;

/** Loads the city scenery on demand. The latest request wins; a failed load is tried again with the next one. */
export class CityHost {
  scenery: CityScenery | null = null;
  private module: Promise<CityModule | null> | null = null;
  private latest = 0;

  constructor(
    private readonly load: CityLoader | null,
    private readonly targets: CityTargets,
  ) {}

  async show(scene: CityScene | null, apply: (scenery: CityScenery) => void): Promise<void> {
    const request = ++this.latest;
    if (!scene && !this.module) return;
    const module = await this.loaded();
    if (!module || request !== this.latest) return;
    this.scenery ??= new module.CityScenery(this.targets);
    apply(this.scenery);
  }

  async preload(file: string): Promise<void> {
    const module = await this.loaded();
    module?.preloadCityScene(file);
  }

  private loaded(): Promise<CityModule | null> {
    this.module ??= (this.load?.() ?? Promise.resolve(null)).catch(() => {
      this.module = null;
      return null;
    });
    return this.module;
  }
}
