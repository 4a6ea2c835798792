/**
 * Large pictures without a hitch.
 *
 * A texture is first painted small and shown at once. The full-size picture is painted afterwards by a job: a
 * task that pauses between steps, advanced for a few milliseconds after each quiet frame. Its result replaces
 * the texture's picture in place. The newest job runs first; disposing a texture cancels its job.
 */
import type { Texture } from 'three';
import { clientConfig } from '#clientConfig';
import { fovForAspect } from '#view/fieldOfView';
import { PADDLE_CANVAS } from './lookStyles';

/** A painting that pauses between its steps; every `next` runs one step. */
export type PaintSteps<T> = Iterator<void, T, void>;

export type Picture = HTMLCanvasElement | ImageBitmap | HTMLImageElement;

export interface TextureDetail {
  paddle: number; // painting scale against the paddle template, 1 to 3 in halves
  table: number; // px, width of table textures: 512 or 1024
}

interface TextureJob {
  tex: Texture;
  work: PaintSteps<Picture | null>;
  flipY?: boolean; // set on the texture together with the new picture
  done?: () => void; // runs after the swap
}

interface TextureJobStats {
  jobs: number; // finished
  slices: number; // steps run
  maxSliceMs: number;
  maxSwapMs: number; // with the upload
  lastDoneAt: number; // ms, monotonic
  recent: number[]; // ms of the last steps, oldest first
}

interface QueueEntry {
  job: TextureJob;
  cancelled: boolean;
  swapping: boolean; // the queue itself is disposing the texture
  onDispose: () => void;
}

const keptSlices = 300;

let detail: TextureDetail = { paddle: 2, table: 1024 };
const queue: QueueEntry[] = []; // newest first
const stats: TextureJobStats = {
  jobs: 0,
  slices: 0,
  maxSliceMs: 0,
  maxSwapMs: 0,
  lastDoneAt: 0,
  recent: [],
};

export function textureDetail(): TextureDetail {
  return detail;
}

/** Holds for textures made, and jobs started, from now on. */
export function setTextureDetail(next: TextureDetail): void {
  detail = next;
}

interface DetailView {
  width: number; // device px
  height: number; // device px
  fovDeg: number; // vertical
  lowCost: boolean;
}

export function textureDetailForView({ width, height, fovDeg, lowCost }: DetailView): TextureDetail {
  const focalPx = height / (2 * Math.tan((fovDeg * Math.PI) / 360));
  const nearestPaddlePx = 0.33 * focalPx;
  const wanted = Math.round(((2.5 * nearestPaddlePx) / PADDLE_CANVAS.height) * 2) / 2;
  const paddle = Math.min(3, Math.max(1.5, wanted));
  return {
    paddle: lowCost ? Math.max(1, paddle - 1) : paddle,
    table: !lowCost && width >= 1100 ? 1024 : 512,
  };
}

export function textureDetailForScreen(lowCost: boolean, pixelRatio = defaultPixelRatio()): TextureDetail {
  const width = Math.max(globalThis.screen?.width ?? 0, window.innerWidth) * pixelRatio;
  const height = Math.max(globalThis.screen?.height ?? 0, window.innerHeight) * pixelRatio;
  return textureDetailForView({ width, height, fovDeg: fovForAspect(width / Math.max(1, height)), lowCost });
}

function defaultPixelRatio(): number {
  return Math.min(window.devicePixelRatio || 1, clientConfig.visuals.maxPixelRatio);
}

export function queueTextureJob(job: TextureJob): void {
  const entry: QueueEntry = {
    job,
    cancelled: false,
    swapping: false,
    onDispose: () => {
      if (!entry.swapping) entry.cancelled = true;
    },
  };
  job.tex.addEventListener('dispose', entry.onDispose);
  queue.unshift(entry);
}

/** Advances the queue after a frame; at most one texture is swapped and uploaded a call. */
export function runTextureJobs(quiet: boolean, upload: (texture: Texture) => void, budgetMs = 4): void {
  if (!quiet || queue.length === 0) return;
  const deadline = performance.now() + budgetMs;
  while (queue.length > 0) {
    const entry = queue[0];
    if (entry.cancelled) {
      drop(entry);
      continue;
    }
    const startedAt = performance.now();
    const step = entry.job.work.next();
    const steppedAt = performance.now();
    countSlice(steppedAt - startedAt);
    if (step.done) {
      if (step.value) swap(entry, step.value, upload);
      stats.lastDoneAt = performance.now();
      stats.maxSwapMs = Math.max(stats.maxSwapMs, stats.lastDoneAt - steppedAt);
      stats.jobs++;
      drop(entry);
      return;
    }
    if (steppedAt >= deadline) return;
  }
}

function countSlice(ms: number): void {
  stats.slices++;
  stats.maxSliceMs = Math.max(stats.maxSliceMs, ms);
  stats.recent.push(Math.round(ms * 100) / 100);
  if (stats.recent.length > keptSlices) stats.recent.shift();
}

function swap(entry: QueueEntry, picture: Picture, upload: (texture: Texture) => void): void {
  const { tex, flipY, done } = entry.job;
  // The GPU copy has a fixed size, so it must go before a larger picture comes.
  entry.swapping = true;
  tex.dispose();
  entry.swapping = false;
  tex.image = picture;
  if (flipY !== undefined) tex.flipY = flipY;
  tex.needsUpdate = true;
  upload(tex);
  done?.();
}

function drop(entry: QueueEntry): void {
  entry.job.tex.removeEventListener('dispose', entry.onDispose);
  const index = queue.indexOf(entry);
  if (index >= 0) queue.splice(index, 1);
}

export function pendingTextureJobs(): number {
  return queue.filter((entry) => !entry.cancelled).length;
}

export function textureJobStats(): TextureJobStats {
  return { ...stats, recent: [...stats.recent] };
}

/** Paints at once what a job would paint in slices. */
export function runToEnd<T>(work: PaintSteps<T>): T {
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
  }
}
