/*
 * Builds table parts from one set of dimensions and checks their outer heights, their face groups
 * and a baked vertex colour, all without a renderer. The expected heights follow from `dims` and
 * `thickness`: the underside of the slab lies at 0.76 − 0.03 = 0.73.
 */
import { type BufferGeometry, PlaneGeometry, Vector3 } from 'three';
import { expect, it } from 'vitest';
import { bakeVertexShade } from './bakedSolids';
import { buildApronGeometry, buildClassicFrameGeometry, buildTableSlab } from './tableGeometry';

const dims = { width: 1.525, length: 2.74, top: 0.76 };
const thickness = 0.03;

function heights(geometry: BufferGeometry): [low: number, high: number] {
  geometry.computeBoundingBox();
  // The box has just been computed, so the fallback only satisfies the nullable type.
  const { min, max } = geometry.boundingBox ?? { min: new Vector3(), max: new Vector3() };
  return [min.y, max.y];
}

it('the apron hangs right under the slab, and the legs stand on the floor', () => {
  const [apronLow, apronHigh] = heights(buildApronGeometry(dims, thickness));
  expect(apronLow).toBeCloseTo(0.675, 2);
  expect(apronHigh).toBeCloseTo(0.73, 5);
  expect(heights(buildClassicFrameGeometry(dims, thickness))[0]).toBeCloseTo(0, 5);
});

it('only the third face group of the slab looks up: the playing surface', () => {
  const slab = buildTableSlab(dims, thickness);
  const normal = slab.getAttribute('normal');
  // toNonIndexed gives each index a vertex of its own, so a group's `start` also points at its
  // first normal.
  const up = slab.groups.filter(({ start }) => normal.getY(start) === 1);
  expect(slab.groups).toHaveLength(6);
  expect(up.map(({ materialIndex }) => materialIndex)).toEqual([2]);
});

it.each([
  { faces: 'toward the lamp', normal: new Vector3(-0.35, 1, 0.55), y: 1, shade: 1.15 },
  { faces: 'down', normal: new Vector3(0, -1, 0), y: 1, shade: 0.55 },
  { faces: 'down, at the floor', normal: new Vector3(0, -1, 0), y: 0, shade: 0.55 * 0.55 },
])('a face that looks $faces is baked with shade $shade', ({ normal, y, shade }) => {
  // The face is tiny so that its first corner stands for the whole, and it is turned before it is
  // moved because lookAt rotates about the origin.
  const face = new PlaneGeometry(0.001, 0.0001).lookAt(normal).translate(0, y, 0);
  const colour = bakeVertexShade(face, 0.55, 0.65, 0.35).getAttribute('color');
  expect(colour.getX(0)).toBeCloseTo(shade, 3);
});
