/** Records made once and used again in a circle, the oldest first. */
import type { Vector3 } from 'three';

export class Ring<T> {
  readonly items: readonly T[];
  private next = 0;

  constructor(count: number, make: () => T) {
    this.items = Array.from({ length: count }, make);
  }

  take(): T {
    const item = this.items[this.next];
    this.next = (this.next + 1) % this.items.length;
    return item;
  }

  /** 1 is the record taken last. */
  recent(back: number): T {
    const { length } = this.items;
    return this.items[(this.next - back + length) % length];
  }
}

/** The fitting record that is nearest to a place; null when none fits. */
export function nearest<T extends { pos: Vector3 }>(
  items: readonly T[],
  place: Readonly<Vector3>,
  fits: (item: T) => boolean,
): T | null {
  let found: T | null = null;
  for (const item of items) {
    if (!fits(item)) continue;
    if (!found || item.pos.distanceToSquared(place) < found.pos.distanceToSquared(place)) found = item;
  }
  return found;
}
