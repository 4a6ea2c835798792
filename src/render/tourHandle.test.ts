/*
 * Checks how a paddle spec is read: country in capitals, colours trimmed, missing ones filled with
 * defaults, bare names given the tour's prefix, null kept.
 */
import { expect, it } from 'vitest';
import { parseTourPaddle } from './tourHandle';

it.each([
  ['nation:ng:#008751, #FFFFFF', { kind: 'nation', country: 'NG', colors: ['#008751', '#FFFFFF'] }],
  ['nation:ng:', { kind: 'nation', country: 'NG', colors: ['#ffffff', '#000000'] }],
  ['lagos', { kind: 'look', id: 'paddle-tour-lagos' }],
  ['paddle-koi', { kind: 'look', id: 'paddle-koi' }],
  [null, null],
])('the paddle %s', (spec, paddle) => {
  expect(parseTourPaddle(spec)).toEqual(paddle);
});
