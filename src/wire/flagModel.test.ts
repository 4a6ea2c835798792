/*
 * Checks the rules for saving a flag, for its key, and the way shares are written as percentages.
 * The cases for a flag each change a valid body in one or two places and list the exact sentences
 * expected, so a reworded message or another order of checks fails here.
 */
import { expect, test } from 'vitest';
import { checkFlagBody, type FlagBody, flagKeyProblem, formatBasisPoints } from './flagModel';

/**
 * Has no problems as it stands, so whatever a case reports comes from its own changes.
 */
const body: FlagBody = {
  kind: 'boolean',
  description: '',
  enabled: true,
  default: false,
  rules: [],
  rolloutBp: 0,
  serve: true,
  salt: 'salt',
  owner: null,
  expiresAt: null,
  serverOnly: false,
};

/**
 * Builds a split from its weights in basis points; all values are true, so only the weights can be
 * wrong.
 */
const split = (...weights: number[]) => ({
  variants: weights.map((weightBp) => ({ value: true, weightBp })),
});
/**
 * One rule that is valid unless an argument spoils it.
 */
const rule = (when: object = {}, name = 'Beta', serve: FlagBody['serve'] = true) => ({
  rules: [{ id: 'aaaaaa', name, when, serve }],
});

// The weights 3334, 3333 and 3333 make exactly 10,000, while 5000 and 4000 make 9000, shown as
// 90%. NaN has the type number but isn't finite, so it is refused. A name of spaces still appears
// in the label, an empty one doesn't.
test.each<[Partial<FlagBody>, string[]]>([
  [{}, []],
  [{ serve: split(3334, 3333, 3333) }, []],
  [{ serve: split(5000, 4000) }, ['Rollout: the variants add up to 90%, not 100%.']],
  [
    { serve: { variants: [{ value: 'yes', weightBp: 10_000 }] } },
    ['Rollout: a split needs at least two variants.', 'Rollout: every variant must be a boolean.'],
  ],
  [{ kind: 'number', default: Number.NaN, serve: 1 }, ['The default must be a number.']],
  [{ salt: ' ', rolloutBp: 10_001 }, ['The salt is empty.', 'The rollout must be 0–100%.']],
  [{ salt: 'x'.repeat(101) }, ['The salt is longer than 100 characters.']],
  [rule({}, '   '), ['Rule 1 (   ): give it a name.']],
  [rule({}, '', 1), ['Rule 1: give it a name.', 'Rule 1: the value must be a boolean.']],
  [rule({ from: 5, until: 5 }), ['Rule 1 (Beta): "until" must be after "from".']],
  [rule({ from: 5 }), []],
  [rule({ minClient: '0.12' }), []],
  [rule({ minClient: '1.2.3.4.5' }), ['Rule 1 (Beta): the minimum client must look like 0.12.3.']],
  [rule({ minClient: '0..1' }), ['Rule 1 (Beta): the minimum client must look like 0.12.3.']],
  [rule({ users: Array(501).fill('id') }), ['Rule 1 (Beta): at most 500 players.']],
])('a flag with %o has the problems %o', (changes, problems) => {
  // The spread is shallow: a case that sets `rules` or `serve` replaces it whole.
  expect(checkFlagBody({ ...body, ...changes })).toEqual(problems);
});

// Parts after the first may start with a digit or _, but the key itself may not.
test.each([
  ['store.new_layout', null],
  ['a.2b._c', null],
  ['', 'Type a key.'],
  ['A'.repeat(65), 'At most 64 characters.'],
  ['Store', expect.stringContaining('Lower-case')],
  ['a..b', expect.stringContaining('Lower-case')],
  ['2a', expect.stringContaining('Lower-case')],
  ['usage', expect.stringContaining('usage')],
])('the key "%s" is judged', (key, problem) => expect(flagKeyProblem(key)).toEqual(problem));

test.each([
  [10_000, '100%'],
  [1250, '12.5%'],
  [333, '3.33%'],
  [5, '0.05%'],
])('%d basis points are %s', (bp, text) => expect(formatBasisPoints(bp)).toBe(text));
