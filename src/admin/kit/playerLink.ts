import { routeHash } from '#admin/shell/routes';
import { type Child, makeElement } from '#elements/makeElement';

/** Leads to a player's page. A row behind it that opens something else stays as it is. */
export function playerLink(id: string, label: Child): HTMLAnchorElement {
  const link = makeElement('a', { href: routeHash({ tab: 'players', id }) }, label);
  link.addEventListener('click', (event) => event.stopPropagation());
  return link;
}
