/** Where something was in the last moments. A full path forgets its oldest place. */
import { Vector3 } from 'three';

const capacity = 160;

export class TimedPath {
  size = 0;

  private first = 0; // slot of the oldest place
  private readonly times = new Float64Array(capacity); // s
  private readonly places = Array.from({ length: capacity }, () => new Vector3());

  /** The newest place; null for an empty path. */
  get last(): Readonly<Vector3> | null {
    return this.size > 0 ? this.places[this.slot(this.size - 1)] : null;
  }

  /** A frame in which no time has passed moves the newest place. */
  push(time: number, place: Readonly<Vector3>): void {
    const isSameMoment = this.size > 0 && this.times[this.slot(this.size - 1)] === time;
    if (!isSameMoment) {
      if (this.size === capacity) this.dropOldest();
      this.size++;
    }
    const slot = this.slot(this.size - 1);
    this.times[slot] = time;
    this.places[slot].copy(place);
  }

  /** Forgets what lies before `since`, but for the one place that the path up to there needs. */
  prune(since: number): void {
    while (this.size > 2 && this.times[this.slot(1)] < since) this.dropOldest();
  }

  clear(): void {
    this.size = 0;
  }

  /** Writes the place at that time into `out`; false when the path doesn't reach back so far. */
  at(time: number, out: Vector3): boolean {
    if (this.size === 0 || time < this.times[this.first]) return false;
    let newer = this.size - 1;
    while (newer > 1 && this.times[this.slot(newer - 1)] > time) newer--;
    const b = this.slot(newer);
    const a = this.slot(Math.max(0, newer - 1));
    const share = Math.min(1, (time - this.times[a]) / Math.max(1e-6, this.times[b] - this.times[a]));
    out.lerpVectors(this.places[a], this.places[b], share);
    return true;
  }

  private slot(index: number): number {
    return (this.first + index) % capacity;
  }

  private dropOldest(): void {
    this.first = (this.first + 1) % capacity;
    this.size--;
  }
}
