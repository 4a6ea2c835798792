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
