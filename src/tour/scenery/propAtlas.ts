/** Paints the pictures of a city's props, cell by cell: the people on both sides, two banners, two plants. */
import type { CityScene } from '#core/tour/tourTypes';
import { clipped, linearGradient, makeCanvas } from '#paint/canvas';
import { black, mixLight, white } from '#paint/colours';
import type { PaintSteps } from '#paint/textureUpgrade';
import { type AtlasCell, atlasCells, atlasUnits } from './atlasCells';
import { paintFrontRow } from './frontRow';
import { paintPlant } from './plants';
import { ink, type PropColours, propColours } from './propColours';

/** Only what the city has, in small steps. The same city and size always give the same atlas. */
export function* paintPropAtlas(
  scene: CityScene,
  cityId: string,
  size: number,
): PaintSteps<HTMLCanvasElement> {
  const { canvas, context } = makeCanvas(size, size);
  context.scale(size / atlasUnits, size / atlasUnits);
  const colours = propColours(scene);
  context.fillStyle = white(1);
  context.fillRect(...atlasCells.white);

  if (scene.props.includes('crowd'))
    for (const [side, cell] of atlasCells.crowd.entries()) {
      openCell(context, cell);
      yield* paintFrontRow(context, cell, scene, cityId, side);
      context.restore();
    }
  if (scene.props.includes('banners'))
    for (const [variant, cell] of atlasCells.banners.entries()) {
      yield;
      openCell(context, cell);
      paintBanner(context, cell, colours, variant);
      context.restore();
    }
  if (scene.props.includes('plants'))
    for (const variant of [0, 1] as const) {
      yield;
      openCell(context, atlasCells.plants[variant]);
      paintPlant(context, atlasCells.plants[variant], cityId, variant, colours.floor);
      context.restore();
    }
  return canvas;
}

/** From here to the next `restore`, only the cell is painted, from its own corner. */
function openCell(context: CanvasRenderingContext2D, [x, y, w, h]: AtlasCell): void {
  context.save();
  context.translate(x, y);
  context.beginPath();
  context.rect(0, 0, w, h);
  context.clip();
}

/** A hanging cloth with a notch at its foot, and folds in it. */
function paintBanner(
  context: CanvasRenderingContext2D,
  [, , w, h]: AtlasCell,
  { cloth, light, accent }: PropColours,
  variant: number,
): void {
  const notch = 0.1 * h;
  const outline = new Path2D();
  outline.moveTo(6, 10);
  outline.lineTo(w - 6, 10);
  outline.lineTo(w - 6, h - 4);
  outline.lineTo(w / 2, h - 4 - notch);
  outline.lineTo(6, h - 4);
  clipped(context, outline, () => {
    context.fillStyle = ink(cloth);
    context.fillRect(0, 0, w, h);
    context.fillStyle = ink(mixLight(light, accent, 0.3), 0.55);
    for (const y of [22, h - notch - 34]) context.fillRect(0, y, w, 6);
    if (variant === 0) paintDiamonds(context, w, h - notch - 50, ink(accent, 0.85));
    else paintChevrons(context, w, h - notch - 60, ink(accent, 0.85));
    context.fillStyle = linearGradient(
      context,
      [0, 0, w, 0],
      [
        [0, black(0.35)],
        [0.3, black(0)],
        [0.55, white(0.06)],
        [0.8, black(0.12)],
        [1, black(0.38)],
      ],
    );
    context.fillRect(0, 0, w, h);
  });
  context.fillStyle = '#2a2420'; // the pole
  context.fillRect(0, 2, w, 9);
}

function paintDiamonds(context: CanvasRenderingContext2D, w: number, end: number, colour: string): void {
  context.fillStyle = colour;
  for (let y = 70; y < end; y += 62) {
    context.beginPath();
    context.moveTo(w / 2, y - 24);
    context.lineTo(w / 2 + 26, y);
    context.lineTo(w / 2, y + 24);
    context.lineTo(w / 2 - 26, y);
    context.fill();
  }
}

function paintChevrons(context: CanvasRenderingContext2D, w: number, end: number, colour: string): void {
  context.strokeStyle = colour;
  context.lineWidth = 11;
  for (let y = 60; y < end; y += 44) {
    context.beginPath();
    context.moveTo(18, y);
    context.lineTo(w / 2, y + 26);
    context.lineTo(w - 18, y);
    context.stroke();
  }
}
