import { type AdminTab, tabGroups } from '#admin/kit/AdminContext';
import { countryFlagIcon, smallButton, statusBadge } from '#admin/kit/blocks';
import { routeHash } from '#admin/kit/routes';
import { makeElement } from '#elements/makeElement';
import type { AccountUser } from '#wire/account';

interface HeaderActions {
  search(): void;
  signOut(): void;
}

const roleNames: Readonly<Record<string, string>> = { admin: 'Admin', superadmin: 'Super admin' };

export function adminHeader(me: AccountUser | null, { search, signOut }: HeaderActions): HTMLElement {
  const find = smallButton('⌕ Search', 'admin-palette-open', search);
  find.title = 'Search (Ctrl+K)';
  find.setAttribute('aria-label', 'Search players and tabs');
  const role = me?.role === 'superadmin' && me.isOwner ? 'Owner' : roleNames[me?.role ?? ''];
  return makeElement(
    'header',
    { class: 'adm-header' },
    makeElement(
      'h1',
      {},
      makeElement('span', {}, makeElement('span', { class: 'adm-logo' }, 'Kest'), 'rova'),
      statusBadge('Admin', 'dim'),
    ),
    makeElement(
      'div',
      { class: 'adm-row' },
      me && countryFlagIcon(me.country),
      me && makeElement('b', {}, me.username),
      role && statusBadge(role, 'warn'),
      me?.isAdmin && find,
      makeElement('a', { class: 'adm-btn adm-btn-small', href: '/' }, 'Open game'),
      me && smallButton('Sign out', 'admin-signout', signOut),
    ),
  );
}

/** The tabs by their groups. On a narrow window it scrolls sideways, the current tab in its middle. */
export function adminNavigation(tabs: readonly AdminTab[], current: AdminTab): HTMLElement {
  const linkTo = ({ id, label }: AdminTab): HTMLAnchorElement =>
    makeElement(
      'a',
      {
        class: id === current.id ? 'adm-tab active' : 'adm-tab',
        role: 'tab',
        'aria-selected': id === current.id,
        href: routeHash({ tab: id, id: '' }),
        testid: `admin-tab-${id}`,
      },
      label,
    );
  const groups = tabGroups.map((group) => {
    const links = tabs.filter((tab) => tab.group === group).map(linkTo);
    return (
      links.length > 0 &&
      makeElement(
        'div',
        { class: 'adm-nav-group', testid: `admin-nav-${group.toLowerCase()}`, role: 'presentation' },
        makeElement('span', { class: 'adm-nav-label' }, group),
        ...links,
      )
    );
  });
  const nav = makeElement(
    'nav',
    { class: 'adm-nav', role: 'tablist', 'aria-label': 'Admin sections' },
    ...groups,
  );
  requestAnimationFrame(() => {
    const active = nav.querySelector<HTMLElement>('.adm-tab.active');
    if (!active || nav.scrollWidth <= nav.clientWidth) return;
    nav.scrollLeft = active.offsetLeft - nav.clientWidth / 2 + active.offsetWidth / 2;
  });
  return nav;
}

export function refreshBar(isLoading: boolean, updatedAt: number | null, refresh: () => void): HTMLElement {
  const button = smallButton(isLoading ? 'Refreshing…' : 'Refresh', 'admin-refresh', refresh);
  button.disabled = isLoading;
  const time = updatedAt !== null && new Date(updatedAt).toLocaleTimeString('en-GB');
  return makeElement(
    'div',
    { class: 'adm-row adm-refresh' },
    button,
    time && makeElement('span', { class: 'adm-dim', testid: 'admin-updated' }, `Updated ${time}`),
  );
}
