/** Paddles drawn from a picture: cut to the paddle's silhouette, covered with the side's rubber, inked. */
import type { Texture } from 'three';
import { clientConfig } from '#clientConfig';
import type { RubberKind } from '#core/match/matchRules';
import { canvasTexture, clipped, makeCanvas } from './canvas';
import { loadLookPictures } from './lookPictureLoading';
import type { PaddleStyle } from './lookStyles';
import { bladeOutline, handleOutline, outlinePath, PADDLE_TEMPLATE, silhouettePath } from './paddleOutline';
import { paintPaddle, surfaceOf, templateCanvas } from './paddlePainter';
import type { DecodedPicture } from './pictureFetch';
import { paintRubberSurface, type RubberSurface } from './rubberTiles';

interface PaddlePictureOptions {
  surface?: RubberSurface; // absent: the picture's own face
  ink?: boolean; // outlined like a cartoon
}

const inkWidth = clientConfig.visuals.looks.pictureFx.paddle.outline.rim;

/** A paddle in the look's colours, until its picture has come. */
export function imagePaddleTexture(id: string, style: PaddleStyle, rubber: RubberKind, ink = false): Texture {
  const { handle } = style;
  const surface = surfaceOf(rubber);
  const texture = canvasTexture(() => {
    const canvas = paintPaddle({ rubber: style.rubber, handle, seed: 1, ...surface }, 1);
    if (ink) inkOutline(canvas);
    return canvas;
  });
  texture.anisotropy = 4;
  loadLookPictures(texture, id, (picture) => fitPaddlePicture(picture, { ...surface, ink }));
  return texture;
}

export function cutPaddlePicture(
  picture: CanvasImageSource,
  scale: number,
  surface?: RubberSurface,
): HTMLCanvasElement {
  const { canvas, context } = templateCanvas(scale);
  context.drawImage(picture, 0, 0, PADDLE_TEMPLATE.width, PADDLE_TEMPLATE.height);
  context.globalCompositeOperation = 'destination-in';
  context.fill(silhouettePath());
  context.globalCompositeOperation = 'source-over';
  if (surface) {
    clipped(context, outlinePath(bladeOutline(4)), () => paintRubberSurface(context, surface, scale, false));
  }
  return canvas;
}

/** A downloaded picture as an upright paddle. Bitmaps arrive upside down, and are released here. */
export function fitPaddlePicture(
  picture: DecodedPicture,
  { surface, ink }: PaddlePictureOptions,
): HTMLCanvasElement {
  const scale = picture.width / PADDLE_TEMPLATE.width;
  const canvas = cutPaddlePicture(
    picture instanceof ImageBitmap ? upright(picture) : picture,
    scale,
    surface,
  );
  if (ink) inkOutline(canvas);
  return canvas;
}

function upright(bitmap: ImageBitmap): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(bitmap.width, bitmap.height);
  context.scale(1, -1);
  context.drawImage(bitmap, 0, -bitmap.height);
  bitmap.close();
  return canvas;
}

/** Draws along the inside of the paddle's edge; the width is in template pixels. */
function inkOutline(canvas: HTMLCanvasElement, width: number = inkWidth, colour = '#0b0a12'): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  context.save();
  context.setTransform(
    canvas.width / PADDLE_TEMPLATE.width,
    0,
    0,
    canvas.height / PADDLE_TEMPLATE.height,
    0,
    0,
  );
  context.clip(silhouettePath());
  context.lineJoin = 'round';
  context.strokeStyle = colour;
  context.lineWidth = 2 * width;
  context.stroke(outlinePath(bladeOutline()));
  context.lineWidth = 1.5 * width;
  context.stroke(outlinePath(handleOutline()));
  context.restore();
}
