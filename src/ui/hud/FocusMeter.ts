import { clamp } from '#core/maths/detMath';
import type { Side } from '#core/physics/physicsConfig';
import { makeElement } from '#elements/makeElement';

type MeterState = '' | 'full' | 'armed';

/** How near a player is to the power shot. */
export class FocusMeter {
  private readonly root: HTMLElement;
  private readonly label = makeElement('span', { class: 'arc-label' }, 'Focus');
  private readonly fill = makeElement('span', { class: 'arc-fill' });
  private shown = -1; // percent
  private state: MeterState = '';

  constructor(parent: HTMLElement, side: Side) {
    this.root = makeElement(
      'div',
      { class: `arc-meter side-${side}`, testid: `focus-${side}` },
      this.label,
      makeElement('span', { class: 'arc-track' }, this.fill),
    );
    parent.append(this.root);
  }

  set(level: number, armed: boolean): void {
    const percent = Math.round(clamp(level, 0, 1) * 100);
    if (percent !== this.shown) {
      this.shown = percent;
      this.fill.style.transform = `scaleX(${percent / 100})`;
      this.root.dataset.value = String(percent);
    }
    const state = armed ? 'armed' : percent === 100 ? 'full' : '';
    if (state === this.state) return;
    this.state = state;
    this.root.classList.toggle('full', state === 'full');
    this.root.classList.toggle('armed', state === 'armed');
    this.label.textContent = armed ? 'Tornado' : 'Focus';
  }
}
