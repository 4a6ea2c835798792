/** Paper planes that peel off to the left and right. A stroke rolls them over, a bounce crumples the newest two. */
import { MathUtils, Matrix4, Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { isOverTable } from '#core/physics/physicsConfig';
import { BallTracker } from './BallTracker';
import { Cadence } from './Cadence';
import { Ring } from './Ring';
import { ShapeBatch } from './ShapeBatch';
import { paperPlane } from './shapes';
import { levelAcross, tableTop } from './space';
import type { Trail, TrailContact, TrailStep, TrailTargets } from './trail';

/**
 * A plane's record holds its launch and its fold time, and draw works out the whole flight from
 * these and the clock without changing them. The roll is one time shared by all planes, the fold
 * is kept for each. Update tracks the ball first, then launches, then draws, so a new plane shows
 * in the same frame. Vectors shared by the module carry the steps in between.
 */
interface Plane {
  born: number;
  number: number; // of its launch
  foldedAt: number;
  readonly from: Vector3;
  readonly vel: Vector3;
  readonly nose: Vector3;
  readonly side: Vector3;
}

const { smoothstep } = MathUtils;
/**
 * A fold time infinitely far ahead makes smoothstep give 0, so the plane stays flat.
 */
const unfolded = Number.POSITIVE_INFINITY;

export class SquadronTrail implements Trail {
  alive = 0;

  private readonly tracker: BallTracker;
  private readonly cadence = new Cadence(5, 0.015);
  private readonly planes = new Ring<Plane>(9, () => ({
    born: Number.NEGATIVE_INFINITY,
    number: 0,
    foldedAt: unfolded,
    from: new Vector3(),
    vel: new Vector3(),
    nose: new Vector3(),
    side: new Vector3(),
  }));
  private readonly batch: ShapeBatch;
  private launched = 0;
  private rolledAt = Number.NEGATIVE_INFINITY;

  constructor(
    { colors }: TrailStyle,
    private readonly targets: TrailTargets,
  ) {
    this.tracker = new BallTracker(targets, colors, { scale: 4.4 });
    this.batch = new ShapeBatch(targets.scene, this.planes.items.length, paperPlane, {
      order: 5,
      whiter: 0.35,
    });
  }

  update(step: Readonly<TrailStep>): void {
    const { tracker, cadence, batch } = this;
    tracker.track(step);
    if (cadence.isDue(step.dtS, tracker)) this.launch();
    batch.begin();
    for (const plane of this.planes.items) this.draw(plane);
    this.alive = batch.end();
  }

  private launch(): void {
    const { clock, direction, speed } = this.tracker;
    const delay = this.tracker.delay(0.7);
    if (!this.tracker.before(delay, place)) return;
    const plane = this.planes.take();
    // The start is dated back to match the place the ball had then, so the plane has already flown
    // a little when first drawn.
    plane.born = clock - delay;
    plane.number = this.launched++;
    plane.foldedAt = unfolded;
    plane.from.copy(place);
    plane.nose.copy(direction);
    // Planes drift on at 15% of the ball's speed and so fall behind it.
    plane.vel.copy(direction).multiplyScalar(0.15 * speed);
    levelAcross(direction, plane.side);
  }

  private draw({ born, number, foldedAt, from, vel, nose, side }: Plane): void {
    const { clock, trailS, ballSize } = this.tracker;
    const flownS = clock - born;
    const age = flownS / trailS;
    if (age >= 1) return;
    // Even and odd launches go to opposite sides and lean opposite ways.
    const bank = number % 2 === 0 ? 1 : -1;
    const fold = smoothstep(clock - foldedAt, 0, 0.06);
    place.copy(from).addScaledVector(vel, flownS);
    place.addScaledVector(side, bank * 0.45 * ballSize * smoothstep(age, 0, 1));
    place.y += 0.3 * ballSize * fold;
    // Comes after drift and lift, so that no later step can push the plane's place back under the
    // table top.
    if (isOverTable(place.x, place.z)) place.y = Math.max(place.y, tableTop + 0.004);

    // Only planes launched before the stroke roll. A full turn ends where it began, so nothing
    // jumps when it is over.
    const rollOver = born < this.rolledAt ? 2 * Math.PI * smoothstep(clock - this.rolledAt, 0, 0.15) : 0;
    const size = 0.5 * ballSize * (1 - age * age);
    left.copy(side).negate();
    above.crossVectors(nose, left).normalize();
    toPlayer.subVectors(this.targets.camera.position, place).normalize();
    above.lerp(toPlayer, facing); // from behind, a plane is a line
    // Tilting towards the player leaves above no longer square to left. The two cross products
    // make the axes square again; without them the plane would be skewed.
    ahead.crossVectors(left, above).normalize();
    above.crossVectors(ahead, left);
    matrix.makeBasis(left, above, ahead);
    // Multiplied on the right, the turns act about the plane's own axes, first along its nose. The
    // lean grows to 0.6 radians by a third of its life: at age 0.1 it is 0.18.
    matrix.multiply(turn.makeRotationZ(rollOver - bank * 0.6 * Math.min(1, 3 * age)));
    matrix.multiply(turn.makeRotationX(-0.7 * fold));
    // A full fold leaves 40% of the width.
    matrix.scale(scale.set(size * (1 - 0.6 * fold), size, size)).setPosition(place);
    this.batch.add(matrix, this.tracker.colour(number), 1 - age * age);
  }

  contact({ kind }: Readonly<TrailContact>): void {
    const { clock } = this.tracker;
    if (kind === 'hit') this.rolledAt = clock;
    else for (const back of [1, 2]) this.planes.recent(back).foldedAt = clock;
  }

  dispose(): void {
    this.batch.dispose();
  }
}

const facing = 0.6; // share by which planes show the player their upper side
/**
 * Overwritten for every plane, so a record must copy from these and never hold on to one.
 */
const place = new Vector3();
const toPlayer = new Vector3();
const ahead = new Vector3();
const left = new Vector3();
const above = new Vector3();
const scale = new Vector3();
const matrix = new Matrix4();
const turn = new Matrix4();
