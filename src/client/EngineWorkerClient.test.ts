import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { vec } from '#core/maths/vec3';
import type { RacketPose } from '#core/physics/physicsConfig';
import type { InitLab, ToWorker } from '#wire/engineProtocol';
import { type EnginePort, EngineWorkerClient } from './EngineWorkerClient';

const init: InitLab = { k: 'init-lab', drill: 'topspin', seed: 1 };
const pose: RacketPose = { pos: vec(), vel: vec(), normal: vec(0, 0, -1) };

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function connect() {
  const posted: string[] = [];
  const port: EnginePort = {
    postMessage: (message: ToWorker) =>
      posted.push(message.k === 'poses' ? `${message.n} poses of ${message.data.length}` : message.k),
    onmessage: null,
    terminate: () => posted.push('terminated'),
  };
  const client = new EngineWorkerClient(init, { frame: () => undefined }, port);
  posted.length = 0;
  return { client, posted };
}

it('sends the first pose at once and gathers the next ones for 4 ms', () => {
  const { client, posted } = connect();
  for (let i = 0; i < 4; i++) client.pose(i, pose);
  expect(posted).toEqual(['1 poses of 11']);
  vi.advanceTimersByTime(4);
  expect(posted).toEqual(['1 poses of 11', '3 poses of 33']);
});

it('sends a full batch before its time', () => {
  const { client, posted } = connect();
  for (let i = 0; i < 1 + 65; i++) client.pose(i, pose);
  expect(posted).toEqual(['1 poses of 11', '64 poses of 704']);
});

it('lets no request overtake the stroke before it', () => {
  const { client, posted } = connect();
  for (let i = 0; i < 4; i++) client.pose(i, pose);
  client.serve();
  expect(posted).toEqual(['1 poses of 11', '3 poses of 33', 'serve']);
});

it('tells a held pointer once', () => {
  const { client, posted } = connect();
  for (const on of [false, true, true, false]) client.swipe(on);
  expect(posted).toEqual(['swipe', 'swipe']);
});

it('gives the worker a moment to end by itself', () => {
  const { client, posted } = connect();
  client.dispose();
  expect(posted).toEqual(['dispose']);
  vi.advanceTimersByTime(50);
  expect(posted).toEqual(['dispose', 'terminated']);
});
