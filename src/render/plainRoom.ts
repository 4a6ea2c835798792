import { type Material, Mesh, MeshBasicMaterial, PlaneGeometry, type Scene } from 'three';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { brickTexture, woodTexture } from '#paint/arenaTextures';
import { canvasTexture, glowCanvas } from '#paint/canvas';
import { black } from '#paint/colours';
import { wallDistance } from '#paint/hallPictures';
import { Furnishing } from './Furnishing';

export type Flat = Mesh<PlaneGeometry, Material>;

export interface PlainRoom {
  floor: Flat;
  walls: [Flat, Flat]; // at +z and at −z
  underShadow: Mesh<PlaneGeometry, MeshBasicMaterial>; // on the floor, under the table
  furnishing: Furnishing;
}

/** A hall with a wooden floor, a brick wall behind each player and open sides that fade into the fog. Nothing is lit. */
export function buildPlainRoom(scene: Scene): PlainRoom {
  const floor: Flat = new Mesh(new PlaneGeometry(40, 40), new MeshBasicMaterial({ map: woodTexture() }));
  floor.rotation.x = -Math.PI / 2;

  const brick = new MeshBasicMaterial({ map: brickTexture(), color: 0xd9d0c8 });
  const wall = new PlaneGeometry(30, 16);
  const walls: PlainRoom['walls'] = [new Mesh(wall, brick), new Mesh(wall, brick)];
  walls[0].position.set(0, 8, wallDistance);
  walls[0].rotation.y = Math.PI;
  walls[1].position.set(0, 8, -wallDistance);

  const { width, length } = basePhysicsConfig.table;
  const underShadow = new Mesh(
    new PlaneGeometry(width + 1.2, length + 1.2),
    new MeshBasicMaterial({ map: canvasTexture(paintUnderShadow), transparent: true, depthWrite: false }),
  );
  underShadow.rotation.x = -Math.PI / 2;
  underShadow.position.y = 0.002;

  scene.add(floor, ...walls, underShadow);
  return { floor, walls, underShadow, furnishing: new Furnishing(scene, floor, walls) };
}

function paintUnderShadow(): HTMLCanvasElement {
  const stops = [
    [0, black(0.75)],
    [0.7, black(0.45)],
    [1, black(0)],
  ] as const;
  return glowCanvas(128, stops, 10);
}
