/** The fingers on the canvas. Two of them pinch; until all are lifted again, none of them moves the paddle. */

export type PinchKind = 'start' | 'move' | 'end';
export type PinchListener = (kind: PinchKind, distancePx: number) => void;

export class TwoFingers {
  onPinch: PinchListener | null = null;
  isGesture = false;
  private isPinching = false;
  private readonly touches = new Map<number, { x: number; y: number }>(); // in the order they came down

  constructor(private readonly onBegin: () => void) {}

  get count(): number {
    return this.touches.size;
  }

  /** Answers whether the finger belongs to a gesture. */
  down(id: number, x: number, y: number): boolean {
    this.touches.set(id, { x, y });
    if (this.touches.size < 2 && !this.isGesture) return false;
    if (!this.isGesture) {
      this.isGesture = true;
      this.onBegin();
    }
    if (!this.isPinching && this.touches.size >= 2) {
      this.isPinching = true;
      this.onPinch?.('start', this.distance());
    }
    return true;
  }

  move(id: number, x: number, y: number): void {
    const touch = this.touches.get(id);
    if (!touch) return;
    touch.x = x;
    touch.y = y;
    if (this.isPinching) this.onPinch?.('move', this.distance());
  }

  up(id: number): void {
    if (!this.touches.delete(id)) return;
    if (this.isPinching && this.touches.size < 2) {
      this.isPinching = false;
      this.onPinch?.('end', 0);
    }
    if (this.touches.size === 0) this.isGesture = false;
  }

  private distance(): number {
    const [first, second] = this.touches.values();
    return second ? Math.hypot(second.x - first.x, second.y - first.y) : 0;
  }
}
