/** Ctrl+K: to a tab or a player in a few letters. */

import type { AdminApi } from '#admin/api/AdminApi';
import type { AdminRoute, AdminTab } from '#admin/kit/AdminContext';
import { countryFlagIcon } from '#admin/kit/blocks';
import { Latest } from '#admin/kit/Latest';
import { coverPage } from '#elements/coverPage';
import { makeElement } from '#elements/makeElement';
import type { PlayerRow } from '#wire/admin/players';

interface Palette {
  readonly api: AdminApi;
  readonly tabs: readonly AdminTab[]; // that this operator may see
  readonly go: (route: AdminRoute) => void;
}

interface Entry {
  readonly label: string;
  readonly sub: string;
  readonly country?: string;
  readonly route: AdminRoute;
}

const searchRestMs = 200;
const shortestQuery = 2;
const longestQuery = 100;
const playersShown = 8;

export function openCommandPalette({ api, tabs, go }: Palette): void {
  if (document.querySelector('[data-testid="admin-palette"]')) return;
  let players: readonly PlayerRow[] = [];
  let entries: readonly Entry[] = [];
  let active = 0;
  const searches = new Latest();
  let timer = 0;

  const input = makeElement('input', {
    type: 'search',
    placeholder: 'Jump to a tab or find a player…',
    'aria-label': 'Search',
    autocapitalize: 'off',
    spellcheck: 'false',
    testid: 'admin-palette-input',
  });
  const list = makeElement('div', { class: 'adm-palette-list', role: 'listbox' });
  const dialog = makeElement(
    'div',
    {
      class: 'adm-dialog adm-palette',
      role: 'dialog',
      'aria-modal': 'true',
      'aria-label': 'Search',
      testid: 'admin-palette',
    },
    input,
    list,
    makeElement('p', { class: 'adm-dim' }, '↑ ↓ to move · Enter to open · Esc to close'),
  );
  const wash = makeElement('div', { class: 'adm-wash adm-wash-top' }, dialog);

  const draw = (): void => {
    entries = entriesFor(input.value.trim().toLowerCase(), tabs, players);
    active = Math.min(active, Math.max(0, entries.length - 1));
    list.replaceChildren(...entries.map(rowOf));
    if (entries.length === 0) list.append(makeElement('p', { class: 'adm-dim' }, 'Nothing found.'));
    list.children[active]?.scrollIntoView({ block: 'nearest' });
  };
  const rowOf = (entry: Entry, index: number): HTMLElement => {
    const row = makeElement(
      'div',
      {
        class: 'adm-palette-item',
        role: 'option',
        'aria-selected': index === active,
        testid: 'admin-palette-item',
      },
      entry.country && countryFlagIcon(entry.country),
      makeElement('b', {}, entry.label),
      makeElement('span', { class: 'adm-dim' }, entry.sub),
    );
    row.addEventListener('click', () => open(entry));
    return row;
  };
  const findPlayers = async (): Promise<void> => {
    const query = input.value.trim();
    const isLatest = searches.ask();
    const found =
      query.length < shortestQuery
        ? []
        : await api.players(query.slice(0, longestQuery)).then(
            (page) => page.players,
            () => [],
          );
    if (!isLatest()) return;
    players = found;
    active = 0;
    draw();
  };
  const open = ({ route }: Entry): void => {
    close();
    go(route);
  };
  const move = (step: number): void => {
    if (entries.length === 0) return;
    active = (active + step + entries.length) % entries.length;
    draw();
  };
  const onKey = (event: KeyboardEvent): void => {
    if (event.key === 'Escape') close();
    else if (event.key === 'ArrowDown') move(1);
    else if (event.key === 'ArrowUp') move(-1);
    else if (event.key === 'Enter' && document.activeElement === input) {
      if (entries[active]) open(entries[active]);
    } else return;
    event.preventDefault();
    event.stopPropagation();
  };

  document.body.append(wash);
  const free = coverPage(wash, input);
  const close = (): void => {
    clearTimeout(timer);
    searches.drop();
    removeEventListener('keydown', onKey, true);
    wash.remove();
    free();
  };
  addEventListener('keydown', onKey, true);
  wash.addEventListener('click', (event) => {
    if (event.target === wash) close();
  });
  input.addEventListener('input', () => {
    active = 0;
    draw();
    clearTimeout(timer);
    timer = window.setTimeout(() => void findPlayers(), searchRestMs);
  });
  draw();
}

function entriesFor(query: string, tabs: readonly AdminTab[], players: readonly PlayerRow[]): Entry[] {
  const found = tabs
    .filter(({ id, label }) => label.toLowerCase().includes(query) || id.includes(query))
    .map(({ id, label }) => ({ label, sub: 'Tab', route: { tab: id, id: '' } }));
  if (!query) return found;
  const people = players.slice(0, playersShown).map(({ id, username, country, email, pendingEmail }) => ({
    label: username,
    sub: email ?? pendingEmail ?? id,
    country,
    route: { tab: 'players', id },
  }));
  return [...people, ...found];
}
