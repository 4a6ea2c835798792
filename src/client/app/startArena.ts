import { SceneLooks } from '#looks/SceneLooks';
import { Arena } from '#render/Arena';
import {
  forcedGraphicsFailure,
  graphicsFailureKind,
  probeWebgl,
  retryGraphicsStart,
  waitFrameThen,
} from '#render/graphicsStart';
import type { GraphicsFailure } from '#view/arenaFrame';

type ArenaStart =
  | { readonly arena: Arena; readonly attempts: number }
  | { readonly arena: null; readonly failure: GraphicsFailure; readonly attempts: number };

const waitStepMs = 120;

/** Never rejects: what fails is told by the result. */
export async function createArena(): Promise<ArenaStart> {
  if (forcedGraphicsFailure(new URLSearchParams(location.search))) {
    return { arena: null, failure: 'forced', attempts: 1 };
  }
  const { value, attempts, error } = await retryGraphicsStart({
    make: (attempt) =>
      new Arena(gameCanvas(attempt > 1), {
        looks: (targets) => new SceneLooks(targets),
        city: () => import('#tour/scenery/CityScenery'),
        cityScene: async (id) => (await import('#tour/data/index')).tourCity(id)?.scene ?? null,
      }),
    usable: (arena) => !arena.renderer.getContext().isContextLost(),
    discard: (arena) => arena.dispose(),
    wait: (attempt) => {
      console.warn(`Kestrova: 3D graphics did not start, trying again (${attempt}).`);
      return waitFrameThen(waitStepMs * (attempt - 1));
    },
  });
  if (value) return { arena: value, attempts };
  console.error('Kestrova: 3D graphics could not start.', error);
  return { arena: null, failure: graphicsFailureKind(probeWebgl()), attempts };
}

/** A canvas keeps the context that it once gave, so another attempt needs a fresh one. */
function gameCanvas(fresh: boolean): HTMLCanvasElement {
  const canvas = document.querySelector<HTMLCanvasElement>('canvas#game');
  if (!canvas) throw new Error('The page has no canvas.');
  if (!fresh) return canvas;
  const copy = document.createElement('canvas');
  copy.id = canvas.id;
  copy.className = canvas.className;
  canvas.replaceWith(copy);
  return copy;
}
