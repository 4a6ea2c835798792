/** Fetches and decodes the pictures of looks and places. */

import type { PixelImage } from './ballPictures';
import { makeCanvas } from './canvas';
import type { Picture } from './textureUpgrade';

export type DecodedPicture = ImageBitmap | HTMLImageElement;

const requested: string[] = [];
const loaded = new Set<string>();
const pixels = new Map<string, Promise<PixelImage | null>>();

/** Every picture that this page has asked for, in order. */
export function imageRequests(): string[] {
  return [...requested];
}

/** The picture is in the browser's cache now. */
export function markPictureLoaded(url: string): void {
  loaded.add(url);
}

export function isPictureLoaded(url: string): boolean {
  return loaded.has(url);
}

/** Upside down when it is a bitmap, as textures want it; an image element is upright. */
export async function fetchLookImage(url: string, signal: AbortSignal): Promise<DecodedPicture> {
  return decodePicture(await fetchPicture('look', url, signal), 'flipY');
}

export function fetchBackdropPicture(url: string): Promise<Blob> {
  return fetchPicture('backdrop', url);
}

async function fetchPicture(kind: 'look' | 'backdrop', url: string, signal?: AbortSignal): Promise<Blob> {
  requested.push(url);
  const answer = await fetch(url, signal ? { signal } : {});
  if (!isPicture(answer)) throw new Error(`${kind} ${url}: ${answer.status}`);
  return answer.blob();
}

/** Some servers send their start page in place of a file that they don't have. */
function isPicture(answer: Response): boolean {
  return answer.ok && !answer.headers.get('content-type')?.includes('text/html');
}

/** Colours and alpha as they stand in the file. */
export async function decodePicture(
  blob: Blob,
  imageOrientation: 'flipY' | 'from-image',
): Promise<DecodedPicture> {
  try {
    return await createImageBitmap(blob, {
      imageOrientation,
      premultiplyAlpha: 'none',
      colorSpaceConversion: 'none',
    });
  } catch {
    return decodeElement(blob); // older browsers don't know these options
  }
}

async function decodeElement(blob: Blob): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = URL.createObjectURL(blob);
  try {
    await image.decode();
  } finally {
    URL.revokeObjectURL(image.src);
  }
  return image;
}

export function releasePicture(picture: Picture | null): void {
  if (picture && 'close' in picture) picture.close();
}

/** RGBA rows from the top, fetched once a page; null when there is no such picture. */
export function decodeLookPixels(url: string): Promise<PixelImage | null> {
  let result = pixels.get(url);
  if (!result) {
    result = readPixels(url).catch(() => {
      pixels.delete(url); // the network may be back at the next call
      return null;
    });
    pixels.set(url, result);
  }
  return result;
}

async function readPixels(url: string): Promise<PixelImage | null> {
  requested.push(url);
  const answer = await fetch(url);
  if (!isPicture(answer)) return null;
  const picture = await decodePicture(await answer.blob(), 'from-image');
  const { width, height } = picture;
  const { context } = makeCanvas(width, height);
  context.drawImage(picture, 0, 0);
  releasePicture(picture);
  markPictureLoaded(url);
  return { width, height, data: context.getImageData(0, 0, width, height).data };
}
