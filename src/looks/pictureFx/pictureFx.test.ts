/*
 * Tests how a picture look gets its effect and what the effects then do in a scene. The first
 * tests install a catalogue with made-up looks and ask for their effect specs. The later ones
 * build effects from handwritten specs in a bare scene, step them with chosen frame times and read
 * the meshes, sprites and point buffers directly, so nothing is rendered. The catalogue and the
 * forced effects are shared by the whole module, so they are reset after each test.
 */
import { Mesh, PerspectiveCamera, Points, Scene, Sprite } from 'three';
import { afterEach, expect, it } from 'vitest';
import { builtInCatalogue } from '#core/catalogue/builtInCatalogue';
import { catalogueHash } from '#core/catalogue/catalogueHash';
import { installCatalogue } from '#core/catalogue/currentCatalogue';
import type { LookItem } from '#core/catalogue/lookTypes';
import type { LooksTargets } from '#view/sceneLooks';
import { PaddleFx } from './PaddleFx';
import { forcePictureFx, paddlePictureFx, tablePictureFx } from './pictureFxSpecs';
import { TableFx } from './TableFx';

/**
 * Each name repeats a different letter, so an assertion on a glow address can tell which file was
 * chosen.
 */
const high = `${'a'.repeat(64)}.webp`;
const low = `${'b'.repeat(64)}.webp`;
const glow = `${'c'.repeat(64)}.webp`;

/**
 * Starts from the built-in items on each call, so a second call in a test replaces the looks of
 * the first. The hash is worked out from the very items and sets that are installed.
 */
function publish(...looks: LookItem[]): void {
  const items = [...builtInCatalogue.items, ...looks];
  const { sets } = builtInCatalogue;
  installCatalogue({ version: 1, hash: catalogueHash(items, sets), items, sets });
}

/**
 * The constant assertion keeps the tier as a literal, which the item type needs.
 */
const sold = { name: 'New', tier: 'common', price: 100, onSale: true, addedAt: 0 } as const;
/**
 * Spreading false adds nothing, so the art has no glow entry at all unless glows is set.
 */
const table = (fx: string, glows = false): LookItem => ({
  ...sold,
  id: 'table-new',
  type: 'table',
  art: {
    kind: 'image',
    files: { high, low, ...(glows && { glow }) },
    colors: { surface: 1, highlight: 2 },
    fx,
  },
});
const paddle = (fx: string): LookItem => ({
  ...sold,
  id: 'paddle-new',
  type: 'paddle',
  art: { kind: 'image', files: { high, low }, colors: { rubber: 0x204060, handle: 0 }, fx },
});

afterEach(() => {
  forcePictureFx({});
  installCatalogue(builtInCatalogue);
});

it('a picture look has the effect that its art names, in the colour that suits it', () => {
  publish(table('ripple'), paddle('spark'));
  expect(tablePictureFx('table-new')).toEqual({ fx: 'ripple', accent: 2, glow: null });
  // The table's accent is its highlight, but the paddle's is derived: halfway from the rubber
  // 0x204060 to white, rounded up. For red, (32 + 255) / 2 = 143.5 becomes 144, or 0x90.
  expect(paddlePictureFx('paddle-new')).toEqual({ fx: 'spark', accent: 0x90a0b0, glow: null });
  publish(table('pulse', true));
  expect(tablePictureFx('table-new')?.glow).toContain(glow);
  publish(table('hologram')); // of a newer game
  expect(tablePictureFx('table-new')).toBeNull();
  expect(tablePictureFx('table-carbon')).toBeNull();
});

it('a developer can force any effect on a picture look', () => {
  publish(table('ripple'), paddle('spark'));
  forcePictureFx({ table: 'flow', paddle: 'glow', accent: 7 });
  expect(tablePictureFx('table-new')).toMatchObject({ fx: 'flow', accent: 7 });
  // The art has no glow file, so the forced effect falls back on the low picture.
  expect(tablePictureFx('table-new')?.glow).toContain(low); // the whole table glows
  expect(paddlePictureFx('paddle-new')).toBeNull(); // nothing of it can
});

function arena() {
  const scene = new Scene();
  const renderer = { domElement: { height: 720 } };
  return {
    scene,
    targets: { scene, renderer, camera: new PerspectiveCamera(), ballSize: 0.05 } as LooksTargets,
  };
}

it('five quick bounces show four rings, and all are given back', () => {
  const { scene, targets } = arena();
  const fx = new TableFx({ fx: 'ripple', accent: 1, glow: null }, targets);
  const [group] = scene.children;
  // The whole pool is there before the first bounce, so listeners can be attached to all rings at
  // once.
  const rings = group.children.filter((child) => child instanceof Mesh);
  let given = 0;
  for (const { geometry, material } of rings) {
    geometry.addEventListener('dispose', () => given++);
    material.addEventListener('dispose', () => given++);
  }
  const shown = () => rings.filter((ring) => ring.visible).map((ring) => ring.position.x);
  // Meshes are visible by default; it takes one update to hide the unused rings.
  fx.update(0, 0.01, null);
  expect(shown()).toEqual([]);
  for (let i = 1; i <= 5; i++) {
    fx.bounce(i / 10, 0);
    fx.update(0, 0.05, null);
  }
  // In pool order and not in order of time: the fifth bounce took over the first ring, so 0.1 is
  // gone. The oldest one left is 0.2 s old and still showing.
  expect(shown()).toEqual([0.5, 0.2, 0.3, 0.4]);
  fx.update(0, 0.5, null);
  expect(shown()).toEqual([]);
  fx.dispose();
  // Four rings with a geometry and a material each.
  expect(given).toBe(8);
  expect(scene.children).toEqual([]);
});

it('no glint shines within a ball of the ball', () => {
  const { scene, targets } = arena();
  const fx = new TableFx({ fx: 'sparkle', accent: 1, glow: null }, targets);
  const points = scene.children[0].children.find((child) => child instanceof Points);
  // These are the live buffers that the effect rewrites, so they can be read again after each
  // update.
  const { position, light } = points?.geometry.attributes ?? {};
  const ball = { x: 0, y: 1, z: 0 };
  let shining = 0;
  let closest = 1;
  for (let frame = 0; frame < 2000; frame++) {
    // The two periods differ, so the ball wanders over much of the table instead of following one
    // line. The 2000 frames are about 33 seconds.
    ball.x = 0.7 * Math.sin(frame / 50);
    ball.z = 1.3 * Math.cos(frame / 31);
    fx.update(frame / 60, 1 / 60, ball);
    for (let i = 0; i < position.count; i++) {
      if (light.getY(i) <= 0) continue;
      shining++;
      closest = Math.min(closest, Math.hypot(position.getX(i) - ball.x, position.getZ(i) - ball.z));
    }
  }
  // Without this the distance check would also pass if no glint ever shone.
  expect(shining).toBeGreaterThan(10_000);
  // Slightly under the ball size of 0.05, because the buffers round places to 32-bit floats.
  expect(closest).toBeGreaterThan(0.0499);
});

it('the inked rim thickens on a hit, exactly over the paddle', () => {
  const { scene, targets } = arena();
  const racket = new Sprite();
  racket.position.set(1, 2, 3);
  racket.renderOrder = 9;
  const fx = new PaddleFx({ fx: 'outline', accent: 1, glow: null }, targets, racket);
  const [rim] = scene.children[0].children;
  // No hit has happened yet, so the rim has to stay hidden.
  fx.update(0, 0.1);
  expect(rim.visible).toBe(false);
  fx.hit(racket.position, null);
  fx.update(0, 0.1);
  expect(rim).toMatchObject({ visible: true, position: { x: 1, y: 2, z: 3 }, renderOrder: 9.2 });
  // Now 0.3 s after the hit, by which time flash and fade must both be over.
  fx.update(0, 0.2);
  expect(rim.visible).toBe(false);
});

it('sparks fly from a hit, at most for as long as they may', () => {
  const { scene, targets } = arena();
  const fx = new PaddleFx({ fx: 'spark', accent: 1, glow: null }, targets, new Sprite());
  const points = scene.children[0].children.find((child) => child instanceof Points);
  const { position, light } = points?.geometry.attributes ?? {};
  fx.update(0, 0.1);
  expect(points?.visible).toBe(false);
  // The second round shows that the same sparks can be launched again after they have died.
  for (let hit = 0; hit < 2; hit++) {
    fx.hit({ x: 0, y: 1, z: 1.5 }, { x: 0, y: 0, z: -8 });
    fx.update(0, 0.1);
    expect(points?.visible).toBe(true);
    for (let i = 0; i < position.count; i++) {
      // Even the shortest-lived spark must still be alight 0.1 s after the hit.
      expect(light.getY(i)).toBeGreaterThan(0);
      // Less than 0.3 m in 0.1 s, so this also holds the average speed under 3 m/s, although the
      // ball flies at 8.
      expect(Math.hypot(position.getX(i), position.getY(i) - 1, position.getZ(i) - 1.5)).toBeLessThan(0.3);
    }
    fx.update(0, 0.25);
    expect(points?.visible).toBe(false);
  }
});
