import { Scene, Texture } from 'three';
import { expect, it } from 'vitest';
import { RimTrail } from './RimTrail';

const shown = (trail: RimTrail) => trail.ghosts.filter(({ visible }) => visible);

function fly(trail: RimTrail, fromMs: number, toMs: number, z: (ms: number) => number): void {
  for (let ms = fromMs; ms <= toMs; ms += 10) trail.update(ms, { x: 0, y: 1, z: z(ms) }, true, 1);
}

it('strings ghosts along the way the ball came, and drops them in time', () => {
  const trail = new RimTrail(new Scene(), new Texture());
  trail.start(1000);
  fly(trail, 1000, 1400, (ms) => (ms - 1000) / 100); // 10 m/s
  const ghosts = shown(trail);
  expect(ghosts).toHaveLength(14); // the fifteenth stands where the ball was before the stroke
  expect(ghosts[0].position.z).toBeCloseTo(4 - 0.28);
  expect(ghosts[0].material.opacity).toBeGreaterThan(ghosts[9].material.opacity);
  fly(trail, 1420, 1420, () => 4);
  expect(shown(trail)).toHaveLength(0);
});

it('draws nothing across the table when the ball is put back to serve', () => {
  const trail = new RimTrail(new Scene(), new Texture());
  trail.start(0);
  fly(trail, 0, 200, (ms) => ms / 100);
  expect(shown(trail).length).toBeGreaterThan(4);
  fly(trail, 210, 210, () => -1.5);
  expect(shown(trail)).toHaveLength(0);
});
