import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SignInLine } from './SignInLine';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['waits for its answers', 10_000],
  ['hangs up on each', 100],
])('while a page signs up without end and %s, its neighbours get their turn', async (_, patienceMs) => {
  const line = new SignInLine({ now: () => Date.now() });
  const signUp = (address = '10.0.0.1', reply = new EventEmitter()) =>
    line.stand(address, 'POST /api/auth/register', reply);
  let madeUp = 0;
  const flood = async () => {
    for (;;) {
      const reply = new EventEmitter();
      const patience = new Promise<false>((resolve) => setTimeout(() => resolve(false), patienceMs));
      if (await Promise.race([signUp('10.0.0.1', reply), patience])) madeUp += 1;
      reply.emit('close');
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
  };
  for (let connection = 0; connection < 6; connection += 1) void flood();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(madeUp).toBeLessThan(260);

  const neighbour = signUp();
  await expect(Promise.race([neighbour, signUp('10.0.0.2').then(() => 'first')])).resolves.toBe('first');
  await vi.advanceTimersByTimeAsync(5000);
  await expect(neighbour).resolves.toBe(true);

  const hurried = Promise.all(Array.from({ length: 150 }, () => signUp()));
  await vi.advanceTimersByTimeAsync(5000);
  expect(await hurried).toContain(false);
});
