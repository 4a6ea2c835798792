/**
 * Asks on the first visit whether the game may measure how it is used, and lets the player change the answer later.
 *
 * On the web the first question is a card in the corner that leaves the menus usable. In the phone app, and whenever
 * the player asked for the choices, it is modal: the page under it is inert. It never covers a match.
 */

import './consent.css';
import { buildSettings } from '#buildSettings';
import { isNative } from '#device/platform';
import { coverPage, takeFocus } from '#elements/coverPage';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import {
  allAllowed,
  type ConsentChoices,
  type ConsentRecord,
  consentChoices,
  loadConsent,
  onlyNecessary,
  saveConsent,
} from '#net/consent';
import { consentSwitch } from './consentSwitch';

const keptWhere = isNative ? 'on this device' : 'in your browser';
const heightProperty = '--consent-height';

export class ConsentDialog {
  private readonly root = makeElement('div', { class: 'consent', testid: 'consent' });
  private card: HTMLElement | null = null;
  private consent = loadConsent();
  private freePage: (() => void) | null = null; // while the card is modal and shown
  private backToAsk: (() => void) | null = null;
  private cameFrom: HTMLElement | null = null; // had the focus before the card
  private readonly sizes = new ResizeObserver(() => this.tellHeight());

  constructor(
    private readonly parent: HTMLElement,
    private readonly onChange: (consent: ConsentRecord) => void,
  ) {
    this.root.addEventListener('keydown', ({ key }) => {
      if (key === 'Escape') this.dismiss();
    });
    this.root.addEventListener('focusin', ({ relatedTarget }) => {
      if (relatedTarget instanceof HTMLElement && !this.root.contains(relatedTarget))
        this.cameFrom = relatedTarget;
    });
    parent.append(this.root);
    if (this.consent) onChange(this.consent);
  }

  get current(): Readonly<ConsentRecord> | null {
    return this.consent;
  }

  get isOpen(): boolean {
    return this.card !== null;
  }

  get isShown(): boolean {
    return this.isOpen && !this.root.hidden;
  }

  get canGoBack(): boolean {
    return this.isOpen && (this.consent !== null || this.backToAsk !== null);
  }

  /** The way back. The first question has none: it waits for an answer. */
  dismiss(): boolean {
    if (!this.canGoBack) return false;
    if (this.backToAsk) this.backToAsk();
    else this.close();
    return true;
  }

  askIfNeeded(): void {
    if (!this.consent) this.open(false);
  }

  /** Told with every frame: the card waits while a match is played. */
  setIdle(idle: boolean): void {
    if (this.root.hidden === idle) this.root.hidden = !idle;
    if (idle && this.isModal) this.block();
    else this.free();
  }

  open(settingsFirst: boolean): void {
    this.close();
    const card = makeElement('div', {
      class: 'consent-card panel',
      role: 'dialog',
      'aria-label': 'Privacy choices',
      tabindex: -1,
      testid: 'consent-card',
    });
    this.card = card;
    if (settingsFirst) card.append(...this.settingsView());
    else card.append(...this.firstView());
    this.root.append(card);
    this.sizes.observe(card);
    this.root.classList.toggle('modal', settingsFirst || isNative);
    if (this.isModal && !this.root.hidden) this.block();
  }

  close(): void {
    const hadFocus = this.card?.matches(':focus-within') && !this.isModal;
    this.sizes.disconnect();
    this.parent.style.removeProperty(heightProperty);
    this.card?.remove();
    this.card = null;
    this.backToAsk = null;
    this.root.classList.remove('modal');
    this.free();
    if (hadFocus && this.cameFrom) takeFocus(this.cameFrom);
  }

  decide(choice: Readonly<ConsentChoices>): void {
    this.consent = saveConsent(choice);
    this.close();
    this.onChange(this.consent);
  }

  /** For the menus, which make room on phones. */
  private tellHeight(): void {
    this.parent.style.setProperty(heightProperty, `${this.root.offsetHeight}px`);
  }

  private get isModal(): boolean {
    return this.root.classList.contains('modal');
  }

  private block(): void {
    if (this.card) this.freePage ??= coverPage(this.root, this.card);
  }

  private free(): void {
    this.freePage?.();
    this.freePage = null;
  }

  /** The focus was in what the card showed before. */
  private replaceView(view: readonly Node[]): void {
    this.card?.replaceChildren(...view);
    this.card?.focus({ preventScroll: true });
  }

  private firstView(): HTMLElement[] {
    this.backToAsk = null;
    const showSettings = (): void => {
      this.replaceView(this.settingsView());
      this.backToAsk = () => this.replaceView(this.firstView());
    };
    return [
      title('Your privacy'),
      makeElement(
        'p',
        { class: 'consent-text' },
        `Kestrova keeps your settings and progress ${keptWhere} and sets no tracking cookies. `,
        `With your OK it also measures how the game is used (${buildSettings.analyticsName}, EU), `,
        'with your approximate location from your IP. ',
        privacyLink('Privacy policy'),
      ),
      actions(
        this.acceptButton('btn btn-primary btn-small'),
        makeButton('Only necessary', () => this.decide(onlyNecessary), 'btn btn-small', 'consent-necessary'),
        makeButton('Settings', showSettings, 'btn btn-ghost btn-small', 'consent-settings'),
      ),
    ];
  }

  private settingsView(): HTMLElement[] {
    const { analytics, ads } = this.consent ?? onlyNecessary;
    const chosen: ConsentChoices = { analytics, ads };
    const categories = consentChoices.map(({ id, name, text, soon }) => {
      if (soon) return row(name, text, fixedLabel('Not used yet', `consent-${name.toLowerCase()}`));
      const toggle = (on: boolean): void => {
        chosen[id] = on;
      };
      return row(name, text, consentSwitch(name, chosen[id], toggle));
    });
    return [
      title('Privacy choices'),
      row(
        'Necessary',
        `Your settings, game progress, sign-in and the running match, kept ${keptWhere}.`,
        fixedLabel('Always on', 'consent-necessary-state'),
      ),
      ...categories,
      actions(
        makeButton('Save choices', () => this.decide(chosen), 'btn btn-primary btn-small', 'consent-save'),
        this.acceptButton('btn btn-small'),
      ),
      makeElement(
        'p',
        { class: 'consent-text muted' },
        'Details in the ',
        privacyLink('privacy policy'),
        '.',
      ),
    ];
  }

  private acceptButton(className: string): HTMLButtonElement {
    return makeButton('Accept all', () => this.decide(allAllowed), className, 'consent-accept');
  }
}

const title = (text: string): HTMLElement => makeElement('h2', { class: 'consent-title' }, text);

const actions = (...buttons: readonly HTMLElement[]): HTMLElement =>
  makeElement('div', { class: 'consent-actions' }, ...buttons);

const fixedLabel = (text: string, testId: string): HTMLElement =>
  makeElement('span', { class: 'consent-static', testid: testId }, text);

const privacyLink = (text: string): HTMLElement =>
  makeElement('a', { href: '/privacy.html', target: '_blank', rel: 'noopener' }, text);

function row(name: string, text: string, control: HTMLElement): HTMLElement {
  return makeElement(
    'div',
    { class: 'consent-row' },
    makeElement(
      'div',
      {},
      makeElement('div', { class: 'consent-name' }, name),
      makeElement('p', { class: 'consent-text muted' }, text),
    ),
    control,
  );
}
