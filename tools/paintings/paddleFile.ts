/**
 * A paddle as a file: the motif, and over it the game's own rubber, gloss and handle. The game cuts the silhouette, so
 * the motif goes on past the edge.
 *
 * Until the file has come, a plain paddle in two colours stands in. The motif is graded to the same mean colour, so that
 * the change is calm.
 */
import { type Canvas, clipped, makeCanvas } from '#paint/canvas';
import { colourBytes, cssColour } from '#paint/colours';
import { resolvePaddleStyle } from '#paint/lookStyles';
import { bladeOutline, handleOutline, outlinePath, PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { paintPaddle } from '#paint/paddlePainter';
import { textHash32 } from '#paint/seeds';
import { paintSurface, type Surface } from './fields';
import { gradeTo } from './grading';

export const template = [PADDLE_TEMPLATE.width, PADDLE_TEMPLATE.height] as const;
const scale = 3;
const margin = 8; // template px that the motif goes on past the blade

export interface PaddleFace {
  surface: Surface;
  /** Drawn over the surface, in template pixels. */
  overlay?(context: CanvasRenderingContext2D): void;
  accent?: number; // a ring round the blade and a band on the handle
  /** Tints the handle, in template pixels. */
  inlay?(context: CanvasRenderingContext2D): void;
}

interface PaddleColours {
  rubber: number;
  handle: number;
}

export function paintPaddleFile(
  id: string,
  face: PaddleFace,
  colours: PaddleColours = resolvePaddleStyle(id),
) {
  const { rubber, handle } = colours;
  const { surface, overlay, accent, inlay } = face;
  const motif = paintSurface(template, scale, surface);
  if (overlay) overlay(templatePen(motif));
  gradeTo(motif, colourBytes(rubber), bladePart());

  const { canvas, context } = makeCanvas(motif.width, motif.height);
  context.fillStyle = cssColour(rubber);
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.scale(scale, scale);
  clipped(context, outlinePath(bladeOutline(-margin)), () => context.drawImage(motif, 0, 0, ...template));
  const paddle = paintPaddle(
    {
      rubber,
      handle,
      seed: textHash32(id),
      ...(accent !== undefined && { accent }),
      pattern: (blade) => blade.drawImage(motif, 0, 0, ...template),
    },
    scale,
  );
  context.drawImage(paddle, 0, 0, ...template);
  if (inlay) {
    context.globalCompositeOperation = 'multiply';
    clipped(context, outlinePath(handleOutline()), () => inlay(context));
  }
  return canvas;
}

function templatePen(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('A canvas without a context.');
  pen.scale(scale, scale);
  pen.lineCap = 'round';
  pen.lineJoin = 'round';
  return pen;
}

/** What counts of the motif: the blade without its rim and the end of the handle. */
function bladePart(): Canvas {
  const part = makeCanvas(...template);
  part.context.fill(outlinePath(bladeOutline(margin)));
  part.context.globalCompositeOperation = 'destination-out';
  part.context.fill(outlinePath(handleOutline()));
  return part;
}
