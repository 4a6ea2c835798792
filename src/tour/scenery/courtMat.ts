/** The mat under a city's table: a quiet field in a patterned border. */
import { clientConfig } from '#clientConfig';
import { type TourRegionId, tourCities } from '#core/tour/tourProgression';
import type { CityScene } from '#core/tour/tourTypes';
import { aboutPoint, fillDisc, makeCanvas, radialGradient } from '#paint/canvas';
import {
  black,
  cssColour,
  type LinearColour,
  linearToSrgb,
  mixLight,
  scaleLight,
  white,
} from '#paint/colours';
import { type Random, seededRandom } from '#paint/seeds';
import type { PaintSteps } from '#paint/textureUpgrade';
import { paintMotifBand } from './matMotifs';
import { type MatMotif, type MatRecipe, matRecipes } from './matRecipes';
import { propColours } from './propColours';

const { mat } = clientConfig.visuals.tour;

/** Metres, on the floor. */
export const matSize = { width: 2 * mat.halfWidth, length: mat.near - mat.far, band: mat.band } as const;

const regionMotifs: Readonly<Record<TourRegionId, MatMotif>> = {
  americas: 'lines',
  'africa-mideast': 'zellige',
  'west-europe': 'stripes',
  'central-europe': 'diamonds',
  'indo-pacific': 'dots',
  'east-asia': 'clouds',
};

/** A place without a recipe gets one from its palette. */
export function matRecipe(cityId: string, scene: CityScene): MatRecipe {
  if (Object.hasOwn(matRecipes, cityId)) return matRecipes[cityId];
  const { primary, floor, accent, light } = propColours(scene);
  const region = tourCities.find(({ id }) => id === cityId)?.region;
  return {
    motif: region ? regionMotifs[region] : 'stripes',
    base: linearToSrgb(withLuminance(mixLight(accent, primary, 0.3), 0.035)),
    band: linearToSrgb(withLuminance(mixLight(primary, floor, 0.3), 0.018)),
    ink: linearToSrgb(withLuminance(mixLight(light, accent, 0.35), 0.22)),
    ink2: linearToSrgb(withLuminance(accent, 0.1)),
  };
}

/** The same hue, as bright as asked. */
function withLuminance(colour: LinearColour, target: number): LinearColour {
  const grey: LinearColour = [target, target, target];
  const luminance = 0.2126 * colour[0] + 0.7152 * colour[1] + 0.0722 * colour[2];
  if (luminance <= 0.00001) return grey;
  const scaled = scaleLight(colour, target / luminance);
  return Math.max(...scaled) > 1 ? mixLight(scaled, grey, 0.3) : scaled;
}

/** The canvas's top is the mat's far end. A piece a step; the same city and size always give the same mat. */
export function* paintCourtMat(
  recipe: MatRecipe,
  pixelsPerMetre: number,
  cityId: string,
): PaintSteps<HTMLCanvasElement> {
  const perM = pixelsPerMetre;
  const w = Math.round(matSize.width * perM);
  const h = Math.round(matSize.length * perM);
  const depth = matSize.band * perM;
  const { canvas, context } = makeCanvas(w, h);
  const ink = cssColour(recipe.ink);

  paintField(context, w, h, recipe.base, seededRandom(`${cityId}:mat`));
  yield;
  const inset = depth + 0.18 * perM;
  context.strokeStyle = ink;
  frame(context, w, h, inset, 0.45, 0.035 * perM);

  for (const [x, y, quarterTurns] of [
    [0, 0, 0],
    [w, 0, 1],
    [w, h, 2],
    [0, h, 3],
  ]) {
    yield;
    const length = quarterTurns % 2 === 0 ? w : h;
    aboutPoint(context, x, y, (quarterTurns * Math.PI) / 2, () => {
      context.beginPath();
      context.rect(0, 0, length, depth);
      context.clip();
      context.fillStyle = cssColour(recipe.band);
      context.fillRect(0, 0, length, depth);
      paintMotifBand(context, recipe, length, depth);
    });
  }
  yield;
  frame(context, w, h, depth, 0.7, 0.025 * perM);
  frame(context, w, h, 1, 0.7, 0.025 * perM);
  for (const x of [0, w - depth])
    for (const y of [0, h - depth]) paintMedallion(context, x, y, depth, recipe);
  if (recipe.motif === 'dial') paintClockFaces(context, w, h, inset, perM, recipe);
  return canvas;
}

/** Worn a little, and lighter where the lamps reach it. */
function paintField(
  context: CanvasRenderingContext2D,
  w: number,
  h: number,
  base: number,
  random: Random,
): void {
  context.fillStyle = cssColour(base);
  context.fillRect(0, 0, w, h);
  for (let speck = Math.round((w * h) / 900); speck > 0; speck--) {
    context.fillStyle = random() < 0.5 ? black(0.07) : white(0.035);
    context.fillRect(random() * w, random() * h, 1 + 2 * random(), 1 + 2 * random());
  }
  const [x, y] = [w / 2, 0.42 * h];
  context.fillStyle = radialGradient(
    context,
    [x, y, 0.1 * w, x, y, 0.62 * Math.max(w, h)],
    [
      [0, white(0.06)],
      [0.6, white(0)],
      [0.6, black(0)],
      [1, black(0.22)],
    ],
  );
  context.fillRect(0, 0, w, h);
}

function frame(
  context: CanvasRenderingContext2D,
  w: number,
  h: number,
  inset: number,
  opacity: number,
  width: number,
): void {
  context.globalAlpha = opacity;
  context.lineWidth = Math.max(1, width);
  context.strokeRect(inset, inset, w - 2 * inset, h - 2 * inset);
  context.globalAlpha = 1;
}

function paintMedallion(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  size: number,
  { band, ink, ink2 }: MatRecipe,
): void {
  context.fillStyle = cssColour(band);
  context.fillRect(x, y, size, size);
  const [middleX, middleY] = [x + size / 2, y + size / 2];
  context.strokeStyle = cssColour(ink);
  context.lineWidth = Math.max(1, 0.08 * size);
  ring(context, middleX, middleY, 0.3 * size);
  context.fillStyle = cssColour(ink2);
  fillDisc(context, middleX, middleY, 0.12 * size);
}

/** In the corners of the field. */
function paintClockFaces(
  context: CanvasRenderingContext2D,
  w: number,
  h: number,
  inset: number,
  perM: number,
  { ink, ink2 }: MatRecipe,
): void {
  const radius = 0.55 * perM;
  const inward = inset + 1.1 * radius;
  context.strokeStyle = cssColour(ink);
  context.fillStyle = cssColour(ink2);
  context.lineWidth = Math.max(1, 0.03 * perM);
  for (const x of [inward, w - inward]) {
    for (const y of [inward, h - inward]) {
      context.globalAlpha = 0.75;
      for (const share of [1, 0.78, 0.4]) ring(context, x, y, share * radius);
      context.beginPath();
      for (let tick = 0; tick < 24; tick++) {
        const angle = (tick * Math.PI) / 12;
        const from = (tick % 2 === 0 ? 0.8 : 0.86) * radius;
        context.moveTo(x + from * Math.cos(angle), y + from * Math.sin(angle));
        context.lineTo(x + 0.97 * radius * Math.cos(angle), y + 0.97 * radius * Math.sin(angle));
      }
      context.stroke();
      context.globalAlpha = 1;
      fillDisc(context, x, y, 0.12 * radius);
    }
  }
}

function ring(context: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.stroke();
}
