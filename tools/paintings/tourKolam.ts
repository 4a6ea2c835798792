/** The paddle from Chennai: the drawing that welcomes guests at a door. Lengths are template pixels. */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { scaleLight } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { clouds, light, smooth } from './fields';
import { around, inlay, path } from './inlay';
import type { Pen } from './paddleBrush';
import type { TourFace } from './tourFaces';

const { cx, cy } = PADDLE_TEMPLATE;

/** A line of rice flour drawn round dots at the door, jasmine laid beside it. */
export function chennai(): TourFace {
  const earth = clouds(931, 30, 5);
  const gap = 28;
  const reach = 3;
  return {
    surface: {
      // The cloud field varies the light of the clay, and the second factor darkens it from 60 to
      // 190 pixels off the middle. A field value of 0.5 near the middle gives 0.6 + 0.3 = 0.9 of
      // the colour.
      colour: (x, y) =>
        scaleLight(light(0x9c3428), (0.6 + 0.6 * earth(x, y)) * smooth(190, 60, Math.hypot(x - cx, y - cy))),
      height: (x, y) => 4 * earth(x * 1.6, y * 1.6),
    },
    overlay(pen) {
      const inside = (i: number, j: number) => Math.abs(i) + Math.abs(j) <= reach;
      // Runs through a 7 by 7 grid and keeps the diamond within `reach`, 25 dots. Index 24 is the
      // middle, [0, 0]; index 0 is [-3, -3], whose sum of 6 is too far out. The 49, 7 and 3 belong
      // to a `reach` of 3 and must change with it.
      const dots = Array.from(
        { length: 49 },
        (_, at) => [(at % 7) - 3, Math.floor(at / 7) - 3] as const,
      ).filter(([i, j]) => inside(i, j));
      inlay(
        pen,
        0xfffaf0,
        (piece) => {
          piece.translate(cx, cy);
          for (const [i, j] of dots) {
            for (let quarter = 0; quarter < 4; quarter++) {
              // `a` is the step to the neighbour this quarter starts toward, `b` the one a quarter
              // turn on. Rounding removes the tiny remainders of sine and cosine, so both are
              // whole grid steps. For the dot [3, 0] the first quarter looks at [4, 0] and [3, 1],
              // both outside, and turns back twice.
              const turn = (quarter * Math.PI) / 2;
              const [ax, ay] = [Math.round(Math.cos(turn)), Math.round(Math.sin(turn))];
              const [bx, by] = [-ay, ax];
              loopPart(piece, [i * gap, j * gap], turn, inside(i + ax, j + ay), inside(i + bx, j + by), gap);
            }
          }
        },
        1.3,
      );
      inlay(
        pen,
        0xffc844,
        (piece) => {
          for (const [i, j] of dots) fillDisc(piece, cx + i * gap, cy + j * gap, 4.2);
        },
        1.2,
      );
      for (const [x, y] of [
        [56, 48],
        [200, 48],
        [56, 188],
        [200, 188],
      ] as const) {
        for (const [dx, dy, size] of [
          [-11, 6, 0.8],
          [11, 5, 0.8],
          [0, -7, 1],
        ] as const)
          jasmine(pen, x + dx, y + dy, size);
      }
    },
  };
}

/**
 * A quarter of the line round one dot. Toward a neighbour the line crosses over to it, elsewhere it turns back.
 */
function loopPart(
  pen: Pen,
  [x, y]: readonly [number, number],
  turn: number,
  crossesHere: boolean,
  crossesNext: boolean,
  gap: number,
): void {
  const half = gap / 2;
  const slant = half * 0.55;
  const rim = half * 1.04;
  pen.save();
  pen.translate(x, y);
  pen.rotate(turn);
  pen.lineWidth = 3.6;
  pen.beginPath();
  pen.moveTo(crossesHere ? half : rim, 0);
  // Toward a neighbour the line meets the halfway point at 45°, so it runs straight on into the
  // neighbour's quarter: with `gap` 28 it leaves (14, 0) toward (8.6, 5.4). Elsewhere it passes
  // the axis at a right angle, at 14.56, and joins the next quarter of the same dot without a
  // corner.
  const [fromX, fromY] = crossesHere ? [half - slant * 0.7, slant * 0.7] : [rim, slant * 1.2];
  const [toX, toY] = crossesNext ? [slant * 0.7, half - slant * 0.7] : [slant * 1.2, rim];
  pen.bezierCurveTo(fromX, fromY, toX, toY, 0, crossesNext ? half : rim);
  pen.stroke();
  pen.restore();
}

function jasmine(pen: Pen, x: number, y: number, size: number): void {
  // No turn is wanted; the call moves the origin to the heart of the flower, so that the scaling
  // leaves it in place.
  aboutPoint(pen, x, y, 0, () => {
    pen.scale(size, size);
    inlay(
      pen,
      0xfffdf4,
      (piece) => around(piece, [0, 0], 5, () => path(piece, 'M0 0C-7 -6 -6 -13 0 -17C6 -13 7 -6 0 0Z')),
      1.1,
    );
    inlay(pen, 0xf0d060, (piece) => fillDisc(piece, 0, 0, 2.6), 0.6);
  });
}
