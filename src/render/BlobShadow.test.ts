import { Scene, Texture } from 'three';
import { expect, it } from 'vitest';
import { BlobShadow } from './BlobShadow';

const shadow = new BlobShadow(new Scene(), new Texture(), 0.06);
const { position, scale, material } = shadow.mesh;

it('falls on the table under the ball, and on the floor beside it', () => {
  shadow.place(0.7, 0.78, 1.3, 0.85, false);
  expect(position.y).toBeCloseTo(0.7615);
  shadow.place(0.8, 0.78, 1.3, 0.85, false);
  expect(position.y).toBeCloseTo(0.003);
  shadow.place(0, 0.5, 0, 0.85, false); // under the table
  expect(position.y).toBeCloseTo(0.003);
});

it('grows and pales with height, but never quite away', () => {
  shadow.place(0, 1.2615, 0, 0.8, false);
  expect(scale.x).toBeCloseTo(1.6);
  expect(material.opacity).toBeCloseTo(0.8 * 0.55);
  shadow.place(0, 3, 0, 0.8, false);
  expect(material.opacity).toBeCloseTo(0.8 * 0.15);
});

it('leaves a lit table top to shade itself, but still falls on the floor', () => {
  shadow.place(0, 1, 0, 0.8, true);
  expect(shadow.mesh.visible).toBe(false);
  shadow.place(0, 1, 2, 0.8, true);
  expect(shadow.mesh.visible).toBe(true);
});
