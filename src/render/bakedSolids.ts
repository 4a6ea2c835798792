/**
 * Boxes and rods that bring their own light.
 *
 * Nothing in the plain room is lit, so every part carries its shade in its vertex colours, worked out once for a lamp
 * above the near left corner. Metres, y up from the floor.
 */
import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  CylinderGeometry,
  Quaternion,
  SphereGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

export type Point = readonly [x: number, y: number, z: number];

/** The table that parts are built for. */
export interface TableDims {
  width: number;
  length: number;
  top: number; // height of the playing surface
}

/** How far the boards under the table's edge hang down. */
export const apronHeight = 0.055;

const brightest = 1.15;
const up = new Vector3(0, 1, 0);
const towardLamp = new Vector3(-0.35, 1, 0.55).normalize();

const share = (value: number): number => Math.min(1, Math.max(0, value));
const mix = (from: number, to: number, t: number): number => from + (to - from) * t;

export function boxAt(width: number, height: number, depth: number, ...centre: Point): BufferGeometry {
  return new BoxGeometry(width, height, depth).translate(...centre);
}

export function ballAt(radius: number, ...centre: Point): BufferGeometry {
  return new SphereGeometry(radius, 14, 8).translate(...centre);
}

export function cylinderBetween(from: Point, to: Point, radius: number, segments = 12): BufferGeometry {
  const start = new Vector3(...from);
  const axis = new Vector3(...to).sub(start);
  const length = axis.length();
  const middle = start.addScaledVector(axis, 0.5);
  return new CylinderGeometry(radius, radius, length, segments)
    .applyQuaternion(new Quaternion().setFromUnitVectors(up, axis.divideScalar(length)))
    .translate(middle.x, middle.y, middle.z);
}

function withoutIndex(geometry: BufferGeometry): BufferGeometry {
  return geometry.index ? geometry.toNonIndexed() : geometry;
}

/** Every vertex gets a grey of its own; below the fade height, parts darken toward the floor. */
export function bakeVertexShade(
  geometry: BufferGeometry,
  base = 0.5,
  gain = 0.55,
  fadeHeight = 0,
): BufferGeometry {
  const baked = withoutIndex(geometry);
  const position = baked.getAttribute('position');
  const normal = baked.getAttribute('normal');
  const colours = new Float32Array(position.count * 3);
  const facing = new Vector3();
  for (let i = 0; i < position.count; i++) {
    const light = Math.max(0, facing.fromBufferAttribute(normal, i).dot(towardLamp));
    const fade = fadeHeight > 0 ? mix(0.55, 1, Math.min(1, position.getY(i) / fadeHeight)) : 1;
    colours.fill(Math.min(brightest, (base + gain * light) * fade), 3 * i, 3 * i + 3);
  }
  return baked.setAttribute('color', new BufferAttribute(colours, 3));
}

/** One geometry, so one draw call; an empty one when the parts don't fit together. */
export function mergeTableParts(parts: readonly BufferGeometry[]): BufferGeometry {
  const merged = parts.length > 0 ? mergeGeometries(parts.map(withoutIndex)) : null;
  return merged ?? new BufferGeometry();
}

/** The boards under the table's edge: darkest right below the slab. */
export function bakeApron(
  boards: readonly BufferGeometry[],
  { top }: TableDims,
  thickness: number,
): BufferGeometry {
  const apron = mergeTableParts(boards.map((board) => bakeVertexShade(board, 0.62, 0.45)));
  const position = apron.getAttribute('position');
  const colour = apron.getAttribute('color');
  for (let i = 0; i < position.count; i++) {
    const below = share((top - thickness - position.getY(i)) / apronHeight);
    const shade = colour.getX(i) * mix(0.62, 1, Math.min(1, 1.6 * below));
    colour.setXYZ(i, shade, shade, shade);
  }
  return apron;
}

/** Legs and braces: dark near the floor. */
export function bakeFrame(parts: readonly BufferGeometry[]): BufferGeometry {
  return mergeTableParts(parts.map((part) => bakeVertexShade(part, 0.55, 0.65, 0.35)));
}
