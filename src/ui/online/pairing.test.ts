import { expect, it } from 'vitest';
import { pairedNote, showsRating } from './pairing';

const guest = { guest: true };
const player = {};

it.each([
  ['ranked', player, player, null],
  ['guest', guest, guest, null],
  ['friend', player, player, 'Friendly match: no rating change, XP counts'],
  ['casual', guest, player, "You're playing as a guest: casual match, no XP"],
  ['casual', guest, guest, "You're playing as a guest: casual match, no XP"],
  ['casual', player, guest, 'Your friend joined as a guest: casual match, no XP'],
  ['casual', player, player, 'Casual match: no XP'],
] as const)('says what a %s match of %o against %o is worth', (kind, me, opponent, note) => {
  expect(pairedNote(kind, me, opponent)).toBe(note);
});

it.each([
  ['ranked', player, true],
  ['ranked', guest, false],
  ['friend', player, false],
] as const)('shows the rating in a %s match against %o: %s', (kind, opponent, shown) => {
  expect(showsRating(kind, opponent)).toBe(shown);
});
