import { DoubleSide, Mesh, MeshBasicMaterial, PlaneGeometry } from 'three';
import type { BallRing as RingStyle } from '#core/catalogue/lookTypes';
import type { Side } from '#core/physics/physicsConfig';
import { ballRingRotation } from '#paint/ballShading';
import { ballRingTexture } from '#paint/ballSurfaces';
import type { LooksTargets } from '#view/sceneLooks';
import type { LookTextures } from './LookTextures';

/** The ring around a ball. It keeps its tilt, however the ball turns. */
export class BallRing {
  viewSide: Side = 0;

  private readonly mesh = new Mesh(
    new PlaneGeometry(1, 1),
    new MeshBasicMaterial({ transparent: true, depthWrite: false, side: DoubleSide, forceSinglePass: true }),
  );
  private style: RingStyle | null = null;

  constructor(
    private readonly targets: LooksTargets,
    private readonly textures: LookTextures,
  ) {
    this.mesh.rotation.order = 'YXZ';
    this.mesh.visible = false;
    targets.scene.add(this.mesh);
  }

  wear(id: string, style: RingStyle | null): void {
    const { material } = this.mesh;
    this.style = style;
    material.map = style && this.textures.get(id, 'ring', () => ballRingTexture(id));
    material.needsUpdate = true;
  }

  update(ballVisible: boolean): void {
    const { mesh, style, targets, viewSide } = this;
    const { position, renderOrder } = targets.ball;
    mesh.visible = style !== null && ballVisible;
    if (!style || !ballVisible) return;
    const { x, y } = ballRingRotation(style.tilt, viewSide);
    mesh.rotation.set(x, y, 0);
    mesh.position.copy(position);
    mesh.scale.setScalar(style.outer * targets.ballSize);
    mesh.renderOrder = renderOrder + 0.5;
  }
}
