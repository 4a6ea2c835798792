/*
 * Takes consent from refused to given to withdrawn, sends an event in each state and reads what
 * reaches a stubbed `fetch`. The request bodies are unzipped into one string, and the event names
 * are picked out of it at the end.
 */
import { gunzipSync } from 'node:zlib';
import { afterEach, expect, it, vi } from 'vitest';
import { defaultBuildSettings } from '#buildSettings';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

it('the analytics service hears only of what happens while the player allows it', async () => {
  vi.useFakeTimers();
  vi.stubEnv('PROD', true);
  vi.stubEnv('KESTROVA_ANALYTICS', 'client');
  vi.stubGlobal('KESTROVA_BUILD', { ...defaultBuildSettings, analyticsKey: 'key' });
  vi.stubGlobal('addEventListener', () => {});
  vi.stubGlobal('location', new URL('https://play.example/'));
  let heard = '';
  vi.stubGlobal('fetch', async (_: string, { body }: { body: ArrayBuffer }) => {
    heard += gunzipSync(body);
    return new Response('{}');
  });
  vi.resetModules(); // what was built is read but once
  const { productEvent, setAnalyticsConsent } = await import('./productAnalytics');

  setAnalyticsConsent(false);
  productEvent('refused');
  setAnalyticsConsent(true);
  productEvent('allowed');
  // The client comes by a dynamic import that `setAnalyticsConsent` doesn't wait for. Withdrawing
  // consent sooner would stop the facade before it had a client to send 'allowed' through.
  await vi.dynamicImportSettled();
  setAnalyticsConsent(false);
  productEvent('withdrawn');
  const { posthog } = await import('posthog-js');
  posthog.capture('measured by itself');

  await vi.advanceTimersByTimeAsync(60_000);
  await vi.waitUntil(() => heard, { timeout: 10_000 });
  expect(heard.match(/(?<="event":")[^"]+/g)).toEqual(['$pageview', 'allowed']);
});
