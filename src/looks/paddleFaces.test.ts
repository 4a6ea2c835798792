/*
 * Checks that no two rubbers share a picture, for plain, bought and national paddles.
 */
import { expect, it } from 'vitest';
import { rubberKinds } from '#core/match/matchRules';
import { paddleFace } from './paddleFaces';

it.each([
  ['the classic paddle', 'paddle-classic', null],
  ['a bought look', 'paddle-cobalt', null],
  ["a nation's paddle", 'paddle-classic', { kind: 'nation', country: 'SE', colors: ['#006aa7', '#fecc00'] }],
] as const)('%s has a picture of its own for each rubber', (_, look, tour) => {
  const pictures = rubberKinds.map((rubber) => paddleFace(look, tour, rubber)?.owner);
  // Missing pictures count as one value, so two of them also fail.
  expect(new Set(pictures).size).toBe(rubberKinds.length);
});
