/** How a drawn ball gives way: flattened by each contact, swinging back, stretched by its own speed. */
import { Vector3 } from 'three';
import { up } from './space';
import type { BallSquash, TrailContact } from './trail';

/** On a slow device, a longer step would swing the spring ever wider. */
export const longestStepS = 0.05;

export class SquashSpring {
  private readonly shown = { dir: new Vector3(), k: 0 };
  private readonly dir = new Vector3().copy(up);
  private k = 0;
  private speed = 0;

  contact({ kind, vel, strength }: Readonly<TrailContact>): void {
    this.speed = 0;
    if (kind === 'bounce') {
      this.k = -0.3 * Math.min(1, 2 * strength);
      this.dir.copy(up);
      return;
    }
    this.k = -0.42 * Math.min(1.2, 0.5 + strength);
    if (vel && Math.hypot(vel.x, vel.y, vel.z) > 0.001) this.dir.copy(vel).normalize();
  }

  update(dtS: number): void {
    const stepS = Math.min(dtS, longestStepS);
    this.speed += (-420 * this.k - 16 * this.speed) * stepS;
    this.k += this.speed * stepS;
  }

  /** For a ball that flies in that direction. The record is used again. */
  squash(direction: Readonly<Vector3>, ballSpeed: number): BallSquash | null {
    const { shown } = this;
    const swings = Math.abs(this.k) > 0.02;
    shown.dir.copy(swings ? this.dir : direction);
    shown.k = swings ? this.k : ballSpeed < 0.1 ? 0 : Math.min(0.15, 0.015 * ballSpeed);
    return Math.abs(shown.k) < 0.003 ? null : shown;
  }
}
