/** What the painters of paddles share. Lengths are template pixels. */
import { fillSparkle } from '#paint/canvas';
import { cssFaded, white } from '#paint/colours';
import { drawn, type Field } from './fields';
import { template } from './paddleFile';

/**
 * Gives the painters of faces a small set of pen helpers. One turns a pen drawing into a field
 * that a surface can sample point by point, while the others draw straight onto the pen they are
 * given. The two for the handle take their stripes or rings first and return a function of the
 * pen, which fits the inlay of a face.
 */
export type Pen = CanvasRenderingContext2D;
export type Points = readonly (readonly [x: number, y: number])[];

/** What a drawing covers. */
export function shape(draw: (pen: Pen) => void, soft = 0): Field {
  return drawn(template, 3, soft, draw);
}

export function oval(pen: Pen, x: number, y: number, rx: number, ry: number, turn = 0): void {
  pen.beginPath();
  pen.ellipse(x, y, rx, ry, turn, 0, 2 * Math.PI);
  pen.fill();
}

export function outline(pen: Pen, points: Points): void {
  pen.beginPath();
  // On an empty path the first lineTo only sets the starting point, so no moveTo is needed. The
  // path stays open: a caller that wants the last side must close it.
  for (const [x, y] of points) pen.lineTo(x, y);
}

export function polyline(pen: Pen, points: Points, width: number): void {
  pen.lineWidth = width;
  outline(pen, points);
  pen.stroke();
}

export function sparkle(pen: Pen, x: number, y: number, size: number): void {
  pen.fillStyle = white(0.95);
  fillSparkle(pen, x, y, size);
}

/** Stripes of veneer down the handle. */
export const laminate =
  (stripes: readonly (readonly [x: number, width: number, colour: string])[]) =>
  (pen: Pen): void => {
    for (const [x, width, colour] of stripes) {
      pen.fillStyle = colour;
      pen.fillRect(x, 200, width, 132);
    }
  };

/** Rings round the handle. */
export const bands =
  (colour: number, rows: readonly (readonly [y: number, height: number])[]) =>
  (pen: Pen): void => {
    pen.fillStyle = cssFaded(colour, 0.85);
    for (const [y, height] of rows) pen.fillRect(90, y, 80, height);
  };
