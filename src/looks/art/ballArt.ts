/** Shaded balls are worked out pixel by pixel: each once, when it is first seen. A disc stands in. */
import { clientConfig } from '#clientConfig';
import type { LookItem } from '#core/catalogue/lookTypes';
import { makeSvg } from '#elements/makeSvg';
import { type PixelBytes, renderBallIcon } from '#paint/ballPictures';
import { ballRingExtent } from '#paint/ballShading';
import { ballSurfacePixels, renderBallSurface } from '#paint/ballSurfaces';
import { cssColour } from '#paint/colours';
import { resolveBallStyle, resolveBallSurface } from '#paint/lookStyles';
import { retryImageLater } from './imageRetries';
import { paintInTurn } from './paintInTurn';
import { disc, drawing, ring } from './svg';
import { whenVisible } from './whenVisible';

type Painter = (pixels: PixelBytes) => void;

const { cardPx } = clientConfig.visuals.ball.surface;
/**
 * Hits rely on the resolvers handing back the same style object for a look; a fresh object would
 * miss and be painted again.
 */
const painted = new WeakMap<object, string>(); // data addresses, by style

export function ballArt({ id }: LookItem): SVGElement {
  const surface = resolveBallSurface(id);
  const style = surface ?? resolveBallStyle(id);
  // An extent of 1 gives a picture 36 wide, from 14 to 50. An extent of 2 would ask for 72 and is
  // held at 60, which leaves 2 units free on either side.
  const size = Math.min(60, 36 * ballRingExtent(surface?.ring));
  const image = makeSvg('image', { x: 32 - size / 2, y: 32 - size / 2, width: size, height: size });
  const standIn = disc(32, 32, 17, cssColour(style.color));
  const glow = style.glow ? [disc(32, 32, 26, cssColour(style.glow.color), 0.3)] : [];
  const beat = 'pulse' in style && style.pulse ? [ring(32, 32, 26, cssColour(style.pulse), 2)] : [];
  const art = drawing([...glow, ...beat, standIn, image]);

  const show = (url: string) => {
    if (!url) return;
    painted.set(style, url);
    image.setAttribute('href', url);
    image.setAttribute('data-ball-map', 'loaded');
    standIn.remove();
  };
  const load = async () => {
    const paint = await painterOf(id);
    // The cache is asked again when the turn comes: of two thumbnails queued for one style, the
    // second takes over what the first has painted.
    if (paint) paintInTurn(art, () => show(painted.get(style) ?? pixelsUrl(paint)));
    else retryImageLater(image, load);
  };
  image.setAttribute('data-ball-map', 'pending');
  const known = painted.get(style);
  if (known) show(known);
  else whenVisible(art, load);
  return art;
}

/** Null while the ball's picture can't be had. */
async function painterOf(id: string): Promise<Painter | null> {
  const surface = resolveBallSurface(id);
  if (!surface) return (out) => renderBallIcon(resolveBallStyle(id), cardPx, out);
  const pixels = await ballSurfacePixels(id);
  // Missing pixels are passed on as null, which sends load to the retry list instead of the paint
  // queue.
  return pixels && ((out) => renderBallSurface(surface, cardPx, out, pixels));
}

/** Empty when the browser has no canvas left to give. */
function pixelsUrl(paint: Painter): string {
  const canvas = document.createElement('canvas');
  canvas.width = cardPx;
  canvas.height = cardPx;
  const context = canvas.getContext('2d');
  if (!context) return '';
  const image = context.createImageData(cardPx, cardPx);
  // The painter fills the bytes in place; they reach the canvas only with the put that follows.
  paint(image.data);
  context.putImageData(image, 0, 0);
  return canvas.toDataURL();
}
