/**
 * The catalogue of this release: the game's own looks, the World Tour's rewards, and what only the Store has.
 *
 * Within a type they stand by tier and price, the free one first: players read the list in that order.
 */

import { builtInCatalogue } from '#core/catalogue/builtInCatalogue';
import { catalogueHash } from '#core/catalogue/catalogueHash';
import { validateCatalogue } from '#core/catalogue/catalogueValidator';
import { type Catalogue, type LookItem, lookTiers, lookTypes } from '#core/catalogue/lookTypes';
import { readPictures } from './catalogueFiles';
import { pictureBackgrounds, plainBackgrounds } from './looks/backgrounds';
import { pictureBalls, seamedBalls } from './looks/balls';
import { pictureNets, wovenNets } from './looks/nets';
import { paddles } from './looks/paddles';
import { sets } from './looks/sets';
import { tables } from './looks/tables';
import { championLooks, tourPaddles, tourTables } from './looks/tour';
import { trails } from './looks/trails';
import { releasedLooks } from './releasedLooks';

type Content = Pick<Catalogue, 'items' | 'sets' | 'hash'>;
type Pictures = ReturnType<typeof readPictures>;

let release: Content | null = null;

/** Worked out once. Throws when players' games would refuse it, or a look that they may own is missing. */
export function releaseCatalogue(): Content {
  release ??= assemble();
  return release;
}

function assemble(): Content {
  const pictures = readPictures();
  const items = [...builtInCatalogue.items, ...tourLooks(pictures), ...storeLooks(pictures)].toSorted(
    (a, b) => rank(a) - rank(b) || (a.price ?? 0) - (b.price ?? 0),
  );
  const content = { items, sets: { ...builtInCatalogue.sets, ...sets } };
  const locked = lookTypes.flatMap((type) => releasedLooks[type].map((id) => [id, type] as const));
  const faults = validateCatalogue(content, { noHash: true, locked });
  if (faults.length > 0) throw new Error(`The catalogue has faults: ${faults.join('; ')}`);
  return { ...content, hash: catalogueHash(content.items, content.sets) };
}

const rank = (look: LookItem): number => (look.price === null ? -1 : lookTiers.indexOf(look.tier));

/** They are earned, never sold. */
function tourLooks(pictures: Pictures): LookItem[] {
  const earned = { onSale: false, addedAt: 0 };
  return [
    ...tourPaddles.map(({ fx, accent, ...look }): LookItem => {
      const art = { kind: 'image' as const, ...pictures('paddle', look.id), fx, accent };
      return { ...look, ...earned, type: 'paddle', art };
    }),
    ...tourTables.map((look): LookItem => {
      return { ...look, ...earned, type: 'table', art: { kind: 'image', ...pictures('table', look.id) } };
    }),
    ...championLooks,
  ];
}

function storeLooks(pictures: Pictures): LookItem[] {
  const sold = { onSale: true, addedAt: 0 };
  return [
    ...paddles.map(({ fx, accent, ...look }): LookItem => {
      const art = { kind: 'image' as const, ...pictures('paddle', look.id), fx, accent };
      return { ...look, ...sold, type: 'paddle', art };
    }),
    ...seamedBalls.map(({ style, ...look }): LookItem => {
      return { ...look, ...sold, type: 'ball', art: { kind: 'ball', style } };
    }),
    ...pictureBalls.map(({ surface, ...look }): LookItem => {
      const { files, colors } = pictures('ball', look.id);
      const art = { kind: 'ball-surface' as const, files, style: { ...colors, ...surface } };
      return { ...look, ...sold, type: 'ball', art };
    }),
    ...trails.map(({ style, ...look }): LookItem => {
      return { ...look, ...sold, type: 'trail', art: { kind: 'trail', style } };
    }),
    ...tables.map(({ fx, accent, ...look }): LookItem => {
      const art = { kind: 'image' as const, ...pictures('table', look.id), fx, accent };
      return { ...look, ...sold, type: 'table', art };
    }),
    ...wovenNets.map(({ style, ...look }): LookItem => {
      return { ...look, ...sold, type: 'net', art: { kind: 'net-style', style } };
    }),
    ...pictureNets.map(({ posts, fx, ...look }): LookItem => {
      const { files, colors } = pictures('net', look.id);
      const art = { kind: 'net-picture' as const, files, style: { ...colors, posts, fx } };
      return { ...look, ...sold, type: 'net', art };
    }),
    ...plainBackgrounds.map(({ style, ...look }): LookItem => {
      return { ...look, ...sold, type: 'background', art: { kind: 'background-style', style } };
    }),
    ...pictureBackgrounds.map(({ fx, accent, ...look }): LookItem => {
      const art = { kind: 'image' as const, ...pictures('background', look.id), fx, accent };
      return { ...look, ...sold, type: 'background', art };
    }),
  ];
}
