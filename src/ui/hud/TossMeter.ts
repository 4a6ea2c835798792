import { clamp } from '#core/maths/detMath';
import { makeElement } from '#elements/makeElement';

const steps = 50;
const sliver = 0.08; // of the track, so that an empty meter is seen

/** How high the ball of a serve will be tossed. */
export class TossMeter {
  readonly root: HTMLElement;
  private readonly fill = makeElement('span', { class: 'tm-fill' });
  private shown: number | null = null;

  constructor() {
    this.root = makeElement(
      'div',
      { class: 'toss-meter', testid: 'toss-meter', hidden: '' },
      makeElement('span', { class: 'tm-track' }, this.fill),
      makeElement('span', { class: 'tm-label' }, 'Toss'),
    );
  }

  set(level: number | null): void {
    const shown = level === null ? null : Math.round(clamp(level, 0, 1) * steps) / steps;
    if (shown === this.shown) return;
    this.shown = shown;
    this.root.hidden = shown === null;
    if (shown === null) return;
    this.root.dataset.level = String(shown);
    this.root.classList.toggle('full', shown === 1);
    this.fill.style.transform = `scaleY(${sliver + (1 - sliver) * shown})`;
  }
}
