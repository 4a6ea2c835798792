/**
 * When a ball that flies straight from p0 to p1 first touches the table's rounded slab or a net post.
 *
 * Both are boxes with a rounding: the slab a flat one, a post one without width. The ball touches when its centre
 * comes within `reach`, its own radius and the rounding, of the box. Times are fractions of the way.
 */
import { clamp, length3 } from '#core/maths/detMath';
import { distance, dot, lerp, type Vec3 } from '#core/maths/vec3';
import type { DerivedConstants, PhysicsConfig } from './physicsConfig';

interface SurfaceTouch {
  t: number;
  pos: Vec3; // centre of the ball
  normal: Vec3; // from the surface to the ball
}

interface SlabTouch extends SurfaceTouch {
  edge: boolean; // on the rounded top edge, not on a side face
}

/** The box in question. Written anew by each test. */
const box = { minX: 0.1, maxX: 0.1, minY: 0.1, maxY: 0.1, minZ: 0.1, maxZ: 0.1 };

/** How far the ball is from touching. */
function gapAt(p0: Vec3, p1: Vec3, t: number, reach: number): number {
  const x = p0.x + (p1.x - p0.x) * t;
  const y = p0.y + (p1.y - p0.y) * t;
  const z = p0.z + (p1.z - p0.z) * t;
  const dx = x - clamp(x, box.minX, box.maxX);
  const dy = y - clamp(y, box.minY, box.maxY);
  const dz = z - clamp(z, box.minZ, box.maxZ);
  return length3(dx, dy, dz) - reach;
}

const searchSteps = 40;
const nearShare = 0.381966011250105; // of the golden section
const farShare = 0.618033988749895;

/** A time at which the ball touches, which it may do only in passing; null when it never does. */
function findTouching(p0: Vec3, p1: Vec3, reach: number): number | null {
  if (gapAt(p0, p1, 1, reach) <= 0) return 1;
  let low = 0;
  let high = 1;
  let t1 = nearShare;
  let t2 = farShare;
  let gap1 = gapAt(p0, p1, t1, reach);
  let gap2 = gapAt(p0, p1, t2, reach);
  for (let i = 0; i < searchSteps && gap1 > 0 && gap2 > 0; i++) {
    if (gap1 < gap2) {
      high = t2;
      t2 = t1;
      gap2 = gap1;
      t1 = low + nearShare * (high - low);
      gap1 = gapAt(p0, p1, t1, reach);
    } else {
      low = t1;
      t1 = t2;
      gap1 = gap2;
      t2 = high - nearShare * (high - low);
      gap2 = gapAt(p0, p1, t2, reach);
    }
  }
  if (gap1 <= 0) return t1;
  return gap2 <= 0 ? t2 : null;
}

/** The last time before the touch; null for a ball that touches from the start, or never. */
function findFirstTouch(p0: Vec3, p1: Vec3, reach: number): number | null {
  const gap = gapAt(p0, p1, 0, reach);
  if (gap <= 0) return null;
  if (gap + gapAt(p0, p1, 1, reach) - distance(p0, p1) > 0) return null; // too far to get there and on
  const touching = findTouching(p0, p1, reach);
  if (touching === null) return null;
  let outside = 0;
  let inside = touching;
  for (let i = 0; i < searchSteps; i++) {
    const middle = (outside + inside) / 2;
    if (gapAt(p0, p1, middle, reach) > 0) outside = middle;
    else inside = middle;
  }
  return outside;
}

/** The touch at t; null for a ball that isn't moving into the surface. */
function touchAt(t: number, p0: Vec3, p1: Vec3, v0: Vec3, v1: Vec3): SurfaceTouch | null {
  const pos = lerp(p0, p1, t);
  const dx = pos.x - clamp(pos.x, box.minX, box.maxX);
  const dy = pos.y - clamp(pos.y, box.minY, box.maxY);
  const dz = pos.z - clamp(pos.z, box.minZ, box.maxZ);
  const size = length3(dx, dy, dz);
  if (size < 1e-12) return null;
  const normal = { x: dx / size, y: dy / size, z: dz / size };
  return dot(lerp(v0, v1, t), normal) < 0 ? { t, pos, normal } : null;
}

/** The edges and sides of the table. Its flat top is not tested here. */
export function tableEdgeContact(
  p0: Vec3,
  p1: Vec3,
  v0: Vec3,
  v1: Vec3,
  { table, ball }: PhysicsConfig,
  { halfWidth, halfLength }: DerivedConstants,
): SlabTouch | null {
  const contactHeight = table.height + ball.radius;
  if (p0.y >= contactHeight && p1.y >= contactHeight) return null;
  const width = halfWidth - table.edgeRadius;
  const length = halfLength - table.edgeRadius;
  if (isWithin(p0, width, length) && isWithin(p1, width, length)) return null;

  const reach = ball.radius + table.edgeRadius;
  const top = table.height - table.edgeRadius;
  const bottom = table.height - table.thickness + table.edgeRadius;
  if (p0.x > width + reach && p1.x > width + reach) return null;
  if (p0.x < -(width + reach) && p1.x < -(width + reach)) return null;
  if (p0.z > length + reach && p1.z > length + reach) return null;
  if (p0.z < -(length + reach) && p1.z < -(length + reach)) return null;
  if (p0.y < bottom - reach && p1.y < bottom - reach) return null;

  box.minX = -width;
  box.maxX = width;
  box.minY = bottom;
  box.maxY = top;
  box.minZ = -length;
  box.maxZ = length;
  const t = findFirstTouch(p0, p1, reach);
  if (t === null) return null;
  const touch = touchAt(t, p0, p1, v0, v1);
  if (!touch) return null;
  const { pos, normal } = touch;
  if (pos.y >= top && isWithin(pos, width, length)) return null;
  return { t, pos, normal, edge: pos.y > top };
}

function isWithin(pos: Vec3, width: number, length: number): boolean {
  return Math.abs(pos.x) < width && Math.abs(pos.z) < length;
}

/** The earlier touch of the two net posts. */
export function netPostContact(
  p0: Vec3,
  p1: Vec3,
  v0: Vec3,
  v1: Vec3,
  { table, net, ball }: PhysicsConfig,
  { halfWidth, netTop }: DerivedConstants,
): SurfaceTouch | null {
  const reach = ball.radius + net.postRadius;
  if (p0.z * p1.z > 0 && Math.abs(p0.z) > reach && Math.abs(p1.z) > reach) return null;

  const postX = halfWidth + net.overhang;
  box.minY = table.height - table.thickness;
  box.maxY = netTop + net.postTop;
  box.minZ = 0;
  box.maxZ = 0;
  let first: SurfaceTouch | null = null;
  for (let end = -1; end <= 1; end += 2) {
    box.minX = end * postX;
    box.maxX = end * postX;
    const t = findFirstTouch(p0, p1, reach);
    if (t === null || (first && first.t <= t)) continue;
    first = touchAt(t, p0, p1, v0, v1) ?? first;
  }
  return first;
}
