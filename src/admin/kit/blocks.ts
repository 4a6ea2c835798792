/** What every tab is built from. */

import { countryName, flagElement } from '#elements/countryFlags';
import type { IconName } from '#elements/iconShapes';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { fromLocalDateTime, toLocalDateTime } from './times';
import { adminToast } from './toasts';

const copiedMs = 1200;

export type BadgeLevel = 'ok' | 'warn' | 'bad' | 'dim';

export function statTile(label: string, value: Child, subLine: Child = '', testId = ''): HTMLDivElement {
  return makeElement(
    'div',
    { class: 'adm-tile', ...(testId && { testid: testId }) },
    makeElement('span', { class: 'adm-tile-label' }, label),
    makeElement('strong', { class: 'adm-tile-value' }, value),
    subLine !== '' && makeElement('span', { class: 'adm-tile-sub' }, subLine),
  );
}

export function adminSection(title: string, ...children: readonly Child[]): HTMLElement {
  return makeElement('section', { class: 'adm-section' }, makeElement('h2', {}, title), ...children);
}

/** What stands side by side as far as there is room. */
export const tiles = (...children: readonly Child[]): HTMLElement =>
  makeElement('div', { class: 'adm-tiles' }, ...children);

export const explained = (text: string): HTMLElement => makeElement('p', { class: 'adm-dim' }, text);

export function statusBadge(text: string, level: BadgeLevel = 'dim'): HTMLSpanElement {
  return makeElement('span', { class: `adm-badge adm-badge-${level}` }, text);
}

/** An icon that stands for a word beside a name. */
export function iconMark(icon: IconName, meaning: string): HTMLSpanElement {
  return makeElement(
    'span',
    { class: 'adm-mark', title: meaning, role: 'img', 'aria-label': meaning },
    makeIcon(icon),
  );
}

export function keyValueRow(label: string, value: Child, testId = ''): HTMLDivElement {
  return makeElement(
    'div',
    { class: 'adm-kv', ...(testId && { testid: testId }) },
    makeElement('span', { class: 'adm-dim' }, label),
    makeElement('span', {}, value),
  );
}

export function actionButton(
  label: string,
  testId: string,
  onClick: () => void,
  style?: 'primary' | 'danger',
): HTMLButtonElement {
  const look = style === 'danger' ? ' adm-btn-danger' : style ? ` ${style}` : '';
  return makeButton(label, () => onClick(), `adm-btn${look}`, testId);
}

export function smallButton(label: string, testId: string, onClick: () => void): HTMLButtonElement {
  return makeButton(label, () => onClick(), 'adm-btn adm-btn-small', testId);
}

export function inlineField(label: string, control: HTMLElement): HTMLLabelElement {
  return makeElement('label', { class: 'adm-field' }, makeElement('span', {}, label), control);
}

export function checkbox(
  label: string,
  testid: string,
  checked: boolean,
  onChange: (checked: boolean) => void,
): HTMLLabelElement {
  const box = makeElement('input', { type: 'checkbox', testid });
  box.checked = checked;
  box.addEventListener('change', () => onChange(box.checked));
  return makeElement('label', { class: 'adm-check' }, box, label);
}

interface Switch {
  readonly on: boolean;
  readonly label: string;
  readonly testid: string;
  readonly disabled?: boolean;
  readonly onClick: () => void; // changes the state and repaints
}

export function switchControl({ on, label, testid, disabled = false, onClick }: Switch): HTMLButtonElement {
  const knob = makeElement('span', { class: 'adm-knob' });
  const button = makeButton(knob, onClick, on ? 'adm-switch on' : 'adm-switch', testid);
  button.setAttribute('role', 'switch');
  button.setAttribute('aria-checked', String(on));
  button.setAttribute('aria-label', label);
  button.disabled = disabled;
  return button;
}

export function copyButton(text: string, label = 'Copy'): HTMLButtonElement {
  const copy = async (): Promise<void> => {
    if (!navigator.clipboard) return;
    try {
      await navigator.clipboard.writeText(text);
    } catch {
      adminToast('Could not copy.', 'bad');
      return;
    }
    button.textContent = 'Copied';
    setTimeout(() => {
      button.textContent = label;
    }, copiedMs);
  };
  const button = makeButton(
    label,
    (event) => {
      event.stopPropagation(); // the row behind it opens something
      void copy();
    },
    'adm-btn adm-btn-small',
  );
  button.title = `Copy ${text}`;
  return button;
}

interface Pager {
  readonly testid: string;
  readonly hasMore: boolean;
  readonly loading: boolean;
  readonly count?: string;
  readonly onMore: () => void;
}

export function loadMoreButton({ testid, hasMore, loading, count = '', onMore }: Pager): HTMLDivElement {
  const more = hasMore && smallButton(loading ? 'Loading…' : 'Load more', `${testid}-more`, onMore);
  if (more) more.disabled = loading;
  const shown = count && makeElement('span', { class: 'adm-dim' }, count);
  return makeElement('div', { class: 'adm-pager' }, shown, more);
}

/** An anonymized account has no country. */
export function countryFlagIcon(country: string): SVGSVGElement | '' {
  if (country === '') return '';
  const flag = flagElement(country, 'adm-flag', true);
  flag.setAttribute('aria-label', countryName(country));
  return flag;
}

export function dateTimeField(
  time: number | null,
  onChange: (time: number | null) => void,
  testId: string,
  label: string,
): HTMLLabelElement {
  const input = makeElement('input', { type: 'datetime-local', testid: testId, 'aria-label': label });
  input.value = toLocalDateTime(time);
  input.addEventListener('change', () => onChange(fromLocalDateTime(input.value)));
  return inlineField(label, input);
}

export function downloadFile(name: string, text: string, type: string): void {
  const url = URL.createObjectURL(new Blob([text], { type }));
  const link = makeElement('a', { href: url, download: name });
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(url), 1000);
}

interface Column {
  readonly title: string;
  readonly numeric?: boolean;
  readonly inOneLine?: boolean;
}

/** Columns of what is hard to read in pieces, such as times. The table scrolls instead. */
export const inOneLine = (...titles: readonly string[]): Column[] =>
  titles.map((title) => ({ title, inOneLine: true }));

/** A sentence in a cell. Beside columns in one line it would else get a line for each word. */
export const sentence = (text: string | null | undefined): HTMLElement | null =>
  text ? makeElement('span', { class: 'adm-sentence' }, text) : null;

export interface Row {
  readonly id: string; // tells rows apart over repaints
  readonly cells: readonly Child[];
  readonly testid?: string;
  readonly className?: string;
  readonly onClick?: () => void;
  readonly detail?: HTMLElement; // right below the row, over all columns
}

/**
 * A table that scrolls by itself where the window is too narrow for it. A last column without a title holds buttons, and
 * stays in view: else operators would take the button below the table, which does it to all.
 */
export function dataTable(
  testId: string,
  columns: readonly (string | Column)[],
  rows: readonly Row[],
): HTMLDivElement {
  const shapes = columns.map((column) => (typeof column === 'string' ? { title: column } : column));
  const cellClass = (index: number) => {
    const { title, numeric, inOneLine } = shapes[index] ?? {};
    const ofButtons = title === '' && index === shapes.length - 1;
    const classes = [numeric && 'adm-num', (inOneLine || ofButtons) && 'adm-line', ofButtons && 'adm-pinned'];
    return { class: classes.filter(Boolean).join(' ') };
  };
  const head = shapes.map(({ title }, index) => makeElement('th', cellClass(index), title));
  const body = rows.flatMap(({ id, cells, testid, className = '', onClick, detail }) => {
    const row = makeElement(
      'tr',
      { 'data-row': id, class: onClick ? `${className} adm-open` : className, ...(testid && { testid }) },
      ...cells.map((cell, index) => makeElement('td', cellClass(index), cell)),
    );
    if (onClick) openOn(row, onClick);
    if (!detail) return [row];
    const below = makeElement('td', { colspan: columns.length }, detail);
    return [row, makeElement('tr', { 'data-row': id, class: 'adm-detail' }, below)];
  });
  return makeElement(
    'div',
    { class: 'adm-table', testid: testId },
    makeElement(
      'table',
      {},
      makeElement('thead', {}, makeElement('tr', {}, ...head)),
      makeElement('tbody', {}, ...body),
    ),
  );
}

/** By a click anywhere in the row, and by the keyboard. */
function openOn(row: HTMLTableRowElement, open: () => void): void {
  row.tabIndex = 0;
  row.addEventListener('click', () => {
    if (getSelection()?.isCollapsed !== false) open(); // else the operator copies something
  });
  row.addEventListener('keydown', ({ key, target }) => {
    if (key === 'Enter' && target === row) open();
  });
}
