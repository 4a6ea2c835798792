import { Mesh, MeshBasicMaterial, PlaneGeometry, type Scene, type Texture } from 'three';
import { basePhysicsConfig, isOverTable } from '#core/physics/physicsConfig';
import { SHADOW_BLOB_RADIUS } from '#paint/arenaTextures';

interface ShadowSpread {
  readonly grow: number; // per metre of height
  readonly fade: number; // share of the opacity lost per metre of height
  readonly min: number; // share of the opacity that stays
}

const ballSpread: ShadowSpread = { grow: 1.2, fade: 0.9, min: 0.15 };
const tableTop = basePhysicsConfig.table.height;

/** A soft disc under an object: on the table when it is over it, else on the floor. */
export class BlobShadow {
  readonly mesh: Mesh<PlaneGeometry, MeshBasicMaterial>;

  constructor(
    scene: Scene,
    texture: Texture,
    size: number,
    private readonly spread: ShadowSpread = ballSpread,
  ) {
    const side = size / SHADOW_BLOB_RADIUS;
    const material = new MeshBasicMaterial({
      map: texture,
      transparent: true,
      depthWrite: false,
      opacity: 0.8,
    });
    this.mesh = new Mesh(new PlaneGeometry(side, side), material);
    this.mesh.rotation.x = -Math.PI / 2;
    this.mesh.renderOrder = 2;
    scene.add(this.mesh);
  }

  /** `tableShades`: the table top draws the shadows that fall on it by itself. */
  place(x: number, y: number, z: number, opacity: number, tableShades: boolean, scale = 1): void {
    const { mesh, spread } = this;
    const onTable = isOverTable(x, z) && y > tableTop - 0.01;
    mesh.visible = !(onTable && tableShades);
    if (!mesh.visible) return;
    const ground = onTable ? tableTop + 0.0015 : 0.003;
    const height = Math.max(0, y - ground);
    mesh.position.set(x, ground, z);
    mesh.scale.setScalar((1 + height * spread.grow) * scale);
    mesh.material.opacity = opacity * Math.max(spread.min, 1 - height * spread.fade);
  }
}
