/** Places under water. */
import { aboutPoint, linearGradient } from '#paint/canvas';
import { black, cssColour, cssFaded, darken, lighten, mixLight, scaleLight } from '#paint/colours';
import { paintRandom, type Random } from '#paint/seeds';
import { addLight, clouds, light, noise, paintSurface, ramp, smooth } from './fields';
import { barrierTop, blurred, floorTop, height, type Pen, penOf, width } from './scenery';

/** Light falls in from above in shafts. */
function sea(seed: number, colours: readonly number[], shaft: number): HTMLCanvasElement {
  // Takes this seed and the next one; a caller that wants unrelated randomness has to start two
  // further on.
  const rays = noise(seed);
  const water = clouds(seed + 1, 200, 4);
  const deep = colours.map(light);
  return paintSurface([width, height], 1, {
    colour(x, y) {
      // The quotient is constant along any line through (500, -420), a point above the picture, so
      // the noise forms shafts that fan out from there: (710, 0) and (920, 420) both give 0.5. The
      // second factor fades them out by y = 620.
      const ray = smooth(0.45, 0.85, rays(((x - 500) / (y + 420)) * 13, 2)) * smooth(620, 0, y);
      return addLight(scaleLight(ramp(deep, y / 640), 0.8 + 0.4 * water(x, y)), light(shaft), 0.32 * ray);
    },
  });
}

/** Rock at the foot of the wall, sand before it. */
function seaFloor(pen: Pen, wall: number, sand: number): void {
  const rock = clouds(334, 70, 5);
  // Just the strip below barrierTop is computed, so y counts from there and the floor line has to
  // be converted below.
  const stones = paintSurface([width, height - barrierTop], 1, {
    height: (x, y) => 26 * rock(x, y),
    colour(x, y) {
      const foot = floorTop - barrierTop;
      // The sand fades in over 50 pixels. Adding the rock noise to y makes that border wander:
      // where the noise is 1, sand starts 30 pixels higher than where it is 0.
      return mixLight(light(wall), light(sand), smooth(foot - 30, foot + 20, y + 30 * rock(x, y)));
    },
  });
  pen.drawImage(stones, 0, barrierTop);
}

function shoal(
  pen: Pen,
  random: Random,
  [x, y]: readonly [number, number],
  count: number,
  size: number,
  colour: number,
): void {
  pen.fillStyle = cssFaded(colour, 0.75);
  for (let i = 0; i < count; i++) {
    // Fish scatter up to 150 sideways and 60 up or down from the given point, tilted by no more
    // than 0.15 radians. Their tails point left.
    aboutPoint(pen, x + (random() - 0.5) * 300, y + (random() - 0.5) * 120, (random() - 0.5) * 0.3, () => {
      pen.beginPath();
      pen.ellipse(0, 0, size, size * 0.45, 0, 0, 2 * Math.PI);
      pen.moveTo(-size * 0.8, 0);
      pen.lineTo(-size * 1.6, -size * 0.5);
      pen.lineTo(-size * 1.6, size * 0.5);
      pen.fill();
    });
  }
}

function coral(
  pen: Pen,
  random: Random,
  x: number,
  y: number,
  angle: number,
  length: number,
  thick: number,
): void {
  // Draws one branch, then calls itself for two more from its end. The caller sets the stroke
  // colour.
  const [toX, toY] = [x + Math.cos(angle) * length, y + Math.sin(angle) * length];
  pen.lineWidth = thick;
  pen.beginPath();
  pen.moveTo(x, y);
  pen.lineTo(toX, toY);
  pen.stroke();
  // Checked after the stroke, so the last short twigs are still drawn. Lengths shrink to 0.68 to
  // 0.82 at each fork, which ends the recursion; a factor near 1 would make the doubling branches
  // explode in number.
  if (length < 15) return;
  for (const side of [-1, 1]) {
    const turn = angle + side * (0.3 + random() * 0.35);
    coral(pen, random, toX, toY, turn, length * (0.68 + random() * 0.14), thick * 0.72);
  }
}

/** The floor of a warm sea. */
function reef(): HTMLCanvasElement {
  const canvas = sea(331, [0x2fb7c4, 0x137c9c, 0x0a4a74, 0x062a4c], 0x9ff3ee);
  const pen = penOf(canvas);
  // One sequence runs through corals and fish alike, so a change to an early layer also alters
  // everything painted after it.
  const random = paintRandom(333);
  // From far to near: the first row is dull and more blurred, and the second is painted over it.
  const layers = [
    { y: 560, tall: 40, count: 15, colours: [0x14567c, 0x1a6488], blur: 3 },
    { y: 590, tall: 50, count: 13, colours: [0x8c3b6e, 0xa8613c, 0x2d8a7c, 0x6b4a9c], blur: 1.2 },
  ];
  for (const { y, tall, count, colours, blur } of layers) {
    blurred(pen, blur, (layer) => {
      for (let i = 0; i < count; i++) {
        // Every growth gets its own slot of the width and a random place within it, so the row has
        // no large gaps.
        const x = ((i + random()) / count) * width;
        const colour = cssColour(colours[Math.floor(random() * colours.length)]);
        layer.strokeStyle = colour;
        layer.fillStyle = colour;
        // About two in three are branching corals that grow upward; the others are rounded mounds.
        if (random() < 0.68) {
          const lean = (random() - 0.5) * 0.3;
          coral(layer, random, x, y, lean - Math.PI / 2, tall * (0.8 + random() * 0.6), 13);
        } else {
          layer.beginPath();
          layer.ellipse(x, y, tall * 1.7, tall * (1 + random()), 0, 0, 2 * Math.PI);
          layer.fill();
        }
      }
    });
  }
  blurred(pen, 0.8, (layer) => {
    shoal(layer, random, [330, 372], 26, 13, 0xf2b04a);
    shoal(layer, random, [1170, 400], 20, 16, 0xe8705a);
    shoal(layer, random, [820, 210], 22, 10, 0xa9e4e6);
  });
  // Comes last, so that rock and sand cover the growths' feet below barrierTop.
  seaFloor(pen, 0x2b5568, 0xb9a77c);
  return canvas;
}

/** A temple that the sea has taken. */
function sunkenTemple(): HTMLCanvasElement {
  const canvas = sea(421, [0x7ad0a8, 0x2c8c80, 0x14565c, 0x0a2e3a], 0xe0ffd0);
  const pen = penOf(canvas);
  const random = paintRandom(423);
  const column = (layer: Pen, x: number, top: number, wide: number, stone: number) => {
    layer.fillStyle = linearGradient(
      layer,
      [x, 0, x + wide, 0],
      [
        [0, cssColour(darken(stone, 0.7))],
        [0.35, cssColour(lighten(stone, 0.12))],
        [1, cssColour(darken(stone, 0.35))],
      ],
    );
    // Goes 10 below barrierTop, so no gap opens between the column and the rock painted over it
    // later.
    layer.fillRect(x, top, wide, barrierTop - top + 10);
    layer.fillStyle = black(0.16);
    for (let i = 1; i < 5; i++) layer.fillRect(x + (i * wide) / 5, top, 2.5, barrierTop - top);
  };
  const temple = (layer: Pen, x: number, top: number, wide: number, columns: number, stone: number) => {
    const apart = wide / columns;
    for (let i = 0; i < columns; i++) {
      // About one column in four is broken: it starts 40 to 100 lower, and the continue below
      // leaves out its piece of the beam.
      const broken = random() < 0.25 ? 40 + random() * 60 : 0;
      // A column takes 56 percent of its bay with 22 on either side. At 400 wide with 5 columns,
      // the bay is 80, the column 44.8 and the margin 17.6.
      column(layer, x + (i + 0.22) * apart, top + broken, apart * 0.56, stone);
      if (broken > 0) continue;
      layer.fillStyle = cssColour(lighten(stone, 0.06));
      layer.fillRect(x + i * apart, top - 12, apart, 14);
    }
    layer.fillStyle = cssColour(darken(stone, 0.8));
    layer.beginPath();
    // The gable rises to its peak at half the width and breaks off at about three quarters, so the
    // right end stays open.
    layer.moveTo(x - 14, top - 12);
    layer.lineTo(x + wide * 0.5, top - 74);
    layer.lineTo(x + wide * 0.72, top - 48);
    layer.lineTo(x + wide * 0.76, top - 12);
    layer.fill();
  };
  blurred(pen, 2.4, (layer) => {
    temple(layer, 560, 430, 420, 7, 0x2c6e6c);
    temple(layer, 60, 450, 300, 5, 0x2a6668);
  });
  blurred(pen, 0.8, (layer) => {
    temple(layer, 1040, 392, 400, 5, 0x5c9484);
    for (const [x, top] of [
      [150, 410],
      [300, 470],
      [480, 384],
    ] as const)
      column(layer, x, top, 54, 0x5c9484);
    shoal(layer, random, [640, 360], 18, 9, 0xd8f0c0);
    layer.strokeStyle = '#1c5c48';
    // The step is drawn afresh each time, from 22 to 82 pixels, so the weed grows unevenly but the
    // loop is sure to end.
    for (let x = 10; x < width; x += 22 + random() * 60) {
      const tall = 24 + random() * 60;
      layer.lineWidth = 5;
      layer.beginPath();
      layer.moveTo(x, barrierTop + 6);
      layer.bezierCurveTo(
        x - 16,
        barrierTop - tall * 0.4,
        x + 18,
        barrierTop - tall * 0.6,
        x,
        barrierTop - tall,
      );
      layer.stroke();
    }
  });
  // Hides the column ends and the weed roots, which reach 10 and 6 pixels below barrierTop, and so
  // has to follow both layers.
  seaFloor(pen, 0x3c6c64, 0xa8a884);
  return canvas;
}

/**
 * Holds the painters uncalled; each call builds a new canvas, and the fixed seeds repeat the same
 * scene.
 */
export const waterPlaces = {
  'background-reef': reef,
  'background-reef-motes': sunkenTemple,
};
