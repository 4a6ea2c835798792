import type { PlayerRow } from '#wire/admin/players';
import { iconMark, statusBadge } from './blocks';

/** What an account may do in the console, as a mark beside its name. Nothing for players. */
export function roleMark({ role, isOwner }: Pick<PlayerRow, 'role' | 'isOwner'>): HTMLElement | null {
  if (isOwner) return iconMark('crown', 'Owner');
  if (role === 'player') return null;
  return statusBadge(role === 'superadmin' ? 'Super admin' : 'Admin', 'warn');
}
