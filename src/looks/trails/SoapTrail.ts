/** Bubbles that rise and run together. A stroke stretches them, a bounce pops the nearest two. */
import { Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { anyTurn } from '#looks/chance';
import { PictureBatch } from '#looks/PictureBatch';
import { BallTracker } from './BallTracker';
import { Cadence } from './Cadence';
import { nearest, Ring } from './Ring';
import { screenAngle } from './space';
import type { Trail, TrailContact, TrailStep, TrailTargets } from './trail';
import { trailPicture } from './trailTextures';

/**
 * Each update follows the ball, launches a bubble when one is due, joins neighbours that touch,
 * then draws bubbles and the scraps of popped ones. Both kinds live in rings of fixed size, and
 * their state is told by times: when born, when merged. Contacts change only those times and the
 * stretch, and the next update shows the result. The order of launching matters, as merging
 * compares each bubble with the one launched next.
 */
interface Bubble {
  born: number;
  number: number; // of its launch
  size: number; // m, as drawn
  grownSize: number; // m, what it comes to
  mergedAt: number; // into the bubble before it
  readonly pos: Vector3;
}

interface Scrap {
  born: number;
  lifeS: number;
  angle: number; // on the screen, away from its bubble
  size: number; // m
  readonly pos: Vector3;
}

const never = Number.NEGATIVE_INFINITY;
/**
 * Marks a bubble that nothing has taken in. As a time it lies infinitely far ahead, so the fade in
 * drawBubbles comes out as 0.
 */
const single = Number.POSITIVE_INFINITY;
const mergeS = 0.04;

export class SoapTrail implements Trail {
  alive = 0;

  private readonly tracker: BallTracker;
  private readonly cadence = new Cadence(8, 0.014);
  private readonly bubbles = new Ring<Bubble>(12, () => ({
    born: never,
    number: 0,
    size: 0,
    grownSize: 0,
    mergedAt: single,
    pos: new Vector3(),
  }));
  private readonly scraps = new Ring<Scrap>(6, () => ({
    born: never,
    lifeS: 1,
    angle: 0,
    size: 0,
    pos: new Vector3(),
  }));
  private readonly shells: PictureBatch;
  private readonly pops: PictureBatch;
  private launched = 0;
  private readonly stretch = { since: never, lastsS: 1, angle: 0 };

  constructor(
    { colors, additive }: TrailStyle,
    private readonly targets: TrailTargets,
  ) {
    const { scene } = targets;
    this.tracker = new BallTracker(targets, colors, { scale: 3.4 });
    const shell = { picture: trailPicture('soapShell'), order: 5, additive, gain: 2 };
    const pop = { picture: trailPicture('soapPop'), order: 6, additive, gain: 1 };
    this.shells = new PictureBatch(scene, this.bubbles.items.length, shell);
    this.pops = new PictureBatch(scene, this.scraps.items.length, pop);
  }

  update(step: Readonly<TrailStep>): void {
    const { tracker, cadence } = this;
    tracker.track(step);
    // isDue comes first, so the cadence gets its time step even when there is no room. alive is
    // from the last frame and counts scraps too: 9 bubbles and 3 scraps hold back a launch.
    if (cadence.isDue(step.dtS, tracker) && this.alive < this.bubbles.items.length) this.launch();
    this.merge();
    this.alive = this.drawBubbles(step.dtS) + this.drawScraps();
  }

  private launch(): void {
    const { tracker } = this;
    const delay = tracker.delay(0.6);
    if (!tracker.before(delay, place)) return;
    const bubble = this.bubbles.take();
    // Dated back by the delay, so the age fits the earlier place of the ball where the bubble
    // starts.
    bubble.born = tracker.clock - delay;
    bubble.number = this.launched++;
    bubble.size = tracker.ballSize * (bubble.number % 2 === 0 ? 0.2 : 0.45);
    bubble.grownSize = bubble.size;
    bubble.mergedAt = single;
    bubble.pos.copy(place);
  }

  /**
   * An arrow function, as it is handed to nearest and must keep its this. Popped and merged
   * bubbles both fail it.
   */
  private isWhole = ({ born, mergedAt }: Bubble) =>
    mergedAt === single && this.tracker.clock - born < this.tracker.trailS;

  /** A bubble that touches the one launched after it takes it in: the area stays, the place is between them. */
  private merge(): void {
    const { clock, ballSize } = this.tracker;
    // Runs from the oldest pair to the newest. A bubble just taken in is no longer whole, so it
    // can't take in its own neighbour on the next step.
    for (let back = this.bubbles.items.length; back > 1; back--) {
      const bubble = this.bubbles.recent(back);
      const next = this.bubbles.recent(back - 1);
      if (!this.isWhole(bubble) || !this.isWhole(next)) continue;
      // Sizes are diameters, so half their sum is the distance at which two bubbles touch.
      if (bubble.pos.distanceTo(next.pos) >= (bubble.grownSize + next.grownSize) / 2) continue;
      const area = bubble.grownSize ** 2 + next.grownSize ** 2;
      // The larger one pulls harder. Sizes 0.2 and 0.45 give areas 0.04 and 0.2025: the place
      // moves 0.835 of the way to the second, and the new size is 0.492. This must come before
      // grownSize changes, since the weights rest on the old sizes.
      bubble.pos.lerp(next.pos, next.grownSize ** 2 / area);
      // The cap stops repeated merging from making a bubble larger than 0.6 ball sizes.
      bubble.grownSize = Math.min(0.6 * ballSize, Math.sqrt(area));
      next.mergedAt = clock;
    }
  }

  private drawBubbles(dtS: number): number {
    const { tracker, shells, stretch } = this;
    const { clock, trailS, ballSize } = tracker;
    const swing = (clock - stretch.since) / stretch.lastsS;
    // Half a sine wave: the stretch grows to 45% at the middle and is back at 0 when the time is
    // up.
    const longer = swing < 1 ? 0.45 * Math.sin(Math.PI * swing) : 0;
    shells.begin();
    for (const bubble of this.bubbles.items) {
      const age = (clock - bubble.born) / trailS;
      const merged = Math.max(0, (clock - bubble.mergedAt) / mergeS);
      if (age >= 1 || merged >= 1) continue;
      // Eases towards the grown size, so a merge doesn't jump. At 60 frames a second each step
      // closes half the gap; the limit of 1 prevents overshooting on steps longer than 1/30 s.
      bubble.size += (bubble.grownSize - bubble.size) * Math.min(1, 30 * dtS);
      // Bubbles launched after the stroke keep their round form.
      const pulled = bubble.born < stretch.since ? longer : 0;
      place.copy(bubble.pos);
      place.y += 0.3 * ballSize * age;
      shells.add(
        place,
        bubble.size * (1 + pulled),
        bubble.size * (1 - 0.35 * pulled),
        pulled > 0 ? stretch.angle : 0,
        tracker.colour(bubble.number),
        (1 - age * age) * (1 - merged),
      );
    }
    return shells.end();
  }

  private drawScraps(): number {
    const { tracker, pops, targets } = this;
    pops.begin();
    for (const { born, lifeS, angle, size, pos } of this.scraps.items) {
      const age = (tracker.clock - born) / lifeS;
      if (age >= 1) continue;
      const flown = 0.35 * tracker.ballSize * (1 - (1 - age) ** 2);
      place.set(Math.cos(angle) * flown, Math.sin(angle) * flown, 0);
      // The offset is laid out in the plane of the screen, then turned with the camera, so scraps
      // fly apart flat to the viewer.
      place.applyQuaternion(targets.camera.quaternion).add(pos);
      pops.add(place, size, size, angle - Math.PI / 2, tracker.colour(1), 0.85 * (1 - age));
    }
    return pops.end();
  }

  contact({ kind, pos }: Readonly<TrailContact>): void {
    const { tracker, stretch } = this;
    if (kind === 'hit') {
      stretch.since = tracker.clock;
      stretch.lastsS = Math.min(tracker.trailS / 3, 0.035);
      stretch.angle = screenAngle(tracker.incoming(place), pos, this.targets.camera);
      return;
    }
    place.copy(pos);
    // pop makes the first bubble fail isWhole, so the second search finds another one, or null
    // when none is left.
    for (let i = 0; i < 2; i++) {
      const bubble = nearest(this.bubbles.items, place, this.isWhole);
      if (bubble) this.pop(bubble);
    }
  }

  private pop(bubble: Bubble): void {
    const { clock, trailS, ballSize } = this.tracker;
    const first = anyTurn();
    bubble.born = never;
    // Three scraps a third of a turn apart, from a random start. The two pops of one bounce fill
    // the ring of six exactly.
    for (let i = 0; i < 3; i++) {
      const scrap = this.scraps.take();
      scrap.born = clock;
      scrap.lifeS = Math.min(trailS, 0.07);
      scrap.angle = first + (i * 2 * Math.PI) / 3;
      scrap.size = Math.max(0.25 * ballSize, 0.6 * bubble.size);
      scrap.pos.copy(bubble.pos);
    }
  }

  dispose(): void {
    this.shells.dispose();
    this.pops.dispose();
  }
}

const place = new Vector3();
