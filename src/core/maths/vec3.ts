/**
 * Vectors of three doubles. The functions return new vectors; inner loops use those that write into `out`.
 */

export interface Vec3 {
  x: number;
  y: number;
  z: number;
}

export function vec(x = 0, y = 0, z = 0): Vec3 {
  return { x, y, z };
}

export function copy(a: Readonly<Vec3>): Vec3 {
  return { x: a.x, y: a.y, z: a.z };
}

export function add(a: Readonly<Vec3>, b: Readonly<Vec3>): Vec3 {
  return { x: a.x + b.x, y: a.y + b.y, z: a.z + b.z };
}

export function sub(a: Readonly<Vec3>, b: Readonly<Vec3>): Vec3 {
  return { x: a.x - b.x, y: a.y - b.y, z: a.z - b.z };
}

export function scale(a: Readonly<Vec3>, k: number): Vec3 {
  return { x: a.x * k, y: a.y * k, z: a.z * k };
}

/** a + b · k */
export function addScaled(a: Readonly<Vec3>, b: Readonly<Vec3>, k: number): Vec3 {
  return { x: a.x + b.x * k, y: a.y + b.y * k, z: a.z + b.z * k };
}

export function dot(a: Readonly<Vec3>, b: Readonly<Vec3>): number {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}

export function cross(a: Readonly<Vec3>, b: Readonly<Vec3>): Vec3 {
  return {
    x: a.y * b.z - a.z * b.y,
    y: a.z * b.x - a.x * b.z,
    z: a.x * b.y - a.y * b.x,
  };
}

export function length(a: Readonly<Vec3>): number {
  return Math.sqrt(a.x * a.x + a.y * a.y + a.z * a.z);
}

/** The unit vector along a; the zero vector when a has no direction. */
export function normalize(a: Readonly<Vec3>): Vec3 {
  const size = length(a);
  return size > 1e-12 ? scale(a, 1 / size) : vec();
}

export function lerp(a: Readonly<Vec3>, b: Readonly<Vec3>, t: number): Vec3 {
  return { x: a.x + (b.x - a.x) * t, y: a.y + (b.y - a.y) * t, z: a.z + (b.z - a.z) * t };
}

/** Returns a itself when it is short enough. */
export function clampLength(a: Vec3, max: number): Vec3 {
  const size = length(a);
  return size > max ? scale(a, max / size) : a;
}

export function distance(a: Readonly<Vec3>, b: Readonly<Vec3>): number {
  const dx = a.x - b.x;
  const dy = a.y - b.y;
  const dz = a.z - b.z;
  return Math.sqrt(dx * dx + dy * dy + dz * dz);
}

export function setVec(out: Vec3, x: number, y: number, z: number): void {
  out.x = x;
  out.y = y;
  out.z = z;
}

export function copyInto(out: Vec3, a: Readonly<Vec3>): void {
  out.x = a.x;
  out.y = a.y;
  out.z = a.z;
}

export function lerpInto(out: Vec3, a: Readonly<Vec3>, b: Readonly<Vec3>, t: number): void {
  out.x = a.x + (b.x - a.x) * t;
  out.y = a.y + (b.y - a.y) * t;
  out.z = a.z + (b.z - a.z) * t;
}
