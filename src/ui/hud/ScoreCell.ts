import { clientConfig } from '#clientConfig';
import { makeElement } from '#elements/makeElement';
import { curves, motionLevel, tryAnimate } from './motion';

const { scoreTickMs, scoreFlashMs } = clientConfig.hudFx;

/** One side's points. A new digit drops in on top of the old one, like the flap of a scoreboard. */
export class ScoreCell {
  readonly root: HTMLElement;
  private value: number | null = null;
  private readonly num = makeElement('span', { class: 'sc-num' });
  private readonly old = makeElement('span', { class: 'sc-old', 'aria-hidden': 'true' });
  private readonly flash = makeElement('span', { class: 'sc-flash', 'aria-hidden': 'true' });
  private anims: (Animation | null)[] = [];

  constructor(testId: string) {
    this.root = makeElement('div', { class: 'score-cell', testid: testId }, this.flash, this.old, this.num);
    this.set(0, false);
  }

  set(value: number, animate: boolean): void {
    const before = this.value;
    if (value === before) return;
    this.value = value;
    this.num.textContent = String(value);
    this.root.dataset.value = String(value);
    for (const anim of this.anims) anim?.cancel();
    this.anims = [];

    const motion = animate ? motionLevel() : 'off';
    if (motion === 'off') return;
    if (motion === 'reduced') {
      this.anims = [tryAnimate(this.num, [{ opacity: 0, offset: 0 }], { duration: 120 })];
      return;
    }
    this.old.textContent = String(before ?? '');
    this.anims = [
      tryAnimate(
        this.old,
        [
          { opacity: 1, transform: 'none' },
          { opacity: 0.2, transform: 'translateY(120%) skewX(-14deg)' },
        ],
        { duration: 0.6 * scoreTickMs, easing: curves.easeIn },
      ),
      tryAnimate(this.num, [{ opacity: 0, transform: 'translateY(-120%) skewX(-14deg)', offset: 0 }], {
        duration: scoreTickMs,
        easing: curves.overshoot,
      }),
      before !== null && value > before
        ? tryAnimate(
            this.flash,
            [
              { opacity: 0.95, transform: 'skewX(-20deg) scaleX(1.25)' },
              { opacity: 0, transform: 'skewX(-20deg) scaleX(1.25)' },
            ],
            { duration: scoreFlashMs, easing: curves.easeOut },
          )
        : null,
    ];
  }
}
