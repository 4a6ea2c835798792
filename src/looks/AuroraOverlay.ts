/** Northern lights that drift over the table top. */
import {
  AdditiveBlending,
  Color,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  type Scene,
  type Texture,
} from 'three';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { auroraOverlayTexture } from '#paint/tablePatterns';

const { width, length, height } = basePhysicsConfig.table;
const dark = new Color(0x0f2436);
const bright = new Color(0x1f8f7a);

export class AuroraOverlay {
  private readonly texture: Texture;
  private readonly mesh: Mesh<PlaneGeometry, MeshBasicMaterial>;

  constructor(scene: Scene, accents: readonly number[]) {
    this.texture = auroraOverlayTexture(accents);
    this.mesh = new Mesh(
      new PlaneGeometry(width, length),
      new MeshBasicMaterial({
        map: this.texture,
        transparent: true,
        blending: AdditiveBlending,
        depthWrite: false,
      }),
    );
    this.mesh.rotation.x = -Math.PI / 2;
    this.mesh.position.y = height + 0.0008;
    this.mesh.renderOrder = 1;
    this.mesh.userData.tableOverlay = true; // counts as light of the table top
    scene.add(this.mesh);
  }

  update(timeS: number, apron: Color): void {
    this.texture.offset.set(0.2 * Math.sin(0.11 * timeS), (0.025 * timeS) % 1);
    this.mesh.material.opacity = 0.42 + 0.14 * Math.sin(0.7 * timeS);
    apron.lerpColors(dark, bright, 0.5 + 0.5 * Math.sin(1.1 * timeS));
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
    this.texture.dispose();
  }
}
