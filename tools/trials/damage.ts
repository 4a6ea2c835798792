/**
 * 100,000 damaged packets between two devices in a match, and as many damaged messages over the signalling socket:
 * nothing may throw, stall or grow.
 *
 * node --expose-gc --import tsx tools/trials/damage.ts
 */

import { Rng } from '#core/maths/Rng';
import { TwoDevices } from '#engine/online/TwoDevices';
import {
  type ClientMessage,
  parseClientMessage,
  parseServerMessage,
  type ServerMessage,
} from '#wire/signalling';
import { termsFor } from '../../server/signalling/matchTerms';

const wanted = 100_000;
let damaged = 0;
const rng = new Rng(1);
const below = (count: number): number => Math.floor(rng.next() * count);

const heapMb = (): number => {
  globalThis.gc?.();
  return process.memoryUsage().heapUsed / 2 ** 20;
};

/** Bytes that are wrong, missing, or of another packet. */
function spoilPackets(): (buf: ArrayBuffer) => ArrayBuffer {
  const seen: ArrayBuffer[] = [];
  return (buf) => {
    damaged += 1;
    seen[below(200)] = buf.slice(0);
    const bytes = new Uint8Array(buf);
    for (let count = below(4); count >= 0; count--) bytes[below(bytes.length)] = below(256);
    if (rng.next() < 0.05) return buf.slice(0, below(bytes.length));
    return rng.next() < 0.1 ? (seen[below(200)] ?? buf) : buf;
  };
}

let slowestMs = 0;
const heapBefore = heapMb();
for (let seed = 1; damaged < wanted; seed += 1) {
  const two = new TwoDevices({ rttMs: 60, jitterMs: 20, loss: 0.02 }, seed);
  two.connect();
  two.run(5000);
  two.spoil = spoilPackets();
  for (const device of two.devices) {
    device.onFrame = ({ view, stats }) => {
      slowestMs = Math.max(slowestMs, stats.stepMs);
      const { pos, vel, spin } = view.ball;
      const figures = [pos, vel, spin].flatMap(({ x, y, z }) => [x, y, z]);
      if (!figures.every(Number.isFinite)) throw new Error(`seed ${seed}: the ball is nowhere`);
    };
  }
  two.run(20_000);
}
console.info(`${damaged} damaged packets: the slowest tick took ${slowestMs.toFixed(1)} ms`);

const player = {
  id: 'a',
  name: 'Anna',
  country: 'GB',
  rating: 1000,
  level: 3,
  resets: 0,
  looks: { ball: 'x' },
};
const terms = termsFor(0, {
  kind: 'friend',
  arcade: { wind: true, bigBall: false, slowMo: false },
  roll: { table: 0, net: 1, background: 0, ball: 1, trail: 0 },
  pauses: [2, 1],
  players: [player, player],
});
const said: (ClientMessage | ServerMessage)[] = [
  { t: 'hello', v: 29, token: 'x', country: 'GB' },
  { t: 'create', arcade: { wind: true, bigBall: false, slowMo: false } },
  { t: 'report', score: [3, 4], route: 'host', rttMs: 12, phase: 'rally', hits: 9 },
  { t: 'result', winner: 0, score: [11, 4], hits: 90 },
  { t: 'signal', data: { kind: 'ice', candidate: 'candidate:1', sdpMid: '0', sdpMLineIndex: 0 } },
  { t: 'welcome', iceServers: [{ urls: ['stun:a'] }], you: player },
  { t: 'paired', token: 'x', code: 'ABCDEF', ...terms },
  { t: 'paused', side: 0, left: [1, 2], ms: 45_000, tick: 5 },
  { t: 'recorded', forfeit: false, ranked: true, rating: 1000, delta: 8, xp: null },
];
const pieces = ['{}', '[]', 'null', '-1', '1e999', '"', '"__proto__":', ',', '[[[[', '\u0000', '\\ud800'];
let read = 0;
for (let count = 0; count < wanted; count += 1) {
  const text = JSON.stringify(rng.pick(said));
  const at = below(text.length);
  const spoilt = text.slice(0, at) + rng.pick(pieces) + text.slice(at + below(6));
  const message = parseClientMessage(spoilt) ?? parseServerMessage(spoilt);
  if (message) read += 1;
}
console.info(`${wanted} damaged messages: ${read} could still be read`);
console.info(`the heap grew by ${(heapMb() - heapBefore).toFixed(1)} MB`);
