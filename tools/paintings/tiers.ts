import { makeCanvas } from '#paint/canvas';
import type { Painting } from './studio';

/** The same picture at half its size. */
function halved(picture: HTMLCanvasElement): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(picture.width / 2, picture.height / 2);
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas;
}

/** A picture for large screens and one for small ones; the painter works once. */
export function tiers(quality: number, paint: () => HTMLCanvasElement): { high: Painting; low: Painting } {
  let painted: HTMLCanvasElement | null = null;
  const picture = () => {
    painted ??= paint();
    return painted;
  };
  return { high: { quality, paint: picture }, low: { quality, paint: () => halved(picture()) } };
}
