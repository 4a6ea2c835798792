/*
 * Checks that a canvas texture paints only when its image is first read, keeps that result, and
 * never paints if an image was set before.
 */
import { expect, it, vi } from 'vitest';
import { canvasTexture } from './canvas';

/**
 * Typed as any, so it passes for a canvas without a DOM.
 */
const picture = Object.create(null);

it('paints a texture once, when its picture is first asked for', () => {
  const paint = vi.fn(() => picture);
  const texture = canvasTexture(paint);
  expect(paint).not.toHaveBeenCalled();
  expect([texture.image, texture.image]).toEqual([picture, picture]);
  expect(paint).toHaveBeenCalledOnce();
});

it('paints nothing when a better picture came first', () => {
  const paint = vi.fn(() => picture);
  const texture = canvasTexture(paint);
  texture.image = 'better';
  expect(texture.image).toBe('better');
  expect(paint).not.toHaveBeenCalled();
});
