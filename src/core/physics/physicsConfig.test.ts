/*
 * Pins the numbers of a match by digest, then checks the functions that make one config from
 * another: time scaling, rubbers, the hybrid racket and the derived forces. Config variants are
 * new objects, so the tests can share the base and match configs.
 */
import { expect, it } from 'vitest';
import { arcadeTuning, defaultMatchRules } from '#core/match/matchRules';
import { canonicalJson } from '#core/maths/canonicalJson';
import { sha256Hex } from '#core/maths/sha256';
import { applyTuningOverrides, measuredTuning, measuredTuningDefaults } from './measuredTuning';
import {
  basePhysicsConfig,
  configForKind,
  derivedConstants,
  hybridRacketConfig,
  matchPhysicsConfig,
  rubberConfig,
  rubberTable,
  scaleConfigTime,
  spinResponseLevels,
} from './physicsConfig';

it.each([
  ['config', matchPhysicsConfig, '1cb537ed'],
  ['racket tuning', measuredTuning, '8a8564e9'],
  ['spin response', spinResponseLevels, '61c5e9cf'],
  ['rubbers', rubberTable, '323d0c1c'],
  ['arcade rules', arcadeTuning, '1a30dc7f'],
  ['match rules', defaultMatchRules, 'b558a8ca'],
])('the %s of a match are those that players have agreed on', (_, record, digest) => {
  // Eight hex digits show a change, and the row's name tells which record moved. The build stamp
  // hashes the first five together as its layer, the match rules apart.
  expect(sha256Hex(canonicalJson(record)).slice(0, 8)).toBe(digest);
});

it('slows the wind with the game, and makes none where there was none', () => {
  const windy = { ...basePhysicsConfig, ball: { ...basePhysicsConfig.ball, wind: { x: 1, y: 0, z: -2 } } };
  expect(scaleConfigTime(windy, 0.5).ball.wind).toEqual({ x: 0.5, y: 0, z: -1 });
  // Spreading an undefined wind adds no key at all.
  expect(matchPhysicsConfig.ball).not.toHaveProperty('wind');
  expect(scaleConfigTime(basePhysicsConfig, 1)).toEqual(basePhysicsConfig);
});

it('gives a rubber its own bounce whatever racket carries it', () => {
  const hybrid = hybridRacketConfig(configForKind('ranked'));
  // Same object, so the hybrid's own spinRetain stays and the rubber table is not read.
  expect(rubberConfig(hybrid, 'inverted')).toBe(hybrid);
  expect(rubberConfig(hybrid, 'anti').racket).toMatchObject({ spinRetain: 0.4, restitution: 0.62 });
});

it('keeps the measured racket in game time, and scales its deadzones with the match', () => {
  const { assist, racket } = hybridRacketConfig(matchPhysicsConfig);
  expect(assist.minForwardSpeed).toBe(0.24);
  expect(assist.wild?.swing).toBeCloseTo(11.96);
  // Multiplied in the order the code does it, base value by time scale by tuning factor, so exact
  // equality holds.
  expect(racket.brushDeadzone).toBe(1.2 * 0.879 * 0.725);
});

it('works out the forces anew for the big ball', () => {
  const big = { ...basePhysicsConfig, ball: { ...basePhysicsConfig.ball, ...arcadeTuning.bigBall } };
  expect(derivedConstants().dragK).toBeCloseTo(0.125663706, 9);
  // Constants are cached per config object, so this new one is worked out afresh.
  expect(derivedConstants(big).dragK).toBeGreaterThan(0.16);
});

it.each([
  ['a group', { spin: 3 }],
  ['an unknown group', { 'nope.x': 1 }],
  ['a path through a number', { 'hitRadius.x': 1 }],
  ['a text', { hitRadius: '1' }],
  ['an inherited member', { 'constructor.length': 1, 'spin.__proto__.x': 1 }],
])('a tuning override that names %s changes nothing', (_, overrides) => {
  expect(applyTuningOverrides(measuredTuningDefaults(), overrides)).toEqual(measuredTuningDefaults());
});
