/** Benches along both walls of the hall, and a bag that somebody left on one: a single mesh. Metres. */
import { type BufferGeometry, Color, CylinderGeometry, TorusGeometry } from 'three';
import { hallBenches } from '#paint/hallPictures';
import { bakeVertexShade, boxAt, cylinderBetween, mergeTableParts } from './bakedSolids';

/**
 * Top of the seat. The slats are 0.06 thick and centred 0.03 lower, at 0.42, so they span 0.39 to
 * 0.45 and rest on legs that are 0.39 high.
 */
const seatHeight = 0.45;
const wood = 0xa06a3c;
const steel = 0x2c2624;
const leather = 0x8a2826;
const strap = 0xc08c4c;

/**
 * The second wall is the first one turned half round the y axis, so x and z both change sign. It
 * has to be a clone, because rotateY changes a geometry in place. The shade is baked before the
 * turn, so both walls look equally lit.
 */
export function benchGeometry(): BufferGeometry {
  const [withBag, other] = hallBenches;
  const wall = mergeTableParts([
    bench().translate(withBag.x, 0, withBag.z),
    bag().translate(withBag.x - 0.4, seatHeight, withBag.z),
    bench().translate(other.x, 0, other.z),
  ]);
  return mergeTableParts([wall, wall.clone().rotateY(Math.PI)]);
}

/** With the light of lamps in front of the wall. */
function painted(colour: number, parts: readonly BufferGeometry[]): BufferGeometry {
  const solid = bakeVertexShade(mergeTableParts(parts), 0.45, 0.6);
  const shade = solid.getAttribute('color');
  const { r, g, b } = new Color(colour);
  for (let i = 0; i < shade.count; i++) {
    // Read before setXYZ overwrites it: afterwards the first channel holds the tinted red, no
    // longer the plain grey.
    const light = shade.getX(i);
    shade.setXYZ(i, light * r, light * g, light * b);
  }
  return solid;
}

function bench(): BufferGeometry {
  const legs = [-0.85, 0.85].flatMap((x) => [
    boxAt(0.06, 0.39, 0.05, x, 0.195, -0.13),
    boxAt(0.06, 0.39, 0.05, x, 0.195, 0.13),
    boxAt(0.06, 0.04, 0.3, x, 0.37, 0),
  ]);
  const slats = [-0.13, 0, 0.13].map((z) => boxAt(2.2, 0.06, 0.11, 0, seatHeight - 0.03, z));
  return mergeTableParts([painted(steel, legs), painted(wood, slats)]);
}

function bag(): BufferGeometry {
  const radius = 0.16;
  const ring = (x: number) =>
    cylinderBetween([x - 0.02, radius, 0], [x + 0.02, radius, 0], radius + 0.006, 20);
  const body = new CylinderGeometry(radius, radius, 0.7, 20).rotateZ(Math.PI / 2).translate(0, radius, 0);
  // Half a ring whose ends sit at 0.29, just below the body's top at 0.32, so they sink into the
  // bag and leave no gap.
  const handle = new TorusGeometry(0.15, 0.014, 6, 16, Math.PI).translate(0, 2 * radius - 0.03, 0);
  return mergeTableParts([painted(leather, [body]), painted(strap, [ring(-0.17), ring(0.17), handle])]);
}
