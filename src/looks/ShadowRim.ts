/** On a dark table no shadow can be seen, and with it how high the ball flies. So a ring of light stands round it. */
import { AdditiveBlending, Mesh, MeshBasicMaterial, PlaneGeometry, type Scene } from 'three';
import type { Vec3 } from '#core/maths/vec3';
import { basePhysicsConfig, isOverTable } from '#core/physics/physicsConfig';
import { glowCanvas, spriteCanvasTexture } from '#paint/canvas';
import { white } from '#paint/colours';

const tableTop = basePhysicsConfig.table.height;
const size = 0.15; // m, where the ball touches the table
const growth = 1.2; // a metre of height

export class ShadowRim {
  private readonly texture = spriteCanvasTexture(paintRim);
  private readonly mesh = new Mesh(
    new PlaneGeometry(size, size),
    new MeshBasicMaterial({
      map: this.texture,
      transparent: true,
      blending: AdditiveBlending,
      depthWrite: false,
    }),
  );

  constructor(scene: Scene) {
    this.mesh.rotation.x = -Math.PI / 2;
    this.mesh.renderOrder = 2;
    this.mesh.visible = false;
    scene.add(this.mesh);
  }

  update(ball: Readonly<Vec3> | null): void {
    const { mesh } = this;
    mesh.visible = ball !== null && isOverTable(ball.x, ball.z) && ball.y > tableTop;
    if (!ball || !mesh.visible) return;
    const height = ball.y - tableTop;
    mesh.position.set(ball.x, tableTop + 0.002, ball.z);
    mesh.scale.setScalar(1 + growth * height);
    mesh.material.opacity = Math.max(0.3, 0.75 - 0.6 * height);
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
    this.texture.dispose();
  }
}

function paintRim(): HTMLCanvasElement {
  return glowCanvas(64, [
    [0.3, white(0)],
    [0.5, white(0.8)],
    [0.65, white(0.5)],
    [1, white(0)],
  ]);
}
