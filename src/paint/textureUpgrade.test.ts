import { Texture } from 'three';
import { expect, it, vi } from 'vitest';
import {
  type Picture,
  pendingTextureJobs,
  queueTextureJob,
  runTextureJobs,
  textureDetailForScreen,
  textureDetailForView,
} from './textureUpgrade';

it.each([
  ['full HD', 1920, 1080, false, { paddle: 2, table: 1024 }],
  ['full HD at low cost', 1920, 1080, true, { paddle: 1, table: 512 }],
  ['QHD', 2560, 1440, false, { paddle: 3, table: 1024 }],
  ['a small laptop', 1366, 768, false, { paddle: 1.5, table: 1024 }],
  ['a narrow screen', 1024, 768, false, { paddle: 1.5, table: 512 }],
])('textures fit %s', (_, width, height, lowCost, detail) => {
  expect(textureDetailForView({ width, height, fovDeg: 60, lowCost })).toEqual(detail);
});

it('a phone held upright is measured at a capped pixel ratio', () => {
  vi.stubGlobal('screen', { width: 390, height: 844 });
  vi.stubGlobal('window', { innerWidth: 390, innerHeight: 700, devicePixelRatio: 3 });
  expect(textureDetailForScreen(false)).toEqual({ paddle: 1.5, table: 512 });
  vi.unstubAllGlobals();
});

/** A job of so many steps that ends with a picture and writes down when it runs. */
function queueJob(name: string, steps: number, log: string[]) {
  const tex = new Texture();
  const picture = { width: 8, height: 8 } as unknown as Picture;
  function* work() {
    for (let i = 1; i < steps; i++) {
      log.push(name);
      yield;
    }
    log.push(`${name} ends`);
    return picture;
  }
  queueTextureJob({ tex, work: work(), flipY: false, done: () => log.push(`${name} shown`) });
  return { tex, picture };
}

it('the newest job runs first, and one texture is swapped a call', () => {
  const log: string[] = [];
  const first = queueJob('first', 1, log);
  const second = queueJob('second', 3, log);
  const upload = vi.fn();

  runTextureJobs(false, upload, 1000);
  expect(log).toEqual([]);
  runTextureJobs(true, upload, 0);
  expect(log).toEqual(['second']);
  runTextureJobs(true, upload, 1000);
  expect(log).toEqual(['second', 'second', 'second ends', 'second shown']);
  expect(upload.mock.calls).toEqual([[second.tex]]);
  expect(second.tex.image).toBe(second.picture);
  expect(second.tex.flipY).toBe(false);

  runTextureJobs(true, upload, 1000);
  expect(first.tex.image).toBe(first.picture);
  expect(pendingTextureJobs()).toBe(0);
});

it('a disposed texture takes its job with it', () => {
  const log: string[] = [];
  const { tex } = queueJob('lost', 2, log);
  queueJob('kept', 1, log);
  tex.dispose();
  expect(pendingTextureJobs()).toBe(1);
  runTextureJobs(true, () => {}, 1000);
  runTextureJobs(true, () => {}, 1000);
  expect(log).toEqual(['kept ends', 'kept shown']);
});
