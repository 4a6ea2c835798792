/*
 * Runs the engine in a web worker: the host gets the worker's clock, timers and way to post, and
 * incoming messages go straight to it.
 */
import { EngineHost } from '#engine/EngineHost';
import { wallClockMs } from '#engine/wallClock';
import type { ToWorker } from '#wire/engineProtocol';

const host = new EngineHost({
  now: wallClockMs,
  setTimer: (callback, delayMs) => self.setTimeout(callback, delayMs),
  clearTimer: (timer) => self.clearTimeout(timer),
  // The buffer of a 'send' is moved, not copied, so it can't be used on this side afterwards.
  post: (message) => self.postMessage(message, { transfer: message.k === 'send' ? [message.buf] : [] }),
  random: Math.random,
  close: () => self.close(),
});

self.onmessage = ({ data }: MessageEvent<ToWorker>) => host.dispatchEngineMessage(data);
