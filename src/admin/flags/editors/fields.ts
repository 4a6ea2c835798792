import { makeElement } from '#elements/makeElement';

/** A label over its control. */
export const labelled = (label: string, ...controls: readonly HTMLElement[]): HTMLLabelElement =>
  makeElement('label', { class: 'adm-stack flg-field' }, makeElement('span', {}, label), ...controls);

export function selectOf(
  options: readonly (readonly [value: string, label: string])[],
  value: string,
  label: string,
  testid: string,
  onChange: (value: string) => void = () => {},
): HTMLSelectElement {
  const choices = options.map(([name, text]) => makeElement('option', { value: name }, text));
  const select = makeElement('select', { 'aria-label': label, testid }, ...choices);
  select.value = value;
  select.addEventListener('change', () => onChange(select.value));
  return select;
}

interface TextField {
  readonly testid: string;
  readonly label: string;
  readonly placeholder?: string;
  readonly longest?: number;
  readonly className?: string;
}

/** For text that no keyboard should correct. */
export function textInput(
  { testid, label, placeholder = '', longest, className = '' }: TextField,
  value = '',
  onInput: (value: string) => void = () => {},
): HTMLInputElement {
  const input = makeElement('input', {
    testid,
    'aria-label': label,
    placeholder,
    class: className,
    autocapitalize: 'off',
    spellcheck: 'false',
    ...(longest !== undefined && { maxlength: longest }),
  });
  input.value = value;
  input.addEventListener('input', () => onInput(input.value));
  return input;
}

interface NumberField {
  readonly testid: string;
  readonly label: string;
  readonly min?: number;
  readonly max?: number;
  readonly step?: number | 'any';
  readonly placeholder?: string;
}

/** `onInput` is handed the text: blank for what is no number. */
export function numberInput(
  { testid, label, ...attributes }: NumberField,
  value: number | '',
  onInput: (text: string) => void = () => {},
): HTMLInputElement {
  const input = makeElement('input', { type: 'number', testid, 'aria-label': label, ...attributes });
  input.value = String(value);
  input.addEventListener('input', () => onInput(input.value));
  return input;
}
