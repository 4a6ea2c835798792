import type { AccountUser } from '#wire/account';
import type { AdminPlayer } from '#wire/admin/players';

const ranks: Readonly<Record<string, number>> = { player: 0, admin: 1, superadmin: 2, owner: 3 };

const rankOf = ({ role, isOwner }: Pick<AccountUser, 'role' | 'isOwner'>): number =>
  ranks[isOwner ? 'owner' : role] ?? 0;

/** The server's word counts; without it, its own rule. */
export function mayEdit(operator: Readonly<AccountUser>, player: Readonly<AdminPlayer>): boolean {
  if (player.canEdit !== undefined) return player.canEdit;
  if (operator.isOwner && operator.id === player.id) return true;
  return rankOf(operator) > rankOf(player);
}
