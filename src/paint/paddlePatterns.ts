/**
 * The artwork on the rubber of patterned paddles. Painters get the drawing clipped to the blade and work in
 * template pixels; the order of their random draws is fixed, so a paddle repainted larger looks the same.
 */
import type { PaddlePattern } from '#core/catalogue/lookTypes';
import { aboutPoint, fillDisc, fillSparkle, linearGradient, radialGradient, type Stops } from './canvas';
import { black, cssColour, cssFaded, darken, white } from './colours';
import type { Blade, Point } from './paddleOutline';
import { feathers } from './phoenixPattern';
import type { Random } from './seeds';

export interface PatternBrush {
  context: CanvasRenderingContext2D;
  blade: Blade;
  rubber: number;
  accent: number;
  random: Random;
}

const fullTurn = Math.PI * 2;

export function paintLookPattern(pattern: PaddlePattern, brush: PatternBrush): void {
  // A pattern without an entry in the table draws nothing and leaves the plain rubber.
  lookPatterns[pattern]?.(brush);
}

const lookPatterns: Partial<Record<PaddlePattern, (brush: PatternBrush) => void>> = {
  weave,
  blossom,
  swirl,
  cracks,
  nebula,
  feathers,
};

/** A round glow over the whole blade; offsets count from the blade's centre. */
function glow(
  { context, blade }: PatternBrush,
  [dx, dy, from, to]: readonly [number, number, number, number],
  stops: Stops,
): void {
  const { cx, cy, br, ry } = blade;
  context.fillStyle = radialGradient(context, [cx + dx, cy + dy, from, cx + dx, cy + dy, to], stops);
  context.fillRect(cx - br, cy - ry, 2 * br, 2 * ry);
}

function strokeLine(
  context: CanvasRenderingContext2D,
  points: readonly Point[],
  style: string,
  width: number,
) {
  context.strokeStyle = style;
  context.lineWidth = width;
  context.beginPath();
  // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
  for (const [x, y] of points) context.lineTo(x, y);
  context.stroke();
}

/** Carbon fibre under a slanted double band. */
function weave({ context, blade, accent }: PatternBrush): void {
  const { cx, cy, br, ry } = blade;
  const across: Stops = [
    [0, white(0.13)],
    [0.5, white(0.03)],
    [1, white(0.13)],
  ];
  const down: Stops = [
    [0, black(0.25)],
    [0.5, white(0.07)],
    [1, black(0.25)],
  ];
  for (let y = cy - ry, row = 0; y < cy + ry; y += 9, row++) {
    for (let x = cx - br, column = 0; x < cx + br; x += 9, column++) {
      // Two cells across, then two down, shifted by one cell in each row: row 0 has columns 0 and
      // 1 horizontal, row 1 has columns 0 and 3. That shift makes the diagonal of a twill.
      const horizontal = (column + row) % 4 < 2;
      context.fillStyle = horizontal
        ? linearGradient(context, [x, 0, x + 9, 0], across)
        : linearGradient(context, [0, y, 0, y + 9], down);
      // Half a pixel is left free on each side, so a line of bare rubber separates the threads.
      context.fillRect(x + 0.5, y + 0.5, 8, 8);
    }
  }
  // Inside the callback the blade's centre is the origin. The bars are 300 long so that their
  // slanted ends lie beyond the blade, where the clip removes them.
  aboutPoint(context, cx, cy, -0.6, () => {
    context.fillStyle = cssFaded(accent, 0.9);
    context.fillRect(-150, 0.38 * ry, 300, 12);
    context.fillStyle = cssFaded(accent, 0.45);
    context.fillRect(-150, 0.38 * ry + 17, 300, 4);
  });
}

/**
 * Offset from the blade's centre, then size. Later flowers overlap earlier ones.
 */
const flowers = [
  [-70, 36, 26],
  [-58, -60, 22],
  [-6, 4, 30],
  [48, -26, 24],
  [80, -56, 18],
  [24, 58, 16],
  [-34, -22, 14],
  [70, 40, 13],
] as const;

/** A cherry branch in flower. */
function blossom({ context, blade, rubber, accent, random }: PatternBrush): void {
  const { cx, cy, br, ry } = blade;
  const petal = (x: number, y: number, rx: number, height: number, turn: number) => {
    context.beginPath();
    context.ellipse(x, y, rx, height, turn, 0, fullTurn);
    context.fill();
  };
  aboutPoint(context, cx, cy, 0, () => {
    context.strokeStyle = 'rgba(92,52,48,0.85)';
    context.lineCap = 'round';
    context.lineWidth = 7;
    context.beginPath();
    context.moveTo(-br, 0.55 * ry);
    context.quadraticCurveTo(-10, 10, br, -0.45 * ry);
    context.stroke();
    context.lineWidth = 4;
    context.beginPath();
    context.moveTo(-20, 14);
    context.quadraticCurveTo(-30, -30, -60, -62);
    context.stroke();
  });
  for (const [dx, dy, size] of flowers) {
    aboutPoint(context, cx + dx, cy + dy, random() * 2, () => {
      context.fillStyle = cssFaded(accent, 0.92);
      for (let i = 0; i < 5; i++) {
        // The turns add up, so five petals complete the circle. Each has its centre at 0.55 of the
        // size and the same half-length, so it starts at the flower's middle and reaches 1.1 times
        // the size: 33 pixels for a size of 30.
        context.rotate(fullTurn / 5);
        petal(0, -0.55 * size, 0.36 * size, 0.55 * size, 0);
      }
      // Drawn after the petals to cover the point where they meet.
      context.fillStyle = cssColour(darken(rubber, 0.62));
      fillDisc(context, 0, 0, 0.22 * size);
    });
  }
  context.fillStyle = cssFaded(accent, 0.7);
  for (let i = 0; i < 10; i++) {
    const x = cx + (random() - 0.5) * 1.8 * br;
    const y = cy + (random() - 0.5) * 1.8 * ry;
    petal(x, y, 4, 7, random() * 3);
  }
}

/** A vortex with four arms. */
function swirl(brush: PatternBrush): void {
  const { context, blade, accent } = brush;
  const { cx, cy, br } = blade;
  glow(
    brush,
    [0, 0, 4, br],
    [
      [0, 'rgba(210,222,238,0.55)'],
      [0.35, 'rgba(120,135,155,0.1)'],
      [1, 'rgba(10,14,22,0.45)'],
    ],
  );
  context.lineCap = 'round';
  for (let arm = 0; arm < 4; arm++) {
    const points = Array.from({ length: 41 }, (_, i): Point => {
      // With a half-width of 100 the radius grows from 8 to 113 while the arm turns by 3.4
      // radians, a little over half a circle. The arms thus run off the blade, and the disc of
      // radius 9 hides their inner ends.
      const radius = 8 + 1.05 * br * (i / 40);
      const angle = (arm * Math.PI) / 2 + 3.4 * (i / 40);
      return [cx + Math.cos(angle) * radius, cy + 1.06 * Math.sin(angle) * radius];
    });
    const shadow = points.map(([x, y]): Point => [x + 3, y + 4]);
    strokeLine(context, shadow, 'rgba(20,26,36,0.35)', 13);
    strokeLine(context, points, 'rgba(236,243,252,0.78)', 8);
  }
  context.fillStyle = cssFaded(accent, 0.95);
  fillDisc(context, cx, cy, 9);
}

/** Lava that glows through cracked rock. */
function cracks(brush: PatternBrush): void {
  const { context, blade, accent, random } = brush;
  const { cx, cy, br, ry } = blade;
  for (let i = 0; i < 14; i++) {
    const dx = (random() - 0.5) * 2 * br;
    const dy = (random() - 0.5) * 2 * ry;
    const radius = 30 + random() * 30;
    const colour = random() < 0.4 ? accent : 0x4a3a34;
    glow(
      brush,
      [dx, dy, 2, radius],
      [
        [0, cssFaded(colour, 0.22)],
        [1, cssFaded(colour, 0)],
      ],
    );
  }

  // All cracks are collected before any is drawn, because they are stroked in several passes.
  const lines: Point[][] = [];
  // Walks in steps of 11 pixels, turning by up to 0.45 radians each time. A branch gets the steps
  // left minus two: one that leaves at i = 3 of 12 has 7. Near the end that can be zero or less,
  // which yields a single point and no visible stroke. The depth limit stops branches after the
  // second level.
  const walk = (fromX: number, fromY: number, heading: number, steps: number, depth: number): void => {
    let [x, y, angle] = [fromX, fromY, heading];
    const line: Point[] = [[x, y]];
    for (let i = 0; i < steps; i++) {
      angle += (random() - 0.5) * 0.9;
      x += Math.cos(angle) * 11;
      y += Math.sin(angle) * 11;
      line.push([x, y]);
      if (depth < 2 && random() < 0.16) {
        walk(x, y, angle + (random() < 0.5 ? 0.9 : -0.9), steps - i - 2, depth + 1);
      }
    }
    lines.push(line);
  };
  for (let k = 0; k < 6; k++) {
    // The spread of up to 0.5 radians is less than the 1.05 between neighbours, so the six cracks
    // leave the centre in separate directions.
    const angle = (k / 6) * fullTurn + random() * 0.5;
    walk(cx + Math.cos(angle) * 14, cy + Math.sin(angle) * 14, angle, 12, 0);
  }

  context.lineCap = 'round';
  context.lineJoin = 'round';
  const strokes = [
    [cssFaded(accent, 0.18), 14],
    [cssFaded(accent, 0.55), 6],
    [cssFaded(0xffe9a0, 0.95), 2.2],
  ] as const;
  // Width is the outer loop so that every wide glow lies below every bright core. The other way
  // round, a later crack's glow would dull the cores already drawn where they cross.
  for (const [style, width] of strokes) {
    for (const line of lines) strokeLine(context, line, style, width);
  }
  context.fillStyle = radialGradient(
    context,
    [cx, cy, 2, cx, cy, 30],
    [
      [0, 'rgba(255,240,180,0.95)'],
      [0.4, cssFaded(accent, 0.7)],
      [1, cssFaded(accent, 0)],
    ],
  );
  context.fillRect(cx - 40, cy - 40, 80, 80);
}

/**
 * Offset from the blade's centre, then radius and colour. The nebula takes its colours from here,
 * not from the paddle's accent.
 */
const clouds = [
  [-40, -30, 80, 0xd23cff],
  [45, 25, 75, 0xff4f9a],
  [10, -60, 55, 0x3fa8ff],
  [-30, 60, 60, 0x7a3cff],
  [60, -50, 40, 0xff7ad9],
] as const;

const sparkles = [
  [-38, -40, 14],
  [50, 30, 10],
  [22, -70, 7],
  [-60, 50, 8],
] as const;

function nebula(brush: PatternBrush): void {
  const { context, blade, random } = brush;
  const { cx, cy, br, ry } = blade;
  for (const [dx, dy, radius, colour] of clouds) {
    glow(
      brush,
      [dx, dy, 2, radius],
      [
        [0, cssFaded(colour, 0.6)],
        [1, cssFaded(colour, 0)],
      ],
    );
  }
  const starSize = () => (random() < 0.2 ? 2.5 : 1.5);
  for (let i = 0; i < 90; i++) {
    const x = cx + (random() - 0.5) * 2 * br;
    const y = cy + (random() - 0.5) * 2 * ry;
    context.fillStyle = white(0.35 + random() * 0.6);
    // Width and height are drawn separately, so some stars are oblong. Storing one size for both
    // would also shift the random sequence and move all later stars.
    context.fillRect(x, y, starSize(), starSize());
  }
  context.fillStyle = 'rgba(255,250,230,0.95)';
  for (const [dx, dy, size] of sparkles) fillSparkle(context, cx + dx, cy + dy, size);
}
