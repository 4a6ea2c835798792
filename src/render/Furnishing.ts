/**
 * What makes a club of the hall, plain or detailed: lamps, posters, panelling, a court, benches. All but the benches are
 * two sheer pictures, right before the bricks and on the boards. They bring their light along: lit ones would shade most
 * of the screen a second time.
 */
import { Color, Group, Mesh, MeshBasicMaterial, type Scene, type Texture } from 'three';
import { hallFloor, hallFloorTexture, hallWall, hallWallTexture } from '#paint/hallPictures';
import { benchGeometry } from './benches';
import type { Flat } from './plainRoom';

const white = new Color(0xffffff);
const colourShare = 0.7; // of the light in a hall of one colour

export class Furnishing {
  readonly root = new Group();
  private readonly materials: readonly MeshBasicMaterial[];
  private litFor: Scene['background'];

  constructor(
    private readonly scene: Scene,
    private readonly floor: Flat,
    walls: readonly [Flat, Flat],
  ) {
    this.litFor = scene.background;
    const onFloor = sheer(hallFloorTexture(), floor, hallFloor);
    const onWall = sheer(hallWallTexture(), walls[0], hallWall);
    const bench = new MeshBasicMaterial({ vertexColors: true, fog: false });
    this.materials = [onFloor, onWall, bench];
    this.root.add(
      before(floor, onFloor),
      ...walls.map((wall) => before(wall, onWall)),
      new Mesh(benchGeometry(), bench),
    );
    scene.add(this.root);
  }

  /** It goes with a city and with a picture, and stands in the light of a hall of another colour. */
  update(): void {
    this.root.visible = this.floor.visible;
    const { background } = this.scene;
    if (background === this.litFor) return;
    this.litFor = background;
    const light = white.clone();
    if (background instanceof Color) {
      const { r, g, b } = background;
      light.lerp(background.clone().multiplyScalar(1 / Math.max(r, g, b, 0.001)), colourShare);
    }
    for (const { color } of this.materials) color.copy(light);
  }
}

/** Beyond its edges the picture goes on as it ends there. */
function sheer(map: Texture, { geometry }: Flat, picture: typeof hallWall): MeshBasicMaterial {
  const { width, height } = geometry.parameters;
  map.repeat.set(width / picture.width, height / picture.height);
  map.center.set(0.5, picture.origin);
  return new MeshBasicMaterial({
    map,
    transparent: true,
    depthWrite: false,
    fog: false,
    polygonOffset: true, // 2 mm alone don't hold where the floor runs past the camera
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -16,
  });
}

function before(surface: Flat, material: MeshBasicMaterial): Mesh {
  const mesh = new Mesh(surface.geometry, material);
  mesh.position.copy(surface.position);
  mesh.rotation.copy(surface.rotation);
  mesh.translateZ(0.002);
  mesh.renderOrder = -1; // under every shadow
  return mesh;
}
