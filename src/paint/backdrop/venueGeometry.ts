/** The shapes of a venue: a round wall behind the table, and the floor inside it that goes on behind the camera. */
import { BufferGeometry, Float32BufferAttribute, type Material, Mesh } from 'three';
import { clientConfig } from '#clientConfig';
import { surroundPoint, surroundSpan } from '#view/surround';

const segments = 64;
const floorHalf = 20; // m; its texture coordinates span a square of twice that, centred on the table
const fanFrom = 2; // m behind the net

/** Arc lengths along the wall, from its left end to its right. */
function wallStations(): number[] {
  const { arc } = surroundSpan();
  return Array.from({ length: segments + 1 }, (_, i) => arc * (i / segments - 0.5));
}

/** About the centre of the circle: whoever shows it moves it to the surround's `centerZ`. */
export function surroundGeometry(): BufferGeometry {
  const { centerZ, height } = clientConfig.visuals.tour.surround;
  const positions: number[] = [];
  const uvs: number[] = [];
  const triangles: number[] = [];
  for (const [i, station] of wallStations().entries()) {
    const { x, z } = surroundPoint(station);
    positions.push(x, 0, z - centerZ, x, height, z - centerZ);
    uvs.push(i / segments, 0, i / segments, 1);
    const at = 2 * i;
    if (i < segments) triangles.push(at, at + 2, at + 1, at + 1, at + 2, at + 3);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  geometry.setIndex(triangles);
  geometry.computeBoundingSphere();
  return geometry;
}

/**
 * In a plane whose second axis becomes -z when the floor is laid flat. Its whole outline can be seen from behind the
 * table, so a fan of triangles from there fills it.
 */
function venueFloorGeometry(): BufferGeometry {
  const foot = wallStations().map((station): [number, number] => {
    const { x, z } = surroundPoint(station);
    return [x, -z];
  });
  const points: readonly [number, number][] = [
    [0, -fanFrom],
    ...foot,
    [floorHalf, foot[segments][1]],
    [floorHalf, -floorHalf],
    [-floorHalf, -floorHalf],
    [-floorHalf, foot[0][1]],
    foot[0],
  ];
  const geometry = new BufferGeometry();
  const attribute = (size: number, values: readonly number[]) => new Float32BufferAttribute(values, size);
  geometry.setAttribute(
    'position',
    attribute(
      3,
      points.flatMap(([x, y]) => [x, y, 0]),
    ),
  );
  geometry.setAttribute(
    'normal',
    attribute(
      3,
      points.flatMap(() => [0, 0, 1]),
    ),
  );
  geometry.setAttribute(
    'uv',
    attribute(
      2,
      points.flat().map((at) => at / (2 * floorHalf) + 0.5),
    ),
  );
  geometry.setIndex(points.slice(2).flatMap((_, i) => [0, i + 2, i + 1]));
  return geometry;
}

export function venueFloorMesh(material: Material | Material[], name: string): Mesh {
  const mesh = new Mesh(venueFloorGeometry(), material);
  mesh.rotation.x = -Math.PI / 2;
  mesh.name = name;
  return mesh;
}
