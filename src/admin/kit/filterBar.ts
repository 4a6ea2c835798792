import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { inlineField } from './blocks';

export interface FilterField {
  readonly key: string;
  readonly label: string;
  readonly type: 'select' | 'check' | 'search' | 'text' | 'number' | 'date';
  readonly options?: readonly { readonly value: string; readonly label: string }[];
  readonly placeholder?: string;
  readonly testid?: string;
  readonly advanced?: boolean; // under "More filters"
}

/** For a select that may stand open. */
export const anyOr = (...options: readonly (readonly [value: string, label: string])[]) => [
  { value: '', label: 'Any' },
  ...options.map(([value, label]) => ({ value, label })),
];

/** By field key. An empty text: the filter is off; "1": ticked. */
export type FilterValues = Readonly<Partial<Record<string, string>>>;

interface FilterBar {
  readonly testid: string;
  readonly fields: readonly FilterField[];
  readonly values: FilterValues;
  readonly onChange: (values: Record<string, string>) => void;
  readonly extra?: readonly HTMLElement[];
}

const roomyPx = 720;

export function filterBar({ testid, fields, values, onChange, extra = [] }: FilterBar): HTMLElement {
  const controls = fields.map((field) => ({ field, control: controlOf(field, testid, values[field.key]) }));
  const read = (): Record<string, string> =>
    Object.fromEntries(controls.map(({ field: { key }, control }) => [key, textOf(control)]));
  const shown = (advanced: boolean) =>
    controls
      .filter(({ field }) => (field.advanced ?? false) === advanced)
      .map(({ field, control }) => (field.type === 'search' ? control : inlineField(field.label, control)));

  const apply = makeElement(
    'button',
    { type: 'submit', class: 'adm-btn', testid: `${testid}-apply` },
    'Apply',
  );
  const form = makeElement(
    'form',
    { role: 'search', testid },
    makeElement('div', { class: 'adm-row' }, ...shown(false), apply, ...extra),
  );
  const advanced = shown(true);
  if (advanced.length > 0) form.append(moreFilters(testid, advanced, countSet(fields, values)));
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    onChange(read());
  });
  for (const { field, control } of controls) {
    if (field.type === 'select' || field.type === 'check') {
      control.addEventListener('change', () => onChange(read()));
    }
  }

  const chips = fields
    .filter(({ key, type }) => type !== 'search' && values[key])
    .map((field) => {
      const off = (): void => onChange({ ...texts(values), [field.key]: '' });
      const chip = makeButton(
        `${chipText(field, values[field.key] ?? '')} ×`,
        off,
        'adm-chip',
        `${testid}-chip`,
      );
      chip.title = 'Remove this filter';
      return chip;
    });
  return makeElement(
    'div',
    { class: 'adm-filters' },
    form,
    chips.length > 0 && makeElement('div', { class: 'adm-row' }, ...chips),
  );
}

type Control = HTMLInputElement | HTMLSelectElement;

function controlOf(
  { key, label, type, options, placeholder, testid }: FilterField,
  bar: string,
  value = '',
): Control {
  const attributes = { testid: testid ?? `${bar}-${key}`, 'aria-label': label };
  if (type === 'select') {
    const select = makeElement(
      'select',
      attributes,
      ...(options ?? []).map((option) => makeElement('option', { value: option.value }, option.label)),
    );
    select.value = value;
    return select;
  }
  const input = makeElement('input', {
    ...attributes,
    type: type === 'check' ? 'checkbox' : type,
    ...(placeholder && { placeholder }),
    autocapitalize: 'off',
    spellcheck: 'false',
    'data-keep': value, // what is typed beyond it outlives a repaint
  });
  if (type === 'check') input.checked = value === '1';
  else input.value = value;
  return input;
}

function textOf(control: Control): string {
  if (control instanceof HTMLInputElement && control.type === 'checkbox') return control.checked ? '1' : '';
  return control.value.trim();
}

function moreFilters(testid: string, fields: readonly HTMLElement[], count: number): HTMLDetailsElement {
  const more = makeElement(
    'details',
    { testid: `${testid}-more` },
    makeElement('summary', {}, count > 0 ? `More filters (${count})` : 'More filters'),
    makeElement('div', { class: 'adm-row' }, ...fields),
  );
  more.open = count > 0 || innerWidth > roomyPx;
  return more;
}

const countSet = (fields: readonly FilterField[], values: FilterValues): number =>
  fields.filter(({ key, advanced }) => advanced && values[key]).length;

const texts = (values: FilterValues): Record<string, string> =>
  Object.fromEntries(Object.entries(values).map(([key, value]) => [key, value ?? '']));

export function chipText({ label, type, options }: FilterField, value: string): string {
  if (type === 'check') return label;
  const option = type === 'select' ? options?.find((each) => each.value === value)?.label : undefined;
  return `${label}: ${option ?? value}`;
}
