import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TOUR } from '#tour/data/index';
import { backdropBands } from './backdropBands';
import { backdropAddress, fetchCityPicture } from './backdrops';

const asked: string[] = [];
let isOnline = true;

beforeEach(() => {
  asked.length = 0;
  isOnline = true;
  vi.stubGlobal('navigator', {});
  vi.stubGlobal('fetch', async (url: string) => {
    asked.push(url);
    return new Response('', { status: isOnline ? 200 : 503 });
  });
});
afterEach(() => vi.unstubAllGlobals());

it('every city has its picture, and a smaller one for whoever saves data', () => {
  for (const { scene } of TOUR) {
    expect(backdropBands).toHaveProperty(scene.backdrop);
    vi.stubGlobal('navigator', {});
    const high = backdropAddress(scene.backdrop);
    vi.stubGlobal('navigator', { connection: { saveData: true } });
    const low = backdropAddress(scene.backdrop);
    expect([high, low]).toEqual([expect.stringContaining('high'), expect.stringContaining('low')]);
  }
  expect(backdropAddress('atlantis')).toBeNull();
});

it('the last three pictures are kept', async () => {
  for (const url of ['/a', '/b', '/a', '/c', '/d', '/b', '/a']) await fetchCityPicture(url);
  expect(asked).toEqual(['/a', '/b', '/c', '/d', '/a']);
});

it('a picture that did not come is asked for again', async () => {
  isOnline = false;
  await expect(fetchCityPicture('/late')).rejects.toThrow('503');
  isOnline = true;
  await fetchCityPicture('/late');
  expect(asked).toEqual(['/late', '/late']);
});
