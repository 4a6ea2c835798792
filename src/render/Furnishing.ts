/**
 * What makes a club of the plain room: lamps, posters, panelling, a court. Two sheer pictures, right before the bricks
 * and on the boards.
 */
import { Group, Mesh, MeshBasicMaterial, type Scene, type Texture } from 'three';
import { hallFloor, hallFloorTexture, hallWall, hallWallTexture } from '#paint/hallPictures';
import type { Flat } from './plainRoom';

export class Furnishing {
  readonly root = new Group();
  private readonly onFloor: MeshBasicMaterial;
  private readonly onWall: MeshBasicMaterial;
  private readonly boards; // of the plain room
  private readonly backdrop;

  constructor(
    private readonly scene: Scene,
    private readonly floor: Flat,
    walls: readonly [Flat, Flat],
  ) {
    this.boards = floor.material;
    this.backdrop = scene.background;
    this.onFloor = sheer(hallFloorTexture(), floor, hallFloor);
    this.onWall = sheer(hallWallTexture(), walls[0], hallWall);
    this.root.add(before(floor, this.onFloor), ...walls.map((wall) => before(wall, this.onWall)));
    scene.add(this.root);
  }

  /** It goes with the plain room alone: not with a city, a bought background or the detailed room. */
  update(): void {
    const { floor, scene } = this;
    this.root.visible = floor.visible && floor.material === this.boards && scene.background === this.backdrop;
  }

  dispose(): void {
    this.root.removeFromParent();
    for (const material of [this.onFloor, this.onWall]) {
      material.map?.dispose();
      material.dispose();
    }
  }
}

/** Beyond its edges the picture goes on as it ends there. */
function sheer(map: Texture, { geometry }: Flat, picture: typeof hallWall): MeshBasicMaterial {
  const { width, height } = geometry.parameters;
  map.repeat.set(width / picture.width, height / picture.height);
  map.center.set(0.5, picture.origin);
  return new MeshBasicMaterial({ map, transparent: true, depthWrite: false, fog: false });
}

function before(surface: Flat, material: MeshBasicMaterial): Mesh {
  const mesh = new Mesh(surface.geometry, material);
  mesh.position.copy(surface.position);
  mesh.rotation.copy(surface.rotation);
  mesh.translateZ(0.002);
  mesh.renderOrder = -1; // under every shadow
  return mesh;
}
