/**
 * The celebration of a won match.
 *
 * It knows nothing of the game and the result screens nothing of it: it watches the menus for a won result, and
 * moves what stands there already. Whenever it stops, the screen shows what it would show without it.
 */

import './celebration.css';
import { clientConfig } from '#clientConfig';
import { makeElement } from '#elements/makeElement';
import { countUp, parseGainText } from './gainCount';
import { curves, motionLevel, tryAnimate } from './hud/motion';
import { makeShards, shardElement, throwShard } from './shards';

const { shards, shardsNarrow, burstMs, xpCountMs } = clientConfig.hudFx;
const narrowPx = 640;
const xpDelayMs = 120;
const xpTiming: KeyframeAnimationOptions = {
  duration: xpCountMs,
  delay: xpDelayMs,
  easing: curves.easeOut,
  fill: 'backwards',
};

/** Returns what ends the watching. */
export function watchResultCelebration(menus: HTMLElement): () => void {
  let running: ResultCelebration | null = null;

  const check = (): void => {
    const panel = menus.querySelector<HTMLElement>(
      ':scope > :is([data-testid="result"], [data-testid="lab-result"])',
    );
    if (panel === (running?.panel ?? null)) return;
    running?.dispose();
    running = panel && new ResultCelebration(menus, panel);
  };
  const screens = new MutationObserver(check);
  screens.observe(menus, { childList: true });
  check();

  const toast = document.querySelector<HTMLElement>('[data-testid="level-toast"]');
  const levels = new MutationObserver(() => {
    if (toast?.classList.contains('show')) running?.levelUp(toast);
  });
  if (toast) levels.observe(toast, { attributeFilter: ['class'] });

  const onVisibility = (): void => {
    if (document.hidden) running?.finish();
  };
  document.addEventListener('visibilitychange', onVisibility);

  return () => {
    screens.disconnect();
    levels.disconnect();
    document.removeEventListener('visibilitychange', onVisibility);
    running?.dispose();
    running = null;
  };
}

interface Count {
  readonly line: HTMLElement;
  readonly text: string; // its final text
  written: string; // what the count wrote last
}

class ResultCelebration {
  private readonly isOn: boolean; // won, and things may move
  private anims: (Animation | null)[] = [];
  private burst: HTMLElement | null = null;
  private burstTimer = 0;
  private raf = 0;
  private count: Count | null = null;
  private readonly xpObserver: MutationObserver | null = null;
  private pulsed = false;

  constructor(
    private readonly menus: HTMLElement,
    readonly panel: HTMLElement,
  ) {
    this.isOn = panel.classList.contains('won') && motionLevel() === 'full';
    if (!this.isOn) return;
    this.punchTitle();
    this.throwBurst();

    const xp = panel.querySelector<HTMLElement>('.res-xp');
    if (!xp) return;
    this.animateXp(xp);
    this.xpObserver = new MutationObserver(() => this.animateXp(xp)); // the server may answer late
    this.xpObserver.observe(xp, { childList: true });
  }

  /** Once: a second level in the same match needs no second pulse. */
  levelUp(toast: HTMLElement): void {
    if (!this.isOn || this.pulsed || motionLevel() !== 'full') return;
    this.pulsed = true;
    this.anims.push(
      tryAnimate(toast, [{ scale: 1 }, { scale: 1.14, offset: 0.35 }, { scale: 1 }], {
        duration: 440,
        delay: 200,
        easing: curves.easeOut,
      }),
    );
  }

  finish(): void {
    for (const anim of this.anims) anim?.cancel();
    this.anims = [];
    this.endCount();
    this.removeBurst();
  }

  dispose(): void {
    this.finish();
    this.xpObserver?.disconnect();
  }

  private punchTitle(): void {
    const title = this.panel.querySelector('.res-head h2');
    if (!title) return;
    this.anims.push(
      tryAnimate(
        title,
        [
          { opacity: 0, transform: 'translateX(-10px) scale(1.7) skewX(-18deg)' },
          { opacity: 1, transform: 'translateX(0) scale(0.95) skewX(-6deg)', offset: 0.55 },
          { opacity: 1, transform: 'translateX(0) scale(1) skewX(0)' },
        ],
        { duration: 360, easing: curves.easeOut, fill: 'backwards' },
      ),
    );
  }

  private throwBurst(): void {
    const root = this.menus.getBoundingClientRect();
    const panel = this.panel.getBoundingClientRect();
    const spec = {
      count: root.width <= narrowPx ? shardsNarrow : shards,
      width: 0.92 * panel.width,
      maxMs: burstMs,
    };
    const thrown = makeShards(spec, Math.random).map((shard) => ({ shard, element: shardElement(shard) }));
    const left = panel.left + panel.width / 2 - root.left;
    const burst = makeElement(
      'div',
      { class: 'fx-burst', 'aria-hidden': 'true', style: `left: ${left}px; top: ${burstTop(root, panel)}px` },
      ...thrown.map(({ element }) => element),
    );
    this.panel.before(burst);
    this.burst = burst;
    for (const { shard, element } of thrown) this.anims.push(throwShard(element, shard));
    this.burstTimer = window.setTimeout(() => this.removeBurst(), burstMs + 60);
  }

  private removeBurst(): void {
    clearTimeout(this.burstTimer);
    this.burst?.remove();
    this.burst = null;
  }

  private animateXp(xp: HTMLElement): void {
    const line = xp.querySelector<HTMLElement>('.xp-line');
    const bar = xp.querySelector<HTMLElement>('.xp-bar');
    if (!line || !bar || line.hidden || bar.dataset.fx === '1' || motionLevel() !== 'full') return;
    bar.dataset.fx = '1';

    const fill = bar.querySelector<HTMLElement>('.xp-fill');
    const gain = bar.querySelector<HTMLElement>('.xp-gain');
    const filled = Number.parseFloat(fill?.style.width ?? '') || 0;
    const gainFrom = Number.parseFloat(gain?.style.left ?? '') || 0;
    if (fill && filled > 0) {
      const before = Math.min(1, gainFrom / filled);
      this.anims.push(
        tryAnimate(fill, [{ transform: `scaleX(${before})` }, { transform: 'scaleX(1)' }], xpTiming),
      );
    }
    if (gain) {
      this.anims.push(tryAnimate(gain, [{ transform: 'scaleX(0)' }, { transform: 'scaleX(1)' }], xpTiming));
    }
    this.countXp(line);
  }

  private countXp(line: HTMLElement): void {
    cancelAnimationFrame(this.raf);
    const text = line.textContent ?? '';
    const gain = parseGainText(text);
    if (!gain || gain.amount <= 0) return;
    const clock = tryAnimate(line, [], { duration: xpCountMs, delay: xpDelayMs }); // moves nothing
    if (!clock) return;
    this.anims.push(clock);

    const count: Count = { line, text, written: text };
    this.count = count;
    const tick = (): void => {
      if (line.textContent !== count.written) return; // there is newer news
      const elapsed = Math.max(0, Number(clock.currentTime ?? 0) - xpDelayMs);
      const shown =
        clock.playState === 'finished' ? gain.amount : countUp(0, gain.amount, elapsed, xpCountMs);
      if (shown === gain.amount) {
        this.endCount();
        return;
      }
      const next = `${gain.before}${shown}${gain.after}`;
      if (next !== count.written) line.textContent = next;
      count.written = next;
      this.raf = requestAnimationFrame(tick);
    };
    tick();
  }

  private endCount(): void {
    cancelAnimationFrame(this.raf);
    const { count } = this;
    this.count = null;
    if (count && count.line.textContent === count.written) count.line.textContent = count.text;
  }
}

/** From the panel's upper edge; where that leaves no room to fly up to, from further down. */
function burstTop(root: DOMRect, panel: DOMRect): number {
  const edge = panel.top - root.top + 24;
  return Math.max(edge, Math.min(0.6 * root.height, 400));
}
