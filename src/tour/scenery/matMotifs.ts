/**
 * The patterns along a mat's border, a painter each.
 *
 * A band is drawn in units of its own depth: x runs along the mat's edge, y from the edge (0) toward the middle (1).
 * So whatever stands, stands with its feet toward the table.
 */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { black, cssColour } from '#paint/colours';
import type { MatMotif, MatRecipe } from './matRecipes';

interface MatBrush {
  readonly context: CanvasRenderingContext2D;
  readonly length: number; // of the band
  readonly band: string;
  readonly a: string;
  readonly b: string;
  readonly c: string;
}

const { cos, sin, PI } = Math;

/** The context's origin is the band's outer corner; lengths are in pixels. */
export function paintMotifBand(
  context: CanvasRenderingContext2D,
  { motif, band, ink, ink2, ink3 = ink2 }: MatRecipe,
  length: number,
  depth: number,
): void {
  context.save();
  context.scale(depth, depth);
  context.lineCap = 'round';
  context.lineJoin = 'round';
  motifs[motif]({
    context,
    length: length / depth,
    band: cssColour(band),
    a: cssColour(ink),
    b: cssColour(ink2),
    c: cssColour(ink3),
  });
  context.restore();
}

const motifs: Record<MatMotif, (brush: MatBrush) => void> = {
  /** Curls of mist, each with two puffs. */
  clouds(brush) {
    const { context, a, b } = brush;
    units(brush, 1.5, (x, i) => {
      const turn = i % 2 === 0 ? 1 : -1;
      context.strokeStyle = a;
      context.lineWidth = 0.07;
      context.beginPath();
      for (let step = 0; step <= 48; step++) {
        const angle = (step / 48) * 3.2 * PI;
        const radius = 0.04 + (0.22 * step) / 48;
        context.lineTo(x + turn * radius * cos(angle), 0.52 + radius * sin(angle));
      }
      context.stroke();
      for (const [aside, y, radius] of [
        [-0.36, 0.6, 0.17],
        [0.45, 0.62, 0.13],
      ]) {
        context.beginPath();
        context.arc(x + turn * aside, y, radius, PI, 2 * PI);
        context.stroke();
      }
    });
    rule(brush, b, 0.08, 0.04);
    rule(brush, b, 0.88, 0.04);
  },

  waves({ context, length, a }) {
    const swell = (x: number) => 0.22 * sin((2 * PI * x) / 1.6);
    context.fillStyle = a;
    for (const start of [0.08, 0.56]) {
      context.beginPath();
      for (let x = 0; x <= length + 0.1; x += 0.1) context.lineTo(x, start + 0.02 + swell(x));
      for (let x = length + 0.1; x >= -0.1; x -= 0.1) context.lineTo(x, start + 0.18 + swell(x));
      context.fill();
    }
  },

  lotus(brush) {
    const { context, a, b } = brush;
    rule(brush, a, 0.1, 0.05);
    rule(brush, a, 0.85, 0.05);
    units(brush, 1.3, (x) => {
      context.fillStyle = a;
      for (const [aside, height] of [
        [-0.31, 0.28],
        [0.31, 0.28],
        [-0.17, 0.42],
        [0.17, 0.42],
        [0, 0.56],
      ]) {
        const [tipX, tipY] = [x + aside, 0.78 - height];
        const bulge = 0.1;
        context.beginPath();
        context.moveTo(x, 0.78);
        context.quadraticCurveTo(x + 0.7 * aside - bulge, 0.78 - 0.4 * height, tipX, tipY);
        context.quadraticCurveTo(x + 0.7 * aside + bulge, 0.78 - 0.4 * height, x, 0.78);
        context.fill();
      }
      context.fillStyle = b;
      fillDisc(context, x + 0.65, 0.5, 0.08);
    });
  },

  /** As on a street plan of straight avenues. */
  lines(brush) {
    const { context, a, b } = brush;
    rule(brush, a, 0.3, 0.06);
    rule(brush, b, 0.62, 0.035);
    context.fillStyle = a;
    units(brush, 2.2, (x) => context.fillRect(x, 0.3, 0.06, 0.36));
  },

  /** Eight-pointed stars of cut tile. */
  zellige(brush) {
    const { context, band, a, b } = brush;
    units(brush, 0.95, (x, i) => {
      context.fillStyle = i % 2 === 0 ? a : b;
      for (const angle of [0, PI / 4]) {
        aboutPoint(context, x, 0.5, angle, () => context.fillRect(-0.3, -0.3, 0.6, 0.6));
      }
      context.fillStyle = band;
      fillDisc(context, x, 0.5, 0.135);
    });
  },

  /** Painted house walls: bold shapes in black outlines. */
  ndebele(brush) {
    const { context, a, b } = brush;
    const fills = [b, '#2f4f7a', '#b08a2a', '#3f6a3a'];
    const shapes = [
      [-0.48, 0.82, 0, 0.18, 0.48, 0.82],
      [-0.384, 0.2, 0.384, 0.2, 0.384, 0.8, -0.384, 0.8],
      [0, 0.15, 0.432, 0.5, 0, 0.85, -0.432, 0.5],
    ];
    context.strokeStyle = a;
    context.lineWidth = 0.08;
    units(brush, 1.2, (x, i) => {
      context.fillStyle = fills[i % fills.length];
      polygon(context, x, shapes[i % shapes.length]);
      context.fill();
      context.stroke();
    });
    rule(brush, a, 0, 0.06);
    rule(brush, a, 0.94, 0.06);
  },

  stripes(brush) {
    const { context, a, b } = brush;
    context.lineWidth = 0.16;
    context.lineCap = 'butt';
    units(brush, 0.55, (x, i) => {
      context.strokeStyle = i % 2 === 0 ? a : b;
      context.beginPath();
      context.moveTo(x - 0.36, 1.2); // past both edges: the band cuts them straight
      context.lineTo(x + 0.36, -0.2);
      context.stroke();
    });
  },

  diamonds(brush) {
    const { context, a, b } = brush;
    rule(brush, a, 0.12, 0.04);
    rule(brush, a, 0.84, 0.04);
    units(brush, 0.9, (x, i) => {
      context.fillStyle = i % 2 === 0 ? a : b;
      polygon(context, x, [0, 0.22, 0.32, 0.5, 0, 0.78, -0.32, 0.5]);
      context.fill();
    });
  },

  /** Loops drawn around dots, as on a doorstep in the morning. */
  dots(brush) {
    const { context, a, b } = brush;
    context.strokeStyle = a;
    context.fillStyle = b;
    context.lineWidth = 0.05;
    units(brush, 0.7, (x, i) => {
      fillDisc(context, x, 0.5, 0.07);
      context.beginPath();
      context.ellipse(x, 0.5, 0.28, 0.2, i % 2 === 0 ? 0.6 : -0.6, 0, 2 * PI);
      context.stroke();
    });
  },

  scrolls(brush) {
    const { context, a, b } = brush;
    context.strokeStyle = a;
    units(brush, 1.4, (x, i) => {
      context.lineWidth = 0.06;
      context.beginPath();
      context.moveTo(x - 0.7, 0.5);
      context.bezierCurveTo(x - 0.45, 0.05, x - 0.2, 0.05, x, 0.5);
      context.bezierCurveTo(x + 0.2, 0.95, x + 0.45, 0.95, x + 0.7, 0.5);
      context.stroke();
      for (const [aside, y, start] of [
        [-0.315, 0.32, 0.2 * PI],
        [0.315, 0.68, 1.2 * PI],
      ]) {
        context.beginPath();
        context.arc(x + aside, y, 0.11, start, start + 1.6 * PI);
        context.stroke();
      }
      context.fillStyle = i % 2 === 0 ? b : a;
      context.beginPath();
      context.ellipse(x, 0.5, 0.07, 0.13, 0.6, 0, 2 * PI);
      context.fill();
    });
    rule(brush, a, 0.06, 0.035);
    rule(brush, a, 0.9, 0.035);
  },

  tricolour(brush) {
    for (const [i, colour] of [brush.a, brush.b, brush.c].entries())
      rule(brush, colour, 0.16 + 0.24 * i, 0.2);
  },

  chequer({ context, length, a, b }) {
    const seam = 0.01; // overlaps, so that no gap shows between two squares
    for (let column = 0; column * 0.5 < length; column++) {
      for (const row of [0, 1]) {
        context.fillStyle = (column + row) % 2 === 0 ? a : b;
        context.fillRect(column * 0.5, row * 0.5, 0.5 + seam, 0.5 + seam);
      }
    }
  },

  tiles(brush) {
    const { context, a, b } = brush;
    const side = 0.92;
    context.strokeStyle = a;
    context.lineWidth = 0.04;
    units(brush, side, (x) => {
      context.strokeRect(x - side / 2, 0.5 - side / 2, side, side);
      context.fillStyle = a;
      for (let petal = 0; petal < 4; petal++) {
        aboutPoint(context, x, 0.5, PI / 4 + (petal * PI) / 2, () => {
          context.beginPath();
          context.ellipse(0.17 * side, 0, 0.16 * side, 0.07 * side, 0, 0, 2 * PI);
          context.fill();
        });
      }
      context.fillStyle = b;
      fillDisc(context, x, 0.5, 0.07 * side);
    });
  },

  /** Cut paper flags on a string. */
  papel(brush) {
    const { context, band, a, b, c } = brush;
    units(brush, 0.8, (x, i) => {
      context.fillStyle = [a, b, c][i % 3];
      const teeth = [4, 3, 2, 1].flatMap((tooth) => [0.18 * tooth - 0.36, 0.74, 0.18 * tooth - 0.45, 0.88]);
      polygon(context, x, [-0.36, 0.12, 0.36, 0.12, ...teeth, -0.36, 0.74]);
      context.fill();
      context.fillStyle = band;
      for (const [aside, y] of [
        [0, 0.3],
        [-0.17, 0.5],
        [0.17, 0.5],
        [0, 0.58],
      ])
        fillDisc(context, x + aside, y, 0.05);
    });
    rule(brush, b, 0.1, 0.03);
  },

  /** House fronts on a quay. */
  harbour({ context, length, a, b, c }) {
    const colours = [a, b, c, '#c7b9a2'];
    for (let x = 0, house = 0; x < length; house++) {
      const width = 0.42 + 0.04 * ((37 * house) % 5);
      const wall = 0.55 + 0.08 * ((53 * house) % 4);
      const eaves = 0.92 - wall;
      context.fillStyle = colours[house % colours.length];
      polygon(context, x, [0, 0.92, 0, eaves, width / 2, eaves - 0.14, width, eaves, width, 0.92]);
      context.fill();
      context.fillStyle = black(0.35);
      for (const across of [0.25, 0.58])
        context.fillRect(x + across * width, eaves + 0.6 * wall - 0.2 * wall, 0.18 * width, 0.2 * wall);
      x += width + 0.03;
    }
  },

  flames(brush) {
    const { context, a, b } = brush;
    rule(brush, a, 0.86, 0.05);
    units(brush, 0.62, (x, i) => {
      const lean = i % 2 === 0 ? -0.18 : 0.18;
      context.fillStyle = i % 3 === 2 ? b : a;
      context.beginPath();
      context.moveTo(x - 0.2, 0.84);
      context.bezierCurveTo(x - 0.36, 0.5, x - lean, 0.45, x + lean, 0.1);
      context.bezierCurveTo(x + 0.4 * lean, 0.45, x + 0.36, 0.5, x + 0.2, 0.84);
      context.fill();
    });
  },

  sails(brush) {
    const { context, a, b } = brush;
    rule(brush, b, 0.84, 0.06);
    context.fillStyle = a;
    units(brush, 1.1, (x) => {
      for (const [aside, height, opacity] of [
        [-0.25, 0.6, 0.85],
        [0, 0.72, 1],
        [0.25, 0.5, 0.7],
      ]) {
        const foot = 0.82;
        context.globalAlpha = opacity;
        context.beginPath();
        context.moveTo(x + aside - 0.2, foot);
        context.quadraticCurveTo(x + aside - 0.16, foot - 0.75 * height, x + aside + 0.14, foot - height);
        context.quadraticCurveTo(x + aside + 0.04, foot - 0.4 * height, x + aside + 0.18, foot);
        context.fill();
      }
      context.globalAlpha = 1;
    });
  },

  /** Wax-printed rings. */
  ankara(brush) {
    const { context, a, b, c } = brush;
    const inks = [a, b, c];
    units(brush, 0.95, (x, i) => {
      for (const [ring, radius] of [0.4, 0.28, 0.16].entries()) {
        context.fillStyle = inks[(i + ring) % 3];
        fillDisc(context, x, 0.5, radius);
      }
      context.fillStyle = inks[(i + 1) % 3];
      for (const y of [0.16, 0.84]) fillDisc(context, x + 0.48, y, 0.06);
    });
  },

  /** Flowers under painted eaves. */
  dancheong(brush) {
    const { context, a, b, c } = brush;
    rule(brush, b, 0.08, 0.1);
    rule(brush, c, 0.82, 0.08);
    units(brush, 0.9, (x) => {
      for (let petal = 0; petal < 8; petal++) {
        context.fillStyle = petal % 2 === 0 ? a : c;
        aboutPoint(context, x, 0.5, (petal * PI) / 4, () => {
          context.beginPath();
          context.ellipse(0.14, 0, 0.1, 0.05, 0, 0, 2 * PI);
          context.fill();
        });
      }
      context.fillStyle = b;
      fillDisc(context, x, 0.5, 0.07);
    });
  },

  /** The stars around a clock that tells more than the hour. */
  dial(brush) {
    const { context, a, b } = brush;
    rule(brush, a, 0.2, 0.04);
    rule(brush, a, 0.76, 0.04);
    units(brush, 0.8, (x, i) => {
      context.fillStyle = i % 2 === 0 ? a : b;
      context.beginPath();
      for (let corner = 0; corner < 10; corner++) {
        const radius = corner % 2 === 0 ? 0.16 : 0.06;
        const angle = (corner * PI) / 5 - PI / 2;
        context.lineTo(x + radius * cos(angle), 0.5 + radius * sin(angle));
      }
      context.fill();
    });
  },
};

/** Spreads a motif evenly, at least one, about as far apart as asked. */
function units({ length }: MatBrush, every: number, paint: (x: number, i: number) => void): void {
  const count = Math.max(1, Math.round(length / every));
  for (let i = 0; i < count; i++) paint(((i + 0.5) * length) / count, i);
}

function rule({ context, length }: MatBrush, colour: string, at: number, thickness: number): void {
  context.fillStyle = colour;
  context.fillRect(0, at, length, thickness);
}

/** `corners`: x from the unit's middle and y, in turn. */
function polygon(context: CanvasRenderingContext2D, x: number, corners: readonly number[]): void {
  context.beginPath();
  for (let i = 0; i < corners.length; i += 2) context.lineTo(x + corners[i], corners[i + 1]);
  context.closePath();
}
