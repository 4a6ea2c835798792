/** Paints the pictures of a city's props, cell by cell: two rows of people, two banners, two plants. */
import type { CityScene } from '#core/tour/tourTypes';
import { blurCanvas, clipped, linearGradient, makeCanvas } from '#paint/canvas';
import { black, type LinearColour, mixLight, scaleLight, white } from '#paint/colours';
import { type Random, seededRandom } from '#paint/seeds';
import type { PaintSteps } from '#paint/textureUpgrade';
import { type AtlasCell, atlasCells, atlasUnits } from './atlasCells';
import { paintPlant } from './plants';
import { ink, type PropColours, propColours } from './propColours';

/** One picture a step. The same city and size always give the same atlas. */
export function* paintPropAtlas(
  scene: CityScene,
  cityId: string,
  size: number,
): PaintSteps<HTMLCanvasElement> {
  const { canvas, context } = makeCanvas(size, size);
  context.scale(size / atlasUnits, size / atlasUnits);
  const colours = propColours(scene);
  const random = seededRandom(`${cityId}:atlas`);

  context.fillStyle = white(1);
  context.fillRect(...atlasCells.white);
  for (const [row, cell] of atlasCells.crowd.entries()) {
    yield;
    inCell(context, cell, (w, h) =>
      context.drawImage(paintCrowd(w / 2, h / 2, colours, scene.crowd, random, row === 1), 0, 0, w, h),
    );
  }
  for (const [variant, cell] of atlasCells.banners.entries()) {
    yield;
    inCell(context, cell, (w, h) => paintBanner(context, w, h, colours, variant));
  }
  for (const variant of [0, 1] as const) {
    yield;
    inCell(context, atlasCells.plants[variant], (w, h) =>
      paintPlant(context, [w, h], cityId, variant, colours, random),
    );
  }
  return canvas;
}

function inCell(
  context: CanvasRenderingContext2D,
  [x, y, w, h]: AtlasCell,
  paint: (w: number, h: number) => void,
): void {
  context.save();
  context.translate(x, y);
  context.beginPath();
  context.rect(0, 0, w, h);
  context.clip();
  paint(w, h);
  context.restore();
}

/** Three rows of people, out of focus and darker toward the back: nobody there competes with the ball. */
function paintCrowd(
  width: number,
  height: number,
  { primary, accent, light, cloth }: PropColours,
  density: number,
  random: Random,
  isShifted: boolean,
): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(width, height);
  const across = 4; // the row's length in heights
  context.scale(width / across, height);
  const full = Math.min(1, Math.max(0, density));
  const evening = scaleLight(primary, 0.28); // lies on every face
  const shirts: readonly LinearColour[] = [
    scaleLight(primary, 0.42),
    scaleLight(accent, 0.38),
    scaleLight(light, 0.16),
    [0.035, 0.035, 0.04],
    scaleLight(cloth, 0.5),
  ];
  const rim = scaleLight(light, 0.3);
  for (const row of [2, 1, 0]) {
    const size = 1 - 0.12 * row;
    const shade = 1 - 0.2 * row;
    const gap = 0.46 * size;
    const end = across - 0.2 * size; // nobody is cut in half
    for (let seat = gap * (0.45 + 0.25 * random()) + (isShifted ? 0.1 : 0); seat < end; seat += gap) {
      if (random() > 0.3 + 0.7 * full) continue;
      const x = Math.min(end, seat + 0.12 * (random() - 0.5));
      const pick = Math.floor(shirts.length * random());
      const place = { x, foot: 1 - 0.25 * row, size, isCheering: random() < 0.1 * full };
      const shirt = scaleLight(shirts[pick], shade);
      const face = scaleLight(mixLight(evening, faces[pick % faces.length], 0.6), shade);
      // The lamps stand behind them: each has a bright edge on top.
      const edge = ink(rim, shade);
      paintPerson(context, { ...place, foot: place.foot - 0.014 }, [edge, edge, edge, edge]);
      paintPerson(context, place, [ink(shirt), ink(shirt, 0.35), ink(face), ink(face, 0.3)]);
    }
  }
  context.resetTransform();
  blurCanvas(canvas, 1.6, 1);
  return canvas;
}

const faces: readonly LinearColour[] = [
  [0.44, 0.26, 0.19],
  [0.14, 0.07, 0.045],
  [0.6, 0.4, 0.3],
];

/** Stands on the floor, where the shirt has grown dark: gaps in the rows before show nobody in the air. */
function paintPerson(
  context: CanvasRenderingContext2D,
  { x, foot, size, isCheering }: { x: number; foot: number; size: number; isCheering: boolean },
  [shirt, legs, face, hair]: readonly [string, string, string, string],
): void {
  const shoulders = foot - 0.4 * size;
  const oval = (y: number, w: number, h: number, colour: string): void => {
    context.fillStyle = colour;
    context.beginPath();
    context.ellipse(x, foot + y * size, w * size, h * size, 0, 0, 2 * Math.PI);
    context.fill();
  };
  oval(-0.53, 0.095, 0.115, hair);
  oval(-0.43, 0.045, 0.09, face);
  oval(-0.5, 0.072, 0.09, face);
  context.fillStyle = linearGradient(
    context,
    [0, shoulders, 0, 1],
    [
      [0, shirt],
      [1, legs],
    ],
  );
  context.beginPath();
  context.roundRect(x - 0.2 * size, shoulders, 0.4 * size, 1.2 - shoulders, 0.13 * size);
  context.fill();
  if (isCheering) context.fillRect(x + 0.13 * size, foot - 0.66 * size, 0.07 * size, 0.3 * size);
}

/** A hanging cloth with a notch at its foot, and folds in it. */
function paintBanner(
  context: CanvasRenderingContext2D,
  w: number,
  h: number,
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
