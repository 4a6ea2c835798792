/*
 * Runs the batcher on fake timers with a `post` that records each parsed body and answers with a
 * status the test picks. The tests cover when a batch leaves, which label an event carries and
 * what a 404 does; the last one checks how a visit's origin is read from referrer and query.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EventBatcher } from './EventBatcher';
import { visitAttribution } from './usageEvents';

let sent: { events: { name: string; props: Record<string, unknown> }[] }[] = [];
let status = 204;

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  status = 204;
});
afterEach(() => vi.useRealTimers());

function batcher(consent = () => 'unset'): EventBatcher {
  const post: typeof fetch = async (_, init) => {
    // Recorded before anything is awaited, so a test can read `sent` right after a flush.
    sent.push(JSON.parse(String(init?.body)));
    return new Response(null, { status });
  };
  return new EventBatcher({
    endpoint: '/e',
    sid: 's',
    base: { internal: true },
    consent,
    token: () => null,
    post,
  });
}

const sizes = (): number[] => sent.map(({ events }) => events.length);

it('sends twenty at once and the rest after five seconds', () => {
  const events = batcher();
  // The twentieth event flushes and clears the timer; the twenty-first starts a new wait of 5000
  // ms.
  for (let index = 0; index < 21; index += 1) events.track('visit');
  expect(sizes()).toEqual([20]);
  vi.advanceTimersByTime(4999);
  expect(sizes()).toEqual([20]);
  vi.advanceTimersByTime(1);
  expect(sizes()).toEqual([20, 1]);
});

it('labels each event with the consent of its time, whatever the caller says', () => {
  let consent = 'unset';
  const events = batcher(() => consent);
  // The label is spread in last, so it replaces the caller's `all`.
  events.track('visit', { consent: 'all', join: true });
  consent = 'necessary';
  events.track('visit');
  events.flush();
  expect(sent[0].events.map(({ props }) => props)).toEqual([
    { join: true, internal: true, consent: 'unset' },
    { internal: true, consent: 'necessary' },
  ]);
});

it('never asks a server without events again', async () => {
  status = 404;
  const events = batcher();
  events.track('visit');
  events.flush();
  // Lets the awaited answer arrive, since the batcher switches off only once it has read the 404.
  await vi.advanceTimersByTimeAsync(0);
  events.track('visit');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(sizes()).toEqual([1]);
});

it.each([
  ['https://search.example/?q=x', '?utm_source=mail&utm_medium=', { ref: 'search.example', utm: 'mail' }],
  ['https://kestrova.example/', '?join=ABC234', { join: true }],
  ['no address', '', {}],
])('a visit from %s with "%s"', (referrer, query, props) => {
  expect(visitAttribution(referrer, query, 'kestrova.example')).toEqual(props);
});
