/** The pictures of looks that the store sells: the look's id, a slash, and what the picture is to it. */
import { backgrounds } from './backgrounds';
import { catalogueBalls } from './catalogueBalls';
import { catalogueNets } from './catalogueNets';
import { cataloguePaddles } from './cataloguePaddles';
import { catalogueTables } from './catalogueTables';
import { type Field, paintSurface } from './fields';
import { paintPaddleFile, template } from './paddleFile';
import { paddleColours, tableColours } from './pictureNotes';
import type { Painting, Paintings } from './studio';
import { paintTableFile, tableTemplate } from './tableTops';
import { tiers } from './tiers';

/**
 * Keys read id/part, such as ball-saturn/ring. The catalogue tool splits them at the slash, so an
 * id must not contain one.
 */
const paintings: Paintings = {};

/**
 * A second picture under the same id and part would silently replace the first.
 */
function add(id: string, pictures: Record<string, Painting>): void {
  for (const [part, picture] of Object.entries(pictures)) paintings[`${id}/${part}`] = picture;
}

/** White where it glows, on black. */
function mask(size: readonly [number, number], scale: number, glow: Field): Painting {
  // One value fills all three channels, so the mask carries strength but no hue.
  const colour = (x: number, y: number) => {
    const light = glow(x, y);
    return [light, light, light] as const;
  };
  return { quality: 0.8, paint: () => paintSurface(size, scale, { colour }) };
}

for (const [id, makeFace] of Object.entries(cataloguePaddles)) {
  const face = makeFace();
  // The tiers and the mask share the one face made above. Spreading an undefined glow adds no key,
  // so a paddle that doesn't glow gets no mask.
  add(id, {
    ...tiers(0.86, () => paintPaddleFile(id, face, paddleColours[id])),
    ...(face.glow && { glow: mask(template, 1.5, face.glow) }),
  });
}
for (const [id, makeTable] of Object.entries(catalogueTables)) {
  const { surface, glow } = makeTable();
  add(id, {
    ...tiers(0.8, () => paintTableFile(id, surface, tableColours[id].surface)),
    ...(glow && { glow: mask(tableTemplate, 1, glow) }),
  });
}
for (const [id, paint] of Object.entries(backgrounds)) add(id, tiers(0.84, paint));
for (const [id, { map, ring }] of Object.entries(catalogueBalls)) {
  // The map comes in tiers, the ring as a single picture and only for balls that have one.
  add(id, { ...tiers(0.88, map), ...(ring && { ring: { quality: 0.88, paint: ring } }) });
}
for (const [id, { mesh, tape }] of Object.entries(catalogueNets)) {
  add(id, { mesh: { quality: 0.88, paint: mesh }, tape: { quality: 0.88, paint: tape } });
}
// Nothing is exported: the filled record is handed over through this global.
globalThis.paintings = paintings;
