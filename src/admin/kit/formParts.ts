import { type Attributes, type Child, makeElement } from '#elements/makeElement';

/** What is typed and not yet sent. It outlives the repaints of its card. */
export interface Draft {
  text: string;
}

/** For when it was sent. */
export const emptying =
  (...drafts: readonly Draft[]) =>
  (): void => {
    for (const draft of drafts) draft.text = '';
  };

const plainText = { autocomplete: 'off', autocapitalize: 'off', spellcheck: 'false' } as const;

export function draftInput(attributes: Attributes, draft: Draft): HTMLInputElement {
  return keeping(makeElement('input', { ...plainText, ...attributes }), draft);
}

export function draftArea(attributes: Attributes, draft: Draft): HTMLTextAreaElement {
  return keeping(makeElement('textarea', attributes), draft);
}

function keeping<Field extends HTMLInputElement | HTMLTextAreaElement>(field: Field, draft: Draft): Field {
  field.value = draft.text;
  field.addEventListener('input', () => {
    draft.text = field.value;
  });
  return field;
}

type Options = readonly (readonly [value: string, label: string])[];

export function draftSelect(attributes: Attributes, options: Options, draft: Draft): HTMLSelectElement {
  const choices = options.map(([value, label]) => makeElement('option', { value }, label));
  const select = makeElement('select', attributes, ...choices);
  select.value = draft.text;
  select.addEventListener('change', () => {
    draft.text = select.value;
  });
  return select;
}

export function sendingForm(onSend: () => void, ...children: readonly Child[]): HTMLFormElement {
  const form = makeElement('form', { class: 'adm-stack' }, ...children);
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    onSend();
  });
  return form;
}

export function sendButton(label: string, testId: string, style = ''): HTMLButtonElement {
  return makeElement('button', { type: 'submit', class: `adm-btn ${style}`, testid: testId }, label);
}

/** A part of a card under a heading of its own. */
export function block(testId: string, title: string, ...children: readonly Child[]): HTMLElement {
  return makeElement(
    'div',
    { class: 'adm-block', ...(testId && { testid: testId }) },
    makeElement('h4', {}, title),
    ...children,
  );
}

/** What a switch or a button does, beside it. */
export function setting(title: string, text: string, control: Child): HTMLElement {
  return makeElement(
    'div',
    { class: 'adm-setting' },
    makeElement('div', {}, makeElement('b', {}, title), makeElement('p', { class: 'adm-dim' }, text)),
    control,
  );
}
