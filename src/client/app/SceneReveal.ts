/**
 * Decides when the 3D scene may show for the first time.
 *
 * The plain room stands at once, the detailed one a moment later. Nobody should see one turn into the other, so the
 * canvas stays hidden until the room has settled, a match has begun, or the wait has lasted long enough. And the
 * picture must be drawn for the window as it is: two frames in a row at one size.
 */

import { isNative } from '#device/platform';
import type { CatalogRefresher } from '#net/CatalogRefresher';
import { loadOkProps, track } from '#net/usageEvents';
import type { Arena } from '#render/Arena';
import { bootMark } from './bootCover';
import type { PlayerPrefs } from './PlayerPrefs';

const page = (): HTMLElement | null => document.getElementById('app');
const pendingClass = 'scene-pending'; // of the page, from its first moment on

export const isSceneShown = (): boolean => !page()?.classList.contains(pendingClass);

const longestWaitMs = isNative ? 3000 : 6000;
const warmUpDelayMs = 1000;

interface Parts {
  readonly touch: boolean;
  readonly arena: Arena;
  readonly catalog: CatalogRefresher;
  readonly prefs: PlayerPrefs;
  readonly resize: () => void;
}

export class SceneReveal {
  private done = false;
  private wanted = false; // the room need not have settled
  private firstFrameAt: number | null = null;
  private sizedFor = '';
  private drawnFor: string | null = null; // the window's size when the last frame was drawn

  constructor(private readonly parts: Parts) {}

  start(): void {
    setTimeout(() => {
      this.wanted = true;
    }, longestWaitMs);
  }

  /** The arena was fitted to the window as it is now. */
  sized(): void {
    this.sizedFor = windowSize();
  }

  /** Once an animation frame. */
  frame(isDrawn: boolean, isPlaying: boolean): void {
    if (this.done) return;
    if (isPlaying) this.wanted = true;
    if (isDrawn && this.firstFrameAt === null) {
      this.firstFrameAt = performance.now();
      bootMark('first-frame');
      setTimeout(() => this.parts.catalog.start()); // never before there is something to see
    }
    const size = windowSize();
    if (size !== this.sizedFor) {
      this.parts.resize();
      this.drawnFor = null;
      return;
    }
    const { arena } = this.parts;
    const isAlive = !arena.contextLost && !arena.renderer.getContext().isContextLost();
    if (isAlive && this.drawnFor === size && (this.wanted || arena.roomSettled)) this.reveal(isPlaying);
    else this.drawnFor = isDrawn && isAlive ? size : null;
  }

  private reveal(isPlaying: boolean): void {
    const { arena } = this.parts;
    this.done = true;
    this.report();
    bootMark(arena.roomSettled ? 'reveal' : 'reveal-timeout');
    page()?.classList.remove(pendingClass);
    const delayMs = isPlaying ? 0 : warmUpDelayMs; // a match waits for it
    setTimeout(() => {
      void arena.warmUpMatch();
    }, delayMs);
  }

  private report(): void {
    const { prefs, touch } = this.parts;
    const now = performance.now();
    track(
      'load_ok',
      loadOkProps({
        msToFirstFrame: this.firstFrameAt ?? now,
        msToMenu: now,
        webgl: 2, // the renderer works with nothing less
        gfx: prefs.settings.graphics,
        touch,
      }),
    );
  }
}

const windowSize = (): string => `${innerWidth}x${innerHeight}`;
