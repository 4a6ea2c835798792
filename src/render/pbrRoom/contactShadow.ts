/** The soft shadow on the floor under the table, darker where it stands. */
import type { Texture } from 'three';
import { blurCanvas, canvasTexture, makeCanvas, radialGradient } from '#paint/canvas';
import { black } from '#paint/colours';
import type { TableFoot } from '#render/tableFrameGeometry';

interface TableSize {
  width: number; // along x, m
  length: number; // along z, m
}

const margin = 0.6; // m, around the table
const sizePx = 256;

/** The canvas covers the table and the margin, with −z at its upper edge. */
function paintContactShadow(
  canvas: HTMLCanvasElement,
  { width, length }: TableSize,
  feet: readonly TableFoot[],
): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  const side = canvas.width;
  const perX = side / (width + 2 * margin); // pixels a metre
  const perZ = side / (length + 2 * margin);
  const cover = (inset: number) =>
    context.fillRect(
      (margin + inset) * perX,
      (margin + inset) * perZ,
      (width - 2 * inset) * perX,
      (length - 2 * inset) * perZ,
    );
  context.clearRect(0, 0, side, side);
  context.fillStyle = black(0.8);
  cover(0);
  context.fillStyle = black(0.55);
  cover(0.15);
  blurCanvas(canvas, 12, 3);

  const pads = makeCanvas(side, side); // feet with a size get a blur of their own
  pads.context.fillStyle = black(0.75);
  let padded = false;
  for (const { x, z, w, d } of feet) {
    const atX = (width / 2 + margin + x) * perX;
    const atZ = (length / 2 + margin + z) * perZ;
    if (w === 0 && d === 0) {
      context.fillStyle = radialGradient(
        context,
        [atX, atZ, 0, atX, atZ, 9],
        [
          [0, black(0.7)],
          [1, black(0)],
        ],
      );
      context.fillRect(atX - 9, atZ - 9, 18, 18);
      continue;
    }
    padded = true;
    pads.context.fillRect(atX - (w / 2) * perX - 2, atZ - (d / 2) * perZ - 2, w * perX + 4, d * perZ + 4);
  }
  if (!padded) return;
  blurCanvas(pads.canvas, 4, 2);
  context.drawImage(pads.canvas, 0, 0);
}

export class ContactShadow {
  readonly texture: Texture;
  private readonly canvas = makeCanvas(sizePx, sizePx).canvas;
  private shown: string; // the feet, as text

  constructor(
    private readonly table: TableSize,
    feet: readonly TableFoot[],
  ) {
    paintContactShadow(this.canvas, table, feet);
    this.shown = JSON.stringify(feet);
    this.texture = canvasTexture(() => this.canvas);
  }

  show(feet: readonly TableFoot[]): void {
    const wanted = JSON.stringify(feet);
    if (wanted === this.shown) return;
    this.shown = wanted;
    paintContactShadow(this.canvas, this.table, feet);
    this.texture.needsUpdate = true;
  }
}
