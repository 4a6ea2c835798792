/**
 * What ball trails are drawn with. The game tints these pictures by their brightness: `neutral` keeps the trail's own
 * colour, white makes it lighter, dark stays dark.
 */
import { aboutPoint, fillDisc, linearGradient, makeCanvas, radialGradient, type Stops } from '#paint/canvas';
import { black, cssFaded, white } from '#paint/colours';
import { paintRandom } from '#paint/seeds';
import { clouds, paintSurface } from './fields';
import type { Paintings } from './studio';

type Pen = CanvasRenderingContext2D;

/**
 * At 220 of 255 it leaves room above it, so that white still shows as a highlight.
 */
const neutral = 0xdcdcdc;
const ink = '#1b1b22';

/**
 * Round caps and joins are set before drawing, and the marks count on them for soft line ends and
 * blunt outline corners. The canvas starts out transparent, and what a mark leaves unpainted stays
 * so.
 */
function drawing(width: number, height: number, draw: (pen: Pen) => void): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(width, height);
  context.lineCap = 'round';
  context.lineJoin = 'round';
  draw(context);
  return canvas;
}

const tint = (opacity: number) => cssFaded(neutral, opacity);

/**
 * Gradient and disc share one radius, so stop 1 falls exactly on the rim. Stops that end at
 * opacity 0 therefore fade out without a hard edge.
 */
function disc(pen: Pen, [x, y, radius]: readonly [number, number, number], stops: Stops): void {
  pen.fillStyle = radialGradient(pen, [x, y, 0, x, y, radius], stops);
  fillDisc(pen, x, y, radius);
}

/** Its rim touches the picture's edge: the picture's size is the ring's. */
function sonarRing(pen: Pen): void {
  // A radius of 63.5 stops half a pixel short of the border. The white band from 0.87 to 0.95 lies
  // between about 55 and 60 pixels from the middle.
  disc(
    pen,
    [64, 64, 63.5],
    [
      [0, tint(0.04)],
      [0.55, tint(0.1)],
      [0.82, tint(0.4)],
      [0.87, white(1)],
      [0.95, white(1)],
      [1, white(0)],
    ],
  );
}

/** Flies to the right, its tail behind it. */
function inkDroplet(pen: Pen): void {
  pen.fillStyle = tint(1);
  pen.beginPath();
  // The outline starts at the tail's tip, goes round the head and comes back to the same point, so
  // it needs no closing line.
  pen.moveTo(4, 36);
  pen.bezierCurveTo(40, 32, 62, 7, 92, 7);
  pen.bezierCurveTo(112, 7, 123, 20, 123, 35);
  pen.bezierCurveTo(123, 50, 112, 63, 92, 63);
  pen.bezierCurveTo(62, 63, 40, 39, 4, 36);
  pen.fill();
  pen.fillStyle = white(0.85);
  pen.beginPath();
  pen.ellipse(93, 21, 14, 5, 0.15, 0, 2 * Math.PI);
  pen.fill();
}

function inkSplat(pen: Pen): void {
  const random = paintRandom(31);
  pen.fillStyle = tint(1);
  const arms = 15;
  pen.beginPath();
  for (let i = 0; i < arms; i++) {
    // A point within the slice of arm i, which is 24 degrees wide: turn 0 is its start, 1 its end.
    // For arm 0, turn 0.5 lies at 12 degrees.
    const at = (turn: number, reach: number): [number, number] => {
      const angle = ((i + turn) / arms) * 2 * Math.PI;
      return [128 + reach * Math.cos(angle), 128 + reach * Math.sin(angle)];
    };
    const reach = 82 + random() * 34;
    // Just the first arm moves the pen. Every arm ends at turn 1 and distance 58, where the next
    // begins, and the last one arrives back at this start.
    if (i === 0) pen.moveTo(...at(0, 58));
    // The handles at the tip spread from 0.22 to 0.78 of the slice, those at the root from 0.3 to
    // 0.7, which makes the arm swell towards its end like a drop.
    pen.bezierCurveTo(...at(0.3, 62), ...at(0.22, reach), ...at(0.5, reach));
    pen.bezierCurveTo(...at(0.78, reach), ...at(0.7, 62), ...at(1, 58));
  }
  pen.fill();
  for (let i = 0; i < 22; i++) {
    const angle = random() * 2 * Math.PI;
    // At most 120 from the middle plus a radius of 6.5 gives 126.5, so no speck is cut off by the
    // edge at 128.
    const reach = 92 + random() * 28;
    fillDisc(pen, 128 + reach * Math.cos(angle), 128 + reach * Math.sin(angle), 1.5 + random() * 5);
  }
  pen.fillStyle = white(0.5);
  pen.beginPath();
  pen.ellipse(106, 98, 22, 9, -0.5, 0, 2 * Math.PI);
  pen.fill();
}

function soapShell(pen: Pen): void {
  disc(
    pen,
    [64, 64, 62],
    [
      [0, tint(0.1)],
      [0.6, tint(0.2)],
      [0.78, tint(0.45)],
      [0.86, white(1)],
      [0.96, white(0.9)],
      [1, white(0)],
    ],
  );
  pen.strokeStyle = white(1);
  pen.lineWidth = 13;
  pen.beginPath();
  // Canvas angles run clockwise from the right, so this stretch lies at the upper left. The small
  // disc answers it at the lower right.
  pen.arc(64, 64, 37, Math.PI * 1.08, Math.PI * 1.42);
  pen.stroke();
  pen.fillStyle = white(0.9);
  fillDisc(pen, 88, 88, 7);
}

/** A scrap of the film, bulging upward. */
function soapPop(pen: Pen): void {
  pen.lineWidth = 7;
  // Runs from 8 to 56, nearly the same span as the arc's ends at about 9 and 55, so the film thins
  // out at both ends.
  pen.strokeStyle = linearGradient(
    pen,
    [8, 0, 56, 0],
    [
      [0, white(0.1)],
      [0.3, white(1)],
      [0.7, white(1)],
      [1, white(0.1)],
    ],
  );
  pen.beginPath();
  pen.arc(32, 46, 27, Math.PI * 1.17, Math.PI * 1.83);
  pen.stroke();
}

/**
 * Leaves a closed path about the origin and paints nothing; the caller moves the origin first and
 * then strokes or fills. Even steps use the outer radius, odd ones the inner, and the first point
 * faces up.
 */
function star(pen: Pen, points: number, outer: number, inner: number): void {
  pen.beginPath();
  for (let i = 0; i < 2 * points; i++) {
    const angle = (i * Math.PI) / points - Math.PI / 2;
    const reach = i % 2 === 0 ? outer : inner;
    pen.lineTo(reach * Math.cos(angle), reach * Math.sin(angle));
  }
  pen.closePath();
}

/**
 * Works on the current path. The fill comes second and covers the inner half of the line, so a
 * width of 20 shows as 10 pixels of ink outside the shape.
 */
function inked(pen: Pen, width: number, fill = '#ffffff'): void {
  pen.strokeStyle = ink;
  pen.lineWidth = width;
  pen.stroke();
  pen.fillStyle = fill;
  pen.fill();
}

/** Four cells: a burst, its chips, a puff of dust, a glint. */
function toonSheet(pen: Pen): void {
  // Cells are 256 wide. The outer points reach 106, and with 10 of ink they stay inside the 128 to
  // the border, even when turned.
  aboutPoint(pen, 128, 128, 0.12, () => {
    star(pen, 11, 106, 62);
    inked(pen, 20);
    // Starts a new path, so the grey core gets no ink line of its own.
    star(pen, 11, 66, 40);
    pen.fillStyle = tint(1);
    pen.fill();
  });
  const chips = [
    [332, 70, 30, 0.4],
    [438, 92, 36, 1.9],
    [372, 170, 40, 2.8],
    [456, 190, 22, 0.9],
    [316, 148, 18, 3.6],
  ] as const;
  for (const [x, y, size, turn] of chips) {
    aboutPoint(pen, x, y, turn, () => {
      pen.beginPath();
      for (const [dx, dy] of [
        [-0.9, 0.5],
        [-0.1, -1],
        [0.95, 0.35],
        [0.1, 0.8],
      ]) {
        pen.lineTo(dx * size, dy * size);
      }
      pen.closePath();
      inked(pen, 13);
    });
  }
  const puff = new Path2D();
  for (const [x, y, radius] of [
    [74, 404, 40],
    [128, 366, 56],
    [184, 400, 42],
    [128, 418, 52],
  ] as const) {
    // Without this move, arc would draw a straight line from the previous circle.
    puff.moveTo(x + radius, y);
    puff.arc(x, y, radius, 0, 2 * Math.PI);
  }
  pen.strokeStyle = ink;
  pen.lineWidth = 20;
  // All circles are stroked before any is filled. The fill then wipes out the lines inside the
  // cloud and leaves one outline around the whole puff; circle by circle, the inner lines would
  // remain.
  pen.stroke(puff);
  pen.fillStyle = '#ffffff';
  pen.fill(puff);
  pen.strokeStyle = tint(1);
  pen.lineWidth = 9;
  pen.beginPath();
  pen.arc(128, 384, 36, 0.4, 2.4);
  pen.stroke();
  aboutPoint(pen, 384, 384, 0, () => {
    star(pen, 4, 108, 24);
    inked(pen, 14);
  });
}

/** The ball's end is on the left; light inside, dark along its edges. */
function swoosh(pen: Pen): void {
  // The same blade, shrunk by the inset. With 6 it spans 14 to 214 where the ink spans 8 to 250,
  // so the rim is thin at the head and the tail ends in pure ink.
  const blade = (inset: number) => {
    pen.beginPath();
    pen.moveTo(8 + inset, 32);
    pen.bezierCurveTo(12 + inset, 6 + inset, 70, 4 + inset, 250 - 6 * inset, 32);
    pen.bezierCurveTo(70, 60 - inset, 12 + inset, 58 - inset, 8 + inset, 32);
    pen.fill();
  };
  pen.fillStyle = ink;
  blade(0);
  pen.fillStyle = '#ffffff';
  blade(6);
}

/** Read as brightness: fibres that run along and meet at the ends. */
function silk(): HTMLCanvasElement {
  const fibres = clouds(61, 1, 4);
  const folds = clouds(62, 1, 2);
  // Bends the length of the picture into a circle: x = 0 and x = 512 give the same point, so the
  // noise joins up where the two ends meet.
  const wound = (x: number) =>
    [Math.cos((x / 512) * 2 * Math.PI), Math.sin((x / 512) * 2 * Math.PI)] as const;
  return paintSurface([512, 64], 1, {
    colour(x, y) {
      const [cos, sin] = wound(x);
      // Across the strip the noise moves 0.45 per pixel, along it at most about 0.02. This
      // difference is what draws the noise out into long fibres.
      const fibre = fibres(cos * 1.6 + y * 0.45, sin * 1.6 + 40);
      const fold = folds(cos * 2.2 + 9, sin * 2.2 + y * 0.06);
      // The fold sets the contrast of the fibres: a fibre of 0.6 in a fold of 0.55 gives 0.12 +
      // 1.5 * 0.3 * 1 = 0.57. The clamp catches what falls outside 0 to 1.
      const value = Math.min(1, Math.max(0, 0.12 + 1.5 * (fibre - 0.3) * (0.45 + fold)));
      return [value, value, value];
    },
  });
}

function mote(pen: Pen): void {
  // The black ground has to go down before the mode changes, since black adds nothing under
  // 'lighter'. After that, glow and star sum up and are brightest where they cross.
  pen.fillStyle = black(1);
  pen.fillRect(0, 0, 64, 64);
  pen.globalCompositeOperation = 'lighter';
  disc(
    pen,
    [32, 32, 30],
    [
      [0, 'rgba(255,250,205,1)'],
      [0.16, 'rgba(255,244,180,0.95)'],
      [0.34, 'rgba(255,226,130,0.35)'],
      [1, 'rgba(255,214,110,0)'],
    ],
  );
  pen.fillStyle = 'rgba(255,246,200,0.75)';
  aboutPoint(pen, 32, 32, 0, () => {
    star(pen, 4, 30, 1.6);
    pen.fill();
  });
}

/**
 * Width, height and painter. The painters use fixed coordinates, so a new size here crops or
 * leaves a margin and does not scale the mark.
 */
const marks = {
  'sonar-ring': [128, 128, sonarRing],
  'ink-droplet': [128, 70, inkDroplet],
  'ink-splat': [256, 256, inkSplat],
  'soap-shell': [128, 128, soapShell],
  'soap-pop': [64, 64, soapPop],
  toon: [512, 512, toonSheet],
  swoosh: [256, 64, swoosh],
  mote: [64, 64, mote],
} as const;

// Runs on import, but each canvas is made when its paint is called. Silk stands apart because it
// builds its own canvas pixel by pixel and takes no pen.
globalThis.paintings = {
  ...Object.fromEntries(
    Object.entries(marks).map(([name, [width, height, draw]]): [string, Paintings[string]] => [
      `${name}.webp`,
      { quality: 0.9, paint: () => drawing(width, height, draw) },
    ]),
  ),
  'silk.webp': { quality: 0.6, paint: silk },
};
