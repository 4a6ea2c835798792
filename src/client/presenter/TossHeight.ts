import { clamp } from '#core/maths/detMath';
import type { PhysicsConfig } from '#core/physics/physicsConfig';

const clearlyHigher = 1.05; // than a plain toss

/** How high a tossed ball flies, 0 to 1. A plain toss isn't worth a meter. */
export class TossHeight {
  private readonly hand: number; // m above the floor
  private readonly plain: number; // m above the hand
  private readonly highest: number;
  private isShown = false;

  constructor({ gravity, serve, table }: PhysicsConfig) {
    const riseOf = (speed: number): number => (speed * speed) / (2 * gravity);
    this.hand = table.height + serve.holdHeight;
    this.plain = riseOf(serve.tossSpeed);
    this.highest = riseOf(serve.maxTossSpeed);
  }

  newToss(): void {
    this.isShown = false;
  }

  level(ballY: number): number | null {
    const height = ballY - this.hand;
    if (height > clearlyHigher * this.plain) this.isShown = true;
    return this.isShown ? clamp(height / this.highest, 0, 1) : null;
  }
}
