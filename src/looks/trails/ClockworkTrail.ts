/** Gears that turn against each other and come apart into clock hands. A stroke reverses them, a bounce lays one down. */
import { MathUtils, Matrix4, Quaternion, Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { anyTurn, chance } from '#looks/chance';
import { BallTracker } from './BallTracker';
import { Cadence } from './Cadence';
import { nearest, Ring } from './Ring';
import { ShapeBatch } from './ShapeBatch';
import { clockHand, gear, pallet } from './shapes';
import { forward, levelAcross, tableTop } from './space';
import type { Trail, TrailContact, TrailStep, TrailTargets } from './trail';

interface Gear {
  born: number;
  spin: 1 | -1;
  angle: number;
  hands: number; // angle at which they start
  kicks: number; // strokes since it was launched
  kickedAt: number;
  /**
   * Clock time of the bounce that laid it down. While it is `upright`, the clock never reaches it.
   */
  laidAt: number;
  readonly pos: Vector3;
  readonly roll: Vector3; // direction, once it lies
}

const { smoothstep, clamp } = MathUtils;
/**
 * As a time of birth it makes the age infinite, so a slot that was never launched is skipped.
 */
const never = Number.NEGATIVE_INFINITY;
const upright = Number.POSITIVE_INFINITY;
const gearSize = 0.45; // balls
const opacity = 0.95;

/**
 * Size over a life from 0 to 1: it grows during the first fifth, is full until 0.65 and then
 * shrinks. Ages 0.1 and 0.825 both give one half.
 */
const grown = (age: number) => smoothstep(age, 0, 0.2) * (1 - smoothstep(age, 0.65, 1));

export class ClockworkTrail implements Trail {
  alive = 0;

  private readonly tracker: BallTracker;
  /**
   * A trail of 0.09 s would ask for a gear every 11 ms, so the floor of 12 ms decides. Longer
   * trails get about eight gears in a lifetime, as many as the ring has slots.
   */
  private readonly cadence = new Cadence(8, 0.012);
  private readonly gears = new Ring<Gear>(8, () => ({
    born: never,
    spin: 1,
    angle: 0,
    hands: 0,
    kicks: 0,
    kickedAt: never,
    laidAt: upright,
    pos: new Vector3(),
    roll: new Vector3(),
  }));
  private readonly gearBatch: ShapeBatch;
  private readonly handBatch: ShapeBatch;
  private readonly palletBatch: ShapeBatch;
  private launched = 0;
  private lieS = 0.09;

  constructor(
    { colors }: TrailStyle,
    private readonly targets: TrailTargets,
  ) {
    const { scene } = targets;
    const count = this.gears.items.length;
    // The scale enters every size below: a gear of 0.45 comes to 0.99 of the drawn ball's
    // diameter.
    this.tracker = new BallTracker(targets, colors, { scale: 2.2 });
    this.gearBatch = new ShapeBatch(scene, count, gear, { order: 5 });
    this.handBatch = new ShapeBatch(scene, 2 * count, clockHand, { order: 5 });
    this.palletBatch = new ShapeBatch(scene, 1, pallet, { order: 6 });
  }

  /**
   * `track` goes first, because the cadence, the ages and the colours all read what it sets. The
   * batches are filled between `begin` and `end`, whose counts add up to `alive`.
   */
  update(step: Readonly<TrailStep>): void {
    const { tracker, cadence, gearBatch, handBatch, palletBatch } = this;
    tracker.track(step);
    if (cadence.isDue(step.dtS, tracker)) this.launch();
    gearBatch.begin();
    handBatch.begin();
    palletBatch.begin();
    let newest: Gear | null = null;
    for (const each of this.gears.items) {
      const age = (tracker.clock - each.born) / tracker.trailS;
      if (age >= 1) continue;
      each.angle += each.spin * 9 * step.dtS;
      if (tracker.clock >= each.laidAt) {
        this.drawLying(each, grown(age));
        continue;
      }
      this.drawFacing(each.pos, each.angle, gearSize * tracker.ballSize * grown(age));
      gearBatch.add(matrix, tracker.colour(0), opacity);
      // The last 35% of a life belongs to the hands: age 0.825 is a share of 0.5. Only younger,
      // standing gears compete for the pallet.
      if (age > 0.65) this.drawHands(each, (age - 0.65) / 0.35);
      else if (!newest || each.born > newest.born) newest = each;
    }
    if (newest && tracker.active) this.drawPallet(newest);
    this.alive = gearBatch.end() + handBatch.end() + palletBatch.end();
  }

  /**
   * Puts a gear where the ball was a little earlier and dates its birth back by the same delay.
   * With a ball of 0.054 m at 8 m/s that is about 8 ms. If the path doesn't reach back so far, no
   * gear appears.
   */
  private launch(): void {
    const delay = this.tracker.delay(0.55);
    if (!this.tracker.before(delay, place)) return;
    const launched = this.gears.take();
    launched.born = this.tracker.clock - delay;
    // Neighbours turn opposite ways, and each starts 30° further than the one before.
    launched.spin = this.launched % 2 === 0 ? 1 : -1;
    launched.angle = (this.launched * Math.PI) / 6;
    launched.hands = anyTurn();
    launched.kicks = 0;
    launched.laidAt = upright;
    launched.pos.copy(place);
    this.launched++;
  }

  /** Into `matrix`. */
  private drawFacing(at: Readonly<Vector3>, angle: number, size: number): void {
    // Turns the part about its own axis first and then towards the camera. The other order would
    // tilt it out of the picture plane.
    turn.setFromAxisAngle(forward, angle).premultiply(this.targets.camera.quaternion);
    matrix.compose(place.copy(at), turn, scale.setScalar(size));
  }

  /**
   * Slides sideways along `roll` while it fades over `lieS`. It may vanish sooner, as its ordinary
   * age still shrinks it through `size`.
   */
  private drawLying({ pos, roll, angle, laidAt }: Gear, size: number): void {
    const { clock, ballSize } = this.tracker;
    const gone = (clock - laidAt) / this.lieS;
    if (gone >= 1) return;
    place.copy(pos).addScaledVector(roll, 0.3 * ballSize * smoothstep(gone, 0, 1));
    // One millimetre above the table, so that the two surfaces don't flicker through each other.
    place.y = tableTop + 0.001;
    turn.setFromAxisAngle(forward, angle).premultiply(flat);
    matrix.compose(place, turn, scale.setScalar(gearSize * ballSize * size));
    this.gearBatch.add(matrix, this.tracker.colour(0), opacity * (1 - gone));
  }

  /** `share` of the time that they have. */
  private drawHands({ pos, hands, kicks, kickedAt }: Gear, share: number): void {
    const { clock, ballSize } = this.tracker;
    const start = hands + kicks * (Math.PI / 2) * smoothstep(clock - kickedAt, 0, 0.08);
    // Fades in and out along half a sine wave, and is back at zero from a share of about 0.87.
    const shown = opacity * Math.sin(Math.PI * clamp(1.15 * share, 0, 1));
    const colour = this.tracker.colour(1);
    this.drawFacing(pos, start + 1.8 * share, 0.35 * ballSize);
    this.handBatch.add(matrix, colour, shown);
    this.drawFacing(pos, start + 2.6 - 1.8 * share, 0.25 * ballSize);
    this.handBatch.add(matrix, colour, shown);
  }

  private drawPallet({ pos, born }: Gear): void {
    const { clock, trailS, ballSize } = this.tracker;
    const size = gearSize * ballSize;
    above.set(0, 1, 0).applyQuaternion(this.targets.camera.quaternion);
    above.multiplyScalar(0.55 * size).add(pos);
    // Rocks by 0.3 rad to either side, about eleven times a second. It runs on the trail's clock,
    // so it stands still when play is frozen.
    this.drawFacing(above, 0.3 * Math.sin(70 * clock), 0.8 * size * grown((clock - born) / trailS));
    this.palletBatch.add(matrix, this.tracker.colour(0), opacity);
  }

  contact({ kind, pos }: Readonly<TrailContact>): void {
    const { clock, trailS, direction } = this.tracker;
    if (kind === 'hit') {
      // Unused slots are changed too, which does no harm: `launch` sets spin and kicks afresh.
      for (const each of this.gears.items) {
        each.spin = each.spin === 1 ? -1 : 1;
        each.kicks++;
        each.kickedAt = clock;
      }
      return;
    }
    // A gear that already lies is passed over, so a second bounce can't lay it down again.
    const stands = (each: Gear) => clock - each.born < trailS && each.laidAt === upright;
    const found = nearest(this.gears.items, place.copy(pos), stands);
    if (!found) return;
    found.laidAt = clock;
    this.lieS = Math.min(trailS, 0.09);
    levelAcross(direction, found.roll).multiplyScalar(chance.pick([1, -1]));
  }

  dispose(): void {
    for (const batch of [this.gearBatch, this.handBatch, this.palletBatch]) batch.dispose();
  }
}

const flat = new Quaternion().setFromAxisAngle(new Vector3(1, 0, 0), -Math.PI / 2);
/**
 * Scratch objects shared by all trails of this kind. Their values hold only until the next helper
 * writes them, so `matrix` has to be added to a batch before another part is composed.
 */
const place = new Vector3();
const above = new Vector3();
const scale = new Vector3();
const turn = new Quaternion();
const matrix = new Matrix4();
