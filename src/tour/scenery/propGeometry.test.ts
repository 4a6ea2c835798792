import { expect, it } from 'vitest';
import { clientConfig } from '#clientConfig';
import { TOUR } from '#tour/data/index';
import { buildPropGeometry } from './propGeometry';
import { cityPropLayout } from './propLayout';

const { radius, centerZ } = clientConfig.visuals.tour.surround;

it.each(TOUR.map(({ id, scene }) => [id, scene] as const))(
  'in %s everything stands on the floor and inside the wall',
  (id, scene) => {
    const { solid } = buildPropGeometry(cityPropLayout(scene, id, false), scene, id, true);
    const position = solid?.getAttribute('position');
    let [lowest, farthest] = [Infinity, 0];
    for (let i = 0; position && i < position.count; i++) {
      lowest = Math.min(lowest, position.getY(i));
      farthest = Math.max(farthest, Math.hypot(position.getX(i), position.getZ(i) - centerZ));
    }
    expect(lowest).toBeGreaterThanOrEqual(0);
    expect(farthest).toBeLessThan(radius);
  },
);
