import { makeElement } from '#elements/makeElement';
import { keepPresses } from '#ui/hud/keepPresses';
import { bump } from './bump';
import './labHud.css';

const goal = 10;

/** The Spin Lab's board in the match display: the drill, the good returns in a row, and the switch for hints. */
export class LabHud {
  private readonly root: HTMLElement;
  private readonly streak = makeElement('span', { class: 'lab-streak', testid: 'lab-streak' }, 0);
  private readonly best = makeElement('span', { class: 'lab-best', testid: 'lab-best' }, 0);
  private readonly pips = Array.from({ length: goal }, () => makeElement('i'));
  private readonly hints = makeElement(
    'button',
    { type: 'button', role: 'switch', 'aria-label': 'Spin hints', testid: 'lab-hints' },
    makeElement('span', { class: 'switch-knob' }),
  );
  private shownStreak = 0;

  constructor(parent: HTMLElement, drill: string, hints: boolean, onHints: (on: boolean) => void) {
    this.root = makeElement(
      'div',
      { class: 'lab-board', testid: 'lab-board' },
      makeElement(
        'div',
        { class: 'lab-about plate' },
        makeElement('span', { class: 'lab-label' }, 'Spin Lab'),
        makeElement('span', { class: 'lab-drill', testid: 'lab-drill' }, drill),
      ),
      makeElement('div', { class: 'lab-count plate' }, this.streak, makeElement('span', {}, `/${goal}`)),
      makeElement(
        'div',
        { class: 'lab-record plate' },
        makeElement('span', { class: 'lab-label' }, 'Best'),
        this.best,
      ),
      makeElement('div', { class: 'lab-pips', 'aria-hidden': 'true' }, ...this.pips),
      makeElement('label', { class: 'lab-hints' }, 'Hints', this.hints),
    );
    this.setHints(hints);
    this.hints.addEventListener('click', () => {
      const on = this.hints.getAttribute('aria-checked') !== 'true';
      this.setHints(on);
      onHints(on);
    });
    keepPresses(this.root);
    parent.append(this.root);
  }

  set(streak: number, best: number): void {
    this.streak.textContent = String(streak);
    this.streak.classList.toggle('lead', streak > 0);
    this.best.textContent = String(best);
    for (const [index, pip] of this.pips.entries()) pip.classList.toggle('on', index < streak);
    if (streak > this.shownStreak) bump(this.streak);
    this.shownStreak = streak;
  }

  setHints(on: boolean): void {
    this.hints.classList.toggle('on', on);
    this.hints.setAttribute('aria-checked', String(on));
  }

  dispose(): void {
    this.root.remove();
  }
}
