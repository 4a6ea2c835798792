/** The classic table and its net posts. The table is centred on the origin, the net stands at z = 0. */
import { BoxGeometry, BufferAttribute, type BufferGeometry, CylinderGeometry } from 'three';
import {
  apronHeight,
  bakeApron,
  bakeFrame,
  bakeVertexShade,
  ballAt,
  boxAt,
  cylinderBetween,
  mergeTableParts,
  type TableDims,
} from './bakedSolids';

const bothSides = [-1, 1] as const;

/** How far the classic legs stand from the middle of the table. */
export function classicLegs({ width, length }: TableDims): { x: number; z: number } {
  return { x: width / 2 - 0.12, z: length / 2 - 0.3 };
}

/** Its face groups are those of a box; the third is the playing surface. Centred on the origin. */
export function buildTableSlab({ width, length }: TableDims, thickness: number): BufferGeometry {
  const slab = new BoxGeometry(width, thickness, length, 1, 2, 1).toNonIndexed();
  const position = slab.getAttribute('position');
  const colours = new Float32Array(position.count * 3);
  for (let i = 0; i < position.count; i++) {
    const height = position.getY(i) / thickness + 0.5; // 0 underside to 1 top
    colours.fill(height > 0.99 ? 1 : height > 0.4 ? 0.93 : 0.72, 3 * i, 3 * i + 3);
  }
  return slab.setAttribute('color', new BufferAttribute(colours, 3));
}

/** Four boards under the table's edge, with a rounded lower lip. */
export function buildApronGeometry(dims: TableDims, thickness: number): BufferGeometry {
  const board = 0.018;
  const halfWidth = dims.width / 2 - 0.015;
  const halfLength = dims.length / 2 - 0.015;
  const middle = dims.top - thickness - apronHeight / 2;
  const lip = middle - apronHeight / 2 + 0.006;
  const boards = bothSides.flatMap((side) => {
    const x = side * (halfWidth - board / 2);
    const z = side * (halfLength - board / 2);
    const lipX = side * (halfWidth - 0.0028);
    const lipZ = side * (halfLength - 0.0028);
    return [
      boxAt(2 * halfWidth, apronHeight, board, 0, middle, z),
      boxAt(board, apronHeight, 2 * (halfLength - board), x, middle, 0),
      cylinderBetween([-halfWidth, lip, lipZ], [halfWidth, lip, lipZ], 0.007, 10),
      cylinderBetween([lipX, lip, -halfLength], [lipX, lip, halfLength], 0.007, 10),
    ];
  });
  return bakeApron(boards, dims, thickness);
}

export function buildClassicFrameGeometry(dims: TableDims, thickness: number): BufferGeometry {
  const hang = dims.top - thickness - apronHeight; // where the frame meets the apron
  const legs = classicLegs(dims);
  const railX = legs.x - 0.02;

  const leg = (side: number, end: number) => {
    const x = side * legs.x;
    const z = end * legs.z;
    const braceTop = [side * railX, hang - 0.02, z - end * 0.42] as const;
    return [
      cylinderBetween([x, 0.03, z], [x, hang, z], 0.024, 14),
      new CylinderGeometry(0.034, 0.038, 0.03, 16).translate(x, 0.015, z), // foot
      new CylinderGeometry(0.031, 0.031, 0.03, 16).translate(x, hang - 0.015, z), // collar
      cylinderBetween([x, 0.42, z], braceTop, 0.012, 10),
    ];
  };
  const longRail = (side: number) => {
    const x = side * railX;
    const reach = legs.z + 0.1;
    return [
      cylinderBetween([x, hang - 0.01, -reach], [x, hang - 0.01, reach], 0.016, 10),
      boxAt(0.07, 0.05, 0.12, x, hang - 0.02, 0),
    ];
  };
  const crossBars = (end: number) => {
    const z = end * legs.z;
    return [
      cylinderBetween([-legs.x, 0.16, z], [legs.x, 0.16, z], 0.014),
      cylinderBetween([-legs.x, hang - 0.01, z], [legs.x, hang - 0.01, z], 0.015),
      boxAt(dims.width - 0.3, 0.025, 0.035, 0, hang + 0.01, end * (dims.length / 2 - 0.08)),
    ];
  };
  return bakeFrame([
    ...bothSides.flatMap((side) => bothSides.flatMap((end) => leg(side, end))),
    ...bothSides.flatMap(longRail),
    ...bothSides.flatMap(crossBars),
  ]);
}

/**
 * A post with the clamp that holds it to the table. The origin lies on the post, halfway up the net; `side` is the end
 * of the net, −1 or +1.
 */
export function buildNetPostGeometry(
  side: number,
  netHeight: number,
  overhang: number,
  tableThickness: number,
): BufferGeometry {
  const tableTop = -netHeight / 2;
  const netTop = netHeight / 2;
  const underside = tableTop - tableThickness;
  const jaw = tableThickness + 0.03;
  const screwX = -side * (overhang + 0.012);
  const cordPin = new CylinderGeometry(0.006, 0.006, 0.02, 12).rotateX(Math.PI / 2);
  const parts = [
    cylinderBetween([0, tableTop - 0.02, 0], [0, netTop + 0.012, 0], 0.0085, 14),
    ballAt(0.0105, 0, netTop + 0.014, 0),
    cordPin.translate(0, netTop - 0.006, -0.012),
    boxAt(overhang + 0.027, 0.009, 0.026, (-side * (overhang + 0.015)) / 2, tableTop + 0.0045, 0), // arm
    boxAt(0.02, jaw, 0.034, -side * (overhang - 0.012), tableTop - jaw / 2 + 0.012, 0),
    boxAt(0.04, 0.01, 0.03, -side * (overhang + 0.005), underside - 0.012, 0),
    new CylinderGeometry(0.004, 0.004, 0.03, 8).translate(screwX, underside - 0.03, 0),
    new CylinderGeometry(0.012, 0.012, 0.008, 14).translate(screwX, underside - 0.047, 0), // its knob
  ];
  return mergeTableParts(parts.map((part) => bakeVertexShade(part, 0.6, 0.6)));
}
