/** Balls wrapped in a picture, with or without a ring: their textures, and small drawings of them. */
import { RepeatWrapping, type Texture } from 'three';
import { clientConfig } from '#clientConfig';
import type { BallSurfaceStyle } from '#core/catalogue/lookTypes';
import { onePixelImage, type PixelBytes, type PixelImage, renderBallSprite } from './ballPictures';
import { flatCanvas, makeCanvas, spriteCanvasTexture } from './canvas';
import { cssColour } from './colours';
import { afterFirstFrames } from './frameGate';
import { loadLookPictures } from './lookPictureLoading';
import { ballRingUrl, lookImageUrl } from './lookPictures';
import { decodeLookPixels } from './pictureFetch';

const tuning = clientConfig.visuals.ball.surface;

interface BallPixels {
  map: PixelImage;
  ring: PixelImage | null;
}

/**
 * One pixel of zero alpha, given in place of a ring picture that isn't there, so that the ring's
 * outer radius and angle still reach the sprite renderer.
 */
const noRing: PixelImage = { width: 1, height: 1, data: [0, 0, 0, 0] };

export function ballSurfaceTexture(id: string, { color }: BallSurfaceStyle): Texture {
  const texture = spriteCanvasTexture(() => flatCanvas(4, 2, cssColour(color)));
  // The offset can push u outside 0..1, where clamping would smear the picture's edge: with an
  // offset of 0.25, u = 0.9 becomes 1.15 and wraps to 0.15.
  texture.wrapS = RepeatWrapping;
  texture.offset.x = tuning.offsetU;
  texture.anisotropy = 4;
  loadLookPictures(texture, id);
  return texture;
}

export function ballRingTexture(id: string): Texture {
  // A new canvas is fully transparent, unlike the flat colour that a ball starts with.
  const texture = spriteCanvasTexture(() => makeCanvas(2, 2).canvas);
  texture.anisotropy = 4;
  loadLookPictures(texture, id, undefined, () => ballRingUrl(id));
  return texture;
}

/** Null when the ball has no picture, or it can't be had. */
export async function ballSurfacePixels(id: string): Promise<BallPixels | null> {
  const mapUrl = lookImageUrl(id, 'low');
  if (mapUrl === null) return null;
  const ringUrl = ballRingUrl(id);
  // Both decodes run side by side. Without a ring URL the second entry is that empty value itself,
  // which ends up as null; a map that can't be had drops the ring too.
  const [map, ring] = await Promise.all([decodeLookPixels(mapUrl), ringUrl && decodeLookPixels(ringUrl)]);
  return map && { map, ring: ring || null };
}

/** A ball in its plain colour where its pixels haven't come yet. */
export function renderBallSurface(
  { shading, color, ring }: BallSurfaceStyle,
  size: number,
  out: PixelBytes,
  pixels: BallPixels | null,
  samples = 1,
): void {
  const picture = ring && {
    map: pixels?.ring ?? noRing,
    outer: ring.outer,
    viewDeg: ring.tilt + tuning.ringViewDeg,
  };
  renderBallSprite(pixels?.map ?? onePixelImage(color), size, shading, out, 0, 0, samples, picture);
}

/** What the ball leaves behind in its trail. */
export function ballSurfaceGhostTexture(id: string, style: BallSurfaceStyle): Texture {
  const size = tuning.ghostPx;
  const { canvas, context } = makeCanvas(size, size);
  const paint = (pixels: BallPixels | null) => {
    const image = context.createImageData(size, size);
    renderBallSurface(style, size, image.data, pixels, 2);
    // Replaces pixels, alpha included, instead of blending, so the second paint leaves nothing of
    // the plain ball.
    context.putImageData(image, 0, 0);
  };
  paint(null);
  const texture = spriteCanvasTexture(() => canvas);
  let disposed = false;
  // `cancel` helps only while the callback still waits in the frame gate; after that, `disposed`
  // stops a late download from painting for a texture that is gone.
  const cancel = afterFirstFrames(async () => {
    const pixels = await ballSurfacePixels(id);
    if (!pixels || disposed) return;
    paint(pixels);
    // The canvas object stays the same, so three uploads its new pixels only when told.
    texture.needsUpdate = true;
  });
  texture.addEventListener('dispose', () => {
    disposed = true;
    cancel();
  });
  return texture;
}
