/** Sheets on which a body is painted by itself, before it goes over the picture. */
import { makeCanvas } from '#paint/canvas';
import { fill, height, type Pen, penOf, width } from '../scenery';

export interface EdgeLight {
  rim: string; // the thin bright edge toward the light
  from: -1 | 1; // left or right
  halo?: number; // how far it shines into the night, 0 to 1
}

export const newLayer = (): Pen => penOf(makeCanvas(width, height).canvas);

/** The bright edge of all that stands on a layer, on one of its own. */
export function brightEdge(layer: Pen, { rim, from }: EdgeLight): HTMLCanvasElement {
  const edge = newLayer();
  edge.drawImage(layer.canvas, 0, 0);
  edge.globalCompositeOperation = 'destination-out';
  edge.drawImage(layer.canvas, -1.6 * from, 1.3);
  edge.globalCompositeOperation = 'source-in';
  fill(edge, rim);
  return edge.canvas;
}

export function layOver(pen: Pen, layer: Pen, { halo = 0 }: EdgeLight): void {
  if (halo > 0) {
    pen.save();
    pen.globalCompositeOperation = 'screen';
    pen.globalAlpha = halo;
    pen.filter = 'blur(16px)';
    pen.drawImage(layer.canvas, 0, 0);
    pen.restore();
  }
  pen.drawImage(layer.canvas, 0, 0);
}
