/** Camera zoom by mouse wheel and by two fingers on the game view. */

import { clampZoom, sameZoom, wheelZoom, zoomFromPinch } from '#view/zoom';
import type { PointerInput } from './PointerInput';
import type { PinchKind } from './TwoFingers';

export type ZoomMethod = 'wheel' | 'pinch';

interface Pinch {
  /**
   * Not readonly, because `set` moves it in the middle of a pinch.
   */
  startZoom: number;
  readonly startPx: number; // between the fingers
}

/**
 * Safari's own pinch events, outside the standard. Their default is prevented even while `enabled`
 * is false, so that the page itself doesn't zoom.
 */
const platformGestures = ['gesturestart', 'gesturechange', 'gestureend'];

export class ZoomGestures {
  enabled = false; // a match is being played
  onZoom: ((method: ZoomMethod, zoom: number) => void) | null = null;
  private chosen: number;
  private pinch: Pinch | null = null;
  private readonly listening = new AbortController();

  constructor(
    view: HTMLElement,
    private readonly input: Pick<PointerInput, 'onPinch'>,
    initialZoom: number,
  ) {
    this.chosen = clampZoom(initialZoom);
    const options = { passive: false, signal: this.listening.signal };
    view.addEventListener('wheel', this.onWheel, options);
    view.addEventListener('touchmove', keepPageStill, options);
    for (const type of platformGestures)
      view.addEventListener(type, (event) => event.preventDefault(), options);
    input.onPinch = this.onPinch;
  }

  get zoom(): number {
    return this.chosen;
  }

  set(zoom: number): void {
    this.chosen = clampZoom(zoom);
    // Without this the next move would reckon from the old start and undo the zoom just set.
    if (this.pinch) this.pinch.startZoom = this.chosen;
  }

  dispose(): void {
    this.listening.abort();
    // Another listener may have taken the place since; that one is left alone.
    if (this.input.onPinch === this.onPinch) this.input.onPinch = null;
  }

  private readonly onWheel = (event: WheelEvent): void => {
    if (!this.enabled) return;
    event.preventDefault();
    const zoom = wheelZoom(this.chosen, event.deltaY, event.deltaMode);
    // The page is already kept from scrolling, but a turn that leaves the zoom as it was is not
    // reported.
    if (zoom === this.chosen) return;
    this.chosen = zoom;
    this.onZoom?.('wheel', zoom);
  };

  private readonly onPinch = (kind: PinchKind, distancePx: number): void => {
    if (kind === 'start') {
      this.pinch = { startZoom: this.chosen, startPx: distancePx };
      return;
    }
    const { pinch } = this;
    if (!pinch) return;
    if (kind === 'move') {
      // Reckoned from the start of the pinch each time, so rounding doesn't add up over many
      // moves. `onZoom` hears of it only at the end.
      if (this.enabled) this.chosen = zoomFromPinch(pinch.startZoom, pinch.startPx, distancePx);
      return;
    }
    this.pinch = null;
    // Fingers that return to where they began report nothing.
    if (!sameZoom(this.chosen, pinch.startZoom)) this.onZoom?.('pinch', this.chosen);
  };
}

function keepPageStill(event: TouchEvent): void {
  // One finger is left to the page. An event that can't be cancelled would ignore the call.
  if (event.touches.length > 1 && event.cancelable) event.preventDefault();
}
