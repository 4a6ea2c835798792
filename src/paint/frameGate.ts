/** Nothing is downloaded for looks until the page has drawn its first two frames: those are what a player waits for. */

const gateFrames = 2;

let frames = 0;
const deferred = new Set<() => void>();

/** Called at the start of every frame. */
export function countLooksFrame(): void {
  if (frames === gateFrames) return;
  frames++;
  if (frames < gateFrames) return;
  const callbacks = [...deferred];
  deferred.clear();
  setTimeout(() => {
    for (const callback of callbacks) callback();
  }, 0);
}

/** Runs the callback between two frames, once the page has drawn; returns how to withdraw it. */
export function afterFirstFrames(callback: () => void): () => void {
  if (frames === gateFrames) {
    setTimeout(callback, 0);
    return () => {};
  }
  deferred.add(callback);
  return () => deferred.delete(callback);
}
