/**
 * What takes long to paint, one picture a frame: a shelf that opens must not hold up the game behind it.
 *
 * The newest come first, from the top of the page down. What has left the player's sight waits until it is back.
 */

const jobs = new WeakMap<Element, () => void>(); // what leaves the page unpainted takes its own along
const inSight = new Set<Element>(); // the next one last
let isDue = false; // in the next frame
let observer: IntersectionObserver | null = null;

/** The element shows what is painted. */
export function paintInTurn(element: Element, job: () => void): void {
  jobs.set(element, job);
  observer ??= new IntersectionObserver(look);
  observer.observe(element);
}

function look(entries: readonly IntersectionObserverEntry[]): void {
  for (const { target, isIntersecting } of [...entries].reverse()) {
    inSight.delete(target);
    if (isIntersecting) inSight.add(target);
  }
  goOn();
}

function goOn(): void {
  if (isDue || inSight.size === 0) return;
  isDue = true;
  requestAnimationFrame(paintNext);
}

function paintNext(): void {
  isDue = false;
  const next = [...inSight].at(-1);
  if (!next) return;
  const job = jobs.get(next);
  observer?.unobserve(next);
  inSight.delete(next);
  jobs.delete(next);
  goOn();
  job?.();
}
