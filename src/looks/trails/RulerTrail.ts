/** The lines of a scale, long and short in turn. Every contact starts it anew. */
import { Matrix4, Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { type Mark, MarkTrail } from './MarkTrail';
import { tick } from './shapes';
import type { TrailContact, TrailTargets } from './trail';

/**
 * Turns each mark that MarkTrail hands to draw into one scaled matrix for the batch. The parity of
 * the mark's number picks both length and colour, so the two change together. The matrix and
 * vectors at the end of the module are rewritten for each mark.
 */
export class RulerTrail extends MarkTrail {
  constructor(style: TrailStyle, targets: TrailTargets) {
    super(style, targets, { shape: tick, count: 24, step: 0.35, gap: 0.3, scale: 3.4 });
  }

  protected placed(): void {}

  contact({ kind, pos }: Readonly<TrailContact>): void {
    if (kind === 'hit') this.endAll(0.02);
    this.restart(pos);
  }

  protected draw(mark: Readonly<Mark>, age: number, left: number): void {
    const { ballSize } = this.tracker;
    const length = (mark.number % 2 === 0 ? 0.42 : 0.22) * ballSize * left;
    this.frame(mark, 0, matrix);
    matrix.scale(scale.set(length, 0.045 * ballSize, ballSize));
    // setPosition replaces only the translation and keeps the scale. The shift of 0.21 is half the
    // full long line, is the same for short lines, and doesn't shrink with left.
    matrix.setPosition(place.copy(mark.pos).addScaledVector(mark.across, -0.21 * ballSize));
    this.batch.add(matrix, this.tracker.colour(mark.number % 2), 0.95 * this.shown(mark, age));
  }
}

const place = new Vector3();
const scale = new Vector3();
const matrix = new Matrix4();
