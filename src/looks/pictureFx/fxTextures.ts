/** What the effects are drawn with: white, to be tinted, but for the shimmer. */
import { NoColorSpace, type Texture } from 'three';
import { clientConfig } from '#clientConfig';
import {
  type Canvas,
  clipped,
  linearGradient,
  makeCanvas,
  radialGradient,
  type Stops,
  spriteCanvasTexture,
} from '#paint/canvas';
import { white } from '#paint/colours';
import {
  bladeOutline,
  handleOutline,
  outlinePath,
  PADDLE_TEMPLATE,
  silhouettePath,
} from '#paint/paddleOutline';

type Paint = (context: CanvasRenderingContext2D) => void;

function painted(width: number, height: number, paint: Paint): Texture {
  return spriteCanvasTexture(() => {
    const { canvas, context } = makeCanvas(width, height);
    paint(context);
    return canvas;
  });
}

/**
 * Fills the whole canvas. A canvas gradient continues its end colours beyond its ends, so a radial
 * one needs a transparent last stop, or the corners would show as a square.
 */
function fade(
  width: number,
  height: number,
  gradient: (context: CanvasRenderingContext2D) => CanvasGradient,
) {
  return painted(width, height, (context) => {
    context.fillStyle = gradient(context);
    context.fillRect(0, 0, width, height);
  });
}

export function sweepBandTexture(): Texture {
  const stops: Stops = [
    [0, white(0)],
    [0.3, white(0.7)],
    [0.5, white(1)],
    [0.7, white(0.7)],
    [1, white(0)],
  ];
  // The light varies only from top to bottom, so 4 pixels across are enough. It is brightest at y
  // = 16.
  return fade(4, 32, (context) => linearGradient(context, [0, 0, 0, 32], stops));
}

/** The ring's bright line spans this share of the picture. */
export const rippleSpan = 0.88;

export function rippleRingTexture(): Texture {
  const stops: Stops = [
    [0, white(0)],
    [0.45, white(1)],
    [1, white(0)],
  ];
  // The gradient runs between the radii 24 and 31, and the inside takes the clear first stop. Full
  // white is at 24 + 0.45 * 7 = 27.15 pixels. The effect scales rings by rippleSpan, so these
  // radii and that share have to be changed together.
  return fade(64, 64, (context) => radialGradient(context, [32, 32, 24, 32, 32, 31], stops));
}

export function sparkTexture(): Texture {
  const stops: Stops = [
    [0, white(1)],
    [0.4, white(0.75)],
    [1, white(0)],
  ];
  return fade(32, 32, (context) => radialGradient(context, [16, 16, 0, 16, 16, 16], stops));
}

/** A star with four thin points over a soft dot. */
export function sparkleTexture(): Texture {
  return painted(32, 32, (context) => {
    const dot: Stops = [
      [0, white(1)],
      [1, white(0)],
    ];
    context.fillStyle = radialGradient(context, [16, 16, 0, 16, 16, 7], dot);
    context.fillRect(0, 0, 32, 32);
    context.fillStyle = white(0.9);
    // The control points lie 1.2 pixels from the centre lines, which pulls the four sides inwards
    // and leaves thin points at the middle of each edge.
    context.fill(new Path2D('M16 0Q17.2 14.8 32 16 17.2 17.2 16 32 14.8 17.2 0 16 14.8 14.8 16 0Z'));
  });
}

/** All colours of the rainbow's middle, aslant. */
export function shimmerBandTexture(): Texture {
  // The clear stops at 0.3 and 0.7 carry a tint, so the edges fade out in colour instead of
  // through white.
  const stops: Stops = [
    [0, white(0)],
    [0.3, 'rgba(255,120,220,0)'],
    [0.42, 'rgba(255,140,230,0.8)'],
    [0.5, 'rgba(160,255,255,1)'],
    [0.58, 'rgba(255,240,150,0.8)'],
    [0.7, 'rgba(255,240,150,0)'],
    [1, white(0)],
  ];
  const texture = fade(64, 2, (context) => linearGradient(context, [0, 0, 64, 0], stops));
  // The turn is about the picture's middle. With the default centre in a corner, the slant would
  // also shift the band, and an offset of 0 would no longer centre it.
  texture.center.set(0.5, 0.5);
  texture.rotation = 0.6;
  return texture;
}

/** White where the blade is. */
export function paddleMaskTexture(): Texture {
  const texture = spriteCanvasTexture(() => {
    const { canvas, context } = paddleCanvas(64, 90);
    // An alpha map is read from its green channel and not from its alpha, so the outside must be
    // painted black and can't be left empty.
    context.fillStyle = 'black';
    context.fillRect(0, 0, PADDLE_TEMPLATE.width, PADDLE_TEMPLATE.height);
    context.fillStyle = 'white';
    context.fill(outlinePath(bladeOutline(3)));
    return canvas;
  });
  // These values are amounts and not colours. Decoded as sRGB, a half covered edge pixel of 0.5
  // would fall to about 0.21.
  texture.colorSpace = NoColorSpace;
  return texture;
}

/** A thick rim along the inside of the paddle's edge. */
export function outlineTexture(): Texture {
  const { rim, hitRim } = clientConfig.visuals.looks.pictureFx.paddle.outline;
  return spriteCanvasTexture(() => {
    const { canvas, context } = paddleCanvas(128, 180);
    context.strokeStyle = 'white';
    context.lineJoin = 'round';
    clipped(context, silhouettePath(), () => {
      // A stroke is centred on its path and the clip removes the part outside the silhouette, so
      // twice the width leaves hitRim on the inside: a stroke of 10 shows 5.
      context.lineWidth = 2 * hitRim;
      context.stroke(outlinePath(bladeOutline()));
      // By the same halving, the handle's rim shows as about 1.3 times rim.
      context.lineWidth = 2.6 * rim;
      context.stroke(outlinePath(handleOutline()));
    });
    return canvas;
  });
}

/** Drawn on in template pixels. */
function paddleCanvas(width: number, height: number): Canvas {
  // The outline functions give paths in the template's units, and the scale fits them to a canvas
  // of any size.
  const made = makeCanvas(width, height);
  made.context.scale(width / PADDLE_TEMPLATE.width, height / PADDLE_TEMPLATE.height);
  return made;
}
