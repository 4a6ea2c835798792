/**
 * Tells when a match may begin: its scene shows, and frames come evenly.
 *
 * At a first start, shaders and pictures are prepared for seconds. Nobody should lose a point behind that. Slow frames
 * alone are no reason to wait, since some devices draw no others; and the wait has an end, whatever the picture does.
 */

import { isSceneShown } from './SceneReveal';

const watched = 6; // frames
const longestWaitMs = 8000;
const slackMs = 8; // between any two frames

/** Whether none of these frame times, in ms, stands out. */
export function comeEvenly(frames: readonly number[]): boolean {
  return frames.length === watched && Math.max(...frames) <= 2 * Math.min(...frames) + slackMs;
}

export function steadyPicture(): Promise<void> {
  const startedAt = performance.now();
  const frames: number[] = [];
  let last: number | null = null;
  return new Promise((resolve) => {
    const frame = (): void => {
      const now = performance.now();
      if (last !== null && isSceneShown()) frames.push(now - last);
      last = now;
      if (frames.length > watched) frames.shift();
      if (comeEvenly(frames) || now - startedAt > longestWaitMs) resolve();
      else requestAnimationFrame(frame);
    };
    requestAnimationFrame(frame);
  });
}
