/**
 * Two rows of teeth, each on its band of cloth, that close behind the ball like a zip. A stroke pulls them open, a bounce
 * folds a few of them down.
 */
import { MathUtils, Matrix4, Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { BallTracker } from './BallTracker';
import { Ribbons, sideways } from './Ribbons';
import { nearest, Ring } from './Ring';
import { inkMaterial } from './ribbonMaterials';
import { ShapeBatch } from './ShapeBatch';
import { Strides } from './Strides';
import { tooth } from './shapes';
import { levelAcross, levelled, tableTop } from './space';
import type { Trail, TrailContact, TrailStep, TrailTargets } from './trail';

/**
 * A tooth has no state flag: its times alone tell whether it is unused, standing, folding or gone.
 */
interface Tooth {
  born: number;
  row: 1 | -1;
  foldedAt: number;
  readonly pos: Vector3;
  readonly along: Vector3;
}

const { smoothstep } = MathUtils;
/**
 * As a time of birth it makes the age infinite, so an unused tooth is skipped; as the time of
 * opening it lies before every birth, so nothing opens.
 */
const never = Number.NEGATIVE_INFINITY;
/**
 * A fold that never starts: the clock less this is minus infinity, which is cut to a fold of 0.
 */
const upright = Number.POSITIVE_INFINITY;
const openS = 0.12;

/**
 * The strides turn the ball's way into evenly spaced teeth, while the bands of cloth are built
 * from the tracker's path. Both take their distance from the middle from `gap`, so cloth and teeth
 * close and open together.
 */
export class ZipTrail implements Trail {
  alive = 0;

  private readonly tracker: BallTracker;
  private readonly strides: Strides;
  private readonly teeth = new Ring<Tooth>(48, () => ({
    born: never,
    row: 1,
    foldedAt: upright,
    pos: new Vector3(),
    along: new Vector3(),
  }));
  private readonly batch: ShapeBatch;
  private readonly cloth = inkMaterial();
  private readonly bands: Ribbons;
  private readonly span = { now: 0, delayS: 0, lengthS: 0, leastLength: 0 };
  private row: 1 | -1 = 1;
  private openedAt = never;
  private foldS = 0.09;

  constructor(
    { colors }: TrailStyle,
    private readonly targets: TrailTargets,
  ) {
    this.tracker = new BallTracker(targets, colors, { scale: 4 });
    this.strides = new Strides(this.tracker);
    this.batch = new ShapeBatch(targets.scene, this.teeth.items.length, tooth, { order: 5 });
    // Two strips, one for each row; `bend` sends them to opposite sides.
    this.bands = new Ribbons(targets, 2, 24, this, this.cloth.material, 4);
    this.cloth.uniforms.uBody.value.set(0x2f4a8c);
    this.cloth.uniforms.uEdge.value.set(0x6a8ad0);
  }

  /** Of a band of cloth. */
  width(): number {
    return 0.24 * this.tracker.ballSize;
  }

  bend(middle: Vector3, across: Readonly<Vector3>, ageS: number, strip: number): void {
    const { clock, trailS, ballSize } = this.tracker;
    // The clock less the age is the moment when the ball was there, the same measure as a tooth's
    // birth.
    const off = this.gap(clock - ageS, ageS / trailS) + 0.19;
    middle.addScaledVector(across, (strip === 0 ? off : -off) * ballSize);
  }

  /** From the middle to the tips of the teeth, in balls. */
  private gap(born: number, age: number): number {
    const { clock } = this.tracker;
    const open = born < this.openedAt ? MathUtils.clamp((clock - this.openedAt) / openS, 0, 1) : 0;
    // Starts at 0.15 and ends at -0.049 halfway through the trail's time, so the tips pass the
    // middle and the rows interlock. A stroke adds a bulge that peaks at 0.12 after 0.06 s and is
    // gone after 0.12 s; teeth laid since the stroke don't take part.
    return 0.15 - 0.199 * smoothstep(age, 0, 0.5) + 0.12 * Math.sin(Math.PI * open);
  }

  update(step: Readonly<TrailStep>): void {
    const { tracker, strides } = this;
    tracker.track(step);
    strides.begin(step.dtS);
    // A fast ball lays several teeth in one frame: one that has gone a whole ball size from the
    // last tooth gets four, and the rest of the way counts for the next frame.
    while (strides.next(0.22 * tracker.ballSize)) this.lay();
    this.batch.begin();
    for (const each of this.teeth.items) this.draw(each);
    this.alive = this.batch.end() + this.drawBands();
  }

  private drawBands(): number {
    const { bands, span, tracker } = this;
    span.now = tracker.clock;
    span.delayS = tracker.delay(0.3);
    // The delay is taken off the length, so the cloth still ends where the trail's time does.
    span.lengthS = tracker.trailS - span.delayS;
    span.leastLength = 0.5 * tracker.ballSize;
    const { path } = tracker;
    // The cloth shows only when both strips could be built.
    const isShown = tracker.active && bands.build(0, path, span) && bands.build(1, path, span);
    bands.visible = isShown;
    return Number(isShown);
  }

  private lay(): void {
    const { at, along, since } = this.strides;
    const laid = this.teeth.take();
    // Changes sides with every tooth, which gives the rows their offset.
    this.row = this.row === 1 ? -1 : 1;
    laid.born = since;
    laid.row = this.row;
    // Every field is written, this one too, so that no earlier fold stays on the tooth.
    laid.foldedAt = upright;
    laid.pos.copy(at);
    laid.along.copy(along);
  }

  private draw({ born, row, foldedAt, pos, along }: Tooth): void {
    const { clock, trailS, ballSize, ball, active } = this.tracker;
    const age = (clock - born) / trailS;
    const fold = Math.max(0, (clock - foldedAt) / this.foldS);
    if (age >= 1 || fold >= 1) return;
    // Hidden up to a quarter of a ball size from the ball and full from 0.45, so teeth grow out
    // behind it instead of sticking through it.
    const near = active ? smoothstep(pos.distanceTo(ball), 0.25 * ballSize, 0.45 * ballSize) : 1;
    const size = (1 - smoothstep(age, 0.6, 1)) * near;
    if (size <= 0.01) return;

    const isFolding = clock >= foldedAt;
    // A folding tooth lies level, as on the table; a standing one is turned by the camera's place.
    if (isFolding) {
      levelAcross(along, side);
      levelled(along, ahead);
    } else {
      sideways(along, pos, this.targets.camera, side);
      ahead.copy(along);
    }
    place.copy(pos).addScaledVector(side, row * (this.gap(born, age) + 0.07) * ballSize);
    // Sinks to 1 mm above the table in the first third of the fold, then only fades.
    if (isFolding) place.y = tableTop + 0.001 + (place.y - tableTop - 0.001) * Math.max(0, 1 - 3 * fold);
    // Now points to the middle, so the teeth of both rows face each other. The normal comes after
    // this turn and before the scaling, which keeps the axes right-handed for either row.
    side.multiplyScalar(-row);
    normal.crossVectors(side, ahead).normalize();
    side.multiplyScalar(0.14 * ballSize * size);
    ahead.multiplyScalar(0.18 * ballSize * size);
    matrix.makeBasis(side, ahead, normal).setPosition(place);
    this.batch.add(matrix, this.tracker.colour(row === 1 ? 0 : 1), 0.92 * (1 - fold));
  }

  contact({ kind, pos }: Readonly<TrailContact>): void {
    const { clock, trailS, ballSize } = this.tracker;
    place.copy(pos);
    // The next tooth is measured from the contact, so no stride cuts across the corner in the
    // ball's way.
    this.strides.restart(place);
    if (kind === 'hit') {
      this.openedAt = clock;
      return;
    }
    // A fold may not outlast the trail.
    this.foldS = Math.min(trailS, 0.09);
    // Leaves out teeth that are already folding, so each round finds another one, and those too
    // old to be seen.
    const stands = (each: Tooth) => clock - each.born < trailS && each.foldedAt === upright;
    for (let i = 0; i < 6; i++) {
      const found = nearest(this.teeth.items, place, stands);
      // If the nearest is more than three ball sizes away, so are all the others.
      if (!found || found.pos.distanceTo(place) > 3 * ballSize) return;
      found.foldedAt = clock;
    }
  }

  dispose(): void {
    this.batch.dispose();
    this.bands.dispose();
  }
}

const side = new Vector3();
const ahead = new Vector3();
const normal = new Vector3();
const place = new Vector3();
const matrix = new Matrix4();
