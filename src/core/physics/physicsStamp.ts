/**
 * The physics of an online match, put into words that two devices can compare.
 *
 * Both sides simulate every tick, so both must run the same numbers. The server hands out a descriptor of them; a
 * client plays only if it is the one physics that matches may run, if this build really carries it, and if it fits
 * the match that was asked for.
 */
import {
  type ArcadeFlags,
  arcadeTuning,
  defaultMatchRules,
  type MatchKind,
  matchKinds,
  parseArcadeFlags,
  parseRubber,
  type RubberKind,
  type SpinMode,
  spinModeForKind,
} from '#core/match/matchRules';
import { canonicalJson, isRecord } from '#core/maths/canonicalJson';
import { sha256Hex } from '#core/maths/sha256';
import { onlineProfile } from './artifact';
import type { MeasuredProfile } from './measuredFlight';
import { measuredTuning } from './measuredTuning';
import {
  configForKind,
  matchPhysicsConfig,
  type PhysicsConfig,
  rubberTable,
  spinResponseLevels,
} from './physicsConfig';

interface PhysicsStamp {
  readonly engine: string;
  readonly model: string; // digest of the measured model
  readonly integrator: string; // kind, substeps and ticks per second
  readonly math: number; // version of the deterministic maths
  readonly layer: string; // digest of the tuning on top of the model
  readonly rules: string; // digest of the match rules
  readonly timeScale: number;
}

/** The one physics that online matches run. It changes with any number that it covers, and parts old builds from new. */
export const approvedPhysicsStamp: PhysicsStamp = {
  engine: 'measured',
  model: 'c4ee179d45203994d9428b3407380889133b46dc93ff6b651419ab596fa2ddb7',
  integrator: 'rk2x2@120',
  math: 1,
  layer: '290b93eeb4e6c763035d97fd6de353252caafbce708a85c6032fcc0615c7c9f5',
  rules: 'b558a8ca512d398ea56a84aad0b1a21b9c5c11c3f4f05df1021b9500a64f255a',
  timeScale: 0.879,
};

export interface MatchPhysicsDescriptor extends PhysicsStamp {
  readonly v: number;
  readonly kind: MatchKind;
  readonly spin: SpinMode;
  readonly equipment: readonly [RubberKind, RubberKind]; // side 0 first
  readonly arcade: ArcadeFlags | null;
}

const plainKeys = [
  'v',
  'engine',
  'model',
  'integrator',
  'math',
  'layer',
  'rules',
  'timeScale',
  'kind',
  'spin',
] as const;
const descriptorKeys = [...plainKeys, 'equipment', 'arcade'];

const digest = /^[0-9a-f]{64}$/;

function parseText(value: unknown, form: RegExp): string | null {
  return typeof value === 'string' && form.test(value) ? value : null;
}

function parseVersion(value: unknown): number | null {
  return typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= 999 ? value : null;
}

export function parseMatchDescriptor(raw: unknown): MatchPhysicsDescriptor | null {
  if (!isRecord(raw) || Object.keys(raw).length !== descriptorKeys.length) return null;
  if (!descriptorKeys.every((key) => Object.hasOwn(raw, key))) return null;

  const v = parseVersion(raw.v);
  const engine = parseText(raw.engine, /^[a-z]{1,16}$/);
  const model = parseText(raw.model, digest);
  const integrator = parseText(raw.integrator, /^[a-z0-9@]{1,32}$/);
  const math = parseVersion(raw.math);
  const layer = parseText(raw.layer, digest);
  const rules = parseText(raw.rules, digest);
  const { timeScale, spin, equipment } = raw;
  if (v === null || math === null || !engine || !model || !integrator || !layer || !rules) return null;
  if (typeof timeScale !== 'number' || !(timeScale > 0 && timeScale <= 4)) return null;

  const kind = matchKinds.find((known) => known === raw.kind);
  if (!kind || (spin !== 'full' && spin !== 'gentle')) return null;
  if (!Array.isArray(equipment) || equipment.length !== 2) return null;
  const near = parseRubber(equipment[0]);
  const far = parseRubber(equipment[1]);
  const arcade = parseArcadeFlags(raw.arcade);
  if (!near || !far || (raw.arcade !== null && !arcade)) return null;
  return {
    v,
    engine,
    model,
    integrator,
    math,
    layer,
    rules,
    timeScale,
    kind,
    spin,
    equipment: [near, far],
    arcade,
  };
}

const stampReasons = [
  ['engine', 'engine'],
  ['model', 'model'],
  ['integrator', 'integrator'],
  ['math', 'math'],
  ['layer', 'layer'],
  ['rules', 'rules'],
  ['timeScale', 'time-scale'],
] as const;

/** Why a match must not run this physics; null when it may. */
function approveMatchPhysics(descriptor: MatchPhysicsDescriptor): string | null {
  if (descriptor.v !== 1) return 'schema';
  const wrong = stampReasons.find(([key]) => descriptor[key] !== approvedPhysicsStamp[key]);
  if (wrong) return wrong[1];

  const { kind, spin, equipment, arcade } = descriptor;
  if (spin !== spinModeForKind(kind)) return 'spin';
  const isPlain = kind === 'ranked' || kind === 'guest';
  if (isPlain && equipment.some((rubber) => rubber !== 'inverted')) return 'equipment';
  if (isPlain && arcade) return 'environment';
  return null;
}

/** The same text for the same physics, in whatever order the members came. */
function canonicalDescriptor(descriptor: MatchPhysicsDescriptor): string {
  const { equipment, arcade } = descriptor;
  const flags = arcade && [arcade.wind, arcade.bigBall, arcade.slowMo];
  return canonicalJson([...plainKeys.map((key) => descriptor[key]), ...equipment, flags]);
}

export function descriptorHash(descriptor: MatchPhysicsDescriptor): string {
  return sha256Hex(canonicalDescriptor(descriptor));
}

let buildStamp: PhysicsStamp | null = null;

/** The stamp of the physics that this build carries. */
export function buildPhysicsStamp(): PhysicsStamp {
  buildStamp ??= makeBuildStamp();
  return buildStamp;
}

function makeBuildStamp(): PhysicsStamp {
  const { hash, integrator, math, timeScale } = onlineProfile;
  const layer = {
    config: matchPhysicsConfig,
    hybrid: measuredTuning,
    spinResponse: spinResponseLevels,
    rubbers: rubberTable,
    arcade: arcadeTuning,
  };
  return {
    engine: 'measured',
    model: hash,
    integrator: `${integrator.kind}x${integrator.substeps}@${matchPhysicsConfig.tickRate}`,
    math,
    layer: sha256Hex(canonicalJson(layer)),
    rules: sha256Hex(canonicalJson(defaultMatchRules)),
    timeScale,
  };
}

interface ExpectedMatch {
  readonly kind: MatchKind;
  readonly rubbers: readonly [RubberKind, RubberKind]; // side 0 first
  readonly arcade: ArcadeFlags | null;
}

type VerifyResult =
  | { readonly ok: false; readonly reason: string }
  | { readonly ok: true; readonly descriptor: MatchPhysicsDescriptor; readonly hash: string };

function fitsMatch({ kind, equipment, arcade }: MatchPhysicsDescriptor, expected: ExpectedMatch): boolean {
  return (
    kind === expected.kind &&
    equipment[0] === expected.rubbers[0] &&
    equipment[1] === expected.rubbers[1] &&
    arcade?.wind === expected.arcade?.wind &&
    arcade?.bigBall === expected.arcade?.bigBall &&
    arcade?.slowMo === expected.arcade?.slowMo
  );
}

/** Checks a descriptor from outside against its hash, the approved physics, this build and the match expected. */
export function verifyMatchDescriptor(raw: unknown, hash: string, expected: ExpectedMatch): VerifyResult {
  const descriptor = parseMatchDescriptor(raw);
  if (!descriptor) return { ok: false, reason: 'missing' };
  if (descriptorHash(descriptor) !== hash) return { ok: false, reason: 'hash' };
  const refusal = approveMatchPhysics(descriptor);
  if (refusal) return { ok: false, reason: refusal };
  const build = buildPhysicsStamp();
  if (stampReasons.some(([key]) => build[key] !== approvedPhysicsStamp[key])) {
    return { ok: false, reason: 'build' };
  }
  if (!fitsMatch(descriptor, expected)) return { ok: false, reason: 'match' };
  return { ok: true, descriptor, hash };
}

interface KindPhysics {
  readonly engine: 'measured';
  readonly config: PhysicsConfig;
  readonly profile: MeasuredProfile;
  readonly spin: SpinMode;
}

export interface MatchPhysics extends KindPhysics {
  readonly kind: MatchKind;
  readonly rubbers: readonly [RubberKind, RubberKind];
  readonly arcade: ArcadeFlags | null;
}

const physicsByKind = new Map<MatchKind, KindPhysics>();

/** Matches of one kind share one record. */
export function physicsForKind(kind: MatchKind): KindPhysics {
  let physics = physicsByKind.get(kind);
  if (!physics) {
    physics = {
      engine: 'measured',
      config: configForKind(kind),
      profile: onlineProfile,
      spin: spinModeForKind(kind),
    };
    physicsByKind.set(kind, physics);
  }
  return physics;
}

/** Throws for a descriptor that was not verified. */
export function setupMatchPhysics(descriptor: MatchPhysicsDescriptor): MatchPhysics {
  const refusal = approveMatchPhysics(descriptor);
  if (refusal) throw new Error(`unapproved match physics: ${refusal}`);
  const { kind, equipment, arcade } = descriptor;
  return {
    ...physicsForKind(kind),
    kind,
    rubbers: [equipment[0], equipment[1]],
    arcade: arcade && { ...arcade },
  };
}
