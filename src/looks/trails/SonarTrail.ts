/** Rings that widen and fade where the ball was. A stroke sends two half rings after it, a bounce a ripple over the table. */
import { MathUtils, Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { anyTurn } from '#looks/chance';
import { facing, leftHalf, lying, PictureBatch, type Pose } from '#looks/PictureBatch';
import { BallTracker } from './BallTracker';
import { Cadence } from './Cadence';
import { nearest, Ring } from './Ring';
import { screenAngle, tableTop } from './space';
import type { Trail, TrailContact, TrailStep, TrailTargets } from './trail';
import { trailPicture } from './trailTextures';

/**
 * Every ring on show is a wave in one pool, whatever set it off: the cadence, a stroke or a
 * bounce. All of them pass through start, which overwrites the whole record, and update then works
 * out size, turn and opacity from the age alone. Births may lie in the past or the future, which
 * lets a ring start late or part way through its life.
 */
interface Wave {
  born: number;
  lifeS: number;
  from: number; // diameter, in balls
  to: number;
  turn: number;
  pose: Pose;
  readonly pos: Vector3;
}

/**
 * The turn a wave gains over its whole life, on top of its own.
 */
const widening = MathUtils.degToRad(25);

export class SonarTrail implements Trail {
  alive = 0;

  private readonly tracker: BallTracker;
  private readonly cadence = new Cadence(8, 0.012);
  private readonly waves = new Ring<Wave>(12, () => ({
    born: Number.NEGATIVE_INFINITY,
    lifeS: 1,
    from: 0,
    to: 0,
    turn: 0,
    pose: facing,
    pos: new Vector3(),
  }));
  private readonly batch: PictureBatch;

  constructor(
    { colors, additive }: TrailStyle,
    private readonly targets: TrailTargets,
  ) {
    this.tracker = new BallTracker(targets, colors, { scale: 1.8 });
    const look = { picture: trailPicture('sonarRing'), order: 5, additive, gain: 2.4 };
    this.batch = new PictureBatch(targets.scene, this.waves.items.length, look);
  }

  update(step: Readonly<TrailStep>): void {
    const { tracker, cadence, batch } = this;
    tracker.track(step);
    if (cadence.isDue(step.dtS, tracker)) this.emit();
    batch.begin();
    for (const { born, lifeS, from, to, turn, pose, pos } of this.waves.items) {
      const age = (tracker.clock - born) / lifeS;
      // A negative age belongs to a wave that is still to start, as the second half ring of a
      // stroke. Unused slots have an infinite age.
      if (age < 0 || age >= 1) continue;
      const left = (1 - age) ** 2;
      // Runs from one diameter to the other, fast at first. From 0.25 to 1.3 at half the life,
      // left is 0.25 and the diameter about 1.04 balls.
      const size = tracker.ballSize * (to - (to - from) * left);
      batch.add(pos, size, size, turn + widening * age, tracker.colour(0), 0.9 * left, pose);
    }
    this.alive = batch.end();
  }

  private emit(): void {
    const { tracker } = this;
    const delay = tracker.delay(0.5);
    if (!tracker.before(delay, place)) return;
    // The negative start dates the ring back to when the ball was at that place.
    this.start(this.waves.take(), place, -delay, tracker.trailS, 0.25, 1.3);
  }

  /**
   * The default turn is drawn anew on each call, so rings don't look alike.
   */
  private start(
    wave: Wave,
    pos: Readonly<Vector3>,
    inS: number,
    lifeS: number,
    from: number,
    to: number,
    pose: Pose = facing,
    turn = anyTurn(),
  ): void {
    wave.pos.copy(pos);
    wave.born = this.tracker.clock + inS;
    wave.lifeS = lifeS;
    wave.from = from;
    wave.to = to;
    wave.pose = pose;
    wave.turn = turn;
  }

  contact({ kind, pos, vel }: Readonly<TrailContact>): void {
    const { clock, ballSize, direction, trailS } = this.tracker;
    const lifeS = Math.min(trailS, 0.1);
    if (kind === 'bounce') {
      place.set(pos.x, tableTop + 0.001, pos.z);
      const lives = (wave: Wave) => clock - wave.born < wave.lifeS;
      // A ripple takes over the nearest living wave, which vanishes from its old place; a slot is
      // taken from the ring only when none lives.
      const wave = nearest(this.waves.items, place, lives) ?? this.waves.take();
      this.start(wave, place, 0, lifeS, 0.3, 1.5, lying);
      return;
    }
    away.copy(vel ?? direction);
    // A velocity near zero can't be normalised to a direction, so the tracker's direction stands
    // in.
    if (away.lengthSq() < 1e-6) away.copy(direction);
    away.normalize();
    for (const i of [0, 1]) {
      // The first half ring sits half a ball behind the contact, the second a whole ball behind
      // and 0.025 s later.
      place.copy(pos).addScaledVector(away, -0.5 * (i + 1) * ballSize);
      const turn = screenAngle(away, place, this.targets.camera);
      this.start(this.waves.take(), place, 0.025 * i, lifeS, 0.4, 1.3, leftHalf, turn);
    }
  }

  dispose(): void {
    this.batch.dispose();
  }
}

const place = new Vector3();
const away = new Vector3();
