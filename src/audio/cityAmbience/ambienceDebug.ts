/** What tests and developers play cities by: `__brimTour`, on pages opened with `?debug`. */
import type { CityAmbienceOptions } from '#audio/ambienceHost';
import { ambienceRecipes } from './ambienceRecipes';
import type { CityAmbience } from './CityAmbience';

/**
 * Needs a CityAmbience that is already built, as its crowd is taken once, here, and used by all
 * later calls.
 */
export function installDebugHook(ambience: CityAmbience, unlock: () => void): void {
  const { crowd } = ambience;
  const hooks = {
    ambience(id: string | null, options: Partial<CityAmbienceOptions> = {}) {
      unlock();
      ambience.setCity(id, { crowd: 0.7, timeOfDay: 'night', boss: false, ...options });
      return ambience.debugState();
    },
    ambienceCities: () => [...ambienceRecipes.keys()],
    ambienceState: () => ({ ...ambience.debugState(), ...crowd.counts }),
    // Any kind other than "rally", "point" and "lost" ends the match, and only "won" ends it as a
    // win. The returned counts are a copy, so a test can compare them with later ones.
    crowd(kind: string, hits = 8) {
      const info = { rallyHits: hits, scoreFor: 5, scoreAgainst: 5, gamePoint: false, boss: ambience.boss };
      if (kind === 'rally') crowd.rally(hits);
      else if (kind === 'point') crowd.point('player', info);
      else if (kind === 'lost') crowd.point('opponent', info);
      else crowd.matchEnd(kind === 'won');
      return { ...crowd.counts };
    },
  };
  // An object that is already there is extended rather than replaced, so hooks set by others stay.
  const others: object | undefined = Reflect.get(globalThis, '__brimTour'); // the arena's part
  Object.assign(globalThis, { __brimTour: Object.assign(others ?? {}, hooks) });
}
