/**
 * How the cords of a net run, on a strip one cell wide that repeats along the net. Cords that leave the strip
 * at one side come back at the other; they run a little past the edge so that no round end shows.
 *
 * Cells as small as a real net's run together at playing distance, so a pattern has larger ones.
 */
import type { NetWeave } from '#core/catalogue/lookTypes';

export type Segment = readonly [x0: number, y0: number, x1: number, y1: number];

interface WeaveLayout {
  segments: Segment[];
  knots: (readonly [x: number, y: number])[];
  width: number; // px, of a cord
  knotRadius: number; // px
}

type PlainWeave = Exclude<NetWeave, 'square'>;

/** The width of a weave's cell, in cells of the plain net. */
export const weaveCells: Readonly<Record<NetWeave, number>> = { square: 1, fine: 1, diamond: 3, hex: 3 };

export function netWeaveLayout(weave: PlainWeave, cell: number, rows: number): WeaveLayout {
  return layouts[weave](cell, rows);
}

const layouts: Record<PlainWeave, (cell: number, rows: number) => WeaveLayout> = {
  fine(cell, rows) {
    const columns = [cell / 4, (cell * 3) / 4];
    const height = cell * rows;
    const segments: Segment[] = columns.map((x) => [x, -2, x, height + 2]);
    const knots: [number, number][] = [];
    for (let y = cell / 4; y < height; y += cell / 2) {
      segments.push([-2, y, cell + 2, y]);
      for (const x of columns) knots.push([x, y]);
    }
    return { segments, knots, width: 2.8, knotRadius: 2.8 };
  },

  diamond(cell, rows) {
    const segments: Segment[] = [];
    const knots: [number, number][] = [];
    for (let row = 0; row < rows; row++) {
      const top = row * cell;
      segments.push([-3, top - 3, cell + 3, top + cell + 3], [cell + 3, top - 3, -3, top + cell + 3]);
      knots.push([cell / 2, top + cell / 2], [0, top], [cell, top]);
    }
    return { segments, knots, width: 0.11 * cell, knotRadius: 0.12 * cell };
  },

  /** Hexagons that stand on a point, whole periods of two rows each from the tape to the bottom. */
  hex(cell, rows) {
    const period = (cell * rows) / Math.round(rows / 1.8);
    const middle = cell / 2;
    const segments: Segment[] = [];
    const knots: [number, number][] = [];
    for (let top = 0; top < cell * rows - 1; top += period) {
      const shoulder = top + period / 6;
      const waist = top + period / 2;
      const foot = top + (period * 2) / 3;
      for (const side of [0, cell]) {
        segments.push(
          [middle, top, side, shoulder],
          [side, shoulder, side, waist],
          [side, waist, middle, foot],
        );
        knots.push([side, shoulder], [side, waist]);
      }
      segments.push([middle, foot, middle, top + period]);
      knots.push([middle, top], [middle, foot]);
    }
    return { segments, knots, width: 0.1 * cell, knotRadius: 0.1 * cell };
  },
};
