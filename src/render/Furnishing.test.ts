/*
 * Each case changes the floor or the background of a plain room, runs `update()` and checks
 * whether the furnishing shows. The second half undoes the change on the same room, so a stale
 * state left by the first would be noticed.
 */
import { Color, MeshStandardMaterial, Scene, Texture } from 'three';
import { expect, it } from 'vitest';
import { buildPlainRoom, type PlainRoom } from './plainRoom';

it.each<[string, boolean, (scene: Scene, room: PlainRoom) => void]>([
  ['the plain room', true, () => {}],
  [
    'a city or a picture, which hide the floor',
    false,
    (_, { floor }) => {
      // `update()` copies this flag to the furnishing's root.
      floor.visible = false;
    },
  ],
  [
    'a hall of another colour',
    true,
    (scene) => {
      scene.background = new Color(0x203040);
    },
  ],
  [
    'the detailed room',
    true,
    (_, { floor }) => {
      floor.material = new MeshStandardMaterial();
    },
  ],
])('lamps and posters hang in %s: %s', (_, hang, change) => {
  const scene = new Scene();
  const backdrop = new Texture();
  scene.background = backdrop;
  const room = buildPlainRoom(scene);
  // Kept because one case swaps the material.
  const { material } = room.floor;

  change(scene, room);
  room.furnishing.update();
  expect(room.furnishing.root.visible).toBe(hang);

  room.floor.visible = true;
  room.floor.material = material;
  scene.background = backdrop;
  room.furnishing.update();
  expect(room.furnishing.root.visible).toBe(true);
});
