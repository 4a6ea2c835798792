/** All accounts: a form that narrows them, a table, a page at a time. What is asked for outlives a visit elsewhere. */

import type { AdminContext } from '#admin/kit/AdminContext';
import {
  countryFlagIcon,
  dataTable,
  downloadFile,
  inlineField,
  smallButton,
  statusBadge,
} from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import { type FilterValues, filterBar } from '#admin/kit/filterBar';
import { playerLink } from '#admin/kit/playerLink';
import { roleMark } from '#admin/kit/roleMark';
import { tellFailure } from '#admin/kit/tellFailure';
import { formatDate } from '#admin/kit/times';
import { adminToast } from '#admin/kit/toasts';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { type PlayerRow, type PlayerSort, type PlayersPage, playerSorts } from '#wire/admin/players';
import { playerFilterFields, playersFilterQuery } from './playerFilters';
import { removeView, savedViews, saveView } from './savedViews';

const sortLabels: Readonly<Record<PlayerSort, string>> = {
  newest: 'Newest',
  active: 'Last played',
  rating: 'Rating',
  level: 'Level',
  bolts: 'Bolts',
  username: 'Username',
};

export class PlayersDirectory {
  private values: FilterValues = {};
  private sort: PlayerSort = 'newest';
  private page = 1;
  private view = ''; // the saved one that was chosen
  private answer: PlayersPage | null = null;
  private loads = 0; // under way
  private exporting = false;

  async load(ctx: AdminContext): Promise<void> {
    const asked = this.request;
    this.loads += 1;
    try {
      const answer = await ctx.api.players(playersFilterQuery(this.values), this.sort, this.page);
      if (asked !== this.request) return; // something else is wanted by now
      this.answer = answer;
      this.page = answer.page;
    } finally {
      this.loads -= 1;
    }
  }

  render(ctx: AdminContext): HTMLElement[] {
    const { answer } = this;
    const toolbar = makeElement('div', { class: 'adm-stack' }, this.filters(ctx), this.tools(ctx));
    if (!answer) {
      return ctx.error ? [toolbar] : [toolbar, makeElement('p', { class: 'adm-dim' }, 'Loading…')];
    }
    const list =
      answer.players.length > 0
        ? playersTable(answer.players, ctx)
        : makeElement('p', { class: 'adm-dim', testid: 'admin-players-empty' }, emptyText(this.values));
    return [toolbar, list, this.pager(ctx, answer)];
  }

  private get request(): string {
    return JSON.stringify([this.values, this.sort, this.page]);
  }

  private ask(ctx: AdminContext, values: FilterValues, sort = this.sort, view = ''): void {
    this.values = values;
    this.sort = sort;
    this.view = view;
    this.page = 1;
    ctx.refresh();
  }

  private filters(ctx: AdminContext): HTMLElement {
    const options = playerSorts.map((id) => makeElement('option', { value: id }, sortLabels[id]));
    const sort = makeElement('select', { testid: 'admin-players-sort', 'aria-label': 'Sort' }, ...options);
    sort.value = this.sort;
    sort.addEventListener('change', () => {
      const chosen = playerSorts.find((id) => id === sort.value);
      this.ask(ctx, this.values, chosen);
    });
    return filterBar({
      testid: 'admin-players-filters',
      fields: playerFilterFields,
      values: this.values,
      onChange: (values) => this.ask(ctx, values),
      extra: [inlineField('Sort', sort)],
    });
  }

  private tools(ctx: AdminContext): HTMLElement {
    const views = savedViews();
    const none = views.length > 0 ? 'Saved views…' : 'No saved views';
    const select = makeElement(
      'select',
      { testid: 'admin-players-views', 'aria-label': 'Saved views' },
      makeElement('option', { value: '' }, none),
      ...views.map(({ name }) => makeElement('option', { value: name }, name)),
    );
    select.value = this.view;
    select.addEventListener('change', () => {
      const view = views.find(({ name }) => name === select.value);
      if (view) this.ask(ctx, { ...view.values }, view.sort, view.name);
      else this.view = '';
    });
    return makeElement(
      'div',
      { class: 'adm-row' },
      select,
      smallButton('Save view', 'admin-players-view-save', () => void this.save(ctx)),
      views.length > 0 && smallButton('Delete view', 'admin-players-view-delete', () => this.forget(ctx)),
      this.exportButton(ctx),
    );
  }

  private async save(ctx: AdminContext): Promise<void> {
    const { ok, reason: name } = await reasonDialog({
      title: 'Save this view',
      body: 'The filters and sort, kept in this browser.',
      ok: 'Save',
      reasonLabel: 'Name',
      reasonRequired: true,
    });
    if (!ok) return;
    const values = Object.entries(this.values).flatMap(([key, value]) => (value ? [[key, value]] : []));
    const view = saveView({ name, values: Object.fromEntries(values), sort: this.sort });
    this.view = view.name;
    adminToast(`View “${view.name}” saved.`);
    ctx.repaint();
  }

  private forget(ctx: AdminContext): void {
    if (!this.view) {
      adminToast('Pick a saved view first.', 'info');
      return;
    }
    removeView(this.view);
    this.view = '';
    ctx.repaint();
  }

  private exportButton(ctx: AdminContext): HTMLElement {
    const label = this.exporting ? 'Exporting…' : 'Export CSV';
    const button = smallButton(label, 'admin-players-csv', () => void this.export(ctx));
    button.disabled = this.exporting;
    return button;
  }

  private async export(ctx: AdminContext): Promise<void> {
    this.exporting = true;
    ctx.repaint();
    try {
      const text = await ctx.api.playersCsv(playersFilterQuery(this.values), this.sort);
      downloadFile(`players-${new Date().toISOString().slice(0, 10)}.csv`, text, 'text/csv');
      adminToast('CSV downloaded (at most 5 000 rows).');
    } catch (error) {
      tellFailure(ctx, error);
    }
    this.exporting = false;
    ctx.repaint();
  }

  private pager(ctx: AdminContext, answer: PlayersPage): HTMLElement {
    const { page } = this;
    const isBusy = this.loads > 0;
    const turn = (to: number) => () => {
      this.page = to;
      ctx.refresh();
    };
    const previous = smallButton('‹ Prev', 'admin-players-prev', turn(Math.max(1, page - 1)));
    previous.disabled = isBusy || page <= 1;
    const next = smallButton('Next ›', 'admin-players-next', turn(page + 1));
    next.disabled = isBusy || page >= Math.ceil(answer.total / answer.pageSize);
    const count = makeElement('span', { class: 'adm-dim', testid: 'admin-players-count' }, countText(answer));
    return makeElement('div', { class: 'adm-pager' }, previous, count, next);
  }
}

function emptyText({ q, ...others }: FilterValues): string {
  if (q) return `No player matches “${q}”.`;
  return Object.values(others).some(Boolean) ? 'No player matches these filters.' : 'No players yet.';
}

export function countText({ players, page, pageSize, total }: PlayersPage): string {
  if (total === 0) return 'No players';
  const before = (page - 1) * pageSize;
  return `${before + 1}–${before + players.length} of ${total}`;
}

function playersTable(players: readonly PlayerRow[], { go }: AdminContext): HTMLElement {
  const numeric = true;
  return dataTable(
    'admin-players',
    [
      'Player',
      'Country',
      { title: 'Rating', numeric },
      { title: 'Level', numeric },
      'Created',
      'Last played',
      'Email',
    ],
    players.map((player) => ({
      id: player.id,
      testid: 'admin-players-row',
      className: 'adm-row-link',
      onClick: () => go({ tab: 'players', id: player.id }),
      cells: [
        nameCell(player),
        makeElement('span', { class: 'adm-together' }, countryFlagIcon(player.country), ` ${player.country}`),
        player.rating,
        player.level,
        formatDate(player.createdAt),
        player.lastPlayedAt === null
          ? makeElement('span', { class: 'adm-dim' }, 'never')
          : formatDate(player.lastPlayedAt),
        emailCell(player),
      ],
    })),
  );
}

function nameCell(player: PlayerRow): HTMLElement {
  const link = playerLink(player.id, makeElement('b', {}, player.username));
  const deleted = player.deletedAt !== null && statusBadge('deleted', 'bad');
  return makeElement('span', { class: 'adm-together' }, link, ' ', roleMark(player), ' ', deleted);
}

function emailCell({ email, pendingEmail, google }: PlayerRow): HTMLElement {
  const label = 'Google sign-in';
  const mark = google && makeElement('span', { class: 'adm-google', title: label, 'aria-label': label }, 'G');
  if (email)
    return makeElement('span', {}, makeElement('span', { title: 'Confirmed' }, `✓ ${email}`), ' ', mark);
  if (!pendingEmail) return makeElement('span', { class: 'adm-dim' }, 'none', ' ', mark);
  const pending = { class: 'adm-pending', title: 'Waiting for its link' };
  const waiting = makeElement('span', pending, makeIcon('hourglassHigh'), ` ${pendingEmail}`);
  return makeElement('span', {}, waiting, ' ', mark);
}
