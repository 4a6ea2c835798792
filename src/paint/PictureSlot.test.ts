/*
 * Follows pictures through a slot and checks at each stage who releases them. Fake bitmaps count
 * their `close` calls, so a leak or a double release shows up. The tests dispose the texture while
 * the picture is being fetched, while it is queued and after it is shown. Texture jobs run when
 * `quietFrames` calls for them, which lets a test stop in between.
 */
import { Texture } from 'three';
import { expect, it, vi } from 'vitest';
import { PictureSlot } from './PictureSlot';
import type { DecodedPicture } from './pictureFetch';
import { pendingTextureJobs, runTextureJobs } from './textureUpgrade';

const bitmap = () => ({ width: 8, height: 8, close: vi.fn() });
const asPicture = (picture: ReturnType<typeof bitmap>) => picture as unknown as DecodedPicture;

/** Lets what has been fetched reach its texture. */
async function quietFrames(): Promise<void> {
  // One round wouldn't do: in the first test the second fetch starts after the first picture
  // shows, and then needs a job run of its own.
  for (let i = 0; i < 5; i++) {
    await new Promise((done) => setTimeout(done, 0));
    runTextureJobs(true, () => {}, 1000);
  }
}

it('shows one picture after the other, and releases the one before', async () => {
  const texture = new Texture();
  const slot = new PictureSlot(texture);
  const [first, second] = [bitmap(), bitmap()];
  const shown = slot.load(async () => asPicture(first)).then(() => slot.load(async () => asPicture(second)));
  await quietFrames();
  expect(await shown).toBe(true);
  expect(texture.image).toBe(second);
  // The fake has a `close` and the slot no `fit`, so it counts as a bitmap that was turned when
  // decoded.
  expect(texture.flipY).toBe(false);
  expect(first.close).toHaveBeenCalledOnce();
  expect(second.close).not.toHaveBeenCalled();
  texture.dispose();
  expect(second.close).toHaveBeenCalledOnce();
});

it('a texture disposed while its picture is on the way aborts the download and never shows it', async () => {
  const texture = new Texture();
  const slot = new PictureSlot(texture);
  const late = bitmap();
  let arrive = () => {};
  let signal: AbortSignal | null = null;
  const shown = slot.load((aborted) => {
    signal = aborted;
    return new Promise((done) => {
      arrive = () => done(asPicture(late));
    });
  });
  texture.dispose();
  expect(signal).toMatchObject({ aborted: true });
  // This fetch ignores the abort and delivers all the same, so `load` itself has to release the
  // late picture.
  arrive();
  expect(await shown).toBe(false);
  await quietFrames();
  expect(texture.image).not.toBe(late);
  expect(late.close).toHaveBeenCalledOnce();
});

it('a texture disposed while its picture waits for a quiet frame takes it along', async () => {
  const texture = new Texture();
  const waiting = bitmap();
  const shown = new PictureSlot(texture).load(async () => asPicture(waiting));
  // Long enough for `load` to get its picture and queue the job, which stays there because no jobs
  // are run.
  await new Promise((done) => setTimeout(done, 0));
  expect(pendingTextureJobs()).toBe(1);
  texture.dispose();
  expect(await shown).toBe(false);
  expect(pendingTextureJobs()).toBe(0);
  expect(waiting.close).toHaveBeenCalledOnce();
});

it('a picture that can’t be had leaves what shows, and the next one may still come', async () => {
  const texture = new Texture();
  const slot = new PictureSlot(texture);
  const refused = slot.load(() => Promise.reject(new Error('404')));
  await expect(refused).rejects.toThrow('404');
  // The failure left the slot open, so it takes another `load`.
  const next = bitmap();
  const shown = slot.load(async () => asPicture(next));
  await quietFrames();
  expect(await shown).toBe(true);
  expect(texture.image).toBe(next);
});
