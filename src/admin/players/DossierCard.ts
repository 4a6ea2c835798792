/**
 * One side of an account, and the changes that may be made to it.
 *
 * A card writes one thing at a time. Each repaint builds it anew from the account and from what the card remembers, so
 * whatever is typed and not yet sent stands in a field of the card.
 */

import type { RetryingOperation } from '#admin/api/RetryingOperation';
import type { AdminContext } from '#admin/kit/AdminContext';
import { smallButton } from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import { errorText } from '#admin/kit/formats';
import { keepPlace } from '#admin/kit/keepPlace';
import { isSignedOut, tellFailure } from '#admin/kit/tellFailure';
import { adminToast } from '#admin/kit/toasts';
import { isRecord } from '#core/maths/canonicalJson';
import { type Child, makeElement } from '#elements/makeElement';
import { type AdminPlayer, isAdminPlayer } from '#wire/admin/players';

/** What the dossier hands its cards. All of it is asked anew each time, for it changes. */
export interface DossierEnv {
  ctx(): AdminContext;
  player(): AdminPlayer;
  canEdit(): boolean; // whether who looks may change this account
  isSuper(): boolean; // whether who looks is a superadmin
  isOwner(): boolean;
  reload(): Promise<void>;
  accept(player: AdminPlayer): void;
}

/** What is said of a change that succeeded. */
type Success<Answer> = string | ((answer: Answer) => string);

interface RunOptions {
  readonly msgKey?: string; // also says how it went in the card's line of this name
  readonly onDone?: () => void; // such as emptying the field that was sent
}

interface Remembered extends RunOptions {
  readonly success: Success<unknown>;
}

const anonymized = 'Nothing of an anonymized account can be changed.';

/** In place of the controls. */
export const lockedHint = ({ anonymizedAt }: AdminPlayer): HTMLElement =>
  makeElement(
    'p',
    { class: 'adm-dim', testid: 'admin-player-locked' },
    anonymizedAt ? anonymized : 'Only a higher-ranked admin can change this account.',
  );

export abstract class DossierCard {
  readonly el: HTMLElement;
  protected busy = false; // a change is under way
  protected loadError = '';
  private msg: { key: string; text: string; ok: boolean } | null = null;
  private readonly ops = new Map<RetryingOperation, Remembered>();

  constructor(
    protected readonly env: DossierEnv,
    readonly name: string,
    readonly title: string,
  ) {
    this.el = makeElement('section', { class: 'adm-card adm-dcard', testid: `admin-card-${name}` });
  }

  /** What the card shows under its title. */
  protected abstract body(player: AdminPlayer): readonly Child[];

  /** What stands beside the title. */
  protected titleExtra(_player: AdminPlayer): Child {
    return null;
  }

  /** For cards that show more than the account itself tells. */
  protected async fetch(): Promise<void> {}

  /** Whether the account has more or fewer than was fetched: a change on another card may have done that. */
  isOutdated(_player: AdminPlayer): boolean {
    return false;
  }

  paint(): void {
    keepPlace(this.el, () => this.draw());
  }

  /** Leaves the operator's place to whoever draws more than this card. */
  draw(): void {
    const player = this.env.player();
    const { childNodes } = makeElement(
      'div',
      {},
      makeElement('h3', { class: 'adm-dcard-title' }, this.title, this.titleExtra(player)),
      ...this.body(player),
      ...this.retryRows(),
      this.loadError !== '' && makeElement('p', { class: 'adm-error', role: 'alert' }, this.loadError),
    );
    this.el.replaceChildren(...childNodes);
  }

  async load(): Promise<void> {
    this.loadError = '';
    try {
      await this.fetch();
    } catch (error) {
      if (isSignedOut(error)) this.env.ctx().fail(error);
      else this.loadError = errorText(error);
    }
    this.paint();
  }

  /** Makes a change, unless another one is under way, and says how it went. True: it succeeded. */
  protected async run<Answer>(
    change: () => Promise<Answer>,
    success: Success<Answer>,
    { msgKey = '', onDone }: RunOptions = {},
  ): Promise<boolean> {
    if (this.busy) return false;
    const focused = this.focusedId(); // a disabled field loses the focus
    this.busy = true;
    this.msg = null;
    this.paint();
    let succeeded = false;
    try {
      const answer = await change();
      succeeded = true;
      const text = typeof success === 'string' ? success : success(answer);
      adminToast(text);
      this.msg = { key: msgKey, text, ok: true };
      onDone?.();
      const player = isRecord(answer) && 'player' in answer ? answer.player : answer;
      if (isAdminPlayer(player)) this.env.accept(player);
    } catch (error) {
      tellFailure(this.env.ctx(), error);
      this.msg = { key: msgKey, text: errorText(error), ok: false };
    }
    this.busy = false;
    this.paint();
    this.focusAgain(focused);
    void this.load(); // after a failure too: perhaps only the answer got lost
    void this.env.reload();
    return succeeded;
  }

  /** A change that must happen once: sent again after a lost answer, it carries the same id. */
  protected runOp<Answer>(
    operation: RetryingOperation,
    payload: unknown,
    reason: string,
    perform: (opId: string, reason: string) => Promise<Answer>,
    success: Success<Answer>,
    options: RunOptions = {},
  ): Promise<boolean> {
    if (this.busy) return Promise.resolve(false);
    this.ops.set(operation, { ...options, success: success as Success<unknown> });
    return this.run(() => operation.send(payload, reason, perform), success, options);
  }

  /** Asks the operator why before it runs. */
  protected async ask<Answer>(
    question: Parameters<typeof reasonDialog>[0],
    change: (reason: string) => Promise<Answer>,
    success: Success<Answer>,
    options: RunOptions = {},
  ): Promise<void> {
    const { ok, reason } = await reasonDialog(question);
    if (ok) await this.run(() => change(reason), success, options);
  }

  /** In place of what is being fetched. Nothing once that has failed: the reason stands below. */
  protected loadingLine(): HTMLElement | null {
    return this.loadError === '' ? makeElement('p', { class: 'adm-dim' }, 'Loading…') : null;
  }

  private retryRows(): HTMLElement[] {
    return [...this.ops]
      .filter(([operation]) => operation.retryPending && !this.busy)
      .map(([operation, { success, ...options }]) =>
        makeElement(
          'p',
          { class: 'adm-error', role: 'alert' },
          'The last change got no answer: Retry sends the same change again (it happens once). ',
          smallButton(
            'Retry',
            `admin-${this.name}-retry`,
            () => void this.run(() => operation.retry(), success, options),
          ),
        ),
      );
  }

  /** How the last change of this name went. */
  protected msgLine(key: string): HTMLElement | null {
    if (this.msg?.key !== key) return null;
    const { text, ok } = this.msg;
    const look = ok ? { class: 'adm-ok', role: 'status' } : { class: 'adm-error', role: 'alert' };
    return makeElement('p', { ...look, testid: `admin-${key}-msg` }, text);
  }

  protected say(key: string, text: string, ok = false): void {
    this.msg = { key, text, ok };
    this.paint();
  }

  /** Controls that change the account. */
  protected writes(...children: readonly Child[]): HTMLFieldSetElement {
    const group = makeElement('fieldset', { class: 'adm-writes' }, ...children);
    group.disabled = this.busy || !this.env.canEdit();
    return group;
  }

  /** Why the controls don't answer. */
  protected guard(): HTMLElement | null {
    if (this.env.canEdit()) return null;
    return makeElement(
      'p',
      { class: 'adm-locked', testid: 'admin-locked-hint' },
      this.env.player().anonymizedAt ? anonymized : 'Read only: this account has a higher or equal rank.',
    );
  }

  private focusedId(): string {
    const { activeElement } = document;
    const isMine = activeElement instanceof HTMLElement && this.el.contains(activeElement);
    return (isMine && activeElement.dataset.testid) || '';
  }

  private focusAgain(testId: string): void {
    if (!testId || document.activeElement !== document.body) return; // the operator went on meanwhile
    this.el.querySelector<HTMLElement>(`[data-testid="${testId}"]`)?.focus({ preventScroll: true });
  }
}
