/** Pictures that didn't come are asked for again: when the device is back online, and every half minute. */

const retryMs = 30_000;
const waiting = new Map<Element, () => void>();
let timer: ReturnType<typeof setInterval> | null = null; // runs while pictures wait

/** The newest retry of an element counts. */
export function retryImageLater(element: Element, retry: () => void): void {
  waiting.set(element, retry);
  timer ??= setInterval(flushImageRetries, retryMs);
  addEventListener('online', flushImageRetries);
}

/** Whoever has left the page is dropped. */
export function flushImageRetries(): void {
  if (!navigator.onLine) return;
  if (timer !== null) clearInterval(timer);
  timer = null;
  const due = [...waiting];
  waiting.clear();
  for (const [element, retry] of due) if (element.isConnected) retry();
}
