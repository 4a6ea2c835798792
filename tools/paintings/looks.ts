/** The pictures of the game's own looks, by the names of their files. */
import { natureFaces } from './natureFaces';
import { paintPaddleFile } from './paddleFile';
import { posterFaces } from './posterFaces';
import type { Paintings } from './studio';
import { paintTableFile, tableTops } from './tableTops';
import { tiers } from './tiers';
import { workshopFaces } from './workshopFaces';

const paintings: Paintings = {};

/**
 * One painting gives both sizes, filed under the same name in two folders. An id used twice
 * replaces the earlier entry without a warning, also between paddles and tables.
 */
function add(id: string, paint: () => HTMLCanvasElement): void {
  const { high, low } = tiers(0.86, paint);
  paintings[`high/${id}.webp`] = high;
  paintings[`low/${id}.webp`] = low;
}

// Where two of these sets share an id, the later set wins.
for (const [id, face] of Object.entries({ ...workshopFaces, ...natureFaces, ...posterFaces })) {
  add(id, () => paintPaddleFile(id, face()));
}
for (const [id, surface] of Object.entries(tableTops)) add(id, () => paintTableFile(id, surface()));
globalThis.paintings = paintings;
