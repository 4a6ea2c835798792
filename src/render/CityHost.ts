import type { CityScene } from '#core/tour/tourTypes';
import type { CityModule, CitySceneryPort, CityTargets } from '#view/cityScenery';

export type CityLoader = () => Promise<CityModule>;

/** Loads the city scenery on demand. The latest request wins; a failed load is tried again with the next one. */
export class CityHost {
  scenery: CitySceneryPort | null = null;
  private module: Promise<CityModule | null> | null = null;
  private latest = 0;
  private readonly waiting: (() => void)[] = []; // for a frame without a ball in play

  constructor(
    private readonly load: CityLoader | null,
    private readonly targets: CityTargets,
  ) {}

  async show(scene: CityScene | null, apply: (scenery: CitySceneryPort) => void): Promise<void> {
    const request = ++this.latest;
    if (!scene && !this.scenery) return;
    const module = await this.loaded();
    if (!module) return;
    // The first city comes over the network, maybe in the middle of a rally, which it would disturb.
    if (!this.scenery) await new Promise<void>((resolve) => this.waiting.push(resolve));
    if (request !== this.latest) return;
    this.scenery ??= new module.CityScenery(this.targets);
    apply(this.scenery);
  }

  async preload(file: string): Promise<void> {
    const module = await this.loaded();
    module?.preloadCityScene(file);
  }

  /** Once per drawn frame; `between`: no ball is in play. */
  frame(between: boolean): void {
    while (between && this.waiting.length > 0) this.waiting.pop()?.();
    this.scenery?.frame();
  }

  private loaded(): Promise<CityModule | null> {
    this.module ??= (this.load?.() ?? Promise.resolve(null)).catch(() => {
      this.module = null;
      return null;
    });
    return this.module;
  }
}
