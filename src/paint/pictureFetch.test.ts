/*
 * Covers refused and failed picture requests by stubbing the global fetch, so no server is needed.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { decodeLookPixels, fetchLookImage } from './pictureFetch';

afterEach(() => vi.unstubAllGlobals());

const answer = (status: number, type: string) =>
  new Response('', { status, headers: { 'content-type': type } });

it.each([
  ['a missing file', 404, 'image/webp'],
  ['a web page in its place', 200, 'text/html; charset=utf-8'],
])('%s is no picture', async (_, status, type) => {
  vi.stubGlobal('fetch', async () => answer(status, type));
  await expect(fetchLookImage('/a.webp', new AbortController().signal)).rejects.toThrow(
    `look /a.webp: ${status}`,
  );
});

it('asks once for pixels that the server refuses, and again when the network failed', async () => {
  const request = vi.fn(async () => answer(404, 'image/webp'));
  vi.stubGlobal('fetch', request);
  // Awaited in turn, so the second call finds the settled null that a refusal leaves in the cache.
  expect([await decodeLookPixels('/b.webp'), await decodeLookPixels('/b.webp')]).toEqual([null, null]);
  expect(request).toHaveBeenCalledTimes(1);

  request.mockRejectedValue(new TypeError('offline'));
  expect([await decodeLookPixels('/c.webp'), await decodeLookPixels('/c.webp')]).toEqual([null, null]);
  // The count still holds the one request for /b.webp; a rejection clears its cache entry, so
  // /c.webp adds two. A fresh address keeps the earlier cached null out of the way.
  expect(request).toHaveBeenCalledTimes(3);
});
