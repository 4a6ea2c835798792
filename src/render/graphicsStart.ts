/**
 * Starting 3D graphics fails now and then for reasons that pass: a busy GPU process, a context lost at birth. A few
 * attempts with short waits between them mend most of it.
 */
import type { GraphicsFailure } from '#view/arenaFrame';

interface GraphicsStart<T> {
  make(attempt: number): T; // attempts count from 1; may throw, as the next two
  usable(made: T): boolean;
  discard(made: T): void;
  wait(attempt: number): Promise<void>; // before every attempt but the first
}

type GraphicsStartResult<T> =
  { value: T; attempts: number; error: null } | { value: null; attempts: number; error: unknown };

export async function retryGraphicsStart<T>(
  { make, usable, discard, wait }: GraphicsStart<T>,
  attempts = 4,
): Promise<GraphicsStartResult<T>> {
  let error: unknown = null;
  for (let attempt = 1; attempt <= attempts; attempt++) {
    if (attempt > 1) await wait(attempt);
    let made: T;
    try {
      made = make(attempt);
    } catch (problem) {
      error = problem;
      continue;
    }
    error = 'context-lost';
    try {
      if (usable(made)) return { value: made, attempts: attempt, error: null };
    } catch (problem) {
      error = problem;
    }
    try {
      discard(made);
    } catch {
      // What doesn't work may fail to end as well.
    }
  }
  return { value: null, attempts, error };
}

interface WebglSupport {
  webgl2: boolean;
  webgl1: boolean;
}

export function graphicsFailureKind({ webgl2, webgl1 }: WebglSupport): GraphicsFailure {
  if (webgl2) return 'renderer-error';
  return webgl1 ? 'webgl1-only' : 'no-webgl';
}

export function probeWebgl(): WebglSupport {
  return {
    webgl2: opens((canvas) => canvas.getContext('webgl2')),
    webgl1: opens((canvas) => canvas.getContext('webgl')),
  };
}

function opens(open: (canvas: HTMLCanvasElement) => WebGLRenderingContext | WebGL2RenderingContext | null) {
  try {
    const context = open(document.createElement('canvas'));
    context?.getExtension('WEBGL_lose_context')?.loseContext();
    return context !== null;
  } catch {
    return false;
  }
}

/** `gfx=fail` on a page opened for debugging shows what players without 3D see. */
export function forcedGraphicsFailure(query: URLSearchParams): boolean {
  return query.has('debug') && query.get('gfx') === 'fail';
}

const frameWaitMs = 250; // a hidden page draws no frames

/** Waits for the next animation frame, then for a time. */
export function waitFrameThen(ms: number): Promise<void> {
  return new Promise((resolve) => {
    let waiting = true;
    const proceed = () => {
      if (!waiting) return;
      waiting = false;
      clearTimeout(timer);
      setTimeout(resolve, ms);
    };
    const timer = setTimeout(proceed, frameWaitMs);
    requestAnimationFrame(proceed);
  });
}
