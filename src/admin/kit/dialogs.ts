import { coverPage } from '#elements/coverPage';
import { deafAtFirst } from '#elements/deafAtFirst';
import { makeElement } from '#elements/makeElement';
import { longest } from '#wire/admin/formLimits';
import { actionButton } from './blocks';

interface Question {
  readonly title: string;
  readonly body: string;
  readonly ok: string;
  readonly danger?: boolean;
}

interface ReasonQuestion extends Question {
  readonly reasonRequired?: boolean;
  readonly confirmText?: string; // has to be typed
  readonly extra?: HTMLElement;
  readonly reasonLabel?: string;
  readonly mostCharacters?: number;
}

interface Reason {
  readonly ok: boolean;
  readonly reason: string;
}

/** Puts a dialog over the page; what it gives back takes it away. Escape closes the top one, wherever the focus is. */
export function openDialog(dialog: HTMLElement, first: HTMLElement, onEscape: () => void): () => void {
  const wash = makeElement('div', { class: 'adm-wash' }, dialog);
  document.body.append(wash);
  const free = coverPage(wash, first);
  const onKey = (event: KeyboardEvent): void => {
    if (event.key === 'Escape' && !wash.inert) onEscape();
  };
  addEventListener('keydown', onKey, true);
  return () => {
    removeEventListener('keydown', onKey, true);
    wash.remove();
    free();
  };
}

export const dialogAttributes = (testid: string, title: string) => ({
  class: 'adm-dialog',
  testid,
  role: 'dialog',
  'aria-modal': 'true',
  'aria-label': title,
});

export function confirmDialog({ title, body, ok, danger = false }: Question): Promise<boolean> {
  return new Promise((resolve) => {
    const end = (answer: boolean): void => {
      close();
      resolve(answer);
    };
    const cancel = actionButton('Cancel', 'confirm-cancel', () => end(false));
    const dialog = makeElement(
      'div',
      dialogAttributes('confirm', title),
      makeElement('h2', {}, title),
      makeElement('p', {}, body),
      makeElement(
        'div',
        { class: 'adm-row adm-end' },
        cancel,
        deafAtFirst(actionButton(ok, 'confirm-ok', () => end(true), danger ? 'danger' : 'primary')),
      ),
    );
    const close = openDialog(dialog, cancel, () => end(false));
  });
}

/** Asks why, and on grave matters for a word that nobody types by accident. */
export function reasonDialog(question: ReasonQuestion): Promise<Reason> {
  const { title, body, ok, danger, reasonRequired = false, confirmText, extra, reasonLabel } = question;
  const { mostCharacters = longest.reason } = question;
  const reason = makeElement('textarea', {
    rows: 2,
    maxlength: mostCharacters,
    placeholder: reasonRequired ? 'Required' : 'Optional',
    testid: 'reason-text',
  });
  const typed = makeElement('input', {
    placeholder: confirmText ?? '',
    autocomplete: 'off',
    autocapitalize: 'off',
    spellcheck: 'false',
    testid: 'reason-typed',
  });
  const confirmation = confirmText !== undefined && [
    makeElement('span', {}, 'Type ', makeElement('b', { class: 'adm-mono' }, confirmText), ' to confirm'),
    typed,
  ];
  const submit = makeElement(
    'button',
    { type: 'submit', class: danger ? 'adm-btn adm-btn-danger' : 'adm-btn primary', testid: 'reason-ok' },
    ok,
  );
  const isComplete = (): boolean =>
    (!reasonRequired || reason.value.trim() !== '') &&
    (confirmText === undefined || typed.value.trim() === confirmText);
  const check = (): void => {
    submit.disabled = !isComplete();
  };

  return new Promise((resolve) => {
    const end = (isConfirmed: boolean): void => {
      close();
      resolve({ ok: isConfirmed, reason: reason.value.trim() });
    };
    const form = makeElement(
      'form',
      dialogAttributes('reason-dialog', title),
      makeElement('h2', {}, title),
      makeElement('p', {}, body),
      extra,
      makeElement(
        'label',
        { class: 'adm-stack' },
        makeElement('span', {}, reasonLabel ?? 'Reason (kept in the audit log)'),
        reason,
      ),
      confirmation && makeElement('label', { class: 'adm-stack' }, ...confirmation),
      makeElement(
        'div',
        { class: 'adm-row adm-end' },
        actionButton('Cancel', 'reason-cancel', () => end(false)),
        deafAtFirst(submit),
      ),
    );
    form.addEventListener('input', check);
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      if (isComplete()) end(true);
    });
    check();
    const first = confirmText !== undefined && !reasonRequired ? typed : reason;
    const close = openDialog(form, first, () => end(false));
  });
}
