/*
 * Checks the account rules at their edges, where null means that the input is accepted.
 */
import { expect, it } from 'vitest';
import { checkEmail, checkPassword, checkUsername } from './accountRules';

/**
 * Written out in full, so a change to the player's sentence has to be made here too.
 */
const badName = 'Username must be 3–16 letters A–Z, digits or _.';
const badEmail = 'Enter a valid email address.';

// The name ending in a line break fails because `$` without the m flag matches only at the very
// end.
it.each([
  ['Ann_4', null],
  ['an', badName],
  ['a'.repeat(16), null],
  ['a'.repeat(17), badName],
  ['Añn', badName],
  ['ann\n', badName],
  ['xBADword', 'That name is not allowed.'],
])('the name %j', (name, fault) => expect(checkUsername(name, ['badword'])).toBe(fault));

// The last address has 243 + 12 = 255 characters, one more than allowed.
it.each([
  ['', 'Enter your email.'],
  ['ann@example.org', null],
  ['ann@example', badEmail],
  ['a@nn@example.org', badEmail],
  ['ann @example.org', badEmail],
  [`${'a'.repeat(243)}@example.org`, badEmail],
])('the address %j', (address, fault) => expect(checkEmail(address)).toBe(fault));

it('a password has 8 to 128 characters', () => {
  const isGood = [7, 8, 128, 129].map((length) => checkPassword('x'.repeat(length)) === null);
  expect(isGood).toEqual([false, true, true, false]);
});
