/*
 * Checks how the wall loads and fits its picture, the shapes of wall and floor, and tinting, all
 * without a renderer. Fetching and bitmap decoding are faked, and texture jobs are run by hand
 * while a load is under way.
 */
import { Box3, Color, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from 'three';
import { afterEach, expect, it, vi } from 'vitest';
import { runTextureJobs } from '#paint/textureUpgrade';
import { DEFAULT_BACKDROP_BANDS } from '#view/surround';
import { TourBackdrop } from './TourBackdrop';
import { tintMaterial } from './tintMaterial';
import { surroundGeometry, venueFloorMesh } from './venueGeometry';

const makeBackdrop = () =>
  new TourBackdrop({
    name: 'wall',
    standIn: { top: 0x203040, bottom: 0x101820 },
    color: [1, 1, 1],
    fade: [0, 0, 0],
    bands: DEFAULT_BACKDROP_BANDS,
  });

afterEach(() => vi.unstubAllGlobals());

async function quietFrames(): Promise<void> {
  for (let i = 0; i < 8; i++) {
    await new Promise((done) => setTimeout(done, 0));
    runTextureJobs(true, () => {}, 1000);
  }
}

// An empty list fails without calling `onFail`. A miss after `/low` still ends as 'loaded', since
// the wall keeps the picture it has.
it.each([
  ['no picture', [], 'failed', []],
  ['one that is missing', ['/missing'], 'failed', ['/missing']],
  ['a better one that is missing', ['/low', '/missing'], 'loaded', ['/missing']],
  ['a missing one before a good one', ['/missing', '/high'], 'loaded', ['/missing']],
])('a wall with %s', async (_, files, state, failures) => {
  vi.stubGlobal('createImageBitmap', async () => ({ close() {} }));
  const backdrop = makeBackdrop();
  expect(backdrop.state).toBe('stand-in');
  const failed: string[] = [];
  const fetchPicture = async (url: string) => {
    if (url === '/missing') throw new Error('404');
    return new Blob();
  };
  // Not awaited yet: the picture may be waiting for jobs that `quietFrames` runs.
  const loading = backdrop.load(files, fetchPicture, (url) => failed.push(url));
  await quietFrames();
  await loading;
  expect([backdrop.state, failed]).toEqual([state, failures]);
  backdrop.dispose();
});

it('the picture fills nine tenths of the half circle behind the table', () => {
  const backdrop = makeBackdrop();
  backdrop.layout(60);
  expect(backdrop.painting().width).toBeCloseTo(13.29, 2);
  // The wall spans 1.235 picture widths, so the picture covers about 1 / 1.235 = 81% of it.
  expect(backdrop.tex.repeat.x).toBeCloseTo(1.235, 2);
});

it('the floor ends at the foot of the wall, and goes on behind the camera', () => {
  const wall = new Box3().setFromObject(new Mesh(surroundGeometry()));
  const floor = new Box3().setFromObject(venueFloorMesh(new MeshBasicMaterial(), 'floor'));
  // The wall is built about its circle's centre, the floor is not, so they differ by `centerZ`,
  // here 0.2.
  expect(floor.min.z).toBeCloseTo(wall.min.z + 0.2);
  expect(floor.max.z).toBeCloseTo(20);
  expect(floor.max.y).toBeCloseTo(0);
});

it.each([
  ['below the table', 0.1, 0, 1],
  ['at the foot of the wall', 0.1, -4.4, 1],
  ['at the end of the wall', 4.6, 1.1, 1],
  ['far behind the player', -19, 19, 1],
  ['behind the wall', 0.1, -4.6, 0],
  ['beside the wall', 6, 0.9, 0],
])('the floor lies once %s', (_, x, z, times) => {
  const floor = venueFloorMesh(new MeshBasicMaterial(), 'floor');
  // The ray takes the world matrix as it stands: without this the floor would still be upright.
  floor.updateMatrixWorld();
  const down = new Raycaster(new Vector3(x, 1, z), new Vector3(0, -1, 0));
  // Where one hit is due, two would mean overlapping triangles, and none a hole or a triangle
  // facing down.
  expect(down.intersectObject(floor)).toHaveLength(times);
});

it('tints take the place of each other, and leave no trace', () => {
  const material = new MeshBasicMaterial({ color: new Color(0.5, 0.5, 0.5) });
  tintMaterial(material, [0.5, 1, 1]);
  tintMaterial([material], [1, 0.5, 1]);
  // Red is back at 0.5, not 0.25, as the second tint starts from the material's own colour.
  expect(material.color.toArray()).toEqual([0.5, 0.25, 0.5]);
  tintMaterial(material, null);
  expect(material.color.toArray()).toEqual([0.5, 0.5, 0.5]);
});
