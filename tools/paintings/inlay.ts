/**
 * Pictures put together of cut pieces, as in marquetry: each has a lit rim toward the lamp at the upper left, a dark one
 * on the other side, and a shadow on what lies below. Lengths are template pixels.
 */
import {
  aboutPoint,
  type Canvas,
  linearGradient,
  makeCanvas,
  radialGradient,
  type Stops,
} from '#paint/canvas';
import { black, cssColour, cssFaded, mixLight, scaleLight, white } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { clouds, light, ramp, type Surface } from './fields';
import type { Pen } from './paddleBrush';
import { template } from './paddleFile';

const { cx } = PADDLE_TEMPLATE;
const scale = 3;

type Fill = number | CanvasGradient;

/**
 * Lays down one piece, drawn in the pen's own frame; a text is the path round it. `rise` is how wide its rims are, below
 * 0 for a sunken piece.
 */
export function inlay(pen: Pen, fill: Fill, piece: string | ((pen: Pen) => void), rise = 2): void {
  const { canvas, context } = makeCanvas(template[0] * scale, template[1] * scale);
  context.setTransform(pen.getTransform());
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.fillStyle = typeof fill === 'number' ? cssColour(fill) : fill;
  context.strokeStyle = context.fillStyle;
  if (typeof piece === 'string') path(context, piece);
  else piece(context);
  const { cut, x, y } = cutOut(canvas);
  if (rise !== 0) {
    const rims = [rim(cut, rise, white(0.6)), rim(cut, -rise, black(0.55))];
    cut.context.globalCompositeOperation = 'source-atop';
    for (const each of rims) cut.context.drawImage(each, 0, 0);
  }

  pen.save();
  if (rise > 0) {
    pen.shadowColor = black(0.5);
    pen.shadowBlur = (1 + 1.6 * rise) * scale;
    pen.shadowOffsetX = 0.9 * rise * scale;
    pen.shadowOffsetY = 1.2 * rise * scale;
  }
  pen.resetTransform();
  pen.drawImage(cut.canvas, x, y);
  pen.restore();
}

/** Only the part that is drawn on: most pieces are small, and rims and shadows take time. */
function cutOut(canvas: HTMLCanvasElement): { cut: Canvas; x: number; y: number } {
  const step = 12; // pixels
  const [columns, rows] = [canvas.width / step, canvas.height / step];
  const { context } = makeCanvas(columns, rows);
  context.drawImage(canvas, 0, 0, columns, rows);
  const { data } = context.getImageData(0, 0, columns, rows);
  let [left, top, right, bottom] = [columns, rows, 0, 0];
  for (let at = 0; at < columns * rows; at++) {
    if (data[4 * at + 3] === 0) continue;
    left = Math.min(left, at % columns);
    right = Math.max(right, at % columns);
    top = Math.min(top, Math.floor(at / columns));
    bottom = Math.max(bottom, Math.floor(at / columns));
  }
  const [x, y] = [(left - 1) * step, (top - 1) * step];
  const cut = makeCanvas((right - left + 3) * step, (bottom - top + 3) * step);
  cut.context.drawImage(canvas, -x, -y);
  return { cut, x, y };
}

/** What is left of a piece when it is cut away from itself, a little to one side. */
function rim({ canvas }: Canvas, width: number, colour: string): HTMLCanvasElement {
  const left = makeCanvas(canvas.width, canvas.height);
  const { context } = left;
  context.drawImage(canvas, 0, 0);
  context.globalCompositeOperation = 'source-in';
  context.fillStyle = colour;
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.globalCompositeOperation = 'destination-out';
  context.filter = `blur(${0.3 * Math.abs(width) * scale}px)`;
  context.drawImage(canvas, 0.6 * width * scale, 0.7 * width * scale);
  return left.canvas;
}

/** Colours from one height to another. */
export const down = (pen: Pen, from: number, to: number, ...colours: readonly number[]): CanvasGradient =>
  linearGradient(pen, [0, from, 0, to], evenly(colours));

/** Colours from the left to the right. */
export const across = (pen: Pen, from: number, to: number, ...colours: readonly number[]): CanvasGradient =>
  linearGradient(pen, [from, 0, to, 0], evenly(colours));

const evenly = (colours: readonly number[]): Stops =>
  colours.map((colour, i) => [i / (colours.length - 1), cssColour(colour)]);

/** Light about a point. */
export function halo(pen: Pen, x: number, y: number, radius: number, colour: number, strength = 1): void {
  pen.save();
  pen.globalCompositeOperation = 'lighter';
  pen.fillStyle = radialGradient(
    pen,
    [x, y, 0, x, y, radius],
    [
      [0, cssFaded(colour, strength)],
      [0.4, cssFaded(colour, 0.4 * strength)],
      [1, cssFaded(colour, 0)],
    ],
  );
  pen.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
  pen.restore();
}

export function path(pen: Pen, text: string): void {
  pen.fill(new Path2D(text));
}

export function line(pen: Pen, width: number, text: string): void {
  pen.lineWidth = width;
  pen.stroke(new Path2D(text));
}

/** Draws the same on both sides of the paddle's middle. */
export function mirrored(pen: Pen, draw: () => void): void {
  for (const side of [1, -1]) {
    pen.save();
    pen.translate(cx, 0);
    pen.scale(side, 1);
    pen.translate(-cx, 0);
    draw();
    pen.restore();
  }
}

/** Draws the same several times round a point, which is the origin of the drawing; up is outward. */
export function around(
  pen: Pen,
  [x, y]: readonly [number, number],
  count: number,
  draw: (index: number) => void,
  start = 0,
): void {
  for (let i = 0; i < count; i++) {
    aboutPoint(pen, x, y, start + (2 * Math.PI * i) / count, () => draw(i));
  }
}

/** Air from the top of the blade to its foot, with drifting clouds in it. */
export function sky(seed: number, colours: readonly number[], cloudy = 0.35): Surface {
  const drift = clouds(seed, 70);
  const air = colours.map(light);
  return {
    colour(x, y) {
      const cloud = drift(x * 0.6, y * 2.2) - 0.5;
      return scaleLight(
        mixLight(ramp(air, y / 230), ramp(air, y / 230 + cloudy), cloud + 0.5),
        1 + 0.8 * cloud,
      );
    },
  };
}
