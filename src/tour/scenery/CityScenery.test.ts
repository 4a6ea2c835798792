import { Fog, Mesh, MeshBasicMaterial, MeshStandardMaterial, Scene } from 'three';
import { expect, it } from 'vitest';
import { tourCity } from '#tour/data/index';
import { classicFog } from '#view/cityScenery';
import { CityScenery } from './CityScenery';

const rio = tourCity('rio')?.scene ?? null;

function makeRoom() {
  const scene = new Scene();
  const fog = new Fog(classicFog, 7, 22);
  scene.fog = fog;
  const floor: Mesh = new Mesh(undefined, new MeshBasicMaterial());
  const wall: Mesh = new Mesh(undefined, new MeshBasicMaterial());
  const underShadow = new Mesh(undefined, new MeshBasicMaterial());
  scene.add(floor, wall);
  const scenery = new CityScenery({ scene, floor, walls: [wall], underShadow });
  return { scene, fog, floor, wall, underShadow, scenery };
}

const colourOf = ({ material }: Mesh) =>
  material instanceof MeshBasicMaterial || material instanceof MeshStandardMaterial
    ? material.color.getHex()
    : null;

it('a city takes the place of the room, and leaves nothing behind', () => {
  const { scene, fog, floor, wall, scenery } = makeRoom();
  scenery.set(rio, 'rio', false, 0);
  expect([floor.visible, wall.visible, scene.children.length]).toEqual([false, false, 3]);
  expect(fog.color.getHex()).not.toBe(classicFog);
  scenery.set(null, null, false, 0);
  expect([floor.visible, wall.visible, scene.children.length]).toEqual([true, true, 2]);
  expect([colourOf(floor), colourOf(wall), fog.color.getHex()]).toEqual([0xffffff, 0xffffff, classicFog]);
});

it('the floor follows when the arena changes to another room under a city', () => {
  const { scene, fog, floor, scenery } = makeRoom();
  scenery.set(rio, 'rio', false, 0);
  const boards = new MeshStandardMaterial();
  floor.material = boards;
  scenery.frame();
  expect(scene.getObjectByName('tour-venue-floor')).toHaveProperty('material', boards);
  expect(colourOf(floor)).not.toBe(0xffffff);
  scenery.set(null, null, false, 0);
  expect([colourOf(floor), fog.color.getHex()]).toEqual([0xffffff, 0x4a3426]);
});

it('the shadow under the table is softer on a mat than on the boards of the detailed room', () => {
  const { floor, underShadow, scenery } = makeRoom();
  const { material } = underShadow;
  scenery.set(rio, 'rio', false, 0);
  expect(material.opacity).toBe(1); // the plain room's own is soft enough
  floor.material = new MeshStandardMaterial();
  scenery.frame();
  expect(material.opacity).toBe(0.75);
  scenery.set(null, null, false, 0);
  expect(material.opacity).toBe(1);
});

it('a city that was left before it showed changes nothing', () => {
  const { fog, floor, scenery } = makeRoom();
  fog.color.set(0x123456);
  floor.visible = false; // behind a background of the player's own
  scenery.set(null, null, false, 0);
  expect([floor.visible, fog.color.getHex()]).toEqual([false, 0x123456]);
});
