/** Brings the pictures of looks into their textures, a cheap one first where it costs nothing. */
import type { Texture } from 'three';
import { afterFirstFrames } from './frameGate';
import { imageTier, lookImageUrl, type PictureTier } from './lookPictures';
import { type FitPicture, PictureSlot } from './PictureSlot';
import { fetchLookImage, isPictureLoaded } from './pictureFetch';
import { textureDetail } from './textureUpgrade';

/** One after the other; which ones is asked when the loading starts. */
export function loadLookImage(texture: Texture, urls: () => readonly string[], fit?: FitPicture): void {
  const slot = new PictureSlot(texture, fit);
  afterFirstFrames(async () => {
    try {
      for (const url of urls()) {
        const shown = await slot.load((signal) => fetchLookImage(url, signal));
        if (!shown) return;
      }
    } catch {
      // The texture keeps what it shows; one made later for the same look tries again.
    }
  });
}

/** The picture for this screen; before a high one the low one, if the browser has it at hand. */
export function loadLookPictures(
  texture: Texture,
  id: string,
  fit?: FitPicture,
  urlFor: (tier: PictureTier) => string | null = (tier) => lookImageUrl(id, tier),
): void {
  loadLookImage(texture, () => tierPictures(urlFor), fit);
}

/** Also for backdrops: the files to load, in order. */
export function tierPictures(urlFor: (tier: PictureTier) => string | null): string[] {
  const wanted = urlFor(imageTier(textureDetail()));
  if (wanted === null) return [];
  const low = urlFor('low');
  return low !== null && low !== wanted && isPictureLoaded(low) ? [low, wanted] : [wanted];
}
