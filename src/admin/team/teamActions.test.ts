import { expect, test } from 'vitest';
import { inOrder, teamActions } from './teamActions';

const member = (id: string, role: 'player' | 'admin' | 'superadmin', isOwner = false) => ({
  id,
  username: id,
  country: 'GB',
  role,
  isOwner,
  lastPlayedAt: null,
});

const [olga, samir, sara] = [
  member('olga', 'superadmin', true),
  member('samir', 'superadmin'),
  member('sara', 'superadmin'),
];
const [adam, pia] = [member('adam', 'admin'), member('pia', 'player')];

test('nobody acts on themselves or the owner, and only the owner on superadmins', () => {
  const cases: [viewer: typeof olga, on: typeof olga, actions: string[]][] = [
    [olga, olga, []],
    [olga, samir, ['revoke-super']],
    [olga, adam, ['revoke-admin', 'grant-super']],
    [olga, pia, ['grant-admin', 'grant-super']],
    [samir, olga, []],
    [samir, samir, []],
    [samir, sara, []],
    [samir, adam, ['revoke-admin']],
    [samir, pia, ['grant-admin']],
  ];
  for (const [viewer, on, actions] of cases) {
    expect(teamActions(viewer, on), `${viewer.id} on ${on.id}`).toEqual(actions);
  }
});

test('the team stands by rank, then by name', () => {
  expect(inOrder([adam, sara, samir, olga])).toEqual([olga, samir, sara, adam]);
});
