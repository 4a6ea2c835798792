/**
 * The announcement across the screen, with an optional line below it.
 *
 * It slides in and out along the slant of its plate. A new text may come while the old one still leaves: the cut-off
 * leave must not clear what came after it.
 */

import { clientConfig } from '#clientConfig';
import { makeElement } from '#elements/makeElement';
import { curves, type MotionLevel, motionLevel, tryAnimate } from './motion';

const { bannerInMs, bannerOutMs } = clientConfig.hudFx;
const subDelayMs = 40;

/** Whose point an announcement tells of. */
export type Outcome = 'won' | 'lost' | '';

export class Banner {
  readonly banner = makeElement('div', { class: 'banner', testid: 'banner' });
  readonly sub = makeElement('div', { class: 'banner-sub' });
  private anims: (Animation | null)[] = [];
  private timer = 0;
  private up = false; // shown or entering, not leaving
  private line = ''; // the announcement's own second line
  private advice = ''; // shown when there is none

  constructor(
    private readonly root: HTMLElement, // tells the style sheet by its class has-banner
    private readonly onChange: () => void,
  ) {}

  get isUp(): boolean {
    return this.up;
  }

  /** Stays until it is replaced or cleared when `ms` is 0 or less. An empty text takes the banner down. */
  show(text: string, sub: string, ms: number, outcome: Outcome = ''): void {
    clearTimeout(this.timer);
    if (!text) {
      this.leave();
      return;
    }
    this.up = true;
    this.stopAnims();
    this.banner.textContent = text;
    this.banner.dataset.outcome = outcome;
    this.setLine(sub);
    this.root.classList.add('has-banner');
    this.onChange();
    this.enter();
    if (ms > 0) this.timer = window.setTimeout(() => this.leave(), ms);
  }

  /** Advice whose own place the banner covers. */
  setAdvice(text: string): void {
    this.advice = text;
    this.setLine(this.line);
  }

  private setLine(text: string): void {
    this.line = text;
    this.sub.textContent = text || this.advice;
  }

  /** Takes the banner down if it still shows that text. */
  clearText(text: string): void {
    if (this.banner.textContent === text) this.clear();
  }

  leave(): void {
    clearTimeout(this.timer);
    this.up = false;
    if (!this.root.classList.contains('has-banner')) return;
    const motion: MotionLevel = this.root.hidden ? 'off' : motionLevel();
    if (motion === 'off') {
      this.clear();
      return;
    }
    this.stopAnims();
    const timing: KeyframeAnimationOptions = {
      duration: bannerOutMs,
      easing: curves.easeIn,
      fill: 'forwards',
    };
    const away = motion === 'full' ? { transform: 'translateX(40px) skewX(-2deg)' } : {};
    const anim = tryAnimate(this.banner, [{ opacity: 0, ...away, offset: 1 }], timing);
    this.anims = [anim, tryAnimate(this.sub, [{ opacity: 0, offset: 1 }], timing)];
    if (anim) anim.onfinish = () => this.clear();
    else this.clear();
  }

  private clear(): void {
    clearTimeout(this.timer);
    this.up = false;
    this.stopAnims();
    this.banner.textContent = '';
    this.setLine('');
    this.root.classList.remove('has-banner');
    this.onChange();
  }

  private enter(): void {
    const motion = motionLevel();
    if (motion === 'off') return;
    const full = motion === 'full';
    this.anims = [
      tryAnimate(
        this.banner,
        [{ opacity: 0, ...(full && { transform: 'translateX(-36px) skewX(-26deg)' }), offset: 0 }],
        { duration: bannerInMs, easing: curves.overshoot },
      ),
      tryAnimate(this.sub, [{ opacity: 0, ...(full && { transform: 'translateY(8px)' }), offset: 0 }], {
        duration: bannerInMs,
        delay: subDelayMs,
        easing: curves.easeOut,
        fill: 'backwards',
      }),
    ];
  }

  private stopAnims(): void {
    for (const anim of this.anims) anim?.cancel();
    this.anims = [];
  }
}
