/** The page's end of one engine worker. It lives as long as the session that made it. */

import { clientConfig } from '#clientConfig';
import type { MatchEvent } from '#core/match/matchState';
import type { BallState, RacketPose, Side } from '#core/physics/physicsConfig';
import type {
  DebugFeed,
  EngineStats,
  FrameView,
  FromWorker,
  InitLab,
  InitOnline,
  InitSingle,
  OnlineStatus,
  ToWorker,
} from '#wire/engineProtocol';
import { PoseBatcher } from './PoseBatcher';

export interface EngineListener {
  frame(view: FrameView, events: MatchEvent[], stats: EngineStats): void;
  /** Online: a packet for the peer. */
  send?(buf: ArrayBuffer, reliable: boolean): void;
  online?(status: OnlineStatus): void;
}

/** As much of a `Worker` as is used. */
export interface EnginePort {
  postMessage(message: ToWorker, transfer: Transferable[]): void;
  onmessage: ((event: MessageEvent<FromWorker>) => void) | null;
  onerror?: ((event: ErrorEvent) => void) | null;
  terminate(): void;
}

const lastWordsMs = 50; // for the worker to end by itself
const longestSilenceS = 10; // of a match on this device, which tells of every tick

/** Stands in where the browser allows no workers. */
const noEngine: EnginePort = { postMessage() {}, onmessage: null, terminate() {} };

function startWorker(): EnginePort {
  try {
    return new Worker(new URL('../engine.worker.ts', import.meta.url), { type: 'module' });
  } catch {
    return noEngine;
  }
}

let spare: EnginePort | null = null;

/** Loads the engine before a match asks for it: a phone may have lost its network by then. */
export function prepareEngine(): void {
  spare ??= startWorker();
  spare.onerror = () => {
    spare = null; // the match tries again
  };
}

function takeWorker(): EnginePort {
  const worker = spare ?? startWorker();
  spare = null;
  return worker;
}

export class EngineWorkerClient {
  private readonly isOnline: boolean;
  private isBroken: boolean; // its script didn't load, or broke before its first word
  private silentS = 0; // since its last word, in frames that a running match drew
  private readonly poses: PoseBatcher;
  private swipeOn = false; // as the worker knows it

  constructor(
    init: InitSingle | InitLab | InitOnline,
    listener: EngineListener,
    private readonly worker: EnginePort = takeWorker(),
  ) {
    this.isOnline = init.k === 'init-online';
    this.isBroken = worker === noEngine;
    let hasSpoken = false;
    worker.onerror = () => {
      this.isBroken = !hasSpoken;
    };
    worker.onmessage = ({ data }) => {
      hasSpoken = true;
      this.silentS = 0;
      if (data.k === 'frame') listener.frame(data.view, data.events, data.stats);
      else if (data.k === 'send') listener.send?.(data.buf, data.reliable);
      else listener.online?.(data.status);
    };
    this.poses = new PoseBatcher(
      {
        now: () => performance.now(),
        post: (data, n) => worker.postMessage({ k: 'poses', n, data }, [data.buffer]),
        schedule: (callback, delayMs) => setTimeout(callback, delayMs),
      },
      clientConfig.controls.poseBatchMs,
    );
    this.post(init);
  }

  /** The engine didn't load, or no longer answers: no frame will come any more. */
  get hasFailed(): boolean {
    return this.isBroken || this.silentS > longestSilenceS;
  }

  /** A running match drew a frame, `dt` seconds after the last one. Online the engine may wait for the peer. */
  expectNews(dt: number): void {
    if (!this.isOnline) this.silentS += dt;
  }

  /** Takes the waiting poses along, so that no request overtakes the stroke before it. */
  private post(message: ToWorker): void {
    this.poses.flush();
    this.worker.postMessage(message, []);
  }

  /** `time` is wall clock ms. */
  pose(time: number, pose: Readonly<RacketPose>): void {
    this.poses.push(time, pose);
  }

  flushPoses(): void {
    this.poses.flush();
  }

  /** `toss` is the height, 0 plain to 1 highest. */
  serve(toss = 0): void {
    this.post({ k: 'serve', toss });
  }

  /** Whether the pointer is held, so that a forward swipe may strike the ball. */
  swipe(on: boolean): void {
    if (on === this.swipeOn) return;
    this.swipeOn = on;
    this.post({ k: 'swipe', on });
  }

  arm(): void {
    this.post({ k: 'arm' });
  }

  pause(paused: boolean): void {
    this.post({ k: 'pause', paused });
  }

  debugScore(points: [number, number]): void {
    this.post({ k: 'debugScore', points });
  }

  debugMeter(side: Side, value: number): void {
    this.post({ k: 'debugMeter', side, value });
  }

  debugFeed(side: Side, ball: BallState, options: { tornado?: boolean; serve?: boolean } = {}): void {
    const message: DebugFeed = { k: 'debugFeed', side, ball };
    if (options.tornado) message.tornado = true;
    if (options.serve) message.serve = true;
    this.post(message);
  }

  /** A packet from the peer; the buffer is gone afterwards. It waits for no pose. */
  net(buf: ArrayBuffer): void {
    this.worker.postMessage({ k: 'net', buf }, [buf]);
  }

  /** Whether the peer can be reached. */
  link(up: boolean): void {
    this.post({ k: 'link', up });
  }

  /** Stops the online match at a tick. `until` is wall clock ms. */
  freeze(tick: number, side: Side, until: number): void {
    this.post({ k: 'freeze', tick, side, until });
  }

  thaw(): void {
    this.post({ k: 'thaw' });
  }

  dispose(): void {
    this.post({ k: 'dispose' });
    this.worker.onmessage = null;
    setTimeout(() => this.worker.terminate(), lastWordsMs);
  }
}
