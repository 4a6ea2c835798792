import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { vec } from '#core/maths/vec3';
import type { RacketPose } from '#core/physics/physicsConfig';
import type { FromWorker, InitLab, ToWorker } from '#wire/engineProtocol';
import { type EngineListener, type EnginePort, EngineWorkerClient } from './EngineWorkerClient';

const init: InitLab = { k: 'init-lab', drill: 'topspin', seed: 1 };
const pose: RacketPose = { pos: vec(), vel: vec(), normal: vec(0, 0, -1) };

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function connect(listener: EngineListener = { frame: () => undefined }) {
  const posted: string[] = [];
  const port: EnginePort = {
    postMessage: (message: ToWorker) =>
      posted.push(message.k === 'poses' ? `${message.n} poses of ${message.data.length}` : message.k),
    onmessage: null,
    terminate: () => posted.push('terminated'),
  };
  const client = new EngineWorkerClient(init, listener, port);
  posted.length = 0;
  return { client, port, posted };
}

it('sends the first pose at once and gathers the next ones for 4 ms', () => {
  const { client, posted } = connect();
  for (let i = 0; i < 4; i++) client.pose(i, pose);
  expect(posted).toEqual(['1 poses of 11']);
  vi.advanceTimersByTime(4);
  expect(posted).toEqual(['1 poses of 11', '3 poses of 33']);
});

it('has failed when its engine is silent for too long while a match runs', () => {
  const { client, port } = connect();
  for (let i = 0; i < 95; i++) client.expectNews(0.1);
  expect(client.hasFailed).toBe(false);
  port.onmessage?.(new MessageEvent('message', { data: { k: 'online', status: { s: 'playing' } } }));
  for (let i = 0; i < 95; i++) client.expectNews(0.1);
  expect(client.hasFailed).toBe(false);
  for (let i = 0; i < 10; i++) client.expectNews(0.1);
  expect(client.hasFailed).toBe(true);
});

it('has failed at once where the browser allows no workers', () => {
  vi.stubGlobal('Worker', () => {
    throw new DOMException('Workers are blocked.', 'SecurityError');
  });
  const client = new EngineWorkerClient(init, { frame: () => undefined });
  vi.unstubAllGlobals();
  expect(client.hasFailed).toBe(true);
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

it('hands a packet of the peer on at once, ahead of the poses that wait', () => {
  const { client, posted } = connect();
  for (let i = 0; i < 2; i++) client.pose(i, pose);
  client.net(new ArrayBuffer(1));
  client.link(true);
  expect(posted).toEqual(['1 poses of 11', 'net', '1 poses of 11', 'link']);
});

it('tells its listener what the online match sends and how it stands', () => {
  const heard: unknown[] = [];
  const { port } = connect({
    frame: () => undefined,
    send: (buf, reliable) => heard.push([buf.byteLength, reliable]),
    online: ({ s }) => heard.push(s),
  });
  const say = (data: FromWorker) => port.onmessage?.(new MessageEvent('message', { data }));
  say({ k: 'send', buf: new ArrayBuffer(11), reliable: false });
  say({ k: 'online', status: { s: 'playing' } });
  expect(heard).toEqual([[11, false], 'playing']);
});

it('gives the worker a moment to end by itself', () => {
  const { client, posted } = connect();
  client.dispose();
  expect(posted).toEqual(['dispose']);
  vi.advanceTimersByTime(50);
  expect(posted).toEqual(['dispose', 'terminated']);
});
