import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ClosedNetwork } from './ClosedNetwork';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const isUp = () => true;

it.each<[string, boolean, (s: number) => boolean, (s: number) => boolean]>([
  ['a network that passes only the site on', true, isUp, () => false],
  ['no network at all', false, () => false, () => false],
  ['a server that restarts', false, (s) => s > 12, (s) => s > 14],
  ['a server that restarts twice', false, (s) => s % 10 > 5, () => false],
  ['a line on which a friend is awaited', false, isUp, isUp],
])('%s: online play is blocked? %s', async (_, isBlocked, siteAnswers, hasLine) => {
  const begunAt = Date.now();
  const seconds = () => (Date.now() - begunAt) / 1000;
  const network = new ClosedNetwork(
    () => !hasLine(seconds()),
    async () => siteAnswers(seconds()),
  );
  const told: boolean[] = [];
  network.lookFor(() => told.push(network.isFound));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(told).toEqual(isBlocked ? [true] : []);
});

it('a page that slept gives its line time to come back, and takes back what it said', async () => {
  let answers = true;
  const network = new ClosedNetwork(isUp, async () => answers);
  const told: boolean[] = [];
  network.lookFor(() => told.push(network.isFound));
  await vi.advanceTimersByTimeAsync(8000);
  vi.setSystemTime(Date.now() + 3_600_000);
  await vi.advanceTimersByTimeAsync(7000);
  expect(told).toEqual([]);
  await vi.advanceTimersByTimeAsync(7000);
  answers = false;
  await vi.advanceTimersByTimeAsync(7000);
  expect(told).toEqual([true, false]);
});
