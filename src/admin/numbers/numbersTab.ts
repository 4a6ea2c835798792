import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import { Latest } from '#admin/kit/Latest';
import { buildSettings } from '#buildSettings';
import { makeElement } from '#elements/makeElement';
import type { AdminMetrics } from '#wire/admin/figures';
import { numbersView } from './numbersView';

const windows = [7, 30, 90];

// Kept for the life of the page: nothing in it is about a person.
let days = 30;
let metrics: AdminMetrics | null = null;
let isLoading = false;
const loads = new Latest();

export const numbersTab: AdminTab = {
  id: 'numbers',
  label: 'Numbers',
  group: 'Overview',
  role: 'admin',
  async load(ctx) {
    const isLatest = loads.ask();
    isLoading = true;
    ctx.repaint();
    try {
      const answer = await ctx.api.metrics(days);
      if (isLatest()) metrics = answer;
    } finally {
      if (isLatest()) isLoading = false;
      ctx.repaint();
    }
  },
  render: (ctx) => [bar(ctx), ...(metrics ? numbersView(metrics) : [])],
  note: () => 'UTC days',
};

function bar(ctx: AdminContext): HTMLElement {
  const options = windows.map((value) => makeElement('option', { value }, `Last ${value} days`));
  const select = makeElement('select', { testid: 'admin-days', 'aria-label': 'Window' }, ...options);
  select.value = String(days);
  select.addEventListener('change', () => {
    days = Number(select.value);
    ctx.refresh();
  });
  return makeElement(
    'div',
    { class: 'adm-row' },
    select,
    dashboardLink(buildSettings.analyticsDashboard),
    isLoading && makeElement('span', { class: 'adm-dim' }, 'Loading…'),
  );
}

function dashboardLink(address: string): HTMLElement | null {
  if (!isSafeDashboard(address)) return null;
  return makeElement(
    'a',
    { href: address, target: '_blank', rel: 'noopener noreferrer' },
    'Funnels, retention and paths are in the analytics service ↗',
  );
}

export const isSafeDashboard = (address: string): boolean => /^https:\/\/[^\s"<>]+$/.test(address);
