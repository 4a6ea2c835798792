import { expect, it, vi } from 'vitest';
import type { ActiveSession } from './activeSession';
import { Court } from './Court';

it('a link that comes during a match opens once, when the match is over', async () => {
  let follow: ((url: string) => void) | null = null;
  const app = {
    onLink: async (fn: (url: string) => void) => {
      follow = fn;
    },
    launchLink: async () => null,
  };
  vi.stubEnv('KESTROVA_NATIVE', 'true');
  vi.stubGlobal('navigator', { userAgent: 'KestrovaApp' });
  vi.doMock('#device/shellBridge', () => ({ shellBridge: { loadPlugins: async () => ({ app }) } }));
  const { Links } = await import('./Links');

  const court = new Court();
  const consent = { open: vi.fn() };
  const parts = { court, consent, menus: {} } as unknown as ConstructorParameters<typeof Links>[0];
  const links = new Links(parts);
  links.follow(null, Promise.resolve());
  const tap = await vi.waitUntil(() => follow);

  court.take({} as ActiveSession, 'play');
  tap('kestrova://privacy');
  expect(consent.open).not.toHaveBeenCalled();
  for (const _ of ['this match', 'the next one']) {
    court.leave();
    links.openWaiting();
    await new Promise((resolve) => setTimeout(resolve));
    expect(consent.open).toHaveBeenCalledOnce();
  }
});
