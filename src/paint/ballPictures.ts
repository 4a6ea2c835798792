/** Balls as pictures: the texture that wraps the arena's ball, and small shaded balls for icons and trails. */
import type { Texture } from 'three';
import { clientConfig } from '#clientConfig';
import type { BallShading } from '#core/catalogue/lookTypes';
import { ballColorSampler } from './ballSeam';
import { ballRingExtent, shadeBall, shadeGlossySrgb } from './ballShading';
import { makeCanvas, spriteCanvasTexture } from './canvas';
import { colourBytes, type LinearColour, linearToSrgbByte, srgbByteToLinear } from './colours';
import type { BallStyle } from './lookStyles';

/** sRGB bytes, row by row from the top. */
export interface PixelImage {
  width: number;
  height: number;
  data: ArrayLike<number>;
  channels?: 3 | 4; // 4 when absent
}

/** A ring picture round a ball. */
interface RingPicture {
  map: PixelImage;
  outer: number; // ball radii
  viewDeg: number; // angle at which the ring's plane is seen
}

export type PixelBytes = Uint8Array | Uint8ClampedArray;

export function makeBallTexture(style: BallStyle): Texture {
  const texture = spriteCanvasTexture(() => paintBall(style));
  texture.anisotropy = 4;
  return texture;
}

function paintBall(style: BallStyle): HTMLCanvasElement {
  const [width, height] = clientConfig.visuals.ball.textureSize;
  const { canvas, context } = makeCanvas(width, height);
  const image = context.createImageData(width, height);
  fillBallTexture(style, width, height, image.data);
  context.putImageData(image, 0, 0);
  return canvas;
}

/** The equirectangular picture of a ball; its face (+z) lies a quarter of the way across. */
export function fillBallTexture(style: BallStyle, width: number, height: number, pixels: PixelBytes): void {
  const sampler = ballColorSampler(style);
  const soft = (2 * Math.PI) / width;
  for (let row = 0, at = 0; row < height; row++) {
    const polar = (Math.PI * (row + 0.5)) / height;
    const y = Math.cos(polar);
    const around = Math.sin(polar);
    for (let column = 0; column < width; column++, at += 4) {
      const turn = (2 * Math.PI * (column + 0.5)) / width;
      const colour = sampler.at(-Math.cos(turn) * around, y, Math.sin(turn) * around, soft);
      writePixel(pixels, at, colour, 255);
    }
  }
}

function writePixel(pixels: PixelBytes, at: number, colour: LinearColour, alpha: number): void {
  pixels[at] = Math.round(colour[0]);
  pixels[at + 1] = Math.round(colour[1]);
  pixels[at + 2] = Math.round(colour[2]);
  pixels[at + 3] = Math.round(alpha);
}

const nothing: LinearColour = [0, 0, 0];
const clear: PremultipliedColour = [0, 0, 0, 0];

/** A shaded ball that fills a square picture, tilted toward the viewer. */
export function renderBallIcon(style: BallStyle, size: number, pixels: PixelBytes, tilt = 0.35): void {
  const sampler = ballColorSampler(style);
  const radius = size / 2 - 0.5; // px
  const cos = Math.cos(tilt);
  const sin = Math.sin(tilt);
  for (let row = 0, at = 0; row < size; row++) {
    const y = -(row + 0.5 - size / 2) / radius;
    for (let column = 0; column < size; column++, at += 4) {
      const x = (column + 0.5 - size / 2) / radius;
      const fromCentre = x * x + y * y;
      const coverage = Math.min(1, Math.max(0, (1 - Math.sqrt(fromCentre)) * radius + 0.5));
      if (coverage === 0) {
        writePixel(pixels, at, nothing, 0);
        continue;
      }
      const z = Math.sqrt(Math.max(0, 1 - fromCentre));
      const colour = sampler.at(x, y * cos + z * sin, z * cos - y * sin, 2 / size);
      writePixel(pixels, at, shadeGlossySrgb(colour, [x, y, z]), 255 * coverage);
    }
  }
}

/** A ball wrapped in a picture, with its ring, seen head-on; `samples` × `samples` a pixel. */
export function renderBallSprite(
  picture: PixelImage,
  size: number,
  mode: BallShading,
  pixels: PixelBytes,
  turnY = 0,
  turnX = 0,
  samples = 2,
  ring: RingPicture | null = null,
): void {
  const scale = (2 * ballRingExtent(ring)) / size; // ball radii a pixel
  const sampleBall = turnedBall(picture, mode, turnY, turnX);
  const sampleRing = ring && ringSampler(ring);
  for (let row = 0, at = 0; row < size; row++) {
    for (let column = 0; column < size; column++, at += 4) {
      let [r, g, b, alpha] = [0, 0, 0, 0];
      for (let i = 0; i < samples * samples; i++) {
        const x = (column + ((i % samples) + 0.5) / samples - size / 2) * scale;
        const y = -(row + (Math.floor(i / samples) + 0.5) / samples - size / 2) * scale;
        const fromCentre = x * x + y * y;
        const z = fromCentre <= 1 ? Math.sqrt(1 - fromCentre) : null; // null beside the ball
        const ringHere = sampleRing?.(x, y);
        const front = ringHere && (z === null || ringHere.toward > z) ? ringHere.colour : clear;
        const through = z === null ? 0 : 1 - front[3];
        const ball = z === null ? nothing : sampleBall(x, y, z);
        r += front[0] + ball[0] * through;
        g += front[1] + ball[1] * through;
        b += front[2] + ball[2] * through;
        alpha += front[3] + through;
      }
      if (alpha === 0) {
        writePixel(pixels, at, nothing, 0);
        continue;
      }
      const byte = (sum: number) => linearToSrgbByte(Math.min(1, sum / alpha));
      writePixel(pixels, at, [byte(r), byte(g), byte(b)], (255 * alpha) / (samples * samples));
    }
  }
}

/** The shaded colour at a point of the ball's visible half, the ball turned about x, then about y. */
function turnedBall(picture: PixelImage, mode: BallShading, turnY: number, turnX: number) {
  const [cosX, sinX, cosY, sinY] = [Math.cos(turnX), Math.sin(turnX), Math.cos(turnY), Math.sin(turnY)];
  return (x: number, y: number, z: number): LinearColour => {
    const turnedY = y * cosX + z * sinX;
    const depth = z * cosX - y * sinX;
    const colour = sampleEquirect(picture, x * cosY - depth * sinY, turnedY, x * sinY + depth * cosY);
    return shadeBall(colour, [x, y, z], mode);
  };
}

interface RingSample {
  colour: PremultipliedColour;
  toward: number; // distance toward the viewer from the ball's centre, in ball radii
}

/** Null when the ring is seen edge-on. */
function ringSampler({ map, outer, viewDeg }: RingPicture) {
  const sin = Math.sin((viewDeg * Math.PI) / 180);
  const cos = Math.cos((viewDeg * Math.PI) / 180);
  if (Math.abs(sin) <= 0.02) return null;
  return (x: number, y: number): RingSample | undefined => {
    const depth = -y / sin; // along the ring's plane
    const colour = sampleImageBilinear(map, (x / outer + 1) / 2, (depth / outer + 1) / 2);
    return colour[3] > 0 ? { colour, toward: depth * cos } : undefined;
  };
}

type PremultipliedColour = readonly [r: number, g: number, b: number, alpha: number];

const lightOfByte = Float64Array.from({ length: 256 }, (_, byte) => srgbByteToLinear(byte));

/** Where a direction lies on an equirectangular picture, as shares of its width and height. */
function directionToEquirect(x: number, y: number, z: number): [u: number, v: number] {
  return [0.5 + Math.atan2(x, z) / (2 * Math.PI), 0.5 - Math.asin(Math.min(1, Math.max(-1, y))) / Math.PI];
}

/** Linear light at a direction; the picture wraps round the ball. */
function sampleEquirect(image: PixelImage, x: number, y: number, z: number): LinearColour {
  const [u, v] = directionToEquirect(x, y, z);
  const wrap = (column: number) => ((column % image.width) + image.width) % image.width;
  const [r, g, b] = blendTexels(image, u, v, wrap, () => 1);
  return [r, g, b];
}

/** Premultiplied linear light; nothing outside the picture. */
function sampleImageBilinear(image: PixelImage, u: number, v: number): PremultipliedColour {
  if (u < 0 || u > 1 || v < 0 || v > 1) return clear;
  const clamp = (column: number) => Math.min(image.width - 1, Math.max(0, column));
  const opacity = (texel: number) => (image.channels === 3 ? 1 : image.data[texel + 3] / 255);
  return blendTexels(image, u, v, clamp, opacity);
}

function blendTexels(
  { width, height, data, channels = 4 }: PixelImage,
  u: number,
  v: number,
  placeColumn: (column: number) => number,
  opacity: (texel: number) => number,
): PremultipliedColour {
  const left = u * width - 0.5;
  const top = v * height - 0.5;
  const column = Math.floor(left);
  const row = Math.floor(top);
  let [r, g, b, alpha] = [0, 0, 0, 0];
  for (let corner = 0; corner < 4; corner++) {
    const dx = corner % 2;
    const dy = corner >> 1;
    const weight = Math.abs(1 - dx - (left - column)) * Math.abs(1 - dy - (top - row));
    const at = (Math.min(height - 1, Math.max(0, row + dy)) * width + placeColumn(column + dx)) * channels;
    const share = weight * opacity(at);
    r += lightOfByte[data[at]] * share;
    g += lightOfByte[data[at + 1]] * share;
    b += lightOfByte[data[at + 2]] * share;
    alpha += share;
  }
  return [r, g, b, alpha];
}

export function onePixelImage(colour: number): PixelImage {
  return { width: 1, height: 1, data: [...colourBytes(colour), 255] };
}
