/** Gives an opponent of the World Tour its character, on top of its level and style. */

import type { OpponentTraits, ShapeTrait, TourPersona } from '#core/tour/tourTypes';
import {
  type AiNoise,
  type AiNumbers,
  type AiProfile,
  aiPresets,
  applyAiStyle,
  corkscrewVariant,
} from './aiProfile';

const shapeTraitKeys: readonly ShapeTrait[] = [
  'smash',
  'lob',
  'flick',
  'push',
  'shortPush',
  'dropShot',
  'float',
  'ghostServe',
  'highToss',
  'corkServe',
  'corkShot',
];

const scaledByTrait = [
  ['reaction', 'reactionDelay'],
  ['placement', 'positionError'],
  ['footwork', 'moveSpeed'],
  ['pace', 'minShotSpeed'],
  ['pace', 'maxShotSpeed'],
  ['width', 'aimWidth'],
  ['aim', 'aimError'],
  ['spin', 'spin'],
  ['errors', 'errorRate'],
  ['nerves', 'pressureError'],
  ['read', 'misread'],
  ['read', 'disguiseMisread'],
] as const;

const rateFields = ['aimWidth', 'errorRate', 'pressureError', 'misread', 'disguiseMisread'] as const;

const defaultHighToss = 0.7;

/** How somebody of the World Tour plays. */
export function tourProfile({ boss, difficulty, serve, style, traits }: TourPersona): AiProfile {
  const styled = corkscrewVariant(applyAiStyle(aiPresets[difficulty], style), serve);
  const profile = applyTraits(styled, traits);
  if (boss) profile.signature = boss.signature.shape;
  return profile;
}

export function applyTraits(profile: Readonly<AiProfile>, traits: OpponentTraits): AiProfile {
  const overrides = shapeTraitOverrides(profile, traits);
  const result: AiProfile = { ...profile };
  scaleProfileByTraits(result, traits);
  Object.assign(result, overrides);
  if (profile.measuredArcade) {
    const measured = { ...profile.measuredArcade };
    scaleProfileByTraits(measured, traits);
    result.measuredArcade = Object.assign(measured, overrides);
  }
  if (profile.noise) result.noise = scaleNoiseByTraits(profile.noise, traits);
  return result;
}

/** What the traits set outright, whatever the level says. */
function shapeTraitOverrides(profile: Readonly<AiProfile>, traits: OpponentTraits): Partial<AiNumbers> {
  const overrides: Partial<AiNumbers> = {};
  for (const key of shapeTraitKeys) {
    const share = traits.shapes?.[key];
    if (isNumber(share)) overrides[key] = unitClamp(share);
  }

  if (isNumber(traits.tossHeight)) {
    overrides.tossHeight = unitClamp(traits.tossHeight);
  } else {
    const highToss = overrides.highToss ?? profile.measuredArcade?.highToss ?? profile.highToss;
    const height = profile.measuredArcade?.tossHeight ?? profile.tossHeight;
    if (highToss > 0 && !(height > 0)) overrides.tossHeight = defaultHighToss;
  }

  if (traits.aimStyle) overrides.placement = traits.aimStyle;
  if (isNumber(traits.serveShort)) overrides.serveShort = unitClamp(traits.serveShort);
  return overrides;
}

function scaleProfileByTraits(block: Partial<AiNumbers>, traits: OpponentTraits): void {
  for (const [trait, field] of scaledByTrait) {
    const value = block[field];
    if (value !== undefined) block[field] = value * traitMultiplier(traits[trait]);
  }
  for (const field of rateFields) {
    const value = block[field];
    if (value !== undefined) block[field] = unitClamp(value);
  }
}

function scaleNoiseByTraits(noise: Readonly<AiNoise>, traits: OpponentTraits): AiNoise {
  const read = traitMultiplier(traits.read);
  const hand = traitMultiplier(traits.placement);
  return {
    ...noise,
    observeVel: noise.observeVel * read,
    observeSpin: noise.observeSpin * read,
    angle: noise.angle * hand,
    push: noise.push * hand,
    brush: noise.brush * hand,
  };
}

function traitMultiplier(value: number | undefined): number {
  return isNumber(value) ? Math.min(1.6, Math.max(0.5, value)) : 1;
}

function unitClamp(value: number): number {
  return Number.isFinite(value) ? Math.min(1, Math.max(0, value)) : 0;
}

function isNumber(value: number | undefined): value is number {
  return value !== undefined && Number.isFinite(value);
}
