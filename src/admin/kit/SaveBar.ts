import { makeElement } from '#elements/makeElement';
import { longest } from '#wire/admin/formLimits';
import { actionButton } from './blocks';

interface Actions {
  discard(): void;
  save(): void;
}

/** Below a long form: what is wrong with it, a note for the new version, and the way to keep or drop what was changed. */
export class SaveBar {
  readonly el: HTMLElement;
  private readonly problems: HTMLElement;
  private readonly field: HTMLInputElement;
  private readonly button: HTMLButtonElement;

  constructor(testid: string, { discard, save }: Actions) {
    this.problems = makeElement('ul', { class: 'adm-error', role: 'alert', testid: `${testid}-problems` });
    this.field = makeElement('input', {
      maxlength: longest.versionNote,
      placeholder: 'Note for this version (optional)',
      'aria-label': 'Version note',
      testid: `${testid}-note`,
    });
    this.button = actionButton('Save', `${testid}-save`, save, 'primary');
    this.el = makeElement(
      'div',
      { class: 'adm-save', testid: `${testid}-savebar` },
      this.problems,
      this.field,
      actionButton('Discard edits', `${testid}-discard`, discard),
      this.button,
    );
  }

  get note(): string {
    return this.field.value.trim();
  }

  set note(text: string) {
    this.field.value = text;
  }

  show(problems: readonly string[], isDirty: boolean, isSaving: boolean): void {
    this.problems.replaceChildren(...problems.map((problem) => makeElement('li', {}, problem)));
    this.button.disabled = isSaving || !isDirty || problems.length > 0;
    this.button.textContent = isSaving ? 'Saving…' : isDirty ? 'Save' : 'Saved';
  }
}
