/**
 * Places to play in, as the wall behind the table shows them. 1536 × 1024 px.
 *
 * A wide screen sees little more than the strip from y 320 to the barrier; a screen held upright sees all of the sky
 * and some of the barrier. The ball flies in front of it all: nothing is bright and small at once.
 */
import { aboutPoint, fillDisc, linearGradient, makeCanvas, radialGradient } from '#paint/canvas';
import { black, cssColour, cssFaded, darken, scaleLight, white } from '#paint/colours';
import { paintRandom, type Random } from '#paint/seeds';
import { clouds, light, paintSurface, ramp } from './fields';
import { stampMark } from './stamp';

export type Pen = CanvasRenderingContext2D;

export const [width, height] = [1536, 1024];
export const barrierTop = 563; // as the bands of these pictures say
export const floorTop = 870;

export interface Place {
  canvas: HTMLCanvasElement;
  pen: Pen;
  random: Random;
}

/** A sky of these colours, from the top of the picture to the barrier. */
export function underSky(seed: number, colours: readonly number[], haze = 0.5): Place {
  const drift = clouds(seed, 300, 5);
  const sky = colours.map(light);
  const canvas = paintSurface([width, height], 1, {
    colour: (x, y) => scaleLight(ramp(sky, (y / 580) ** 1.25), 1 + haze * (drift(x, y * 2.6) - 0.5)),
  });
  return { canvas, pen: penOf(canvas), random: paintRandom(seed + 1) };
}

export function penOf(canvas: HTMLCanvasElement): Pen {
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('A canvas without a context.');
  pen.lineCap = 'round';
  pen.lineJoin = 'round';
  return pen;
}

/** Draws on a layer of its own, which is then laid over the picture out of focus. */
export function blurred(pen: Pen, px: number, draw: (pen: Pen) => void): void {
  const layer = penOf(makeCanvas(width, height).canvas);
  draw(layer);
  pen.filter = `blur(${px}px)`;
  pen.drawImage(layer.canvas, 0, 0);
  pen.filter = 'none';
}

export const fill = (pen: Pen, style: string | CanvasGradient, top = 0, bottom = height) => {
  pen.fillStyle = style;
  pen.fillRect(0, top, width, bottom - top);
};

/** From one colour at the top to another at the bottom. */
export const fade = (pen: Pen, top: number, bottom: number, from: string, to: string) =>
  linearGradient(
    pen,
    [0, top, 0, bottom],
    [
      [0, from],
      [1, to],
    ],
  );

export function glow(pen: Pen, x: number, y: number, radius: number, colour: number, strength: number): void {
  pen.fillStyle = radialGradient(
    pen,
    [x, y, 0, x, y, radius],
    [
      [0, cssFaded(colour, strength)],
      [0.4, cssFaded(colour, strength * 0.35)],
      [1, cssFaded(colour, 0)],
    ],
  );
  pen.fillRect(x - radius, y - radius, 2 * radius, 2 * radius);
}

/** Boards in front of the spectators, the sign of the game on every other one. */
export function boards(pen: Pen, colour: number, sign: string): void {
  const board = width / 6;
  for (let i = 0; i < 6; i++) {
    pen.fillStyle = fade(pen, barrierTop, floorTop, cssColour(colour), cssFaded(colour, 0.82));
    pen.fillRect(i * board, barrierTop, board, floorTop - barrierTop);
    pen.fillStyle = black(0.35);
    pen.fillRect(i * board, barrierTop, 5, floorTop - barrierTop);
    if (i % 2 === 1) continue;
    pen.strokeStyle = sign;
    pen.fillStyle = sign;
    aboutPoint(pen, (i + 0.5) * board, (barrierTop + floorTop) / 2, 0, () => stampMark(pen, 150));
  }
  pen.fillStyle = white(0.4);
  pen.fillRect(0, barrierTop, width, 5);
  fill(pen, fade(pen, floorTop - 60, floorTop, black(0), black(0.45)), floorTop - 60, floorTop);
}

/** A wall of logs, snow or moss on the top one. */
export function logs(pen: Pen, wood: number, cap: number): void {
  const count = 6;
  const thick = (floorTop - barrierTop) / count;
  for (let i = 0; i < count; i++) {
    const y = barrierTop + i * thick;
    pen.fillStyle = linearGradient(
      pen,
      [0, y, 0, y + thick],
      [
        [0, cssFaded(wood, 1)],
        [0.25, cssColour(wood + 0x141210)],
        [1, cssColour(0x1c130e)],
      ],
    );
    pen.fillRect(0, y, width, thick);
  }
  pen.fillStyle = cssColour(cap);
  pen.beginPath();
  pen.moveTo(0, barrierTop);
  for (let x = 0; x <= width; x += 24)
    pen.lineTo(x, barrierTop + 12 + 6 * Math.sin(x * 0.031) + 4 * Math.sin(x * 0.083));
  pen.lineTo(width, barrierTop);
  pen.fill();
}

export function lantern(pen: Pen, x: number, y: number, colour: number): void {
  glow(pen, x, y, 70, colour, 0.5);
  pen.fillStyle = radialGradient(
    pen,
    [x, y, 2, x, y, 24],
    [
      [0, '#ffe6b0'],
      [1, cssColour(colour)],
    ],
  );
  pen.beginPath();
  pen.ellipse(x, y, 19, 23, 0, 0, 2 * Math.PI);
  pen.fill();
  pen.fillStyle = '#2a1826';
  pen.fillRect(x - 9, y - 26, 18, 5);
  pen.fillRect(x - 9, y + 21, 18, 5);
}

export function stars(pen: Pen, random: Random, count: number, bottom = 360): void {
  for (let i = 0; i < count; i++) {
    pen.fillStyle = white(0.15 + 0.6 * random());
    fillDisc(pen, random() * width, random() ** 1.4 * bottom, 0.7 + random());
  }
}

/** A far ridge, soft or jagged, down to the barrier. */
export function hills(pen: Pen, seed: number, top: number, tall: number, long: number, colour: number): void {
  const shape = clouds(seed, long, 4);
  pen.fillStyle = fade(pen, top, barrierTop, cssColour(colour), cssFaded(colour, 0.92));
  pen.beginPath();
  pen.moveTo(0, barrierTop + 10);
  for (let x = 0; x <= width; x += 4) pen.lineTo(x, top + tall * (1.5 - 2 * shape(x, 0)));
  pen.lineTo(width, barrierTop + 10);
  pen.fill();
}

export function pines(pen: Pen, random: Random, base: number, tall: number, colour: number): void {
  pen.fillStyle = cssColour(colour);
  for (let x = -20; x < width + 20; x += tall * (0.17 + random() * 0.2)) {
    const top = base - tall * (0.5 + 0.6 * random());
    for (let tier = 0; tier < 5; tier++) {
      const y = top + ((base - top) * tier) / 5;
      const half = tall * (0.05 + 0.045 * tier);
      pen.beginPath();
      pen.moveTo(x, y - 6);
      pen.lineTo(x + half, y + tall * 0.22);
      pen.lineTo(x - half, y + tall * 0.22);
      pen.fill();
    }
  }
  pen.fillRect(0, base - 6, width, 60);
}

/** Posts and rails. */
export function fence(pen: Pen, dark: number, post: number, rail: number, apart = 64): void {
  fill(pen, fade(pen, barrierTop, floorTop, cssColour(dark), cssFaded(dark, 0.6)), barrierTop, floorTop);
  for (let x = 12; x < width; x += apart) {
    pen.fillStyle = cssColour(post);
    pen.fillRect(x, barrierTop, apart / 4, floorTop - barrierTop);
    pen.fillStyle = black(0.3);
    pen.fillRect(x + apart / 5, barrierTop, apart / 16, floorTop - barrierTop);
  }
  fill(pen, cssColour(rail), barrierTop, barrierTop + 20);
  fill(pen, cssFaded(rail, 0.8), barrierTop + 130, barrierTop + 148);
}

/** Courses of stones. */
export function stoneWall(pen: Pen, random: Random, stone: number): void {
  fill(pen, cssColour(darken(stone, 0.3)), barrierTop, floorTop);
  const course = (floorTop - barrierTop) / 5;
  for (let row = 0; row < 5; row++) {
    for (let x = -40 * (row % 2); x < width; ) {
      const across = 74 + random() * 70;
      pen.fillStyle = cssColour(darken(stone, 0.7 + 0.5 * random()));
      pen.beginPath();
      pen.roundRect(x + 3, barrierTop + row * course + 3, across - 6, course - 6, 8);
      pen.fill();
      x += across;
    }
  }
}

export function floor(pen: Pen, colour: number): void {
  fill(pen, fade(pen, floorTop, height, cssColour(darken(colour, 0.7)), cssColour(colour)), floorTop);
}
