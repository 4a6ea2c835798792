/** Scraps of fruit peel that curl open, leaning left and right in turn. */
import { Color, MathUtils, Matrix4, Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { isOverTable } from '#core/physics/physicsConfig';
import { type Mark, MarkTrail } from './MarkTrail';
import { peel } from './shapes';
import { tableTop } from './space';
import type { TrailContact, TrailTargets } from './trail';

const lean = 0.3; // radians

export class PeelTrail extends MarkTrail {
  private side: 1 | -1 = 1;
  /**
   * Copied into each mark as it is laid, so a later contact doesn't recolour scraps already in the
   * air.
   */
  private muted = false; // from a bounce to the next stroke

  constructor(style: TrailStyle, targets: TrailTargets) {
    super(style, targets, { shape: peel, count: 18, step: 0.75, gap: 0.3, scale: 6.5 });
  }

  protected placed(mark: Mark): void {
    mark.side = this.side;
    mark.muted = this.muted;
    this.side = this.side === 1 ? -1 : 1;
  }

  /**
   * A hit ends the whole run and starts the leaning afresh. Other contacts only lay the newest
   * scrap down and leave the rest to age.
   */
  contact({ kind, pos }: Readonly<TrailContact>): void {
    if (kind === 'hit') {
      this.endAll(0.025);
      this.side = 1;
    } else {
      this.layNewestDown();
    }
    this.muted = kind === 'bounce';
    this.restart(pos);
  }

  private layNewestDown(): void {
    const { clock, trailS } = this.tracker;
    const newest = this.marks.recent(1);
    // Skips a scrap that has outlived the trail, one that is already ending, and a slot never
    // used, whose birth lies at minus infinity.
    if (clock - newest.born >= trailS || clock >= newest.endsAt) return;
    newest.flatAt = clock;
    // It starts to go the moment it lies down.
    newest.endsAt = clock;
    newest.endS = 0.035;
  }

  protected draw(mark: Readonly<Mark>, age: number, left: number): void {
    const { ballSize, clock } = this.tracker;
    const isFlat = clock >= mark.flatAt;
    // In flight a scrap narrows to 30% as it ends, while a flat one keeps its width.
    const narrowed = isFlat ? 1 : 0.3 + 0.7 * left;
    const opacity =
      this.shown(mark, age) * (mark.muted ? 1 : 0.9) * (isFlat ? Math.min(1, left / 0.4) : left);
    this.frame(mark, isFlat ? 1 : 0, matrix);
    // The lean is multiplied in before the scale, so it turns the scrap about its own length
    // without skewing it.
    if (!isFlat) matrix.multiply(roll.makeRotationY(-mark.side * lean));
    matrix.scale(scale.set(narrowed * ballSize, ballSize, ballSize));
    place.copy(mark.pos);
    if (isFlat && isOverTable(place.x, place.z)) place.y = tableTop + 0.002 + 0.045 * ballSize;
    matrix.setPosition(place);
    const tips = this.tracker.colour(1);
    // Copied first, because lerp and multiplyScalar would otherwise change the tracker's colour.
    skin.copy(this.tracker.colour(0));
    if (mark.muted) skin.lerp(tips, 0.35).multiplyScalar(0.85);
    // The curl is at half by 30% of the life and full at 60%.
    const curl = MathUtils.smoothstep(age, 0, 0.6) * (isFlat ? 1 : left);
    this.batch.add(matrix, skin, opacity, tips, curl);
  }
}

const place = new Vector3();
const scale = new Vector3();
const matrix = new Matrix4();
const roll = new Matrix4();
const skin = new Color();
