/**
 * The plain arena's own pictures: room, table, net, shadows and the ball's trail ghosts. Each is painted in one go.
 */
import { ClampToEdgeWrapping, NoColorSpace, type Texture } from 'three';
import type { NetWeave } from '#core/catalogue/lookTypes';
import {
  blurCanvas,
  canvasTexture,
  fillDisc,
  linearGradient,
  makeCanvas,
  radialGradient,
  spriteCanvasTexture,
} from './canvas';
import { black, cssColour, darken, lighten } from './colours';
import { attachTableTopParams } from './lookStyles';
import { netWeaveLayout, type Segment, weaveCells } from './netWeaves';
import { paintRandom } from './seeds';

/**
 * The room's floor: long boards across the picture, streaked with grain that wraps at the sides. Each board ends once
 * a picture, somewhere else than its neighbours.
 */
export function woodTexture(): Texture {
  return canvasTexture(paintWood, [12, 16]);
}

/**
 * The random numbers come from one sequence: an extra draw anywhere changes what is painted after
 * it.
 */
function paintWood(): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(512, 1024);
  const random = paintRandom(7);
  const boards: [y: number, height: number][] = [];
  // Boards are 36 to 50 px high, so 21 to 29 of them fill the picture. The last may run over the
  // lower edge, where it is cut off.
  for (let y = 0; y < 1024; ) {
    const height = 36 + random() * 14;
    context.fillStyle = `hsl(${30 + random() * 3} ${50 + random() * 5}% ${50 + random() * 6}%)`;
    context.fillRect(0, y, 512, height);
    boards.push([y, height]);
    y += height;
  }
  for (let i = 0; i < 900; i++) {
    const y = random() * 1024;
    const x = random() * 512;
    const length = 80 + random() * 400;
    const hue = 22 + random() * 12;
    const lightness = random() < 0.5 ? 38 : 68;
    context.fillStyle = `hsl(${hue} 60% ${lightness}% / ${0.12 + random() * 0.06})`;
    const height = 1 + random();
    context.fillRect(x, y, length, height);
    // The same streak one picture further left supplies what was cut off at the right: from x =
    // 400 with length 300, the copy covers -112 to 188. Streaks stay under 480 px, so one copy is
    // enough.
    context.fillRect(x - 512, y, length, height);
  }
  // Seams and board ends come after the grain, or streaks would run across them.
  context.fillStyle = black(0.35);
  for (const [y, height] of boards) {
    context.fillRect(0, y, 512, 2);
    context.fillRect(random() * 511, y, 1, height);
  }
  blurCanvas(canvas, 2, 1);
  return canvas;
}

/**
 * Makes a picture of 960 by 544 px. The number of courses has to stay even, or two courses with
 * the same shift would meet where the picture repeats.
 */
const brick = { width: 96, height: 34, perCourse: 10, courses: 16 }; // px, joints included

/** The room's walls: every second course is shifted by half a brick, and the picture goes on beyond its edges. */
export function brickTexture(): Texture {
  return canvasTexture(paintBricks, [12, 12.5]);
}

function paintBricks(): HTMLCanvasElement {
  const width = brick.width * brick.perCourse;
  const height = brick.height * brick.courses;
  const { canvas, context } = makeCanvas(width, height);
  const random = paintRandom(11);
  // The ground shows between the bricks as mortar: a face of 90 by 28 px leaves 3 px free on each
  // side of its 96 by 34 cell.
  context.fillStyle = '#6b4a36';
  context.fillRect(0, 0, width, height);
  for (let course = 0; course < brick.courses; course++) {
    const shift = course % 2 === 1 ? brick.width / 2 : 0;
    const y = course * brick.height;
    for (let index = 0; index < brick.perCourse; index++) {
      const hue = 14 + random() * 8;
      const lightness = 32 + random() * 9;
      const face = `hsl(${hue} ${44 + random() * 10}% ${lightness}%)`;
      // Colour and shade are drawn before the loop over the two copies, so both halves of a brick
      // cut by the edge match.
      const shade = black(random() * 0.15);
      const x = index * brick.width + shift;
      // In a shifted course the last brick starts at 912 and its face runs to 1005, beyond the
      // width of 960. The copy at -48 brings the missing 45 px in at the left edge. Other copies
      // fall outside the picture.
      for (const left of [x, x - width]) {
        context.fillStyle = face;
        context.fillRect(left + 3, y + 3, 90, 28);
        context.fillStyle = shade;
        // Darkens the lowest 6 px of the face.
        context.fillRect(left + 3, y + 25, 90, 6);
      }
    }
  }
  blurCanvas(canvas, 2, 1);
  return canvas;
}

/** Behind the open sides of the room: dark above, the colour of the fog from the horizon down. */
export function classicBackdrop(): Texture {
  return spriteCanvasTexture(paintBackdrop);
}

function paintBackdrop(): HTMLCanvasElement {
  // The colour changes from top to bottom alone, so 4 px of width will do. Below 0.4 of the
  // height, about 51 px down, the last colour simply goes on.
  const { canvas, context } = makeCanvas(4, 128);
  context.fillStyle = linearGradient(
    context,
    [0, 0, 0, 128],
    [
      [0, '#3a2517'],
      [0.4, '#5a3a24'],
    ],
  );
  context.fillRect(0, 0, 4, 128);
  return canvas;
}

const NET_CELL_PX = 32;
const NET_CELL_M = 0.0125;
const NET_ROWS = 11;
const netHeightPx = NET_CELL_PX * NET_ROWS;
/**
 * 1.83 / 0.0125 is 146.4, rounded to 146 cells along the net.
 */
const netCells = Math.round((1.525 + 0.305) / NET_CELL_M);

/** A strip one cell of the weave wide that repeats along the net. */
export function netMeshTexture(weave: NetWeave = 'square'): Texture {
  // The strip holds `weaveCells[weave]` cells, so it repeats that many times less often than there
  // are cells.
  const texture = canvasTexture(() => paintNet(weave), [netCells / weaveCells[weave], 1]);
  // Repeating upwards too would let filtering blend the dark band at the bottom into the top edge.
  texture.wrapT = ClampToEdgeWrapping;
  texture.anisotropy = 16;
  return texture;
}

function paintNet(weave: NetWeave): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(NET_CELL_PX * weaveCells[weave], netHeightPx);
  context.lineCap = 'round';
  if (weave === 'square') paintSquareWeave(context);
  else paintWeave(context, weave);
  // The band covers the lowest 7 px and goes over the cords, so it must be painted after them.
  context.fillStyle = 'rgba(16,16,18,0.95)';
  context.fillRect(0, netHeightPx - 7, canvas.width, 7);
  context.fillStyle = 'rgba(120,120,130,0.4)';
  context.fillRect(0, netHeightPx - 7, canvas.width, 1.2);
  return canvas;
}

/** Cords as one stroke, lit from the upper left. */
function strokeCords(context: CanvasRenderingContext2D, segments: readonly Segment[], width: number): void {
  // The highlight lies on the dark cord and has to come second. For a cord of 3.2 px it is 0.96 px
  // wide and sits 0.64 px up and to the left.
  const layers = [
    { shift: 0, colour: 'rgba(18,18,20,0.92)', width },
    { shift: -0.2 * width, colour: 'rgba(150,150,160,0.35)', width: 0.3 * width },
  ];
  for (const layer of layers) {
    context.strokeStyle = layer.colour;
    context.lineWidth = layer.width;
    // One path for all segments: translucent strokes made one by one would grow darker where they
    // cross.
    context.beginPath();
    for (const [x0, y0, x1, y1] of segments) {
      context.moveTo(x0 + layer.shift, y0 + layer.shift);
      context.lineTo(x1 + layer.shift, y1 + layer.shift);
    }
    context.stroke();
  }
}

function paintSquareWeave(context: CanvasRenderingContext2D): void {
  // Cords run through the middle of their cells, at y = 16, 48 and so on to 336.
  const rows = Array.from({ length: NET_ROWS }, (_, row) => NET_CELL_PX * row + 16);
  // The ends reach 2 px beyond the 32 px cell, which puts the round caps outside and lets the cord
  // run on unbroken into the next repeat.
  for (const y of rows) strokeCords(context, [[-2, y, 34, y]], 3.2);
  strokeCords(context, [[16, -2, 16, netHeightPx + 2]], 3.2);
  context.fillStyle = 'rgba(12,12,14,0.95)';
  for (const y of rows) {
    context.beginPath();
    context.ellipse(16, y, 3.4, 2.8, 0.5, 0, Math.PI * 2);
    context.fill();
  }
}

function paintWeave(context: CanvasRenderingContext2D, weave: Exclude<NetWeave, 'square'>): void {
  // The last argument is the net's height in strip widths: a strip 2 cells wide would be 64 px
  // wide and 5.5 widths high.
  const { segments, knots, width, knotRadius } = netWeaveLayout(
    weave,
    NET_CELL_PX * weaveCells[weave],
    NET_ROWS / weaveCells[weave],
  );
  strokeCords(context, segments, width);
  context.fillStyle = 'rgba(12,12,14,0.95)';
  context.beginPath();
  for (const [x, y] of knots) {
    // Starts a new subpath where the ellipse begins; without it a line would join each knot to the
    // one before and be filled as well.
    context.moveTo(x + knotRadius, y);
    context.ellipse(x, y, knotRadius, 0.82 * knotRadius, 0, 0, Math.PI * 2);
  }
  context.fill();
}

/** The classic table under a warm lamp. */
export function tableSurfaceTexture(colour: number, line: number, width: number, length: number): Texture {
  // The height follows the table's proportions, so a table twice as long as wide gets 256 by 512
  // px.
  const texture = canvasTexture(() => paintTableSurface(colour, Math.round((256 * length) / width)));
  // The table's lines aren't in the painted picture: their colour goes along as a parameter.
  attachTableTopParams(texture, { line, highlight: 0x61975e, grain: 1, sheen: 1 });
  return texture;
}

function paintTableSurface(colour: number, height: number): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(256, height);
  context.fillStyle = cssColour(colour);
  context.fillRect(0, 0, 256, height);
  // The warm spot sits a little left of and below the middle, while the darkening spreads from the
  // centre. Both are translucent, so the table colour shows through.
  context.fillStyle = radialGradient(
    context,
    [107.52, 0.55 * height, 10, 128, 0.5 * height, 0.62 * height],
    [
      [0, 'rgba(255,215,150,0.30)'],
      [1, black(0.14)],
    ],
  );
  context.fillRect(0, 0, 256, height);
  return canvas;
}

/** Grey values of a grain that tiles without a seam. */
function grainBytes(size: number): Uint8ClampedArray<ArrayBuffer> {
  const random = paintRandom(29);
  const noise = Float32Array.from({ length: size * size }, () => random() - 0.5);
  const pixels = new Uint8ClampedArray(size * size * 4);
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      let sum = noise[y * size + x]; // the pixel itself counts twice
      for (let dy = -1; dy <= 1; dy++) {
        // Adding `size` before the remainder keeps the index from going negative: row -1 becomes
        // the last row, which makes the grain tile.
        const row = ((y + dy + size) % size) * size;
        for (let dx = -1; dx <= 1; dx++) sum += noise[row + ((x + dx + size) % size)];
      }
      const at = (y * size + x) * 4;
      // Sums can leave the byte range, and the clamped array catches them: a sum of 3 gives 266,
      // stored as 255.
      pixels.fill(128 + 46 * sum, at, at + 3);
      pixels[at + 3] = 255;
    }
  }
  return pixels;
}

/** The fine grain of the table top: data, not colour. */
export function noiseNormalMap(): Texture {
  const texture = canvasTexture(paintGrain, [1, 1]);
  // Marked as plain data, so that the renderer doesn't convert the values from sRGB to linear.
  texture.colorSpace = NoColorSpace;
  return texture;
}

function paintGrain(): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(256, 256);
  context.putImageData(new ImageData(grainBytes(256), 256, 256), 0, 0);
  return canvas;
}

/** The classic ball as its trail shows it. */
export function ballFaceTexture(colour: number): Texture {
  return spriteCanvasTexture(() => paintBallFace(colour));
}

function paintBallFace(colour: number): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(64, 64);
  // The inner circle lies up and to the left of the ball's centre, which places the highlight
  // there.
  context.fillStyle = radialGradient(
    context,
    [24, 22, 2, 32, 32, 31],
    [
      [0, '#ffffff'],
      [0.25, cssColour(lighten(colour, 0.35))],
      [0.75, cssColour(colour)],
      [1, cssColour(darken(colour, 0.7))],
    ],
  );
  fillDisc(context, 32, 32, 30);
  context.strokeStyle = 'rgba(150, 90, 0, 0.55)';
  context.lineWidth = 3;
  // Two arcs of 1.5 radians on opposite sides, the second being the first turned by half a circle.
  for (const middle of [0, Math.PI]) {
    context.beginPath();
    context.arc(32, 32, 21, middle - 0.6, middle + 0.9);
    context.stroke();
  }
  return canvas;
}

/** Three arrows that chase each other round a circle; white, to be tinted. */
export function spinArrowsIcon(): Texture {
  return spriteCanvasTexture(paintSpinArrows);
}

function paintSpinArrows(): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(128, 128);
  context.strokeStyle = '#ffffff';
  context.fillStyle = '#ffffff';
  context.lineWidth = 7;
  context.lineCap = 'round';
  for (let k = 0; k < 3; k++) {
    const from = (2 * Math.PI * k) / 3;
    // The arcs start 2.09 radians apart and are 1.45 long, which leaves 0.64 for the arrowhead and
    // a gap.
    const to = from + 1.45;
    context.beginPath();
    context.arc(64, 64, 46, from, to);
    context.stroke();
    const cos = Math.cos(to);
    const sin = Math.sin(to);
    const x = 64 + 46 * cos;
    const y = 64 + 46 * sin;
    context.beginPath();
    // At the arc's end (cos, sin) points outwards and (-sin, cos) the way the arc runs. The tip
    // lies 14 px ahead, the base corners 11 px to either side of the line.
    context.moveTo(x - 14 * sin, y + 14 * cos);
    context.lineTo(x + 11 * cos, y + 11 * sin);
    context.lineTo(x - 11 * cos, y - 11 * sin);
    context.fill();
  }
  return canvas;
}

/** The shadow disc's share of its picture: a shadow quad is this much larger than the shadow. */
export const SHADOW_BLOB_RADIUS = 0.8;

export function shadowBlobTexture(): Texture {
  return spriteCanvasTexture(paintShadowBlob);
}

function paintShadowBlob(): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(128, 128);
  // 51.2 of the 64 px to the edge. The gradient reaches full transparency right there, so the disc
  // shows no rim.
  const radius = 64 * SHADOW_BLOB_RADIUS;
  context.fillStyle = radialGradient(
    context,
    [64, 64, 0, 64, 64, radius],
    [
      [0, black(0.85)],
      [0.45, black(0.55)],
      [1, black(0)],
    ],
  );
  fillDisc(context, 64, 64, radius);
  return canvas;
}
