/** Whom the team's page lets an operator raise or remove. The server has the last word. */

import type { AccountUser } from '#wire/account';
import type { TeamMember } from '#wire/admin/players';

export type TeamAction = 'grant-admin' | 'revoke-admin' | 'grant-super' | 'revoke-super';

const byRole: Readonly<
  Record<TeamMember['role'], { all: readonly TeamAction[]; owner: readonly TeamAction[] }>
> = {
  player: { all: ['grant-admin'], owner: ['grant-super'] },
  admin: { all: ['revoke-admin'], owner: ['grant-super'] },
  superadmin: { all: [], owner: ['revoke-super'] },
};

export function teamActions(
  viewer: Pick<AccountUser, 'id' | 'isOwner'>,
  member: Pick<TeamMember, 'id' | 'isOwner' | 'role'>,
): readonly TeamAction[] {
  if (member.isOwner || member.id === viewer.id) return [];
  const { all, owner } = byRole[member.role];
  return viewer.isOwner === true ? [...all, ...owner] : all;
}

const rankOf = ({ isOwner, role }: TeamMember): number => (isOwner ? 0 : role === 'superadmin' ? 1 : 2);

/** The owner first, then by rank and name. */
export function inOrder(members: readonly TeamMember[]): TeamMember[] {
  return members.toSorted(
    (one, other) => rankOf(one) - rankOf(other) || one.username.localeCompare(other.username),
  );
}
