/** The shapes of a venue: a round wall behind the table, and the floor inside it that goes on behind the camera. */
import {
  BufferGeometry,
  Float32BufferAttribute,
  type Material,
  Mesh,
  Shape,
  ShapeGeometry,
  Vector2,
} from 'three';
import { clientConfig } from '#clientConfig';
import { surroundPoint, surroundSpan } from '#view/surround';

const segments = 64;
const floorHalf = 20; // m; its texture coordinates span a square of twice that, centred on the table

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

/** In a plane whose second axis becomes -z when the floor is laid flat. */
function venueFloorGeometry(): BufferGeometry {
  const foot = wallStations().map((station) => {
    const { x, z } = surroundPoint(station);
    return new Vector2(x, -z);
  });
  const outline = [
    ...foot,
    new Vector2(floorHalf, foot[segments].y),
    new Vector2(floorHalf, -floorHalf),
    new Vector2(-floorHalf, -floorHalf),
    new Vector2(-floorHalf, foot[0].y),
  ];
  const geometry = new ShapeGeometry(new Shape(outline));
  const { position, uv } = geometry.attributes;
  for (let i = 0; i < position.count; i++) {
    uv.setXY(i, position.getX(i) / (2 * floorHalf) + 0.5, position.getY(i) / (2 * floorHalf) + 0.5);
  }
  return geometry;
}

export function venueFloorMesh(material: Material | Material[], name: string): Mesh {
  const mesh = new Mesh(venueFloorGeometry(), material);
  mesh.rotation.x = -Math.PI / 2;
  mesh.name = name;
  return mesh;
}
