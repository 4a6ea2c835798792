/*
 * Takes match descriptors through parsing, hashing and approval, and compares the reason given for
 * each refusal. The cases start from one valid ranked and one valid friendly descriptor and change
 * a member or two, so the order of the checks decides which reason comes out.
 */
import { expect, it } from 'vitest';
import type { MatchKind } from '#core/match/matchRules';
import {
  approvedPhysicsStamp,
  buildPhysicsStamp,
  descriptorHash,
  type MatchPhysicsDescriptor,
  parseMatchDescriptor,
  physicsForKind,
  setupMatchPhysics,
  verifyMatchDescriptor,
} from './physicsStamp';

const ranked: MatchPhysicsDescriptor = {
  ...approvedPhysicsStamp,
  v: 1,
  kind: 'ranked',
  spin: 'full',
  equipment: ['inverted', 'inverted'],
  arcade: null,
};
/**
 * Keeps the full spin of the ranked match, which is also the mode for this kind; otherwise it
 * would be refused for its spin before the rubbers count.
 */
const friendly: MatchPhysicsDescriptor = {
  ...ranked,
  kind: 'friend',
  equipment: ['longPips', 'inverted'],
  arcade: { wind: true, bigBall: false, slowMo: false },
};

/** What a client that expects this very match says to a descriptor with a true hash. */
function verdict(raw: object, expected: MatchPhysicsDescriptor = ranked): string {
  // The hash is made from the parsed content, so a changed member gets past the hash check to the
  // later ones. If parsing fails, verification stops at 'missing' and never compares the hash.
  const parsed = parseMatchDescriptor(raw);
  const { kind, equipment, arcade } = expected;
  const result = verifyMatchDescriptor(raw, parsed ? descriptorHash(parsed) : '', {
    kind,
    rubbers: equipment,
    arcade,
  });
  return result.ok ? 'ok' : result.reason;
}

it('this build carries the approved physics', () => {
  // If these differ, verification answers 'build' even to an approved descriptor.
  expect(buildPhysicsStamp()).toEqual(approvedPhysicsStamp);
});

it.each<[string, object, string]>([
  ['the approved match', {}, 'ok'],
  ['a further member', { extra: 1 }, 'missing'],
  ['a version out of range', { v: 1000 }, 'missing'],
  ['a time scale out of range', { timeScale: 4.5 }, 'missing'],
  ['a digest in capitals', { rules: ranked.rules.toUpperCase() }, 'missing'],
  ['a kind that is a member of every object', { kind: 'constructor' }, 'missing'],
  ['three rackets', { equipment: ['inverted', 'inverted', 'inverted'] }, 'missing'],
  [
    'arcade options with a fourth',
    { arcade: { wind: true, bigBall: true, slowMo: true, fog: true } },
    'missing',
  ],
  ['another schema', { v: 2 }, 'schema'],
  ['another engine', { engine: 'classic' }, 'engine'],
  ['another model', { model: ranked.layer }, 'model'],
  ['a slightly faster game', { timeScale: 0.8790000001 }, 'time-scale'],
  ['the wrong spin mode', { spin: 'gentle' }, 'spin'],
  ['special rubbers', { equipment: ['inverted', 'anti'] }, 'equipment'],
  ['arcade options', { arcade: { wind: false, bigBall: false, slowMo: false } }, 'environment'],
  ['another kind of match', { kind: 'friend' }, 'match'],
])('ranked: %s', (_, change, expected) => {
  // Form comes before meaning: version 1000 exceeds the limit of 999 and is 'missing', while 2
  // parses and fails as 'schema'. Arcade options that are all false are still an object, hence
  // 'environment'. A plain friend match is approved in itself and fails only against the expected
  // kind.
  expect(verdict({ ...ranked, ...change })).toBe(expected);
});

it('a friendly match may choose rubbers and arcade options, if both sides mean the same', () => {
  expect(verdict(friendly, friendly)).toBe('ok');
  // Rubbers are compared by side, so the same pair swapped is another match.
  expect(verdict({ ...friendly, equipment: ['inverted', 'longPips'] }, friendly)).toBe('match');
  expect(verdict({ ...friendly, arcade: null }, friendly)).toBe('match');
  expect(verdict({ ...friendly, arcade: { wind: true, bigBall: true, slowMo: false } }, friendly)).toBe(
    'match',
  );
});

it('the hash covers the content, in whatever order it comes', () => {
  const reversed = Object.fromEntries(Object.entries(friendly).reverse());
  expect(verdict(reversed, friendly)).toBe('ok');
  const hash = descriptorHash(ranked);
  const expected = { kind: ranked.kind, rubbers: ranked.equipment, arcade: null };
  expect(verifyMatchDescriptor(ranked, hash.toUpperCase(), expected)).toEqual({ ok: false, reason: 'hash' });
  // This descriptor would not fit the expected match either, but the hash is checked first.
  expect(verifyMatchDescriptor(friendly, hash, expected)).toEqual({ ok: false, reason: 'hash' });
});

it.each<[MatchKind, number]>([
  ['ranked', 0.8],
  ['friend', 0.8],
  ['casual', 0.5],
  ['guest', 0.5],
])('%s matches respond to spin by %d', (kind, spinResponse) => {
  expect(physicsForKind(kind).config.assist.spinResponse).toBe(spinResponse);
});

it('a match is set up only from approved physics', () => {
  expect(setupMatchPhysics(friendly)).toMatchObject({ rubbers: ['longPips', 'inverted'], kind: 'friend' });
  // Approval runs again here, before any physics is looked up, but neither the hash nor the build
  // is compared.
  expect(() => setupMatchPhysics({ ...ranked, math: 2 })).toThrow('unapproved match physics: math');
});
