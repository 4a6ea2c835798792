/**
 * The people beside the table: two close rows behind a board with the city's pattern.
 *
 * Centimetres, with the floor at y 0 and all that stands on it above, at negative y.
 */
import { clientConfig } from '#clientConfig';
import type { CityScene } from '#core/tour/tourTypes';
import { aboutPoint, linearGradient } from '#paint/canvas';
import {
  black,
  cssColour,
  darken,
  filterLight,
  lighten,
  linearToSrgb,
  mixLight,
  scaleLight,
  srgbToLinear,
  white,
  whiteLight,
} from '#paint/colours';
import { type Random, seededRandom } from '#paint/seeds';
import { normaliseColour, parseColor } from '#paint/tourColours';
import type { AtlasCell } from './atlasCells';
import { matRecipe } from './courtMat';
import { paintMotifBand } from './matMotifs';
import type { MatRecipe } from './matRecipes';
import { heads, type Light, type Pen, paintSpectator, type Spectator } from './spectator';
import { anybody, spectatorLooks } from './spectatorLooks';

const hours = clientConfig.visuals.tour.timeOfDay;

const rowLength = 390;
const pictureHeight = 100; // with room for raised hands and pennants
const boardHeight = 23;
const chinHeight = 34; // in front
const stepHeight = 11; // up to the row behind
const boards = 4; // as many as cards show the row: it bends between them
const seats = 17; // in front; the people behind sit in the gaps

/** Fills the cell from its corner, some people a step. */
export function* paintFrontRow(
  pen: Pen,
  [, , w, h]: AtlasCell,
  scene: CityScene,
  cityId: string,
  side: number,
): Generator<void, void, void> {
  const random = seededRandom(`${cityId}:people:${side}`);
  const nextSpectator = spectators(cityId, random);
  const filled = 0.3 + 0.7 * Math.min(1, scene.crowd); // of both rows, the front one first

  pen.save();
  pen.scale(w / rowLength, h / pictureHeight);
  pen.translate(0, pictureHeight);
  pen.lineCap = 'round';
  for (const row of [1, 0]) {
    const light = lightOn(scene, row);
    for (let seat = row / 2; seat < seats - row; seat++) {
      if (seat % 4 < 1) yield;
      if (random() >= 2 * filled - row) continue;
      const x = ((seat + 0.5) * rowLength) / seats + 3 * (random() - 0.5);
      const y = -chinHeight - stepHeight * row;
      aboutPoint(pen, x, y, 0, () => paintSpectator(pen, nextSpectator(row), light));
    }
  }
  yield;
  shadeLaps(pen);
  paintBoard(pen, matRecipe(cityId, scene));
  pen.restore();
}

/** Everybody unlike their neighbours: each trait is dealt like cards, and none comes again before all have come. */
function spectators(cityId: string, random: Random): (row: number) => Spectator {
  const { colours, skins, hairs } = spectatorLooks[cityId] ?? anybody;
  const deck = <T>(cards: readonly T[]): (() => T) => {
    let left: T[] = [];
    return () => {
      if (left.length === 0) left = [...cards];
      return left.splice(Math.floor(random() * left.length), 1)[0];
    };
  };
  const skin = deck(skins);
  const hair = deck(hairs);
  const coat = deck([...colours, ...colours, 0xd8d2c4, 0x3a5878, 0x383c46]);
  const hat = deck([0xd8c08a, 0x7a5a3c, 0x4a4c56]);
  const colour = deck(colours);
  const head = deck(Object.values(heads));
  const extra = deck(['glasses', 'scarf', 'collar', 'collar', null, null, null] as const);
  const size = deck([0.92, 0.95, 0.98, 1, 1.02, 1.06]);
  const gesture = deck(['pennant', 'cheer', null, null, null, null, null] as const);
  const childHead = deck([heads.short, heads.bob, heads.bun]);
  const isChild = deck([true, false, false, false, false, false, false, false]);
  return (row) => ({
    skin: skin(),
    hair: hair(),
    coat: coat(),
    trim: coat(),
    hat: hat(),
    pennant: [colour(), colour()],
    head: head(),
    extra: extra(),
    size: size(),
    gaze: 2 * random() - 1,
    gesture: row === 1 ? gesture() : null, // in front it would hide a face
    ...(isChild() && { size: 0.78, head: childHead(), hair: hairs[0] }),
  });
}

/** That of the hour, and dimmer in the row behind. */
function lightOn({ palette, timeOfDay }: CityScene, row: number): Light {
  const { brightness } = hours[timeOfDay] ?? hours.day;
  const lamps = srgbToLinear(parseColor(palette.light));
  const lamp = scaleLight(mixLight(whiteLight, normaliseColour(lamps), 0.3), brightness);
  const shade = scaleLight(srgbToLinear(parseColor(palette.primary)), 0.14);
  const tone = (colour: number): string =>
    cssColour(linearToSrgb(mixLight(filterLight(srgbToLinear(colour), lamp), shade, 0.04 + 0.24 * row)));
  return { tone, rim: tone(linearToSrgb(mixLight(lamps, whiteLight, 0.3))) };
}

/** Behind the board it is darker. */
function shadeLaps(pen: Pen): void {
  pen.globalCompositeOperation = 'source-atop';
  pen.fillStyle = linearGradient(
    pen,
    [0, -50, 0, -boardHeight],
    [
      [0, black(0)],
      [1, black(0.28)],
    ],
  );
  pen.fillRect(0, -50, rowLength, 50);
  pen.globalCompositeOperation = 'source-over';
}

function paintBoard(pen: Pen, recipe: MatRecipe): void {
  const { band, ink } = recipe;
  pen.translate(0, -boardHeight);
  pen.fillStyle = linearGradient(
    pen,
    [0, 0, 0, boardHeight],
    [
      [0, cssColour(lighten(band, 0.05))],
      [1, cssColour(darken(band, 0.5))],
    ],
  );
  pen.fillRect(0, 0, rowLength, boardHeight);
  aboutPoint(pen, 0, 5, 0, () => paintMotifBand(pen, recipe, rowLength, 13));
  pen.fillStyle = cssColour(ink);
  pen.fillRect(0, 0, rowLength, 2);
  pen.fillStyle = white(0.15);
  pen.fillRect(0, 0, rowLength, 0.8);
  pen.fillStyle = black(0.35);
  pen.fillRect(0, 2, rowLength, 1.2);
  for (let i = 0; i <= boards; i++) pen.fillRect((i * rowLength) / boards - 0.6, 2, 1.2, boardHeight);
}
