import { type Material, Mesh, MeshBasicMaterial, RingGeometry, type Scene } from 'three';
import { clientConfig } from '#clientConfig';
import { basePhysicsConfig } from '#core/physics/physicsConfig';

const { bounceMarker: cfg, fx } = clientConfig.visuals;

/** A ring on the table where the ball last came down. */
export class BounceMarker {
  readonly mesh: Mesh<RingGeometry, Material>;
  private at = Number.NEGATIVE_INFINITY; // ms

  constructor(scene: Scene) {
    const material = new MeshBasicMaterial({
      color: cfg.color,
      transparent: true,
      opacity: 0,
      depthWrite: false,
    });
    this.mesh = new Mesh(new RingGeometry(0.72 * cfg.radius, cfg.radius, 40), material);
    this.mesh.rotation.x = -Math.PI / 2;
    this.mesh.renderOrder = 3;
    this.mesh.visible = false;
    scene.add(this.mesh);
  }

  mark(x: number, z: number, now: number): void {
    this.mesh.position.set(x, basePhysicsConfig.table.height + 0.0025, z);
    this.at = now;
  }

  update(now: number, pops: boolean): void {
    const { mesh } = this;
    const age = now - this.at;
    const strength = Math.min(1, Math.max(0, 1 - (age - cfg.holdMs) / cfg.fadeMs));
    mesh.visible = strength > 0;
    if (!mesh.visible) return;
    mesh.material.opacity = cfg.opacity * strength;
    const pop = pops ? Math.max(0, 1 - age / fx.bounce.markerPopMs) : 0;
    const size = 1 + (fx.bounce.markerPop - 1) * pop * pop;
    mesh.scale.set(size, size, 1);
  }
}
