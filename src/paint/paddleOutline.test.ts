/*
 * Checks that the outlines of blade and handle keep the template's bounds to the nearest pixel,
 * and that the scaled SVG paths stay closed and free of negative coordinates.
 */
import { expect, it } from 'vitest';
import { PADDLE_CANVAS } from './lookStyles';
import { bladeOutline, handleOutline, PADDLE_TEMPLATE, type Point, paddlePathTexts } from './paddleOutline';

function bounds(points: readonly Point[]) {
  const xs = points.map(([x]) => x);
  const ys = points.map(([, y]) => y);
  return [Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)].map(Math.round);
}

it('blade and handle fill their places on the template that the arena sizes its paddles by', () => {
  expect(bounds(bladeOutline())).toEqual([28, 12, 228, 224]);
  expect(bounds(handleOutline())).toEqual([98, 214, 158, 346]);
  // V counts upward from the canvas bottom while cy counts downward, hence the flip.
  expect((1 - PADDLE_CANVAS.bladeCenterV) * PADDLE_CANVAS.height).toBeCloseTo(PADDLE_TEMPLATE.cy);
});

it('thumbnails get three closed paths', () => {
  for (const path of Object.values(paddlePathTexts(64 / 360))) {
    expect(path).toMatch(/^M\d+\.\d\d \d+\.\d\d(L\d+\.\d\d \d+\.\d\d)+Z$/);
  }
});
