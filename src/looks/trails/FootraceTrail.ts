/** Footprints, left and right in turn. The first one after a bounce treads on the table. */
import { MathUtils, Matrix4, Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { isOverTable } from '#core/physics/physicsConfig';
import { type Mark, MarkTrail } from './MarkTrail';
import { sole } from './shapes';
import { tableTop } from './space';
import type { TrailContact, TrailTargets } from './trail';

export class FootraceTrail extends MarkTrail {
  private foot: 1 | -1 = 1;
  /**
   * Set by a bounce and used up by the next mark laid, which may come some frames later.
   */
  private treads = false; // the next one lands on the table

  constructor(style: TrailStyle, targets: TrailTargets) {
    super(style, targets, { shape: sole, count: 20, step: 0.5, gap: 0.35, scale: 4 });
  }

  /**
   * The foot changes before it is used, so the very first print has side -1. A new run doesn't
   * reset it.
   */
  protected placed(mark: Mark): void {
    this.foot = this.foot === 1 ? -1 : 1;
    mark.side = this.foot;
    if (this.treads) mark.flatAt = this.tracker.clock;
    this.treads = false;
  }

  contact({ kind, pos }: Readonly<TrailContact>): void {
    if (kind === 'bounce') {
      this.treads = true;
      return;
    }
    // Only prints already laid get an end, so those of the new run start untouched.
    this.endAll(0.03);
    this.restart(pos);
  }

  protected draw(mark: Readonly<Mark>, age: number, left: number): void {
    const { tracker } = this;
    const { ballSize, clock } = tracker;
    const lainS = clock - mark.flatAt;
    // A print that never trod has flatAt at infinity, which gives 0 here. One that did lies flat
    // for 0.04 s, is half raised at 0.06 s and back in its flight pose at 0.08 s.
    const flatness = lainS >= 0 ? 1 - MathUtils.smoothstep(lainS, 0.04, 0.08) : 0;
    place.copy(mark.pos).addScaledVector(mark.across, mark.side * 0.11 * ballSize);
    if (flatness > 0 && isOverTable(place.x, place.z)) place.y = Math.max(place.y, tableTop + 0.003);
    this.frame(mark, flatness, matrix);
    // A negative x scale mirrors the sole for the other foot. The position is set after scaling,
    // so the scale doesn't touch it.
    matrix.scale(scale.set(mark.side * ballSize, ballSize, ballSize)).setPosition(place);
    this.batch.add(matrix, tracker.colour(0), 0.95 * left * this.shown(mark, age), tracker.colour(1));
  }
}

const place = new Vector3();
const scale = new Vector3();
const matrix = new Matrix4();
