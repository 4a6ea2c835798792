/*
 * Drives the store with a schedule that only queues its steps, so each call of `idle` stands for
 * one idle moment and the tests decide when a loop is rendered. They check what `ensure` answers,
 * which keys are held and how often the store reports that nothing is left.
 */
import { expect, it, vi } from 'vitest';
import { AmbienceBufferStore, type RenderJob } from './AmbienceBufferStore';

function storeWithSteps() {
  const steps: (() => void)[] = [];
  const onReady = vi.fn();
  const store = new AmbienceBufferStore((step) => steps.push(step), onReady);
  const idle = () => steps.shift()?.();
  return { store, onReady, idle };
}

const job = (key: string): RenderJob => ({ key, rate: 24_000, render: () => new Float32Array(4) });

it('renders one loop in each idle moment, and each only once', () => {
  const { store, onReady, idle } = storeWithSteps();
  expect(store.ensure([job('a'), job('b')])).toBe(false);
  // `b` still waits in the queue, so asking again adds no second job.
  expect(store.ensure([job('b')])).toBe(false);
  idle();
  expect([store.has('a'), store.has('b'), onReady.mock.calls.length]).toEqual([true, false, 0]);
  idle();
  expect(store.ensure([job('a'), job('b')])).toBe(true);
  expect([store.renders, onReady.mock.calls.length]).toEqual([2, 1]);
});

it('goes on when the city was left before its loop was rendered', () => {
  const { store, onReady, idle } = storeWithSteps();
  store.ensure([job('city:london:rain')]);
  store.evict((key) => !key.startsWith('city:'));
  // The step was scheduled before the eviction: it finds no job, yet reports and lets the next
  // `ensure` schedule again.
  idle();
  expect([store.renders, onReady.mock.calls.length]).toEqual([0, 1]);
  store.ensure([job('city:rio:rhythm')]);
  idle();
  expect(store.renders).toBe(1);
});
