/*
 * Drives TableFrames by hand through its choices, its lit room and a late picture. makeTable gives
 * it a real scene but a fake renderer that holds back shader compiles and records uploads;
 * makeRoom gives it a fake lit room that records foot lists and notes when the picture is
 * disposed. Each test sets the order itself: compiled() lets the waiting shaders finish, settled()
 * lets promise callbacks run, and frame() stands for a drawn frame.
 */
import { Group, MeshStandardMaterial, PerspectiveCamera, Scene, Texture } from 'three';
import { expect, it } from 'vitest';
import { type LitRoomApi, TableFrames, type TableFramesTargets } from './TableFrames';
import type { TableFoot } from './tableFrameGeometry';

/** A table whose shaders are ready when the test says so. */
function makeTable() {
  const scene = new Scene();
  const classic = { apron: new Group(), frame: new Group() };
  const compiling: (() => void)[] = [];
  const uploaded: Texture[] = [];
  const renderer: TableFramesTargets['renderer'] = {
    extensions: { has: () => true },
    // Saying yes to every extension sends TableFrames down its compileAsync path, the one that can
    // be held back.
    compile: () => new Set(),
    compileAsync: (group) => new Promise((resolve) => compiling.push(() => resolve(group))),
    initTexture: (texture) => void uploaded.push(texture),
  };
  const frames = new TableFrames({
    scene,
    renderer,
    camera: new PerspectiveCamera(),
    dims: { width: 1.525, length: 2.74, top: 0.76 },
    thick: 0.03,
    classic,
  });
  // The classic groups are never added to this scene, so its children are just the built frames,
  // and the classic one is told by its visible flag. Two frames left standing together would show
  // up as two names.
  const shown = () => [
    ...scene.children.map(({ name }) => name),
    ...(classic.frame.visible ? ['classic'] : []),
  ];
  const compiled = async () => {
    for (const done of compiling.splice(0)) done();
    await settled();
  };
  return { frames, shown, compiled, uploaded };
}

/**
 * A timer fires only after the queued promise callbacks have run, so chained then steps are done
 * by the time this resolves.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

function makeRoom() {
  const picture = new Texture();
  let dropped = false;
  picture.addEventListener('dispose', () => {
    dropped = true;
  });
  const feet: TableFoot[][] = [];
  const room: LitRoomApi = {
    anisotropy: 4,
    material: (params) => new MeshStandardMaterial(params),
    loadMap: async () => picture,
    feet: (list) => void feet.push([...list]),
  };
  return { room, picture, feet, dropped: () => dropped };
}

it('the first frame of the game already shows the chosen table frame', () => {
  const { frames, shown } = makeTable();
  // No frame() call has come before, so select swaps at once instead of waiting for shaders.
  frames.select('wood');
  expect(shown()).toEqual(['table-frame-wood']);
  frames.select('marble');
  expect(shown()).toEqual(['classic']);
});

it('a frame replaces the old one when its shaders are ready, and only the last choice does', async () => {
  const { frames, shown, compiled } = makeTable();
  frames.frame(true);
  frames.select('wood');
  frames.select('metal');
  expect(shown()).toEqual(['classic']);
  // Both compiles finish here, but wood holds token 1 and the latest is 2, so wood is disposed and
  // metal goes in.
  await compiled();
  expect(shown()).toEqual(['table-frame-metal']);
  frames.select('futuristic');
  // Classic has nothing to compile: it swaps at once and raises the token to 4, which makes
  // futuristic, with token 3, stale when its shaders finish.
  frames.select('classic');
  await compiled();
  expect(shown()).toEqual(['classic']);
});

it('the picture comes once the lit room stays, in a quiet frame', async () => {
  const { frames, uploaded } = makeTable();
  const { room, picture, feet } = makeRoom();
  frames.select('metal');
  frames.setRoom(room);
  await settled();
  frames.frame(true);
  expect(frames.textured).toBe(false);

  frames.allowTextures();
  await settled();
  frames.frame(false);
  expect(uploaded).toEqual([]);
  frames.frame(true);
  expect(uploaded).toEqual([picture]);
  expect(frames.textured).toBe(true);

  frames.select('classic');
  expect(feet.at(-1)?.map(({ x, z, w }) => [x.toFixed(4), z.toFixed(2), w])).toEqual([
    ['-0.6425', '-1.07', 0],
    ['-0.6425', '1.07', 0],
    ['0.6425', '-1.07', 0],
    ['0.6425', '1.07', 0],
  ]);
});

it('a picture that arrives as the lit room goes is thrown away', async () => {
  const { frames, uploaded } = makeTable();
  const { room, dropped } = makeRoom();
  frames.select('wood');
  frames.setRoom(room);
  frames.allowTextures();
  await settled();
  // The picture is already pending by now. Losing the room leaves it pending, and the next quiet
  // frame finds no room and disposes it without an upload.
  frames.setRoom(null);
  frames.frame(true);
  expect(frames.textured).toBe(false);
  expect(uploaded).toEqual([]);
  expect(dropped()).toBe(true);
});
