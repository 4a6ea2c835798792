/** The pictures of the detailed room. All of them arrive, or none is kept. */
import {
  DataTexture,
  EquirectangularReflectionMapping,
  HalfFloatType,
  LinearFilter,
  LinearSRGBColorSpace,
  NoColorSpace,
  RepeatWrapping,
  RGBAFormat,
  SRGBColorSpace,
  Texture,
} from 'three';
import hallLight from './pictures/billiard_hall_256.hdr?url';
import brickColour from './pictures/red_brick_03_diff_1k.webp';
import brickNormal from './pictures/red_brick_03_nor_gl_1k.webp';
import boardColour from './pictures/wood_floor_diff_1k.webp';
import boardNormal from './pictures/wood_floor_nor_gl_1k.webp';
import { decodeRgbe } from './rgbe';

export interface RoomAssets {
  env: Texture; // the light of the hall all around, as half floats
  floorMap: Texture;
  floorNormal: Texture;
  wallMap: Texture;
  wallNormal: Texture;
}

export async function loadRoomAssets(): Promise<RoomAssets> {
  // Waits for every load even when one has failed: a texture that arrived after an early rejection
  // would have nobody to dispose of it.
  const loads = await Promise.allSettled([
    loadRoomEnvironment(hallLight),
    loadRoomPicture(boardColour, true),
    loadRoomPicture(boardNormal, false),
    loadRoomPicture(brickColour, true),
    loadRoomPicture(brickNormal, false),
  ]);
  const failure = loads.find((load) => load.status === 'rejected');
  if (failure) {
    for (const load of loads) if (load.status === 'fulfilled') load.value.dispose();
    // The first failure in the order of the list, not in time.
    throw failure.reason;
  }
  // Names go by position, so this order must match the list of loads. Nothing is rejected by now;
  // the check only narrows the type.
  const [env, floorMap, floorNormal, wallMap, wallNormal] = loads.flatMap((load) =>
    load.status === 'fulfilled' ? [load.value] : [],
  );
  return { env, floorMap, floorNormal, wallMap, wallNormal };
}

/**
 * Frees what the GPU holds. Every value is disposed of, so the interface can hold nothing but
 * textures.
 */
export function disposeRoomAssets(assets: RoomAssets): void {
  for (const texture of Object.values(assets)) texture.dispose();
}

/** Some sites answer for a missing file with a page of theirs: that is a failure too. */
async function fetchRoomAsset(url: string): Promise<Response> {
  const response = await fetch(url);
  const isPage = response.headers.get('content-type')?.includes('text/html') ?? false;
  if (!response.ok || isPage) throw new Error(`room asset ${url}: ${response.status}`);
  return response;
}

async function loadRoomEnvironment(url: string): Promise<Texture> {
  const response = await fetchRoomAsset(url);
  const { data, width, height } = decodeRgbe(new Uint8Array(await response.arrayBuffer()));
  const texture = new DataTexture(data, width, height, RGBAFormat, HalfFloatType);
  texture.colorSpace = LinearSRGBColorSpace;
  texture.mapping = EquirectangularReflectionMapping;
  texture.minFilter = LinearFilter;
  texture.magFilter = LinearFilter;
  // The decoder delivers the top row first, while a texture's v coordinate grows upward.
  texture.flipY = true;
  texture.needsUpdate = true;
  return texture;
}

/**
 * Colour pictures pass true for srgb; normal maps pass false, because their values are directions
 * and must reach the shader unconverted. Both wrap, since floor and walls repeat them.
 */
export async function loadRoomPicture(url: string, srgb: boolean): Promise<Texture> {
  const response = await fetchRoomAsset(url);
  const texture = await decodePicture(await response.blob());
  texture.colorSpace = srgb ? SRGBColorSpace : NoColorSpace;
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  texture.needsUpdate = true;
  return texture;
}

/** As a bitmap, decoded and flipped off the main thread, where the browser can. */
async function decodePicture(blob: Blob): Promise<Texture> {
  try {
    // The two 'none' options keep the stored channel values as they are, which normal maps depend
    // on.
    const bitmap = await createImageBitmap(blob, {
      imageOrientation: 'flipY',
      premultiplyAlpha: 'none',
      colorSpaceConversion: 'none',
    });
    const texture = new Texture(bitmap);
    // WebGL ignores the flip flag for bitmaps, so the flip was asked for above, when decoding.
    texture.flipY = false;
    return texture;
  } catch {
    // Here flipY keeps its default of true, so the picture ends up the same way round as a bitmap.
    // A blob that is no picture fails again here, and that error reaches the caller.
    return new Texture(await decodeImage(blob));
  }
}

async function decodeImage(blob: Blob): Promise<HTMLImageElement> {
  const url = URL.createObjectURL(blob);
  try {
    const image = new Image();
    image.src = url;
    await image.decode();
    return image;
  } finally {
    // Runs after success and failure alike; an object URL left in place would keep the blob in
    // memory as long as the page lives.
    URL.revokeObjectURL(url);
  }
}
