/** Thumbnails load what they show when they are first seen, not before. */

const callbacks = new WeakMap<Element, () => void>();
let observer: IntersectionObserver | null = null;

/** Once; never when the element leaves the page unseen. */
export function whenVisible(element: Element, callback: () => void): void {
  if (typeof IntersectionObserver === 'undefined') {
    callback();
    return;
  }
  observer ??= new IntersectionObserver(report);
  callbacks.set(element, callback);
  observer.observe(element);
}

function report(entries: readonly IntersectionObserverEntry[], watch: IntersectionObserver): void {
  for (const { target, isIntersecting } of entries) {
    if (!isIntersecting && target.isConnected) continue;
    watch.unobserve(target);
    const callback = callbacks.get(target);
    callbacks.delete(target);
    if (isIntersecting) callback?.();
  }
}
