/** Hands out the slots of a buffer in a circle, the oldest again first, and knows what to upload. */
export class SlotRing {
  taken = 0; // slots handed out so far

  private next = 0;
  private low = Number.POSITIVE_INFINITY;
  private high = -1;
  private readonly changed = { first: 0, count: 0 };

  constructor(private readonly capacity: number) {
    if (!Number.isInteger(capacity) || capacity <= 0) throw new Error('bad capacity');
  }

  take(): number {
    const slot = this.next;
    this.next = (slot + 1) % this.capacity;
    this.low = Math.min(this.low, slot);
    this.high = Math.max(this.high, slot);
    this.taken++;
    return slot;
  }

  /** The range that holds every slot taken since the last call; null for none. The record is used again. */
  flush(): Readonly<{ first: number; count: number }> | null {
    if (this.high < 0) return null;
    this.changed.first = this.low;
    this.changed.count = this.high - this.low + 1;
    this.low = Number.POSITIVE_INFINITY;
    this.high = -1;
    return this.changed;
  }
}
