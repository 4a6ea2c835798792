/**
 * Upright sheets for what a shader paints. Texture coordinates run from 0 to 1 along a sheet and from its foot to its
 * top; `along` goes on from one sheet to the next, in heights.
 */
import { BufferGeometry, Float32BufferAttribute } from 'three';

export interface Sheet {
  readonly feet: readonly { readonly x: number; readonly z: number }[]; // where it runs over the floor
  readonly bottom: number; // m above the floor
  readonly height: number;
}

export function sheetGeometry(sheets: readonly Sheet[]): BufferGeometry {
  const positions: number[] = [];
  const uvs: number[] = [];
  const lengths: number[] = [];
  const triangles: number[] = [];
  let along = 0;
  for (const { feet, bottom, height } of sheets) {
    for (const [i, { x, z }] of feet.entries()) {
      const at = positions.length / 3;
      const share = i / (feet.length - 1);
      if (i > 0) along += Math.hypot(x - feet[i - 1].x, z - feet[i - 1].z) / height;
      positions.push(x, bottom, z, x, bottom + height, z);
      uvs.push(share, 0, share, 1);
      lengths.push(along, along);
      if (share < 1) triangles.push(at, at + 2, at + 1, at + 1, at + 2, at + 3);
    }
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  geometry.setAttribute('along', new Float32BufferAttribute(lengths, 1));
  geometry.setIndex(triangles);
  return geometry;
}
