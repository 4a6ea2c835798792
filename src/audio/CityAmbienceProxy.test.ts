import { expect, it, vi } from 'vitest';
import type { CityAmbienceOptions } from './ambienceHost';
import { CityAmbienceProxy } from './CityAmbienceProxy';
import { CityAmbience } from './cityAmbience/CityAmbience';
import { FakeGraph } from './fakeGraph';
import { SoundEngine } from './SoundEngine';

vi.stubGlobal('AudioContext', FakeGraph);

const options: CityAmbienceOptions = { crowd: 0.5, timeOfDay: 'dusk', boss: false };

function proxyWith(load: () => Promise<void>) {
  const engine = new SoundEngine();
  let inst: CityAmbience | null = null;
  const proxy = new CityAmbienceProxy(engine, async (host) => {
    await load();
    inst = new CityAmbience(host, { weakDevice: false });
    return inst;
  });
  return { proxy, city: () => inst?.debugState().city };
}

it.each([
  ['the city that was asked for last', 'tokyo'],
  ['nothing when the match was left meanwhile', null],
])('once it has loaded, plays %s', async (_, last) => {
  const { proxy, city } = proxyWith(async () => {});
  proxy.prepare('rio');
  proxy.setCity('lima', options);
  proxy.setCity(last);
  proxy.crowd.rally(3);
  await vi.waitFor(() => expect(proxy.loaded).toBe(true));
  expect(city()).toBe(last);
});

it('tries again with the next city after a failed load', async () => {
  const load = vi.fn(async () => {}).mockRejectedValueOnce(new Error('offline'));
  const { proxy, city } = proxyWith(load);
  proxy.setCity('rio', options);
  await vi.waitFor(() => {
    proxy.setCity('tokyo');
    expect(city()).toBe('tokyo');
  });
  expect(load).toHaveBeenCalledTimes(2);
});

it('loads nothing while it is switched off', async () => {
  const load = vi.fn(async () => {});
  const { proxy } = proxyWith(load);
  proxy.enabled = false;
  proxy.prepare('rio');
  proxy.setCity('rio', options);
  expect(load).not.toHaveBeenCalled();
  proxy.enabled = true;
  await vi.waitFor(() => expect(proxy.loaded).toBe(true));
});
