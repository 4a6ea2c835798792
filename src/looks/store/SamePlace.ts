/**
 * Draws a screen anew under the player: lists stay where they were scrolled to, and what had the focus has it again.
 *
 * A button that rests while the server is asked can't hold the focus. The screen holds it for that time.
 */

import { showOpenTab } from './tabStrip';

export class SamePlace {
  private list = ''; // what the list showed last
  private waiting = ''; // test id of the resting button

  constructor(private readonly screen: HTMLElement) {}

  /** `list` names what the list will show: another one begins at its top. */
  redraw(list: string, draw: () => void): void {
    const focused = this.focused();
    const top = this.list === list ? this.find('.store-body')?.scrollTop : 0;
    const left = this.find('.store-chips')?.scrollLeft;
    draw();
    this.list = list;
    const body = this.find('.store-body');
    const strip = this.find('.store-chips');
    if (body) body.scrollTop = top ?? 0;
    if (strip) {
      strip.scrollLeft = left ?? 0;
      showOpenTab(strip);
    }
    if (focused) this.focus(focused);
  }

  /** The player may have come for a look that stands far down. */
  showPicked(): void {
    this.find('.store-body .selected')?.scrollIntoView({ block: 'nearest' });
    this.showStage();
  }

  /** With large letters the whole screen scrolls, and the stage is at its top. */
  showStage(): void {
    this.screen.scrollTop = 0;
  }

  private find(selector: string): HTMLElement | null {
    return this.screen.querySelector<HTMLElement>(selector);
  }

  private focused(): string {
    const { activeElement } = document;
    if (activeElement === this.screen) return this.waiting;
    const isInside = activeElement instanceof HTMLElement && this.screen.contains(activeElement);
    return (isInside && activeElement.dataset.testid) || '';
  }

  /** What is gone has made room for the next thing to do about the look on show. */
  private focus(testId: string): void {
    const target =
      this.find(`[data-testid="${CSS.escape(testId)}"]`) ?? this.find('.look-detail button:enabled');
    const isResting = !target || target.matches(':disabled');
    this.waiting = isResting ? testId : '';
    (isResting ? this.screen : target).focus({ preventScroll: true });
  }
}
