/*
 * Tests an unknown value member by member before it may be called a `FlagBody`. Small tests are
 * combined into larger ones, down through rules, their conditions and split variants, and a single
 * failure makes the whole body null. Nothing is repaired or filled in.
 */
import { isRecord } from '#core/maths/canonicalJson';
import {
  everybodyBp,
  type FlagBody,
  type FlagRule,
  type FlagServe,
  type FlagVariant,
  flagBody,
  flagKinds,
  flagPlatforms,
  type RuleConditions,
  ruleRoles,
} from '#wire/flagModel';
import { isFlagValue } from '#wire/flagsAnswer';
import { isNumber, isText } from '#wire/readFields';

/** A flag in the right form, or null. Whether its values make sense is for `checkFlagBody` to say. */
export const parseFlagBody = (value: unknown): FlagBody | null =>
  isFlagBody(value) ? flagBody(value) : null;

type Test = (value: unknown) => boolean;

const isFlag: Test = (value) => typeof value === 'boolean';
const isTime: Test = (value) => value === null || isNumber(value);
/**
 * Whole hundredths of a percent, from 0 to 10,000 with both ends allowed.
 */
const isShare: Test = (value) =>
  Number.isInteger(value) && Number(value) >= 0 && Number(value) <= everybodyBp;
const oneOf =
  (choices: readonly string[]): Test =>
  (value) =>
    isText(value) && choices.includes(value);
/**
 * An empty list passes, whatever the test.
 */
const listOf =
  (test: Test): Test =>
  (value) =>
    Array.isArray(value) && value.every(test);

const isFlagBody = (value: unknown): value is FlagBody =>
  isRecord(value) &&
  oneOf(flagKinds)(value.kind) &&
  isText(value.description) &&
  isFlag(value.enabled) &&
  isFlagValue(value.default) &&
  listOf(isRule)(value.rules) &&
  isNumber(value.rolloutBp) &&
  isServe(value.serve) &&
  isText(value.salt) &&
  (value.owner === null || isText(value.owner)) &&
  isTime(value.expiresAt) &&
  isFlag(value.serverOnly);

/**
 * Either a plain value for everybody or a split. The weights are tested one by one here, not their
 * sum.
 */
const isServe = (value: unknown): value is FlagServe =>
  isFlagValue(value) || (isRecord(value) && listOf(isVariant)(value.variants));

const isVariant = (value: unknown): value is FlagVariant =>
  isRecord(value) && isFlagValue(value.value) && isShare(value.weightBp);

/**
 * `rolloutBp` may be left out, which `evaluateFlag` takes as no limit on the rule.
 */
const isRule = (value: unknown): value is FlagRule =>
  isRecord(value) &&
  isText(value.id) &&
  isText(value.name) &&
  isWhen(value.when) &&
  (value.rolloutBp === undefined || isShare(value.rolloutBp)) &&
  isServe(value.serve);

/**
 * The `Record` type makes the compiler ask for a test here as soon as `RuleConditions` gains a
 * member.
 */
const conditions: Readonly<Record<keyof RuleConditions, Test>> = {
  users: listOf(isText),
  roles: listOf(oneOf(ruleRoles)),
  countries: listOf(isText),
  platform: oneOf(flagPlatforms),
  signedIn: isFlag,
  minLevel: Number.isInteger,
  minClient: isText,
  from: isTime,
  until: isTime,
};

/**
 * A map finds only what was put in. In a plain object, a name such as "constructor" would find an
 * inherited function. An unknown name gives undefined, which fails `every`.
 */
const tests = new Map<string, Test>(Object.entries(conditions));

/** A condition that the server doesn't know would let everybody pass. */
const isWhen = (value: unknown): value is RuleConditions =>
  isRecord(value) && Object.entries(value).every(([name, condition]) => tests.get(name)?.(condition));
