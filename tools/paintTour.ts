/** Paints the places of the World Tour, all or the named ones: `npx tsx tools/paintTour.ts [city …]`. */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { paintAll } from './paintings/studio';
import { places } from './paintings/tour/places';

const wanted = process.argv.slice(2);
const cities = wanted.length > 0 ? wanted : Object.keys(places);

// One at a time: a city that is being worked on can't keep the others from being painted.
for (const city of cities) {
  if (!existsSync(new URL(`./paintings/tour/${city}.ts`, import.meta.url))) {
    console.log(`${city}: nobody has painted it yet`);
    continue;
  }
  const folder = new URL(`../src/tour/scenery/backdrops/${city}/`, import.meta.url);
  mkdirSync(folder, { recursive: true });
  await paintAll(`./tour/${city}.ts`, [], (size, picture) => {
    writeFileSync(new URL(`${size}.webp`, folder), picture);
    console.log(`${city}, ${size}: ${(picture.length / 1024).toFixed(0)} kB`);
  });
}
