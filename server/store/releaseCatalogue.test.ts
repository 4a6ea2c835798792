import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import {
  backgroundFx,
  ballFx,
  netPictureFx,
  netWeaves,
  paddleFx,
  tableFx,
  trailKinds,
} from '#core/catalogue/lookTypes';
import { isOfferedLook } from '#core/catalogue/offeredLooks';
import { tourCities } from '#core/tour/tourProgression';
import { picturesFolder } from './catalogueFiles';
import { releaseCatalogue } from './releaseCatalogue';
import { releasedLooks } from './releasedLooks';

const { items } = releaseCatalogue();
const olderTrails = ['bubbles', 'sparks', 'wind', 'flames', 'lightning'];

test('every look is noted, so that no later release can take it from its owners', () => {
  const forgotten = items.filter(({ id, type }) => !releasedLooks[type].includes(id));
  expect(forgotten.map(({ id }) => id)).toEqual([]); // they belong into releasedLooks.ts
});

test('every picture that a look names is there', () => {
  const names = items.flatMap(({ art }) => ('files' in art ? Object.values(art.files) : []));
  expect(names.length).toBeGreaterThan(0);
  expect(names.filter((name) => !existsSync(new URL(name, picturesFolder)))).toEqual([]);
});

test('players can buy every effect that the game can show', () => {
  const effects = (type: string) =>
    items
      .filter((look) => look.type === type && look.onSale && isOfferedLook(look))
      .flatMap(({ art }) => [
        ...('fx' in art ? [art.fx] : []),
        ...('style' in art ? Object.values(art.style) : []),
      ]);
  expect(effects('paddle')).toEqual(expect.arrayContaining([...paddleFx]));
  expect(effects('table')).toEqual(expect.arrayContaining([...tableFx]));
  expect(effects('background')).toEqual(expect.arrayContaining([...backgroundFx]));
  expect(effects('ball')).toEqual(expect.arrayContaining([...ballFx]));
  expect(effects('net')).toEqual(expect.arrayContaining([...netPictureFx, ...netWeaves]));
  const trails = trailKinds.filter((kind) => !olderTrails.includes(kind));
  expect(effects('trail')).toEqual(expect.arrayContaining(trails));
});

test('what the bosses of the World Tour give is there, and not for sale', () => {
  const earned = new Map(items.filter((look) => !look.onSale).map((look) => [look.id, look]));
  expect([...earned.keys()].toSorted()).toEqual(tourCities.flatMap((city) => city.rewards).toSorted());
});
