/** The pictures that trails share. Each is loaded when first wanted and kept for as long as the page lives. */
import { NoColorSpace, RepeatWrapping, SRGBColorSpace, type Texture, TextureLoader } from 'three';
import type { TrailKind } from '#core/catalogue/lookTypes';
import { glowCanvas, spriteCanvasTexture } from '#paint/canvas';
import { white } from '#paint/colours';
import { paintTrailAtlas } from '#paint/trailAtlas';
import { trailPictures } from '#paint/trailPictures';

const kept = new Map<string, Texture>();

function keep(name: string, make: () => Texture): Texture {
  const texture = kept.get(name) ?? make();
  kept.set(name, texture);
  return texture;
}

/** A picture that can't be loaded leaves its part of the trail out. */
export function trailPicture(name: keyof typeof trailPictures): Texture {
  return keep(name, () => {
    const texture = new TextureLoader().load(trailPictures[name]);
    texture.anisotropy = 4; // bands stretch their pictures
    texture.colorSpace = name === 'silk' ? NoColorSpace : SRGBColorSpace; // silk is read as a measure
    if (name === 'silk') texture.wrapS = RepeatWrapping;
    return texture;
  });
}

/** Four sprites of a particle trail. */
export function trailAtlas(kind: TrailKind): Texture {
  return keep(`atlas ${kind}`, () => paintTrailAtlas(kind));
}

export function softDot(): Texture {
  return keep('soft dot', () => spriteCanvasTexture(paintSoftDot));
}

function paintSoftDot(): HTMLCanvasElement {
  return glowCanvas(64, [
    [0, white(1)],
    [0.35, white(0.35)],
    [1, white(0)],
  ]);
}
