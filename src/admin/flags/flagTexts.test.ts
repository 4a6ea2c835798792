import { expect, test } from 'vitest';
import type { FlagDefinition, FlagRule, RuleConditions } from '#wire/flagModel';
import { evenSplit, splitOf } from './editors/serveEditor';
import {
  describeRuleWhen,
  flagStatus,
  flagValueText,
  moveItem,
  newFlagBody,
  percentToBp,
  splitIds,
} from './flagTexts';

const now = Date.UTC(2026, 5, 15, 12);
const tomorrow = now + 24 * 60 * 60 * 1000;

test.each<[RuleConditions, string]>([
  [{}, 'everyone'],
  [{ users: ['a'], platform: 'pc', signedIn: false }, '1 player · pc · guests'],
  [
    { users: ['a', 'b'], roles: ['player', 'admin'], countries: ['RO', 'GB'], signedIn: true },
    '2 players · roles player, admin · countries RO, GB · signed in',
  ],
  [
    { minLevel: 0, minClient: '0.12', from: now, until: null },
    'level ≥ 0 · client ≥ 0.12 · from 2026-06-15T12:00',
  ],
])('a rule for %o reads "%s"', (when, text) => expect(describeRuleWhen({ when })).toBe(text));

test('a flag is scheduled while all that it does begins later', () => {
  const body = newFlagBody({ kind: 'boolean', default: false, description: '', owner: null });
  const flag: FlagDefinition = { ...body, key: 'a', version: 1, archivedAt: null, updatedAt: now };
  const later: FlagRule = { id: 'a', name: 'A', when: { from: tomorrow }, serve: true };
  const statusOf = (changes: Partial<FlagDefinition>) => flagStatus({ ...flag, ...changes }, now);
  expect(statusOf({})).toBe('on');
  expect(statusOf({ rules: [later] })).toBe('scheduled');
  expect(statusOf({ rules: [later], rolloutBp: 1 })).toBe('on');
  expect(statusOf({ rules: [later, { ...later, when: {} }] })).toBe('on');
  expect(statusOf({ rules: [later], enabled: false })).toBe('off');
  expect(statusOf({ enabled: false, archivedAt: now })).toBe('archived');
});

test.each([
  ['33.333', 3333],
  ['0.01', 1],
  ['', 0],
  ['150', 10_000],
  ['-5', 0],
  ['x', 0],
])('"%s" per cent are %d basis points', (text, bp) => expect(percentToBp(text)).toBe(bp));

test('a split begins with the value there was, and shares evenly with the rest to the first', () => {
  const valuesOf = (...[kind, serve]: Parameters<typeof splitOf>) => {
    const split = splitOf(kind, serve);
    return typeof split === 'object' && split.variants.map(({ value }) => value);
  };
  expect(valuesOf('boolean', true)).toEqual([true, false]);
  expect(valuesOf('number', 7)).toEqual([7, 0]);
  expect(valuesOf('string', 'a')).toEqual(['a', '']);
  const weightsOf = (count: number) =>
    evenSplit(Array(count).fill({ value: 0, weightBp: 0 })).map(({ weightBp }) => weightBp);
  expect(weightsOf(3)).toEqual([3334, 3333, 3333]);
  expect(weightsOf(7)).toEqual([1432, 1428, 1428, 1428, 1428, 1428, 1428]);
});

test('ids are taken from any list that is pasted, each once', () => {
  expect(splitIds(' b, a;c\nb\n\n')).toEqual(['b', 'a', 'c']);
});

test('an item moves one step, and never off the list', () => {
  expect(moveItem(['a', 'b', 'c'], 1, -1)).toEqual(['b', 'a', 'c']);
  expect(moveItem(['a', 'b', 'c'], 2, 1)).toEqual(['a', 'b', 'c']);
  expect(moveItem(['a', 'b', 'c'], 0, -1)).toEqual(['a', 'b', 'c']);
});

test('texts are told from other values', () => {
  expect([true, 'true', 0, null].map(flagValueText)).toEqual(['true', '"true"', '0', '—']);
});
