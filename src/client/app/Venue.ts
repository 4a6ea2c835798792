/** The city around a match: scenery and sound. Knows no tour content. */

import type { CityAmbienceProxy } from '#audio/CityAmbienceProxy';
import type { CityScene } from '#core/tour/tourTypes';
import type { Arena } from '#render/Arena';

interface VenuePlan {
  readonly id: string; // of the city
  readonly scene: CityScene;
  readonly boss: boolean;
}

interface Parts {
  readonly arena: Arena;
  readonly ambience: CityAmbienceProxy;
}

export class Venue {
  private shown: string | null = null; // the city that the arena stands in

  constructor(private readonly parts: Parts) {}

  /** Its sound, ahead of the match. */
  prepare(plan: VenuePlan): void {
    this.parts.ambience.prepare(plan.id, soundOf(plan));
  }

  /** Its picture. */
  preload(backdrop: string): void {
    void this.parts.arena.preloadCityScene(backdrop);
  }

  enter(plan: VenuePlan): void {
    const { ambience, arena } = this.parts;
    ambience.lowCost = arena.lowCost;
    ambience.setCity(plan.id, soundOf(plan));
    if (this.shown === plan.id) return;
    this.shown = plan.id;
    void arena.setCityScene(plan.scene, plan.id);
  }

  /** Back in the game's own room, before an opponent without a city's paddle. */
  leave(): void {
    if (this.shown === null) return;
    const { ambience, arena } = this.parts;
    this.shown = null;
    ambience.setCity(null);
    void arena.setCityScene(null, null);
    arena.setTourPaddle(1, null);
    arena.setOpponentAura(1, null);
  }
}

const soundOf = ({ scene: { crowd, timeOfDay }, boss }: VenuePlan) => ({ crowd, timeOfDay, boss });
