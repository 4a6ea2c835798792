/** What a tour match lays over the match display: the challenge, a boss's card before it, the call of a boss's shot. */

import './tourHud.css';
import { clientConfig } from '#clientConfig';
import { flagElement } from '#elements/countryFlags';
import { makeElement } from '#elements/makeElement';
import type { ChallengeStatus } from './challenges';

const signatureMs = 1100;
const { introMs } = clientConfig.tour;

const marks: Readonly<Record<ChallengeStatus['status'], string>> = { progress: '', met: '✓', failed: '✕' };

interface BossIntroCard {
  readonly name: string;
  readonly nickname: string;
  readonly country: string;
  readonly taunt: string;
  readonly event: string; // where they meet
}

interface Intro {
  readonly element: HTMLElement;
  readonly done: () => void;
}

export class TourHud {
  private readonly text = makeElement('span', { class: 'tc-text' });
  private readonly detail = makeElement('span', { class: 'tc-detail' });
  private readonly mark = makeElement('span', { class: 'tc-mark', 'aria-hidden': 'true' });
  private readonly challenge = makeElement(
    'div',
    { class: 'tour-challenge', testid: 'tour-challenge', role: 'status', hidden: '' },
    makeElement('span', { class: 'tc-star', 'aria-hidden': 'true' }, '★'),
    this.text,
    this.detail,
    this.mark,
  );
  private readonly callout = makeElement('div', {
    class: 'boss-signature',
    testid: 'boss-signature',
    role: 'status',
    'aria-live': 'polite',
    hidden: '',
  });
  private calloutTimer = 0;
  private card: Intro | null = null;
  private cardTimer = 0;

  constructor(
    display: HTMLElement,
    private readonly layer: HTMLElement,
  ) {
    display.append(this.challenge, this.callout);
  }

  setChallenge(text: string): void {
    this.text.textContent = text;
    this.challenge.hidden = false;
  }

  update({ status, detail }: ChallengeStatus): void {
    const { dataset } = this.challenge;
    if (dataset.status === status && this.detail.textContent === detail) return; // else it would be read out again
    dataset.status = status;
    this.detail.textContent = detail;
    this.detail.hidden = detail === '';
    this.mark.textContent = marks[status];
  }

  signature(name: string, colour: string): void {
    if (this.card) return;
    const { callout } = this;
    this.hideSignature();
    callout.textContent = `⚡ ${name}`;
    callout.style.setProperty('--sig', colour);
    void callout.offsetWidth; // lets the entrance start anew
    callout.hidden = false;
    this.calloutTimer = window.setTimeout(() => this.hideSignature(), signatureMs);
  }

  private hideSignature(): void {
    clearTimeout(this.calloutTimer);
    this.callout.hidden = true;
  }

  /** Its time runs once the picture has `settled`. `done` is called when it has gone, by itself or by a press. */
  intro(
    { name, nickname, country, taunt, event }: BossIntroCard,
    settled: Promise<void>,
    done: () => void,
  ): void {
    this.endIntro();
    const element = makeElement(
      'div',
      { class: 'boss-intro', testid: 'boss-intro', role: 'dialog', 'aria-label': name },
      makeElement('p', { class: 'bi-event' }, event),
      flagElement(country, 'flag-md bi-flag'),
      makeElement('p', { class: 'bi-name' }, name),
      makeElement('p', { class: 'bi-nick' }, `“${nickname}”`),
      makeElement('p', { class: 'bi-taunt', testid: 'boss-intro-taunt' }, taunt),
      makeElement('p', { class: 'bi-skip' }, 'Tap to start'),
    );
    element.addEventListener('pointerdown', (press) => {
      press.preventDefault();
      press.stopPropagation();
      this.endIntro();
    });
    this.layer.append(element);
    const card = { element, done };
    this.card = card;
    void settled.then(() => {
      if (this.card === card) this.cardTimer = window.setTimeout(() => this.endIntro(), introMs);
    });
  }

  endIntro(): void {
    const { card } = this;
    if (!card) return;
    this.card = null;
    clearTimeout(this.cardTimer);
    card.element.remove();
    card.done();
  }

  clear(): void {
    this.endIntro();
    this.challenge.hidden = true;
    this.hideSignature();
  }
}
