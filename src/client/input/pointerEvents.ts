/** What browsers differ in when they report a moving pointer. */

export const hasRawMoves = (element: HTMLElement): boolean =>
  window.isSecureContext && 'onpointerrawupdate' in element;

/** Moves as early as the platform tells them: raw ones don't wait for the next animation frame. */
export function onPointerMoves(
  element: HTMLElement,
  listener: (event: PointerEvent) => void,
  signal: AbortSignal,
): void {
  if (hasRawMoves(element)) {
    const onRaw = (event: Event): void => {
      if (event instanceof PointerEvent) listener(event);
    };
    element.addEventListener('pointerrawupdate', onRaw, { signal });
  } else {
    element.addEventListener('pointermove', listener, { signal });
  }
}

/** The samples that one event stands for; none when it only stands for itself. */
export function coalescedSamples(event: PointerEvent): readonly PointerEvent[] {
  return event.getCoalescedEvents?.() ?? [];
}

/** Wall clock in ms, as the engine counts it. */
export const eventTime = (event: Event): number => performance.timeOrigin + event.timeStamp;

/** A pointer that is gone already can't be held; its release has been seen then. */
export function capturePointer(element: HTMLElement, pointerId: number): void {
  try {
    element.setPointerCapture(pointerId);
  } catch {}
}

export function releasePointer(element: HTMLElement, pointerId: number): void {
  try {
    element.releasePointerCapture(pointerId);
  } catch {}
}
