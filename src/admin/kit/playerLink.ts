import { type Child, makeElement } from '#elements/makeElement';
import type { AdminRoute } from './AdminContext';
import { routeHash } from './routes';

export const playerLink = (id: string, label: Child): HTMLAnchorElement =>
  rowLink({ tab: 'players', id }, label);

/** Leads elsewhere in the console. A row behind it that opens something else stays as it is. */
export function rowLink(route: AdminRoute, label: Child): HTMLAnchorElement {
  const link = makeElement('a', { href: routeHash(route) }, label);
  link.addEventListener('click', (event) => event.stopPropagation());
  return link;
}
