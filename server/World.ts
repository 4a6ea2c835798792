import { randomBytes } from 'node:crypto';

/** The clock and the random source: tests turn both. */
export interface World {
  now(): number; // ms since the epoch
  randomBytes(size: number): Buffer;
}

export const realWorld: World = { now: () => Date.now(), randomBytes };
