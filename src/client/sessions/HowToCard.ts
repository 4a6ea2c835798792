import { clientConfig } from '#clientConfig';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { keepPresses } from '#ui/hud/keepPresses';
import { curves, motionLevel, tryAnimate } from '#ui/hud/motion';
import { bump } from './bump';
import './howToCard.css';

/** What the card says of one step. Lines and rules each take the place of the text. */
interface CardStep {
  id: string;
  index: number;
  total: number;
  title: string;
  text: string;
  goal: number; // successes; 0 for a step that is only read
  lines?: readonly string[]; // to be done, in this order
  rules?: readonly string[];
}

interface CardHooks {
  quit(): void;
  skip(): void;
  next(): void;
}

/** The card of How to play, in the match display. */
export class HowToCard {
  private readonly root: HTMLElement;
  private readonly step = makeElement('span', { class: 'howto-step', testid: 'howto-step' });
  private readonly title = makeElement('h2', { testid: 'howto-title' });
  private readonly done = makeElement('span', { class: 'howto-progress', testid: 'howto-progress' });
  private readonly text = makeElement('p', { testid: 'howto-text' });
  private readonly lines = makeElement('ol', { testid: 'howto-lines' });
  private readonly rules = makeElement('ul', { testid: 'howto-rules' });
  private readonly skip: HTMLButtonElement;
  private readonly next: HTMLButtonElement;
  private readonly listening = new AbortController();
  private goal = 0;
  private count = 0;

  constructor(parent: HTMLElement, hooks: CardHooks) {
    this.skip = makeButton('Skip', () => hooks.skip(), 'btn btn-small', 'howto-skip');
    this.next = makeButton('Got it', () => hooks.next(), 'btn btn-small btn-primary', 'howto-next');
    this.root = makeElement(
      'section',
      { class: 'howto-card', 'aria-label': 'How to play', testid: 'howto-card' },
      makeElement('header', {}, this.step, this.title, this.done),
      this.text,
      this.lines,
      this.rules,
      makeElement(
        'div',
        { class: 'howto-buttons' },
        makeButton('Quit', () => hooks.quit(), 'btn btn-small btn-ghost', 'howto-quit'),
        this.skip,
        this.next,
      ),
    );
    keepPresses(this.root);
    window.addEventListener('keydown', this.onKey, { signal: this.listening.signal });
    parent.append(this.root);
  }

  show({ id, index, total, title, text, goal, lines, rules }: CardStep): void {
    this.root.dataset.step = id;
    this.step.textContent = `${index + 1} / ${total}`;
    this.title.textContent = title;
    this.text.textContent = text;
    this.text.hidden = lines !== undefined || rules !== undefined;
    fill(this.lines, lines);
    fill(this.rules, rules);
    this.next.hidden = rules === undefined;
    this.done.hidden = goal === 0;
    this.goal = goal;
    this.count = 0;
    this.progress(0);
    if (motionLevel() !== 'full') return;
    const from = { opacity: 0, translate: '-1.5rem 0' };
    const timing = { duration: clientConfig.hudFx.bannerInMs, easing: curves.overshoot };
    tryAnimate(this.root, [from, { opacity: 1, translate: '0 0' }], timing);
  }

  progress(count: number): void {
    this.done.textContent = `${Math.min(count, this.goal)} / ${this.goal}`;
    this.done.classList.toggle('met', count >= this.goal);
    if (count > this.count) bump(this.done);
    this.count = count;
  }

  /** Behind the pause menu, neither its buttons nor its keys may be pressed. */
  setPaused(paused: boolean): void {
    this.root.inert = paused;
  }

  dispose(): void {
    this.listening.abort();
    this.root.remove();
  }

  private readonly onKey = (event: KeyboardEvent): void => {
    if (this.root.closest('[inert]') || event.repeat || event.altKey || event.ctrlKey || event.metaKey)
      return;
    const onButton = event.target instanceof HTMLButtonElement; // which the key presses by itself
    if (event.key === 'Enter' && !this.next.hidden && !onButton) this.next.click();
    else if (event.shiftKey && event.code === 'KeyS') this.skip.click();
  };
}

function fill(list: HTMLElement, lines: readonly string[] = []): void {
  list.replaceChildren(...lines.map((line) => makeElement('li', {}, line)));
  list.hidden = lines.length === 0;
}
