/**
 * The ball of the arena: it turns with its spin in flight and shows its face to the camera at rest.
 *
 * A real ball spins far too fast to be seen turning. The drawn rate grows with the spin but never passes a bound at
 * which the eye can still follow the markings.
 */
import {
  Euler,
  Mesh,
  MeshBasicMaterial,
  NoBlending,
  Quaternion,
  SphereGeometry,
  type Texture,
  Vector3,
} from 'three';
import { clientConfig } from '#clientConfig';
import type { BallShading } from '#core/catalogue/lookTypes';
import type { Vec3 } from '#core/maths/vec3';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { BALL_SHADE_CODES, ballShaderPatch } from '#paint/ballShading';

const cfg = clientConfig.visuals.ball;
const restSpin = 1; // rad/s
const still: Readonly<Vec3> = { x: 0, y: 0, z: 0 };

export const drawnBallRadius = basePhysicsConfig.ball.radius * cfg.visualScale;

/** How fast a ball of this spin is drawn turning, rad/s. */
export function visualSpinRate(spin: number): number {
  return spin > 0 && Number.isFinite(spin) ? cfg.maxTurnRate * (1 - Math.exp(-spin / cfg.spinKnee)) : 0;
}

export class BallMesh {
  readonly mesh: Mesh<SphereGeometry, MeshBasicMaterial>;

  private readonly shade = { value: BALL_SHADE_CODES.classic };
  private rotate = 0; // turn of its own that some looks have, degrees/s
  private turned = 0; // rad, of that turn while at rest
  private readonly ownAxis = new Vector3(0, 1, 0);

  // Scratch of the frame.
  private readonly axis = new Vector3();
  private readonly turn = new Quaternion();
  private readonly facing = new Euler(0, 0, 0, 'YXZ');

  constructor(texture: Texture) {
    const material = new MeshBasicMaterial({ map: texture, blending: NoBlending });
    material.onBeforeCompile = (shader) => ballShaderPatch(shader, this.shade);
    material.customProgramCacheKey = () => 'ball3d';
    this.mesh = new Mesh(new SphereGeometry(drawnBallRadius, ...cfg.segments), material);
  }

  setLook(mode: 'classic' | BallShading, rotateDegPerS = 0): void {
    this.shade.value = BALL_SHADE_CODES[mode];
    this.rotate = rotateDegPerS;
  }

  setTurnAxis({ x, y, z }: Readonly<Vec3>): void {
    this.ownAxis.set(x, y, z).normalize();
  }

  /** After the ball has been moved to its place, and the looks have given it its turn among see-through things. */
  update(
    visible: boolean,
    velocity: Readonly<Vec3> | null,
    spin: Readonly<Vec3> | null,
    dtS: number,
    camera: Readonly<Vec3>,
  ): void {
    const { quaternion } = this.mesh;
    const { x: vx, y: vy, z: vz } = velocity ?? still;
    const { x, y, z } = spin ?? still;
    if (this.isInHand(vx, vz, camera)) this.showOverPaddle();
    const spinRate = Math.sqrt(x * x + y * y + z * z);
    const stepS = Math.min(cfg.maxStepS, Math.max(0, dtS));
    const ownTurn = this.rotate > 0 ? (this.rotate * Math.PI * stepS) / 180 : 0;

    const atRest = Math.sqrt(vx * vx + vy * vy + vz * vz) < cfg.restSpeed && spinRate < restSpin;
    if (!visible || atRest) {
      this.reset(camera);
      if (this.rotate <= 0) return;
      this.turned = (this.turned + ownTurn) % (2 * Math.PI);
      quaternion.multiply(this.turn.setFromAxisAngle(this.ownAxis, this.turned));
      return;
    }

    const spinTurn = visualSpinRate(spinRate) * stepS;
    if (spinTurn > 0) {
      this.axis.set(x, y, z).divideScalar(spinRate);
      quaternion.premultiply(this.turn.setFromAxisAngle(this.axis, spinTurn));
    }
    if (ownTurn > 0) quaternion.premultiply(this.turn.setFromAxisAngle(this.ownAxis, ownTurn));
    if (spinTurn > 0 || ownTurn > 0) quaternion.normalize();
  }

  /** Held or tossed on the viewer's half. */
  private isInHand(vx: number, vz: number, camera: Readonly<Vec3>): boolean {
    return Math.sqrt(vx * vx + vz * vz) < cfg.restSpeed && this.mesh.position.z * camera.z > 0;
  }

  /** The player's own paddle lies over everything else, and would hide the ball that is about to be served. */
  private showOverPaddle(): void {
    this.mesh.material.transparent = true;
    this.mesh.renderOrder = 9.2;
  }

  /** Turns the ball's face to the camera. */
  reset(camera: Readonly<Vec3>): void {
    const { position, quaternion } = this.mesh;
    const x = camera.x - position.x;
    const y = camera.y - position.y;
    const z = camera.z - position.z;
    const pitch = Math.atan2(y, Math.sqrt(x * x + z * z));
    quaternion.setFromEuler(this.facing.set(-pitch, Math.atan2(x, z), 0));
  }
}
