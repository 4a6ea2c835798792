import { expect, it } from 'vitest';
import type { AccountUser } from '#wire/account';
import type { AdminPlayer } from '#wire/admin/players';
import { grantable } from './cards/LooksCard';
import { mayEdit } from './mayEdit';
import { countText } from './PlayersDirectory';

it.each([
  ['admin', 'player', true],
  ['admin', 'admin', false],
  ['superadmin', 'admin', true],
  ['superadmin', 'superadmin', false],
  ['superadmin', 'owner', false],
  ['owner', 'superadmin', true],
  ['owner', 'owner', true], // there is one: the own account
])('%s, looking at %s, may change it: %s', (operator, player, expected) => {
  const account = (rank: string) =>
    ({ id: rank, role: rank === 'owner' ? 'superadmin' : rank, isOwner: rank === 'owner' }) as unknown;
  const [me, other] = [account(operator) as AccountUser, account(player) as AdminPlayer];
  expect(mayEdit(me, other)).toBe(expected);
  expect(mayEdit(me, { ...other, canEdit: !expected })).toBe(!expected); // the server's word counts
});

it.each([
  [1, 50, 101, '1–50 of 101'],
  [3, 1, 101, '101–101 of 101'],
  [1, 0, 0, 'No players'],
])('page %i with %i rows of %i reads "%s"', (page, rows, total, text) => {
  expect(countText({ players: Array(rows), page, pageSize: 50, total })).toBe(text);
});

it('only looks that the player lacks can be granted', () => {
  const look = (id: string, name: string) => ({ id, name, type: 'ball', tier: 'rare' });
  const catalogue = [
    look('ball-classic', 'Classic'),
    look('ball-comet', 'Comet'),
    look('ball-moon', 'Full Moon'),
  ];
  const found = (filter: string) =>
    grantable(catalogue, [{ lookId: 'ball-comet' }], filter).map(({ id }) => id);
  expect([found(''), found('MOON'), found('ball rare'), found('comet')]).toEqual([
    ['ball-moon'],
    ['ball-moon'],
    ['ball-moon'],
    [],
  ]);
});
