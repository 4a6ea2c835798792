/**
 * What the places of the World Tour are painted with. 1536 × 1024 px.
 *
 * A place is a sky, layers of haze with the city between them, spectators, boards and a floor. A wide screen shows only
 * the 248 px above the barrier, from x 96 to 1440, and the scoreboard hides what stands higher than 150 px between x 345
 * and 1190. A phone held upright shows x 300 to 1240, 60 px less on either side where the barrier is high, and much more
 * of the sky.
 *
 * Between x 466 and 1070 flies the ball: nothing there is bright and small, and the game greys and dims that part of the
 * wall, wholly in its middle and not at all left of x 280 and right of 1250. So each city has two heroes at the edge of
 * the calm, about x 360 and 1130, and its brightest colours outside them. What has to glow in the middle takes a hue that
 * survives: rose, violet or teal; orange turns brown there.
 *
 * Shapes are functions that fill a path; `solid` turns any of them into a body with a lit and a dark side.
 */
import { aboutPoint, fillDisc, linearGradient } from '#paint/canvas';
import { black, cssColour, cssFaded, darken, linearToSrgb, mixLight, srgbToLinear } from '#paint/colours';
import { type Random, textHash32 } from '#paint/seeds';
import { clouds } from '../fields';
import { fade, fill, height, type Pen, underSky, width } from '../scenery';
import type { Paintings } from '../studio';
import { tiers } from '../tiers';
import { brightEdge, type EdgeLight, layOver, newLayer } from './layers';
import { type PlaceId, places } from './places';

interface Place {
  sky: readonly number[]; // from the top of the picture down to the barrier
  haze?: number; // how cloudy the sky is; 0.5 if absent
  crowd: {
    shade: number; // the dark that lies on everybody
    rim: string; // the light on their heads
    skins?: readonly number[];
    hairs?: readonly number[];
  };
  boards: { colour: number; trim: string; motif(pen: Pen): void }; // the motif stands about 0, 0 and reaches 80 px
  floor: number;
  quality?: number; // of the files; 0.8 if absent. Less where a busy city grows too heavy
  city(scene: Scene): void;
}

export interface Scene {
  pen: Pen;
  random: Random;
  line: number; // top of the barrier: the foot of everything
}

/** Both sizes of a place, ready for the studio. */
export function paintPlace(id: PlaceId, place: Place): Paintings {
  return tiers(place.quality ?? 0.8, () => painted(id, place));
}

function painted(id: PlaceId, { sky, haze, crowd, boards, floor, city }: Place): HTMLCanvasElement {
  const { barrier, floor: ground } = places[id];
  const { canvas, pen, random } = underSky(textHash32(id) % 100_000, sky, haze);
  city({ pen, random, line: barrier });
  spectators(pen, random, barrier, crowd);
  barrierBoards(pen, barrier, ground, boards);
  fill(pen, fade(pen, ground, height, cssColour(darken(floor, 0.55)), cssColour(floor)), ground);
  fill(pen, fade(pen, ground, ground + 40, black(0.5), black(0)), ground, ground + 40);
  return canvas;
}

// Light

export interface Light extends EdgeLight {
  lit: number;
  shade: number;
}

type Shape = (pen: Pen) => void;

/** Draws at another size; the given point stays where it is. */
export function resized(pen: Pen, [x, y]: Point, scale: number, draw: () => void): void {
  pen.save();
  pen.translate(x, y);
  pen.scale(scale, scale);
  pen.translate(-x, -y);
  draw();
  pen.restore();
}

/**
 * Whatever `shape` covers becomes a body: bright toward the light, dark away from it, with a thin bright edge.
 * `detail` stays within it. The light falls off between the two given edges.
 */
export function solid(
  pen: Pen,
  [left, right]: readonly [number, number],
  light: Light,
  shape: Shape,
  detail?: Shape,
): void {
  const { lit, shade } = light;
  const body = newLayer();
  body.fillStyle = body.strokeStyle = '#000';
  shape(body);
  const edge = brightEdge(body, light);
  body.globalCompositeOperation = 'source-atop';
  const [bright, dark] = light.from < 0 ? [left, right] : [right, left];
  fill(
    body,
    linearGradient(
      body,
      [bright, 0, dark, 0],
      [
        [0, cssColour(lit)],
        [0.5, cssColour(mixed(lit, shade, 0.4))],
        [1, cssColour(shade)],
      ],
    ),
  );
  detail?.(body);
  body.drawImage(edge, 0, 0);
  layOver(pen, body, light);
}

export const mixed = (from: number, to: number, share: number): number =>
  linearToSrgb(mixLight(srgbToLinear(from), srgbToLinear(to), share));

/** A veil that thickens toward its lower edge: what stands behind it moves away. */
export function mist(pen: Pen, top: number, bottom: number, colour: number, strength: number): void {
  fill(pen, fade(pen, top, bottom, cssFaded(colour, 0), cssFaded(colour, strength)), top, bottom);
}

/** A long cloud, lit from above, with a flat foot. `across` is its length. */
export function cloud(
  pen: Pen,
  random: Random,
  [x, foot]: Point,
  across: number,
  [top, bottom]: readonly [number, number],
  strength: number,
): void {
  const layer = newLayer();
  const tall = across * 0.26;
  for (let i = 0; i < 34; i++) {
    const t = (i + random()) / 17 - 1; // side by side: a lone puff in the sky looks like a ball
    const size = tall * (0.16 + 0.3 * (1 - Math.abs(t)) * (0.5 + random()));
    fillDisc(layer, x + (t * across) / 2, foot - size * 0.6 - (1 - t * t) * tall * 0.42 * random(), size);
  }
  layer.clearRect(0, foot, width, height);
  layer.globalCompositeOperation = 'source-in';
  fill(layer, fade(layer, foot - tall, foot, cssColour(top), cssFaded(bottom, 0.25)), 0, height);
  pen.save();
  pen.globalAlpha = strength;
  pen.filter = `blur(${across * 0.012}px)`;
  pen.drawImage(layer.canvas, 0, 0);
  pen.restore();
}

/** For the details of a body: lamps at its foot shine up on it. */
export const floodlight = mist;

/** A searchlight, widest at its far end. */
export function beam(
  pen: Pen,
  [x, y]: readonly [number, number],
  [toX, toY]: readonly [number, number],
  spread: number,
  colour: number,
  strength: number,
): void {
  const length = Math.hypot(toX - x, toY - y);
  const [sideX, sideY] = [((toY - y) / length) * spread, (-(toX - x) / length) * spread];
  pen.save();
  pen.globalCompositeOperation = 'screen';
  pen.fillStyle = linearGradient(
    pen,
    [x, y, toX, toY],
    [
      [0, cssFaded(colour, strength)],
      [1, cssFaded(colour, 0)],
    ],
  );
  polygon(pen, [x, y], [toX + sideX, toY + sideY], [toX - sideX, toY - sideY]);
  pen.restore();
}

/** What stands above the water's edge, upside down and broken by ripples. */
export function reflection(pen: Pen, top: number, bottom: number, tint: string): void {
  const copy = newLayer();
  copy.drawImage(pen.canvas, 0, 0);
  for (let y = top; y < bottom; y++) {
    const depth = y - top;
    const from = Math.max(0, top - depth * 2.2 - 1);
    pen.drawImage(copy.canvas, 0, from, width, 1, Math.sin(depth * 0.9) * (1 + depth * 0.12), y, width, 1);
  }
  fill(pen, tint, top, bottom);
}

// Shapes

type Point = readonly [x: number, y: number];

export function polygon(pen: Pen, ...points: readonly Point[]): void {
  pen.beginPath();
  for (const [x, y] of points) pen.lineTo(x, y);
  pen.closePath();
  pen.fill();
}

/** Two squares, one turned: the star of the tiled walls between Morocco and Persia. */
export function eightPointStar(pen: Pen, x: number, y: number, half: number): void {
  for (const turn of [0, Math.PI / 4])
    aboutPoint(pen, x, y, turn, () => pen.fillRect(-half, -half, 2 * half, 2 * half));
}

/** One line through these points. */
export function stroke(pen: Pen, thick: number, ...points: readonly Point[]): void {
  pen.lineWidth = thick;
  pen.beginPath();
  for (const [x, y] of points) pen.lineTo(x, y);
  pen.stroke();
}

/** Soft slopes through these points, down to `foot`. */
export function hill(pen: Pen, foot: number, ...points: readonly Point[]): void {
  const last = points.length - 1;
  pen.beginPath();
  pen.moveTo(points[0][0], foot);
  pen.lineTo(...points[0]);
  for (let i = 1; i < last; i++) {
    const [x, y] = points[i];
    const [nextX, nextY] = points[i + 1];
    if (i + 1 === last) pen.quadraticCurveTo(x, y, nextX, nextY);
    else pen.quadraticCurveTo(x, y, (x + nextX) / 2, (y + nextY) / 2);
  }
  pen.lineTo(points[last][0], foot);
  pen.fill();
}

/** Far mountains across the whole picture; `long` is the length of the coarsest. */
export function ridge(pen: Pen, seed: number, foot: number, top: number, tall: number, long: number): void {
  const shape = clouds(seed, long, 5);
  pen.beginPath();
  pen.moveTo(0, foot);
  for (let x = 0; x <= width; x += 3) pen.lineTo(x, top + tall * (1.5 - 2 * shape(x, 0)));
  pen.lineTo(width, foot);
  pen.fill();
}

/** A dome on its drum's edge; `bulge` above 1 makes an onion of it. */
export function dome(pen: Pen, x: number, foot: number, radius: number, tall: number, bulge = 1): void {
  const out = radius * bulge;
  pen.beginPath();
  pen.moveTo(x - radius, foot);
  pen.bezierCurveTo(x - out * 1.08, foot - tall * 0.58, x - radius * 0.5, foot - tall * 0.86, x, foot - tall);
  pen.bezierCurveTo(
    x + radius * 0.5,
    foot - tall * 0.86,
    x + out * 1.08,
    foot - tall * 0.58,
    x + radius,
    foot,
  );
  pen.fill();
}

/** Narrows to a point. */
export function spire(pen: Pen, x: number, foot: number, half: number, tall: number): void {
  polygon(pen, [x - half, foot], [x, foot - tall], [x + half, foot]);
}

/** A wall that may narrow upward. */
export function shaft(pen: Pen, x: number, foot: number, half: number, tall: number, topHalf = half): void {
  polygon(pen, [x - half, foot], [x - topHalf, foot - tall], [x + topHalf, foot - tall], [x + half, foot]);
}

/** An opening with a round or, with `pointed` above 0, a pointed head. */
export function arch(pen: Pen, x: number, foot: number, half: number, tall: number, pointed = 0): void {
  const spring = foot - tall + half * (1 + pointed);
  pen.beginPath();
  pen.moveTo(x - half, foot);
  pen.lineTo(x - half, spring);
  pen.quadraticCurveTo(x - half, foot - tall + half * 0.25, x, foot - tall);
  pen.quadraticCurveTo(x + half, foot - tall + half * 0.25, x + half, spring);
  pen.lineTo(x + half, foot);
  pen.fill();
}

/** A row of such openings, `apart` between their middles. */
export function arcade(
  pen: Pen,
  [from, to]: readonly [number, number],
  foot: number,
  half: number,
  tall: number,
  apart: number,
): void {
  for (let x = from + apart / 2; x < to; x += apart) arch(pen, x, foot, half, tall);
}

/** Cables from the head of a mast to a deck, on one side. */
export function cableFan(
  pen: Pen,
  [x, top]: Point,
  deck: number,
  [near, far]: readonly [number, number],
  count: number,
  spread = 0, // how far down the mast the nearest cable starts
): void {
  for (let i = 0; i < count; i++) {
    const share = i / (count - 1);
    pen.beginPath();
    pen.moveTo(x, top + spread * (1 - share));
    pen.lineTo(near + (far - near) * share, deck);
    pen.stroke();
  }
}

export function palm(pen: Pen, x: number, foot: number, tall: number, lean = 0.08): void {
  const [headX, headY] = [x + tall * lean, foot - tall];
  pen.lineWidth = tall * 0.04;
  pen.beginPath();
  pen.moveTo(x, foot);
  pen.quadraticCurveTo(x + tall * lean * 1.4, foot - tall * 0.5, headX, headY);
  pen.stroke();
  const reach = tall * 0.36;
  for (let i = 0; i < 11; i++) {
    const angle = -Math.PI * (-0.12 + 0.124 * i);
    const [dx, dy] = [Math.cos(angle) * reach, Math.sin(angle) * reach * 0.72];
    pen.beginPath();
    pen.moveTo(headX, headY);
    pen.quadraticCurveTo(
      headX + dx * 0.62,
      headY + dy * 1.1 - reach * 0.2,
      headX + dx,
      headY + dy + reach * 0.3,
    );
    pen.quadraticCurveTo(headX + dx * 0.5, headY + dy * 0.75 + reach * 0.02, headX, headY + 2);
    pen.fill();
  }
}

/** A broad crown of leaves on a trunk. */
export function tree(pen: Pen, random: Random, x: number, foot: number, tall: number): void {
  pen.fillRect(x - tall * 0.03, foot - tall * 0.5, tall * 0.06, tall * 0.5);
  for (let i = 0; i < 16; i++) {
    const angle = random() * 2 * Math.PI;
    const out = Math.sqrt(random()) * tall * 0.28;
    fillDisc(
      pen,
      x + Math.cos(angle) * out * 1.15,
      foot - tall * 0.66 + Math.sin(angle) * out * 0.8,
      tall * (0.09 + 0.07 * random()),
    );
  }
}

/** A crown of round tufts that the light reaches from the upper left; `colours` from dark to bright. */
export function leafyTree(
  pen: Pen,
  random: Random,
  [x, foot]: Point,
  tall: number,
  colours: readonly [number, number, number],
  slim = 1, // below 1 for a tall, narrow crown
): void {
  const half = tall * 0.36 * slim;
  pen.strokeStyle = cssColour(darken(colours[0], 0.5));
  stroke(pen, tall * 0.05, [x, foot], [x, foot - tall * 0.5]);
  for (const side of [-1, 1])
    stroke(pen, tall * 0.03, [x, foot - tall * 0.3], [x + side * half * 0.6, foot - tall * 0.56]);
  // Tufts from the top down; each is dark below and bright where the light falls on it
  const tufts = Array.from({ length: 15 }, (_, i) => {
    const out = Math.sqrt((i + 0.4) / 15);
    const angle = i * 2.4 + 0.6 * random();
    return [x + Math.cos(angle) * out * half, foot - tall * (0.67 + Math.sin(angle) * out * 0.2)] as const;
  });
  for (const [tuftX, tuftY] of tufts.sort((a, b) => a[1] - b[1])) {
    for (const [coat, colour] of colours.entries()) {
      const reach = tall * (0.085 - 0.027 * coat);
      const shift = tall * 0.026 * coat;
      pen.fillStyle = cssColour(colour);
      for (let i = 0; i < 14; i++) {
        const out = reach * Math.sqrt((i + 0.5) / 14);
        const size = tall * (0.016 + 0.018 * random());
        fillDisc(
          pen,
          tuftX + Math.cos(i * 2.4) * out * 1.25 - shift,
          tuftY + Math.sin(i * 2.4) * out - shift,
          size,
        );
      }
    }
  }
}

// Houses

export interface Panes {
  colours: readonly number[];
  share: number; // of the windows that are lit, 0 to 1
  strength: number; // opacity of the brightest
  step?: Point; // from one window to the next
  size?: Point;
}

/** A grid of lit windows between left, top, right and bottom. */
export function windows(
  pen: Pen,
  random: Random,
  [left, top, right, bottom]: readonly [number, number, number, number],
  { colours, share, strength, step = [7, 9], size = [3, 4.5] }: Panes,
): void {
  const count = Math.max(1, Math.floor((right - left) / step[0]));
  const margin = (right - left - count * step[0]) / 2 + (step[0] - size[0]) / 2;
  for (let y = top + step[1] - size[1]; y < bottom - size[1]; y += step[1]) {
    for (let i = 0; i < count; i++) {
      if (random() > share) continue;
      const colour = colours[Math.floor(random() * colours.length)];
      pen.fillStyle = cssFaded(colour, strength * (0.35 + 0.65 * random()));
      pen.fillRect(left + margin + i * step[0], y, ...size);
    }
  }
}

interface Blocks {
  from: number;
  to: number;
  foot: number;
  tall: readonly [number, number]; // lowest and tallest
  wide: readonly [number, number];
  light: Light;
  panes?: Panes;
}

/** A row of towers, each with a lit face, a dark one and something on its roof. */
export function blocks(pen: Pen, random: Random, { from, to, foot, tall, wide, light, panes }: Blocks): void {
  const between = ([low, high]: readonly [number, number]) => low + (high - low) * random() ** 1.3;
  for (let x = from; x < to; ) {
    const across = Math.min(between(wide), to - x + 4);
    const top = foot - between(tall);
    const tint = mixed(light.lit, light.shade, 0.35 * random());
    const corner = x + across * (light.from < 0 ? 0.68 : 0.32);
    const [litFrom, litTo] = light.from < 0 ? [x, corner] : [corner, x + across];
    pen.fillStyle = cssColour(light.shade);
    pen.fillRect(x, top, across, foot - top);
    const kind = random();
    if (kind < 0.3) pen.fillRect(x + across * 0.2, top - 7, across * 0.5, 8);
    else if (kind < 0.42) pen.fillRect(x + across * 0.48, top - 24, 1.6, 24);
    pen.fillStyle = fade(pen, top, foot, cssColour(tint), cssColour(mixed(tint, light.shade, 0.5)));
    pen.fillRect(litFrom, top, litTo - litFrom, foot - top);
    if (panes) windows(pen, random, [x + 1, top + 2, x + across - 1, foot], panes);
    pen.fillStyle = light.rim;
    pen.fillRect(litFrom, top, litTo - litFrom, 1.2);
    x += across + random() * 3;
  }
}

export interface Gables {
  from: number;
  to: number;
  foot: number;
  tall: readonly [number, number];
  wide: readonly [number, number];
  walls: readonly number[];
  roof: number;
  pane: string;
  shade: number; // what the walls darken to at their foot
}

/** Narrow house fronts side by side, each with a pointed gable and rows of windows. */
export function gables(
  pen: Pen,
  random: Random,
  { from, to, foot, tall, wide, walls, roof, pane, shade }: Gables,
): void {
  let last = -1;
  for (let x = from; x < to; ) {
    const across = wide[0] + (wide[1] - wide[0]) * random();
    const top = foot - tall[0] - (tall[1] - tall[0]) * random();
    let pick = Math.floor(random() * walls.length);
    if (pick === last) pick = (pick + 1) % walls.length;
    last = pick;
    const peak = across * 0.5;
    pen.fillStyle = cssColour(roof);
    polygon(pen, [x - 1, top + 1], [x + across / 2, top - peak - 3], [x + across + 1, top + 1]);
    pen.fillStyle = fade(
      pen,
      top - peak,
      foot,
      cssColour(walls[pick]),
      cssColour(mixed(walls[pick], shade, 0.6)),
    );
    polygon(
      pen,
      [x + 1, foot],
      [x + 1, top + 1],
      [x + across / 2, top - peak],
      [x + across - 1, top + 1],
      [x + across - 1, foot],
    );
    pen.fillStyle = pane;
    const columns = Math.max(2, Math.round(across / 11));
    for (let y = top + 5; y < foot - 8; y += 14) {
      for (let i = 0; i < columns; i++) pen.fillRect(x + ((i + 0.5) * across) / columns - 2.2, y, 4.4, 8);
    }
    pen.fillRect(x + across / 2 - 2, top - peak * 0.45, 4, 6);
    x += across;
  }
}

// The venue

const anySkin = [0x6b4630, 0x8d5f42, 0xb98260, 0xd9a682, 0xe8bd9c];
const anyHair = [0x14100e, 0x1c1410, 0x3a2416, 0x6a4424, 0xa8824a, 0x8c8884];
export const darkHair = [0x14100e, 0x1c1410, 0x241812, 0x14100e, 0x3a2416, 0x6c6864];
const clothes = [0xb8433c, 0x3c6fa8, 0xd8d2c4, 0x3f7d5a, 0xc98b34, 0x6d4a8c, 0x2c3550, 0xc46a86, 0x4d9aa0];

/** Three rows of people who watch the table, darker the nearer they sit: the lamps stand behind them. */
function spectators(
  pen: Pen,
  random: Random,
  line: number,
  { shade, rim, skins = anySkin, hairs = anyHair }: Place['crowd'],
): void {
  const pick = (colours: readonly number[]) => colours[Math.floor(random() * colours.length)];
  for (let row = 0; row < 3; row++) {
    const head = 4.6 + 1.1 * row;
    const veil = 0.62 + 0.08 * row;
    for (let x = -10 + random() * 14; x < width + 20; x += head * (2.9 + 1.3 * random())) {
      const y = line - 27 + 9 * row + (random() - 0.5) * 5;
      const coat = mixed(pick(clothes), shade, veil);
      pen.fillStyle = cssColour(coat);
      pen.beginPath();
      pen.moveTo(x - head * 1.75, line);
      pen.bezierCurveTo(
        x - head * 1.75,
        y + head * 1.3,
        x - head,
        y + head * 1.35,
        x - head * 0.4,
        y + head * 0.9,
      );
      pen.lineTo(x + head * 0.4, y + head * 0.9);
      pen.bezierCurveTo(x + head, y + head * 1.35, x + head * 1.75, y + head * 1.3, x + head * 1.75, line);
      pen.fill();
      const hair = cssColour(mixed(pick(hairs), shade, veil * 0.7));
      const long = random() < 0.35;
      pen.fillStyle = hair;
      pen.beginPath();
      pen.ellipse(
        x,
        y + (long ? head * 0.3 : -head * 0.15),
        head * 0.95,
        head * (long ? 1.3 : 0.95),
        0,
        0,
        2 * Math.PI,
      );
      pen.fill();
      pen.fillStyle = cssColour(mixed(pick(skins), shade, veil));
      pen.beginPath();
      pen.ellipse(x, y + head * 0.18, head * 0.72, head * 0.86, 0, 0, 2 * Math.PI);
      pen.fill();
      pen.fillStyle = hair;
      pen.beginPath();
      pen.ellipse(x, y - head * 0.5, head * 0.74, head * 0.42, (random() - 0.5) * 0.5, 0, 2 * Math.PI);
      pen.fill();
      pen.strokeStyle = rim;
      pen.lineWidth = 1.1;
      pen.beginPath();
      pen.ellipse(x, y - head * 0.1, head * 0.95, head, 0, -Math.PI * 0.92, -Math.PI * 0.25);
      pen.stroke();
      pen.beginPath();
      pen.moveTo(x - head * 1.6, y + head * 1.9);
      pen.quadraticCurveTo(x - head * 1.3, y + head * 1.32, x - head * 0.7, y + head * 1.18);
      pen.stroke();
    }
  }
  mist(pen, line - 26, line, darken(shade, 0.4), 0.55);
}

const boardWidth = 192;

function barrierBoards(
  pen: Pen,
  line: number,
  ground: number,
  { colour, trim, motif }: Place['boards'],
): void {
  const dark = darken(colour, 0.4);
  fill(pen, fade(pen, line, ground, cssColour(colour), cssColour(dark)), line, ground);
  for (let x = 0; x < width; x += boardWidth) {
    pen.fillStyle = black(0.35);
    pen.fillRect(x - 2, line, 4, ground - line);
    pen.fillStyle = cssFaded(0xffffff, 0.07);
    pen.fillRect(x + 2, line, 2, ground - line);
    pen.fillStyle = pen.strokeStyle = trim;
    // A phone shows no more than 150 px of the boards
    aboutPoint(pen, x + boardWidth / 2, line + 88, 0, () => motif(pen));
  }
  fill(pen, trim, line, line + 5);
  fill(pen, black(0.35), line + 5, line + 8);
  fill(pen, fade(pen, ground - 70, ground, black(0), black(0.5)), ground - 70, ground);
}
