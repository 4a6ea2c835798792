/**
 * Pictures as fields: what a surface is made of at each of its points, and one lamp that shines on it.
 *
 * A painter says how high a surface stands, how it is coloured and where it shines; the slopes, the light and the
 * gloss follow. Lengths are those of the painter's own drawing, colours are linear light.
 */
import { makeCanvas } from '#paint/canvas';
import { type LinearColour, linearToSrgbByte, mixLight, srgbToLinear } from '#paint/colours';
import { paintRandom } from '#paint/seeds';

/** A value at a point. */
export type Field = (x: number, y: number) => number;

export interface Surface {
  colour(x: number, y: number): LinearColour;
  height?: Field; // 0: flat
  gloss?: Field; // 0 dull to 1 polished
  glow?(x: number, y: number): LinearColour | null; // light of its own
}

export const clamp01 = (t: number): number => Math.min(1, Math.max(0, t));

export function smooth(from: number, to: number, value: number): number {
  const t = clamp01((value - from) / (to - from));
  return t * t * (3 - 2 * t);
}

export const light = srgbToLinear;

/** A colour between several, evenly spaced. */
export function ramp(colours: readonly LinearColour[], t: number): LinearColour {
  const at = clamp01(t) * (colours.length - 1);
  const from = Math.min(colours.length - 2, Math.floor(at));
  return mixLight(colours[from], colours[from + 1], at - from);
}

export function addLight(a: LinearColour, b: LinearColour, share = 1): LinearColour {
  return [a[0] + b[0] * share, a[1] + b[1] * share, a[2] + b[2] * share];
}

/** Smooth noise about 0.5, one bump a unit of length. */
export function noise(seed: number): Field {
  const random = paintRandom(seed);
  const size = 256;
  const bumps = Float32Array.from({ length: size * size }, random);
  const bump = (x: number, y: number) => bumps[(y & (size - 1)) * size + (x & (size - 1))];
  return (x, y) => {
    const column = Math.floor(x);
    const row = Math.floor(y);
    const tx = x - column;
    const ty = y - row;
    const sx = tx * tx * tx * (tx * (tx * 6 - 15) + 10);
    const sy = ty * ty * ty * (ty * (ty * 6 - 15) + 10);
    const above = bump(column, row) + (bump(column + 1, row) - bump(column, row)) * sx;
    const below = bump(column, row + 1) + (bump(column + 1, row + 1) - bump(column, row + 1)) * sx;
    return above + (below - above) * sy;
  };
}

/** Noise upon finer noise, 0 to 1; the coarsest bumps are `size` long. */
export function clouds(seed: number, size: number, octaves = 5): Field {
  const base = noise(seed);
  return (x, y) => {
    let sum = 0;
    let weight = 0.5;
    let scale = 1 / size;
    let total = 0;
    for (let i = 0; i < octaves; i++) {
      sum += weight * base(x * scale + 17.3 * i, y * scale + 9.1 * i);
      total += weight;
      weight /= 2;
      scale *= 2.03;
    }
    return sum / total;
  };
}

interface Cell {
  id: number; // 0 to 1, another in every cell
  x: number; // the cell's middle
  y: number;
  toMiddle: number;
  toEdge: number;
}

/** The plane broken into irregular cells of about this size; they repeat after so many rows. */
export function cells(seed: number, size: number, rows = 64): (x: number, y: number) => Cell {
  const random = paintRandom(seed);
  const side = 64;
  const offsets = Float32Array.from({ length: side * side * 3 }, random);
  const middles = new Float64Array(50); // of the cells about the point, as x and y
  return (x, y) => {
    const column = Math.floor(x / size);
    const row = Math.floor(y / size);
    const near: Cell = {
      id: 0,
      x: 0,
      y: 0,
      toMiddle: Number.POSITIVE_INFINITY,
      toEdge: Number.POSITIVE_INFINITY,
    };
    for (let i = 0; i < 25; i++) {
      const across = column + (i % 5) - 2;
      const down = row + Math.floor(i / 5) - 2;
      const at = ((((down % rows) + rows) % rows) * side + (across & (side - 1))) * 3;
      const mx = (across + offsets[at]) * size;
      const my = (down + offsets[at + 1]) * size;
      middles[2 * i] = mx;
      middles[2 * i + 1] = my;
      const distance = Math.sqrt((x - mx) ** 2 + (y - my) ** 2);
      if (distance < near.toMiddle) {
        near.toMiddle = distance;
        near.x = mx;
        near.y = my;
        near.id = offsets[at + 2];
      }
    }
    for (let i = 0; i < 50; i += 2) {
      const dx = near.x - middles[i];
      const dy = near.y - middles[i + 1];
      const apart = Math.sqrt(dx * dx + dy * dy);
      if (apart < 1e-6) continue;
      const toWall = ((x - near.x + dx / 2) * dx + (y - near.y + dy / 2) * dy) / apart;
      near.toEdge = Math.min(near.toEdge, toWall);
    }
    return near;
  };
}

/** What a drawing covers, 0 to 1, its edges softened over `soft` lengths. */
export function drawn(
  [width, height]: readonly [number, number],
  scale: number,
  soft: number,
  draw: (context: CanvasRenderingContext2D) => void,
): Field {
  const across = Math.ceil(width * scale);
  const down = Math.ceil(height * scale);
  const { context } = makeCanvas(across, down);
  if (soft > 0) context.filter = `blur(${soft * scale}px)`;
  const { canvas: sharp, context: pen } = makeCanvas(across, down);
  pen.scale(scale, scale);
  pen.fillStyle = '#fff';
  pen.strokeStyle = '#fff';
  pen.lineCap = 'round';
  pen.lineJoin = 'round';
  draw(pen);
  context.drawImage(sharp, 0, 0);
  const { data } = context.getImageData(0, 0, across, down);
  const texel = (column: number, row: number) =>
    data[
      (Math.min(down - 1, Math.max(0, row)) * across + Math.min(across - 1, Math.max(0, column))) * 4 + 3
    ] / 255;
  return (x, y) => {
    const left = x * scale - 0.5;
    const top = y * scale - 0.5;
    const column = Math.floor(left);
    const row = Math.floor(top);
    const tx = left - column;
    const ty = top - row;
    const above = texel(column, row) * (1 - tx) + texel(column + 1, row) * tx;
    const below = texel(column, row + 1) * (1 - tx) + texel(column + 1, row + 1) * tx;
    return above * (1 - ty) + below * ty;
  };
}

const lamp = [-0.48, -0.58, 0.66] as const; // toward the upper left and the viewer
const halfway = normalised([lamp[0], lamp[1], lamp[2] + 1]);

function normalised([x, y, z]: readonly [number, number, number]): readonly [number, number, number] {
  const length = Math.hypot(x, y, z);
  return [x / length, y / length, z / length];
}

/** Paints a surface of this size; a flat, dull one keeps its own colour. */
export function paintSurface(
  [width, height]: readonly [number, number],
  scale: number,
  surface: Surface,
): HTMLCanvasElement {
  const across = Math.round(width * scale);
  const down = Math.round(height * scale);
  const { canvas, context } = makeCanvas(across, down);
  const image = context.createImageData(across, down);
  const heights = surface.height && heightsOf(surface.height, across, down, scale);
  for (let row = 0, at = 0; row < down; row++) {
    for (let column = 0; column < across; column++, at += 4) {
      const x = (column + 0.5) / scale;
      const y = (row + 0.5) / scale;
      let colour = surface.colour(x, y);
      if (heights) {
        const here = (row + 1) * (across + 2) + column + 1;
        const slopeX = ((heights[here + 1] - heights[here - 1]) * scale) / 2;
        const slopeY = ((heights[here + across + 2] - heights[here - across - 2]) * scale) / 2;
        const normal = normalised([-slopeX, -slopeY, 1]);
        const facing = Math.max(0, normal[0] * lamp[0] + normal[1] * lamp[1] + normal[2] * lamp[2]);
        const lit = 0.35 + (0.65 * facing) / lamp[2];
        colour = [colour[0] * lit, colour[1] * lit, colour[2] * lit];
        const gloss = surface.gloss?.(x, y) ?? 0;
        if (gloss > 0) {
          const toward = Math.max(
            0,
            normal[0] * halfway[0] + normal[1] * halfway[1] + normal[2] * halfway[2],
          );
          const shine = gloss * (0.8 * toward ** 60 + 0.12 * toward ** 12 - 0.02);
          if (shine > 0) colour = addLight(colour, [1, 0.97, 0.92], shine);
        }
      }
      const glow = surface.glow?.(x, y);
      if (glow) colour = addLight(colour, glow);
      for (let channel = 0; channel < 3; channel++) {
        image.data[at + channel] = linearToSrgbByte(clamp01(colour[channel]));
      }
      image.data[at + 3] = 255;
    }
  }
  context.putImageData(image, 0, 0);
  return canvas;
}

/** With a margin of one pixel. */
function heightsOf(height: Field, across: number, down: number, scale: number): Float32Array {
  const heights = new Float32Array((across + 2) * (down + 2));
  for (let row = -1, at = 0; row <= down; row++) {
    for (let column = -1; column <= across; column++, at++) {
      heights[at] = height((column + 0.5) / scale, (row + 0.5) / scale);
    }
  }
  return heights;
}
