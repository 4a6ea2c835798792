/**
 * Paints the pictures of the game's own looks and ball trails, all of them the work of this code:
 * `npx tsx tools/paintLooks.ts [part of a name…]`.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { paintAll } from './paintings/studio';

const wanted = process.argv.slice(2);
const works = [
  { module: './looks.ts', folder: new URL('../public/assets/looks/', import.meta.url) },
  { module: './trailMarks.ts', folder: new URL('../src/paint/trails/', import.meta.url) },
];

for (const { module, folder } of works) {
  await paintAll(module, wanted, (name, picture) => {
    const file = new URL(name, folder);
    mkdirSync(new URL('.', file), { recursive: true });
    writeFileSync(file, picture);
  });
}
