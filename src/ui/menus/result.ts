/**
 * The end of a match.
 *
 * The screen stands at once with the outcome and the buttons. What the server answers later (XP, rating, Bolts,
 * the opponent's looks, a rematch) has its line waiting, hidden until its news arrives.
 */

import './result.css';
import type { LookItem } from '#core/catalogue/lookTypes';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { mainButton } from '#elements/panelScreen';
import { withIcon } from '#elements/widgets';
import { EarnedLines } from './EarnedLines';
import { tooShortRating } from './xpNews';

export interface Result {
  readonly won: boolean | null; // null when there was no match to decide
  readonly score: readonly [number, number]; // the player's first
  readonly text?: string; // under the score
  readonly primary: { readonly label: string; readonly action: () => void };
  readonly menu: () => void;
  readonly rating?: string | null;
  readonly rematch?: (() => void) | null; // asks the opponent for another match
  readonly extra?: { readonly label: string; readonly action: () => void; readonly testid: string } | null;
  readonly friendly?: boolean; // in a friend's room
  readonly forfeit?: boolean; // somebody left
}

export type RematchState = 'waiting' | 'offered' | 'expired' | 'starting';

const rematchLabels: Readonly<Record<RematchState, string>> = {
  waiting: 'Waiting for opponent…',
  offered: 'Accept rematch',
  expired: 'Rematch unavailable',
  starting: 'Starting rematch…',
};

const friendRematchLabels: typeof rematchLabels = {
  waiting: 'Waiting for your friend…',
  offered: 'Your friend wants to play again',
  expired: 'Room closed',
  starting: 'Starting…',
};

const hiddenLine = (className: string, testId: string): HTMLDivElement =>
  makeElement('div', { class: className, testid: testId, hidden: '' });

export class ResultScreen {
  readonly element: HTMLElement;
  readonly earned = new EarnedLines();
  private readonly ratingLine: HTMLElement | null;
  private readonly roomLine = hiddenLine('room-closed', 'room-closed');
  private readonly playedWith = hiddenLine('res-played', 'played-with');
  private readonly rematchButton: HTMLButtonElement | null;
  private readonly rematchLabels: typeof rematchLabels;
  private rematchState: RematchState | null = null;

  constructor(result: Result) {
    const { won, score, text, primary, menu, rating, rematch, extra, friendly, forfeit } = result;
    const outcome = `${score[0]} – ${score[1]}`;
    this.rematchLabels = friendly ? friendRematchLabels : rematchLabels;
    this.ratingLine = rating
      ? makeElement('div', { class: 'rating-line', testid: 'rating-line' }, rating)
      : null;
    this.earned.setShortTold(rating === tooShortRating);
    this.rematchButton = rematch
      ? again(makeButton(friendly ? 'Play your friend again' : 'Rematch', rematch, 'btn', 'result-rematch'))
      : null;
    const main = mainButton(primary.label, primary.action, 'result-primary');
    this.element = makeElement(
      'div',
      { class: `screen panel slim overlay result ${won ? 'won' : 'lost'}`, testid: 'result' },
      makeElement(
        'div',
        { class: 'res-head' },
        makeElement('h2', {}, headline(won)),
        forfeit
          ? makeElement(
              'p',
              { class: 'res-forfeit', testid: 'result-forfeit' },
              won ? 'Opponent forfeited' : 'Forfeit',
            )
          : won !== null && makeElement('p', { class: 'final-score' }, outcome),
      ),
      text && !(forfeit && won) && makeElement('p', { class: 'res-text' }, text), // the headline said it
      forfeit &&
        makeElement('p', { class: 'muted', testid: 'result-score-note' }, `Score when it ended: ${outcome}`),
      this.earned.xp,
      this.ratingLine,
      this.earned.bolts,
      this.roomLine,
      this.playedWith,
      makeElement(
        'div',
        { class: 'row res-actions' },
        makeButton('Menu', menu, 'btn', 'result-menu'),
        this.rematchButton,
        extra && makeButton(extra.label, extra.action, 'btn', extra.testid),
        primary.label === 'Rematch' ? again(main) : main,
      ),
    );
  }

  showRating(text: string): void {
    if (!this.ratingLine) return;
    this.ratingLine.textContent = text;
    this.earned.setShortTold(text === tooShortRating);
  }

  setRematchState(state: RematchState): void {
    const button = this.rematchButton;
    if (!button) return;
    this.rematchState = state;
    const offered = state === 'offered';
    button.textContent = this.rematchLabels[state];
    again(button);
    button.disabled = !offered;
    button.classList.toggle('btn-primary', offered);
    button.classList.toggle('pulse', offered);
    if (offered) this.roomLine.hidden = true; // the friend is back
  }

  expireRematch(): void {
    if (this.rematchState !== 'starting') this.setRematchState('expired');
  }

  roomClosed(text: string): void {
    this.setRematchState('expired');
    this.roomLine.textContent = text;
    this.roomLine.hidden = false;
  }

  showPlayedWith(
    looks: readonly LookItem[],
    art: (look: LookItem) => Element,
    onPick: (look: LookItem) => void,
  ): void {
    if (looks.length === 0) return;
    const cards = looks.map((look) => {
      const card = makeButton(
        makeElement('span', { class: 'look-art' }, art(look)),
        () => onPick(look),
        `look-card pw-card tier-${look.tier}`,
        `played-with-${look.id}`,
      );
      card.append(makeElement('span', { class: 'look-name' }, look.name));
      card.setAttribute('aria-label', `${look.name}: see it in the Store`);
      return card;
    });
    this.playedWith.replaceChildren(
      makeElement('p', { class: 'pw-title' }, 'Opponent played with'),
      makeElement('div', { class: 'pw-list' }, ...cards),
    );
    this.playedWith.hidden = false;
  }
}

function headline(won: boolean | null): string {
  if (won === null) return 'No match';
  return won ? 'You win!' : 'You lose';
}

function again(button: HTMLButtonElement): HTMLButtonElement {
  return withIcon(button, 'arrowCounterClockwise');
}
