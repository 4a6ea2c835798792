import { makeElement } from '#elements/makeElement';

/** A label over its control. */
export const field = (label: string, control: HTMLElement, hint = ''): HTMLLabelElement =>
  makeElement(
    'label',
    { class: 'ops-field' },
    makeElement('span', {}, label),
    control,
    hint && makeElement('span', { class: 'adm-dim' }, hint),
  );

export const explained = (text: string): HTMLParagraphElement => makeElement('p', { class: 'adm-dim' }, text);

export function checkbox(
  label: string,
  testid: string,
  checked: boolean,
  onChange: (checked: boolean) => void,
): HTMLLabelElement {
  const box = makeElement('input', { type: 'checkbox', testid });
  box.checked = checked;
  box.addEventListener('change', () => onChange(box.checked));
  return makeElement('label', { class: 'ops-check' }, box, label);
}
