/** Builds a table frame from its data, and knows where it stands on the floor. */
import { BufferGeometry, Float32BufferAttribute, Vector3 } from 'three';
import { normalizeTableFrame } from '#view/tableFrames';
import { bakeApron, bakeFrame, mergeTableParts, type TableDims } from './bakedSolids';
import { type BuiltFrameId, type FramePart, type FramePrim, tableFrameStyles } from './tableFrameStyles';
import { classicLegs } from './tableGeometry';

/** Where a table touches the floor. */
export interface TableFoot {
  x: number; // centre, as z
  z: number;
  w: number; // size across x; 0 for a point
  d: number; // size along z
}

const pictureM = 0.25; // of one repeat of a frame's picture

/** A block in any direction. The picture's grain runs along its long axis. */
interface Block {
  centre: Vector3;
  axes: readonly [Vector3, Vector3, Vector3];
  halves: readonly [number, number, number];
  long: number; // index of the long axis
}

function blockOf({ box, beam }: FramePrim): Block {
  if (box) {
    const [x, y, z] = box.s;
    return {
      centre: new Vector3(...box.c),
      axes: [new Vector3(1, 0, 0), new Vector3(0, 1, 0), new Vector3(0, 0, 1)],
      halves: [x / 2, y / 2, z / 2],
      long: y > x && y >= z ? 1 : z > x ? 2 : 0,
    };
  }
  const { a, b, section } = beam;
  const from = new Vector3(...a);
  const along = new Vector3(...b).sub(from);
  const length = along.length();
  const centre = from.addScaledVector(along, 0.5);
  along.divideScalar(length);
  const side = Math.abs(along.x) > 0.999 ? new Vector3(0, 0, 1) : new Vector3(1, 0, 0);
  side.addScaledVector(along, -side.dot(along)).normalize();
  const third = new Vector3().crossVectors(side, along);
  return { centre, axes: [side, along, third], halves: [section / 2, length / 2, section / 2], long: 1 };
}

const corners = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const;

/** Six faces, each with its own corners; `phase` shifts the picture on them. */
function blockGeometry({ centre, axes, halves, long }: Block, phase: number): BufferGeometry {
  const positions: number[] = [];
  const normals: number[] = [];
  const uvs: number[] = [];
  const corner = new Vector3();
  for (let i = 0; i < 3; i++) {
    const rest = [0, 1, 2].filter((axis) => axis !== i);
    const [u, v] = rest[0] === long ? rest.reverse() : rest;
    const turns = new Vector3().crossVectors(axes[u], axes[v]).dot(axes[i]);
    for (const sign of [1, -1]) {
      for (const index of turns * sign > 0 ? [0, 1, 2, 0, 2, 3] : [0, 2, 1, 0, 3, 2]) {
        const alongU = corners[index][0] * halves[u];
        const alongV = corners[index][1] * halves[v];
        corner
          .copy(centre)
          .addScaledVector(axes[i], sign * halves[i])
          .addScaledVector(axes[u], alongU)
          .addScaledVector(axes[v], alongV);
        positions.push(corner.x, corner.y, corner.z);
        normals.push(sign * axes[i].x, sign * axes[i].y, sign * axes[i].z);
        uvs.push(alongU / pictureM + phase, alongV / pictureM + 0.61 * phase);
      }
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('normal', new Float32BufferAttribute(normals, 3))
    .setAttribute('uv', new Float32BufferAttribute(uvs, 2));
}

export function buildFrameStyleGeometry(id: BuiltFrameId, dims: TableDims, thickness: number) {
  const blocks = tableFrameStyles[id].prims.map((prim, i) => ({
    part: prim.part,
    geometry: blockGeometry(blockOf(prim), (0.37 * i) % 1),
  }));
  const of = (part: FramePart) => blocks.filter((each) => each.part === part).map(({ geometry }) => geometry);
  const seams = of('emissive');
  return {
    apron: bakeApron(of('apron'), dims, thickness),
    frame: bakeFrame(of('frame')),
    emissive: seams.length > 0 ? mergeTableParts(seams) : null,
  };
}

export function tableFrameFeet(frame: string, dims: TableDims): TableFoot[] {
  const id = normalizeTableFrame(frame);
  if (id === 'classic') {
    const { x, z } = classicLegs(dims);
    return [-x, x].flatMap((legX) => [-z, z].map((legZ) => ({ x: legX, z: legZ, w: 0, d: 0 })));
  }
  return tableFrameStyles[id].prims.flatMap(({ name, box }) =>
    box && name.includes('foot') ? [{ x: box.c[0], z: box.c[2], w: box.s[0], d: box.s[2] }] : [],
  );
}
