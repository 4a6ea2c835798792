import { type Camera, type Material, Mesh, MeshBasicMaterial, RingGeometry, type Scene } from 'three';
import { clientConfig } from '#clientConfig';
import type { Vec3 } from '#core/maths/vec3';

const cfg = clientConfig.visuals.fx.smashCue;

/** A pulsing ring round a ball that is there to be smashed. */
export class SmashCue {
  readonly mesh: Mesh<RingGeometry, Material>;
  on = false;

  constructor(scene: Scene) {
    const { color, opacity, radius, width } = cfg;
    const material = new MeshBasicMaterial({ color, transparent: true, opacity, depthWrite: false });
    this.mesh = new Mesh(new RingGeometry(radius - width, radius, 48), material);
    this.mesh.renderOrder = 11;
    this.mesh.visible = false;
    scene.add(this.mesh);
  }

  /** Whether the last picture had it. */
  get shown(): boolean {
    return this.mesh.visible;
  }

  update(now: number, ball: Readonly<Vec3>, ballVisible: boolean, camera: Camera): void {
    const { mesh } = this;
    mesh.visible = this.on && ballVisible;
    if (!mesh.visible) return;
    const pulse = 0.5 + 0.5 * Math.sin((2 * Math.PI * cfg.pulseHz * now) / 1000);
    mesh.material.opacity = cfg.opacity * (0.55 + 0.45 * pulse);
    mesh.position.set(ball.x, ball.y, ball.z);
    mesh.quaternion.copy(camera.quaternion);
  }
}
