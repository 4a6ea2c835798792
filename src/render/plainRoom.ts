import {
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  type Scene,
  type Texture,
} from 'three';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { brickTexture, woodTexture } from '#paint/arenaTextures';
import { canvasTexture, makeCanvas, radialGradient } from '#paint/canvas';
import { black } from '#paint/colours';
import { hallFloor, hallFloorTexture, hallWall, hallWallTexture } from '#paint/hallPictures';

type Flat = Mesh<PlaneGeometry, Material>;

export interface PlainRoom {
  floor: Flat;
  walls: [Flat, Flat]; // at +z and at −z
  underShadow: Mesh<PlaneGeometry, MeshBasicMaterial>; // on the floor, under the table
  furnishing: Group; // what makes a club of it
}

/** A hall with a wooden floor, a brick wall behind each player and open sides that fade into the fog. Nothing is lit. */
export function buildPlainRoom(scene: Scene): PlainRoom {
  const floor: Flat = new Mesh(new PlaneGeometry(40, 40), new MeshBasicMaterial({ map: woodTexture() }));
  floor.rotation.x = -Math.PI / 2;

  const brick = new MeshBasicMaterial({ map: brickTexture(), color: 0xd9d0c8 });
  const wall = new PlaneGeometry(30, 16);
  const walls: PlainRoom['walls'] = [new Mesh(wall, brick), new Mesh(wall, brick)];
  walls[0].position.set(0, 8, 9);
  walls[0].rotation.y = Math.PI;
  walls[1].position.set(0, 8, -9);

  const { width, length } = basePhysicsConfig.table;
  const underShadow = new Mesh(
    new PlaneGeometry(width + 1.2, length + 1.2),
    new MeshBasicMaterial({ map: canvasTexture(paintUnderShadow), transparent: true, depthWrite: false }),
  );
  underShadow.rotation.x = -Math.PI / 2;
  underShadow.position.y = 0.002;

  const furnishing = new Group();
  const onFloor = sheer(hallFloorTexture(), floor, hallFloor);
  const onWall = sheer(hallWallTexture(), walls[0], hallWall);
  furnishing.add(before(floor, onFloor), ...walls.map((wall) => before(wall, onWall)));

  scene.add(floor, ...walls, underShadow, furnishing);
  return { floor, walls, underShadow, furnishing };
}

/** Beyond its edges the picture goes on as it ends there. */
function sheer(map: Texture, { geometry }: Flat, picture: typeof hallWall): Material {
  const { width, height } = geometry.parameters;
  map.repeat.set(width / picture.width, height / picture.height);
  map.center.set(0.5, picture.origin);
  return new MeshBasicMaterial({ map, transparent: true, depthWrite: false, fog: false });
}

function before(surface: Flat, material: Material): Mesh {
  const mesh = new Mesh(surface.geometry, material);
  mesh.position.copy(surface.position);
  mesh.rotation.copy(surface.rotation);
  mesh.translateZ(0.002);
  mesh.renderOrder = -1; // under every shadow
  return mesh;
}

function paintUnderShadow(): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(128, 128);
  context.fillStyle = radialGradient(
    context,
    [64, 64, 10, 64, 64, 64],
    [
      [0, black(0.75)],
      [0.7, black(0.45)],
      [1, black(0)],
    ],
  );
  context.fillRect(0, 0, 128, 128);
  return canvas;
}
