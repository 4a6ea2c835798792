import { expect, it } from 'vitest';
import { aiPresets, applyAiStyle, corkscrewVariant, footworkSkill, scaleAiProfile } from './aiProfile';
import { applyTraits } from './traits';

it('brings speeds and spins into the time of the game', () => {
  const scaled = scaleAiProfile(aiPresets.pro, 0.879);
  expect(scaled.maxShotSpeed).toBeCloseTo(7.911);
  expect(scaled.measuredArcade?.maxShotSpeed).toBeCloseTo(6.17937);
  expect(scaled.reactionDelay).toBe(aiPresets.pro.reactionDelay);
  expect(scaleAiProfile(aiPresets.pro, 1)).toBe(aiPresets.pro);
});

it('gives a style only what the level can do', () => {
  expect(applyAiStyle(aiPresets.easy, 'aggressive').smash).toBe(0);
  expect(applyAiStyle(aiPresets.hard, 'aggressive').smash).toBeCloseTo(0.7);
  expect(applyAiStyle(aiPresets.easy, 'defensive').lob).toBe(0.2);
  expect(corkscrewVariant(aiPresets.easy, 'corkscrew').cork).toBe(160);
  expect(corkscrewVariant(aiPresets.pro, 'corkscrew').cork).toBe(190);
});

it('rates footwork by the reaction', () => {
  const skills = [aiPresets.easy, aiPresets.medium, aiPresets.hard, aiPresets.pro].map(footworkSkill);
  [0.1, 0.5, 0.8, 1].forEach((skill, i) => {
    expect(skills[i]).toBeCloseTo(skill);
  });
});

it('bounds what traits can do', () => {
  const base = { ...aiPresets.hard, errorRate: 0.8 };
  const wild = applyTraits(base, { pace: 2, errors: 1.5, read: Number.NaN });
  expect(wild.maxShotSpeed).toBeCloseTo(base.maxShotSpeed * 1.6);
  expect(wild.errorRate).toBe(1);
  expect(wild.misread).toBe(base.misread);
});

it('lays a trait over the measured numbers and the noise as well', () => {
  const result = applyTraits(aiPresets.hard, {
    placement: 0.8,
    shapes: { smash: 1.4, lob: -0.2 },
    aimStyle: 'open',
  });
  for (const block of [result, result.measuredArcade]) {
    expect(block).toMatchObject({ smash: 1, lob: 0, placement: 'open' });
  }
  expect(result.measuredArcade?.positionError).toBeCloseTo(0.042 * 0.8);
  expect(result.noise?.angle).toBeCloseTo(0.03 * 0.8);
  expect(aiPresets.hard.smash).toBe(0.6);
});

it('gives an opponent that tosses high a height to toss to', () => {
  expect(applyTraits(aiPresets.easy, { shapes: { highToss: 0.4 } }).tossHeight).toBe(0.7);
  expect(applyTraits(aiPresets.easy, { shapes: { highToss: 0.4 }, tossHeight: 0.3 }).tossHeight).toBe(0.3);
  expect(applyTraits(aiPresets.easy, {}).tossHeight).toBe(0);
});
