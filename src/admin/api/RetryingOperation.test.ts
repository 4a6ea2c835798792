import { expect, it } from 'vitest';
import { ApiError } from '#net/ApiError';
import { RetryingOperation } from './RetryingOperation';

function operation() {
  let ids = 0;
  const sent: string[] = [];
  const send = (payload: object, reason: string, status: number | null) =>
    retrying
      .send(payload, reason, async (id, told) => {
        sent.push(`${id} ${told}`);
        if (status !== null) throw new ApiError('x', 'x', status);
      })
      .catch(() => {});
  const retrying = new RetryingOperation(() => `op${++ids}`);
  return { retrying, sent, send };
}

it('sends the same change under the same id until it has an answer', async () => {
  const { retrying, sent, send } = operation();
  await send({ delta: 5, to: 'a' }, 'first words', 0);
  await send({ to: 'a', delta: 5 }, 'other words', 503);
  expect(retrying.retryPending).toBe(true);
  await send({ delta: 5, to: 'a' }, 'third words', null);
  await send({ delta: 5, to: 'a' }, 'once more', null);
  expect(sent).toEqual(['op1 first words', 'op1 first words', 'op1 first words', 'op2 once more']);
  await expect(retrying.retry()).rejects.toThrow('Nothing to retry.');
});

it('takes a refusal for an answer, and another change for another', async () => {
  const { sent, send } = operation();
  await send({ delta: 5 }, 'a', 409);
  await send({ delta: 5 }, 'b', 0);
  await send({ delta: 6 }, 'c', null);
  expect(sent).toEqual(['op1 a', 'op2 b', 'op3 c']);
});

it('leaves a newer change alone when an older answer comes late', async () => {
  const { retrying } = operation();
  let answer = (): void => {};
  const slow = retrying.send({ n: 1 }, '', () => new Promise<void>((resolve) => (answer = resolve)));
  await retrying.send({ n: 2 }, '', async () => Promise.reject(new Error('lost'))).catch(() => {});
  answer();
  await slow;
  expect(retrying.retryPending).toBe(true);
});
