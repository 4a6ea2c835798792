/** Canvases to paint on, and the textures they become. */
import { RepeatWrapping, SRGBColorSpace, Texture } from 'three';

export interface Canvas {
  canvas: HTMLCanvasElement;
  context: CanvasRenderingContext2D;
}

export function makeCanvas(width: number, height: number): Canvas {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser gives no 2D canvas.');
  return { canvas, context };
}

/** In one colour. */
export function flatCanvas(width: number, height: number, colour: string): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(width, height);
  context.fillStyle = colour;
  context.fillRect(0, 0, width, height);
  return canvas;
}

/** A round light or shadow, out to the edges. Its first colour fills the core, whose radius is in px. */
export function glowCanvas(size: number, stops: Stops, core = 0): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(size, size);
  const half = size / 2;
  context.fillStyle = radialGradient(context, [half, half, core, half, half, half], stops);
  context.fillRect(0, 0, size, size);
  return canvas;
}

/** Painted when it is first uploaded, so that a starting page doesn't wait for pictures that it can't show yet. */
class PaintedTexture extends Texture {
  constructor(private paint: (() => HTMLCanvasElement) | null) {
    super(null);
    this.needsUpdate = true;
  }

  override get image(): unknown {
    if (this.paint) this.image = this.paint();
    return super.image;
  }

  override set image(picture: unknown) {
    this.paint = null;
    super.image = picture;
  }
}

/** A texture for surfaces seen at a slant; with a repeat, it tiles in both directions. */
export function canvasTexture(
  paint: () => HTMLCanvasElement,
  repeat?: readonly [u: number, v: number],
): Texture {
  const texture = spriteCanvasTexture(paint);
  texture.anisotropy = 8;
  if (repeat) {
    texture.wrapS = RepeatWrapping;
    texture.wrapT = RepeatWrapping;
    texture.repeat.set(repeat[0], repeat[1]);
  }
  return texture;
}

/** A texture for small pictures that face the camera. */
export function spriteCanvasTexture(paint: () => HTMLCanvasElement): Texture {
  const texture = new PaintedTexture(paint);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** Blurs in place: shrinks the picture by the factor and draws it back up, once a pass. */
export function blurCanvas(canvas: HTMLCanvasElement, factor: number, passes = 2): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  const { width, height } = canvas;
  const small = makeCanvas(Math.max(1, Math.round(width / factor)), Math.max(1, Math.round(height / factor)));
  for (const each of [small.context, context]) {
    each.imageSmoothingEnabled = true;
    each.imageSmoothingQuality = 'high';
  }
  for (let pass = 0; pass < passes; pass++) {
    small.context.clearRect(0, 0, small.canvas.width, small.canvas.height);
    small.context.drawImage(canvas, 0, 0, small.canvas.width, small.canvas.height);
    context.clearRect(0, 0, width, height);
    context.drawImage(small.canvas, 0, 0, width, height);
  }
}

export type Stops = readonly (readonly [at: number, colour: string])[];

export function linearGradient(
  context: CanvasRenderingContext2D,
  [x0, y0, x1, y1]: readonly [number, number, number, number],
  stops: Stops,
): CanvasGradient {
  const gradient = context.createLinearGradient(x0, y0, x1, y1);
  for (const [at, colour] of stops) gradient.addColorStop(at, colour);
  return gradient;
}

export function radialGradient(
  context: CanvasRenderingContext2D,
  [x0, y0, r0, x1, y1, r1]: readonly [number, number, number, number, number, number],
  stops: Stops,
): CanvasGradient {
  const gradient = context.createRadialGradient(x0, y0, r0, x1, y1, r1);
  for (const [at, colour] of stops) gradient.addColorStop(at, colour);
  return gradient;
}

export function fillDisc(context: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  context.beginPath();
  context.arc(x, y, radius, 0, Math.PI * 2);
  context.fill();
}

/** A star of four points. */
export function fillSparkle(context: CanvasRenderingContext2D, x: number, y: number, size: number): void {
  context.beginPath();
  context.moveTo(x, y - size);
  context.quadraticCurveTo(x, y, x + size, y);
  context.quadraticCurveTo(x, y, x, y + size);
  context.quadraticCurveTo(x, y, x - size, y);
  context.quadraticCurveTo(x, y, x, y - size);
  context.fill();
}

/** Runs a painter with the drawing clipped to a path, and leaves the context as it was. */
export function clipped(context: CanvasRenderingContext2D, path: Path2D, paint: () => void): void {
  context.save();
  context.clip(path);
  paint();
  context.restore();
}

/** Runs a painter with this point as origin, the drawing turned by an angle. */
export function aboutPoint(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  angle: number,
  paint: () => void,
): void {
  context.save();
  context.translate(x, y);
  context.rotate(angle);
  paint();
  context.restore();
}
