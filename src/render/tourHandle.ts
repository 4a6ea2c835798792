/** What tests and developers show the tour's cities by: the arena's half of `__brimTour`. */
import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { CityScene, TourPaddleSpec } from '#core/tour/tourTypes';
import type { Arena } from './Arena';
import type { ArenaScene } from './ArenaScene';

export function makeTourHandle(arena: Arena, stage: ArenaScene) {
  const state = (): unknown => stage.city.scenery?.describe() ?? { city: null };
  return {
    /** Without an id, back to the game's own room. */
    async scene(id: string | null = null, scene?: CityScene) {
      const shown = id && (scene ?? (await stage.cityScene(id).catch(() => null)) ?? unknownCity(id));
      await arena.setCityScene(shown || null, id);
      return state();
    },
    paddle(spec: string | TourPaddleSpec | null, side: Side = otherSide(stage.viewSide)) {
      arena.setTourPaddle(side, parseTourPaddle(spec));
    },
    preload: (backdrop: string) => arena.preloadCityScene(backdrop),
    state,
    /** Other sizes for the picture on the wall, by the names of the tour's tuning. */
    layout: (overrides: Record<string, number> = {}) => stage.city.scenery?.tryLayout(overrides),
  };
}

const unknownCity = (backdrop: string): CityScene => ({
  palette: { primary: '#3a2d2a', accent: '#b0563c', light: '#ffd9a8', floor: '#3a2a22' },
  backdrop,
  props: ['bunting', 'plants', 'crowd'],
  timeOfDay: 'dusk',
  crowd: 0.5,
});

/** `nation:se:#006aa7,#fecc00`, a look's id, or the city that gives it. */
export function parseTourPaddle(spec: string | TourPaddleSpec | null): TourPaddleSpec | null {
  if (typeof spec !== 'string') return spec;
  const nation = /^nation:([a-z]{2}):(.*)$/i.exec(spec);
  if (!nation) return { kind: 'look', id: spec.startsWith('paddle-') ? spec : `paddle-tour-${spec}` };
  const [first, second, ...others] = nation[2].split(',').map((colour) => colour.trim());
  const colors = [first || '#ffffff', second || '#000000', ...others.slice(0, 1)];
  return { kind: 'nation', country: nation[1].toUpperCase(), colors };
}
