/*
 * Checks which picture files a screen's texture detail asks for and in what order, and that queued
 * loads wait for the second counted frame and then for a timer. Loaded marks and the frame count
 * are kept outside the tests, so the order of the steps matters.
 */
import { expect, it, vi } from 'vitest';
import { afterFirstFrames, countLooksFrame } from './frameGate';
import { tierPictures } from './lookPictureLoading';
import { lookImageUrl } from './lookPictures';
import { markPictureLoaded } from './pictureFetch';
import { setTextureDetail } from './textureUpgrade';

const picturesOf = (id: string) => tierPictures((tier) => lookImageUrl(id, tier));

it('a screen loads the picture made for it, after the small one only when that costs nothing', () => {
  const high = '/assets/looks/high/table-carbon.webp';
  const low = '/assets/looks/low/table-carbon.webp';
  setTextureDetail({ paddle: 1, table: 512 });
  expect(picturesOf('table-carbon')).toEqual([low]);
  setTextureDetail({ paddle: 2, table: 1024 });
  expect(picturesOf('table-carbon')).toEqual([high]);
  markPictureLoaded(low);
  expect(picturesOf('table-carbon')).toEqual([low, high]);
  expect(picturesOf('table-classic')).toEqual([]);
});

it('nothing is loaded before the second frame, nor inside a frame, nor what was withdrawn', () => {
  vi.useFakeTimers();
  const started: string[] = [];
  afterFirstFrames(() => started.push('first'));
  // The trailing call runs the function that afterFirstFrames hands back, which withdraws the
  // callback before a frame is counted.
  afterFirstFrames(() => started.push('withdrawn'))();
  countLooksFrame();
  vi.runAllTimers();
  expect(started).toEqual([]);
  countLooksFrame();
  expect(started).toEqual([]);
  vi.runAllTimers();
  afterFirstFrames(() => started.push('later'));
  vi.runAllTimers();
  expect(started).toEqual(['first', 'later']);
  vi.useRealTimers();
});
