import { makeElement } from '#elements/makeElement';
import type { PlayerRow } from '#wire/admin/players';
import { statusBadge } from './blocks';

/** What an account may do in the console, as a mark beside its name. Nothing for players. */
export function roleMark({ role, isOwner }: Pick<PlayerRow, 'role' | 'isOwner'>): HTMLElement | null {
  if (isOwner) {
    const crown = { class: 'adm-crown', title: 'Owner', role: 'img', 'aria-label': 'Owner' };
    return makeElement('span', crown, '👑');
  }
  if (role === 'player') return null;
  return statusBadge(role === 'superadmin' ? 'Super admin' : 'Admin', 'warn');
}
