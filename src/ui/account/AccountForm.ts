/**
 * A form that outlives its elements.
 *
 * News of the server draws a screen anew, in the middle of a word or of a request. So a form is kept for as long as
 * the player stays, and builds its elements as often as the screen is drawn: new fields take over what stands in the
 * old ones, and a problem or a request under way is shown again.
 *
 * Of several requests the last one counts. One that isn't answered within `patienceMs` may be sent again; its answer
 * is welcome all the same.
 */

import { takeFocus } from '#elements/coverPage';
import type { IconName } from '#elements/iconShapes';
import { type Child, makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { ApiError } from '#net/ApiError';
import type { FormField } from './formFields';
import { messageOf } from './messageOf';
import { whileStanding } from './whileStanding';

const patienceMs = 15_000;
const unanswered = 'The server has not answered yet. Wait a moment, or try again.';

interface Problem {
  readonly text: string;
  readonly at: string | null; // test id of the field or block that it is about
}

/** Where a problem is shown: in a field's row, or in a block above the form. */
interface Place {
  readonly row: HTMLElement;
  readonly errorId: string | null; // test id of the line while it stands here; null: the form's own
  readonly codes: readonly string[]; // refusals of the server that are about this field
}

interface SubmitOptions {
  readonly waiting?: string; // label while the answer is awaited
  readonly className?: string;
  readonly icon?: IconName;
}

interface FormPlan {
  readonly className?: string;
  readonly errorId: string;
  readonly submit: () => void;
}

export class AccountForm {
  readonly needed = new Set<string>(); // test ids of the fields that the server came to ask for
  private readonly inputs = new Map<string, HTMLInputElement>();
  private readonly places = new Map<string, Place>();
  private element = makeElement('form');
  private errorId = '';
  private line = makeElement('p');
  private button: HTMLButtonElement | null = null;
  private readonly buttonText = makeElement('span');
  private labels = { idle: '', waiting: '' };
  private problem: Problem | null = null;
  private waiting = false;
  private attempts = 0;

  /** Whether the player is still there, on whatever elements. */
  get isShown(): boolean {
    return this.element.isConnected;
  }

  /** What stands in a field. */
  text(testId: string): string {
    return this.inputs.get(testId)?.value ?? '';
  }

  clear(testId: string): void {
    const input = this.inputs.get(testId);
    if (input) input.value = '';
  }

  /** A labelled field. `initial` counts the first time only. */
  field(field: FormField, initial = ''): HTMLElement {
    const { testId, label, hint, errorId = null, codes = [], attributes } = field;
    const input = makeElement('input', { class: 'text-input', id: testId, testid: testId, ...attributes });
    input.value = this.inputs.get(testId)?.value ?? initial;
    this.inputs.set(testId, input);
    const row = makeElement(
      'div',
      { class: 'field' },
      makeElement('label', { for: testId }, label),
      input,
      hint?.(input),
    );
    this.places.set(testId, { row, errorId, codes });
    input.addEventListener('input', () => {
      if (this.problem?.at === testId) this.tell(null);
    });
    return row;
  }

  /** Lets a block outside the form, such as another way to sign in, show its own problems. */
  addPlace(name: string, row: HTMLElement, errorId: string): void {
    this.places.set(name, { row, errorId, codes: [] });
  }

  submitButton(
    testId: string,
    label: string,
    { waiting = label, className = 'btn btn-primary', icon }: SubmitOptions = {},
  ): HTMLButtonElement {
    this.labels = { idle: label, waiting };
    this.button = makeElement(
      'button',
      { class: className, type: 'submit', testid: testId },
      icon && makeIcon(icon, 'ic ic-sm'),
      this.buttonText,
    );
    return this.button;
  }

  /** The last child holds the buttons; a problem with no place of its own stands above them. */
  draw(
    { className = 'auth-body', errorId, submit }: FormPlan,
    ...children: readonly Child[]
  ): HTMLFormElement {
    const element = makeElement('form', { class: className, novalidate: '' }, ...children);
    element.addEventListener('submit', (event) => {
      event.preventDefault();
      if (!this.waiting && this.button?.isConnected) submit();
    });
    chainEnterKey(element);
    this.element = element;
    this.errorId = errorId;
    this.line = makeElement('p', { class: 'error-text', role: 'alert' });
    this.showProblem();
    this.showWaiting();
    return element;
  }

  /** Puts the cursor into a field, at first the one on top. */
  focus(testId = this.element.querySelector<HTMLElement>('.text-input')?.dataset.testid): void {
    const input = this.inputs.get(testId ?? '');
    if (!input) return;
    takeFocus(input);
    input.closest('.field')?.scrollIntoView({ block: 'nearest' });
  }

  /** Starts with the first field, ready to be replaced by what is typed. */
  select(): void {
    this.focus();
    this.element.querySelector<HTMLInputElement>('.text-input')?.select();
  }

  /** For a form that has just opened in the middle of a page. */
  reveal(): void {
    const buttons = this.element.lastElementChild;
    requestAnimationFrame(() => buttons?.scrollIntoView({ block: 'nearest', behavior: 'smooth' }));
  }

  /** The player does something else now. */
  forgive(): void {
    this.tell(null);
  }

  /** Says what is wrong, at the field that it is about. */
  refuse(text: string, at: string | null = null): void {
    this.tell({ text, at });
    this.element.lastElementChild?.scrollIntoView({ block: 'nearest' }); // the new line has pushed the buttons down
    if (at) this.focus(at);
  }

  /** The usual end of a request that failed. */
  refuseFor(error: unknown, fallback?: string): void {
    const code = error instanceof ApiError ? error.code : '';
    const about = [...this.places].find(([, { row, codes }]) => row.isConnected && codes.includes(code));
    this.refuse(messageOf(error, fallback), about?.[0]);
  }

  async send<Answer>(
    request: () => Promise<Answer>,
    answered: (answer: Answer) => void,
    failed: (error: unknown) => void = (error) => this.refuseFor(error),
  ): Promise<void> {
    const attempt = ++this.attempts;
    const isLast = (): boolean => attempt === this.attempts;
    const hadFocus = this.element.contains(document.activeElement);
    this.tell(null);
    this.setWaiting(true);
    const patience = setTimeout(() => {
      if (!isLast()) return;
      this.setWaiting(false);
      this.tell({ text: unanswered, at: null });
    }, patienceMs);
    const settled = request().finally(() => {
      clearTimeout(patience);
      if (!isLast()) return;
      this.setWaiting(false);
      this.tell(null);
      if (hadFocus && document.activeElement === document.body && this.button) takeFocus(this.button);
    });
    await whileStanding(() => isLast() && this.isShown, settled, answered, failed);
  }

  private setWaiting(waiting: boolean): void {
    this.waiting = waiting;
    this.showWaiting();
  }

  private showWaiting(): void {
    for (const button of this.element.querySelectorAll('button')) button.disabled = this.waiting;
    this.buttonText.textContent = this.waiting ? this.labels.waiting : this.labels.idle;
  }

  private tell(problem: Problem | null): void {
    this.problem = problem;
    this.showProblem();
  }

  private showProblem(): void {
    const { problem, line } = this;
    const place = this.places.get(problem?.at ?? '');
    line.textContent = problem?.text ?? '';
    line.hidden = !problem;
    line.dataset.testid = place?.errorId ?? this.errorId;
    line.classList.toggle('field-error', place !== undefined);
    if (place) place.row.append(line);
    else this.element.lastElementChild?.before(line);
    for (const [testId, input] of this.inputs) {
      const isWrong = problem?.at === testId;
      input.classList.toggle('invalid', isWrong);
      input.setAttribute('aria-invalid', String(isWrong));
    }
  }
}

/** Enter leads from field to field, and from the last one on. */
function chainEnterKey(form: HTMLFormElement): void {
  const inputs = [...form.querySelectorAll<HTMLInputElement>('.text-input')];
  inputs.forEach((input, at) => {
    const next = inputs[at + 1];
    input.enterKeyHint = next ? 'next' : 'go';
    input.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter' || event.isComposing || event.keyCode === 229) return;
      event.preventDefault();
      if (event.repeat) return; // the key that opened this form may still be down
      if (next) next.focus();
      else form.querySelector<HTMLElement>('[type="submit"]')?.click(); // which may take no press yet
    });
  });
}
