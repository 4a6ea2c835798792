/*
 * Pins down `evaluateFlag` from three sides: which step wins when several apply, what each
 * condition of a rule lets through, and how a rollout and a split share out many guests. The cases
 * start from one flag, one player or guest and a fixed `now`, and spread in only what they are
 * about. Lots come from a hash, not from chance, so even the counted shares are the same on every
 * run.
 */
import { expect, test } from 'vitest';
import type { FlagDefinition, FlagRule, FlagSubject, RuleConditions } from '#wire/flagModel';
import { evaluateFlag } from './evaluateFlag';

const now = 1000;

/**
 * Left as it is, it serves 'rollout' to everybody: it is enabled, has no rules, and each lot from
 * 0 to 9999 is below 10,000.
 */
const flag: FlagDefinition = {
  key: 'a.b',
  version: 1,
  archivedAt: null,
  updatedAt: 0,
  kind: 'string',
  description: '',
  enabled: true,
  default: 'default',
  rules: [],
  rolloutBp: 10_000,
  serve: 'rollout',
  salt: 'salt',
  owner: null,
  expiresAt: 1, // long ago, which evaluation doesn't look at
  serverOnly: false,
};

const player: FlagSubject = {
  userId: 'ana',
  sid: null,
  role: 'admin',
  country: 'RO',
  level: 7,
  signedIn: true,
  platform: 'touch',
  clientVersion: '0.12.3+abc',
};

/**
 * Without a `userId` the lot is drawn by `sid`. The nulls fail any condition that names a role,
 * country, platform or client version.
 */
const guest: FlagSubject = {
  userId: null,
  sid: 'page-session',
  role: null,
  country: null,
  level: 1,
  signedIn: false,
  platform: null,
  clientVersion: null,
};

/**
 * It serves its own id, so the value tells which rule decided. The empty `when` holds for
 * everybody until a test narrows it.
 */
const rule = (id: string, changes: Partial<FlagRule> = {}): FlagRule => ({
  id,
  name: id,
  when: {},
  serve: id,
  ...changes,
});

test('the first step that applies decides', () => {
  // One millisecond after `now` is still in force, as the end must lie strictly later. The case
  // that ends at `now` itself falls through to the rules.
  const override = { value: 'own', expiresAt: now + 1 };
  // The player is 'ana': 'others' doesn't name her, 'nobody' holds but no lot is below 0, so 'all'
  // decides and 'late' is never reached.
  const rules = [
    rule('others', { when: { users: ['bob'] } }),
    rule('nobody', { rolloutBp: 0 }),
    rule('all'),
    rule('late'),
  ];
  const decided = (changes: Partial<FlagDefinition>, own?: typeof override) => {
    const { value, reason, ruleId } = evaluateFlag({ ...flag, ...changes }, own, player, now);
    return [value, reason, ruleId];
  };
  expect(decided({ archivedAt: 5, rules }, override)).toEqual(['default', 'archived', undefined]);
  expect(decided({ enabled: false, rules }, override)).toEqual(['default', 'disabled', undefined]);
  expect(decided({ rules }, override)).toEqual(['own', 'override', undefined]);
  expect(decided({ rules }, { value: 'own', expiresAt: now })).toEqual(['all', 'rule', 'all']);
  expect(decided({})).toEqual(['rollout', 'rollout', undefined]);
  expect(decided({ rolloutBp: 0 })).toEqual(['default', 'default', undefined]);
});

test.each<[RuleConditions, 'player' | 'guest', boolean]>([
  [{ users: ['ana'], roles: ['player', 'admin'], countries: ['RO'], signedIn: true }, 'player', true],
  [{ users: ['ana'], roles: ['player'] }, 'player', false],
  [{ countries: ['GB'] }, 'player', false],
  [{ platform: 'touch', minLevel: 7 }, 'player', true],
  [{ minLevel: 8 }, 'player', false],
  [{ signedIn: false }, 'player', false],
  [{ signedIn: false, minLevel: 1 }, 'guest', true],
  [{ roles: ['player'] }, 'guest', false],
  [{ countries: ['RO'] }, 'guest', false],
  [{ platform: 'pc' }, 'guest', false],
  [{ minClient: '0.0' }, 'guest', false],
  [{ minClient: '0.12.3' }, 'player', true],
  [{ minClient: '0.9.9' }, 'player', true],
  [{ minClient: '0.12.3.1' }, 'player', false],
  [{ minClient: '1' }, 'player', false],
  [{ from: now, until: now + 1 }, 'player', true],
  [{ from: now + 1 }, 'player', false],
  [{ until: now }, 'player', false],
  [{ from: null, until: null }, 'player', true],
])('a rule for %o, met by the %s: %s', (when, who, holds) => {
  const subject = { player, guest }[who];
  const { reason } = evaluateFlag({ ...flag, rules: [rule('it', { when })] }, undefined, subject, now);
  // A rule that doesn't hold leaves the flag's full rollout to answer, so the reason is then
  // 'rollout'.
  expect(reason === 'rule').toBe(holds);
});

test('a rollout takes its share, keeps those it has while it grows, and a split within it is even', () => {
  // Weights of 5000 and 5000 make the full 10,000: a split lot below 5000 gives 'a', the rest 'b'.
  const serve = { variants: ['a', 'b'].map((value) => ({ value, weightBp: 5000 })) };
  const countAt = (rolloutBp: number) => {
    const taken = { a: new Set<number>(), b: new Set<number>() };
    for (let i = 0; i < 4000; i += 1) {
      const subject = { ...guest, sid: `guest-${i}` };
      const { value } = evaluateFlag({ ...flag, rolloutBp, serve }, undefined, subject, now);
      if (value === 'a' || value === 'b') taken[value].add(i);
    }
    return taken;
  };
  // The same 4000 guests meet both sizes of the rollout, so the sets can be compared guest by
  // guest.
  const [half, most] = [countAt(5000), countAt(8000)];
  for (const value of ['a', 'b'] as const) {
    // Half the guests times half the split is 0.25, and 0.8 times a half is 0.4. One digit of
    // precision lets a share be off by less than 0.05, or 200 guests.
    expect(half[value].size / 4000).toBeCloseTo(0.25, 1);
    expect(most[value].size / 4000).toBeCloseTo(0.4, 1);
    // Neither lot depends on the size of the rollout: a bucket below 5000 is also below 8000, and
    // the split gives the same variant again.
    expect([...half[value]].every((guestNumber) => most[value].has(guestNumber))).toBe(true);
  }
});
