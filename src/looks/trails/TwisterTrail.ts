/**
 * A whirlwind that the ball drags along: three strands of streaks about a funnel that widens along the ball's way,
 * with scraps, haze and a cloud at its mouth. When it is let go it swells and fades.
 */
import { Color, MathUtils, Vector3 } from 'three';
import { facing, PictureBatch, type PictureLook } from '#looks/PictureBatch';
import { farthestFlight } from './BallTracker';
import { levelAcross, screenAngle } from './space';
import type { Trail, TrailStep, TrailTargets } from './trail';

/**
 * At least one colour is needed: strands and haze pick theirs by a remainder of the number of
 * colours.
 */
interface TwisterLook {
  readonly colours: readonly number[];
  readonly picture: Omit<PictureLook, 'order'>;
  readonly size: number; // factor
  readonly opacity: number; // factor
}

const gap = 0.03; // m behind the ball
const length = 0.5; // m
const mouth = 0.1; // radius, m
/**
 * Turns of each strand from the narrow end to the mouth.
 */
const turns = 3.2;
const strands = 3;
/**
 * Places along the funnel, each with one streak per strand: 129 streaks, about 12 mm apart along
 * the axis.
 */
const rings = 43;
const scraps = 14;
const hazes = 8;
const clouds = 7;
const pathPlaces = 96;

/** Cells of the picture; the streaks are 0 and 1. */
const puffCell = 2;
const scrapCell = 3;

const scrapColour: Readonly<Color> = new Color(0x55627a);
const cloudColour: Readonly<Color> = new Color(0x8d9bb0);
/**
 * From 8 mm at the narrow end to 108 mm at the mouth; halfway it is only about 41 mm, which gives
 * the trumpet shape.
 */
const radiusAt = (share: number) => 0.008 + mouth * share ** 1.6;

/**
 * Each update moves the strength, stores the ball's place and then draws the whole funnel afresh
 * from the stored path. Nothing drawn has a life of its own: every streak, scrap and puff follows
 * from its index, the spin, the strength and the path.
 */
export class TwisterTrail implements Trail {
  alive = 0;

  private readonly batch: PictureBatch;
  private readonly colours: readonly Color[];
  private readonly path = Array.from({ length: pathPlaces }, () => new Vector3()); // newest first
  /**
   * Vectors from this index on are left over from earlier and must not be read.
   */
  private known = 0; // places on it
  private strength = 0;
  /**
   * While `follow` runs this still tells of the frame before; by the time of `draw` it holds the
   * present one.
   */
  private follows = false;
  private spin = 0; // radians
  private readonly tint = new Color();
  private tintShare = 0;

  constructor(
    private readonly targets: TrailTargets,
    private readonly look: TwisterLook,
  ) {
    this.colours = look.colours.map((colour) => new Color(colour));
    // Room for everything that `draw` can add in one frame: 129 + 14 + 8 + 7 = 158.
    const count = rings * strands + scraps + hazes + clouds;
    this.batch = new PictureBatch(targets.scene, count, { ...look.picture, order: 5 });
  }

  update(step: Readonly<TrailStep>): void {
    const { dtS, tint } = step;
    if (step.drawing) this.follow(step);
    else this.strength = Math.max(0, this.strength - 3 * dtS);
    this.follows = step.drawing;
    this.spin += 17 * dtS;
    // Without a tint the last one is kept, so that its share can ebb away in the old colour
    // instead of jumping.
    if (tint !== null) this.tint.set(tint);
    this.tintShare += ((tint === null ? 0 : 0.7) - this.tintShare) * Math.min(1, 10 * dtS);
    this.batch.begin();
    // A single place gives no direction, so at least two are needed.
    if (this.strength > 0.01 && this.known > 1) this.draw();
    this.alive = this.batch.end();
  }

  private follow({ ball, dtS }: Readonly<TrailStep>): void {
    const { path } = this;
    place.copy(ball);
    // After a pause in drawing the distance counts as infinite, which starts a new path below
    // instead of joining the ball to its old place.
    const flown = this.follows && this.known > 0 ? place.distanceTo(path[0]) : Number.POSITIVE_INFINITY;
    if (flown >= farthestFlight(dtS)) {
      this.known = 0;
      this.strength = 0;
      this.putFirst(place);
      return;
    }
    const level = Math.hypot(place.x - path[0].x, place.z - path[0].z);
    const isResting = flown <= 0.004;
    // Blows up above 1.2 m/s of level speed. A ball that has hardly moved keeps a wind that is
    // already strong, but a weak one dies down.
    const target = level > 1.2 * dtS || (isResting && this.strength > 0.5) ? 1 : 0;
    this.strength += (target - this.strength) * Math.min(1, dtS * (target === 1 ? 7 : 4));
    // Places closer than 4 mm aren't stored, so a resting ball doesn't push the funnel's path out
    // of the list.
    if (!isResting) this.putFirst(place);
  }

  private putFirst(at: Readonly<Vector3>): void {
    const { path } = this;
    // The oldest vector becomes the newest, so no new ones are made in flight.
    const reused = path.pop();
    if (!reused) return;
    path.unshift(reused.copy(at));
    this.known = Math.min(this.known + 1, pathPlaces);
    let far = 0;
    for (let i = 1; i < this.known; i++) {
      far += path[i].distanceTo(path[i - 1]);
      // Shortening `known` also ends the loop. The 0.6 m kept covers the 0.53 m that the funnel
      // reaches back.
      if (far > length + 0.1) this.known = i + 1;
    }
  }

  /** The middle of the funnel there, and which way the ball went; false beyond the path's end. */
  private walk(share: number): boolean {
    // Goes back from the ball piece by piece. At share 0.5 it looks for 0.03 + 0.25 = 0.28 m; with
    // pieces of 0.1 m that is 0.8 of the third one. The result goes into the shared `middle`,
    // `axis`, `across` and `above`, which hold until the next call.
    let left = gap + length * share;
    for (let i = 1; i < this.known; i++) {
      const newer = this.path[i - 1];
      const older = this.path[i];
      const piece = newer.distanceTo(older);
      // A piece without length has no direction and is passed over.
      if (left <= piece && piece > 0) {
        middle.lerpVectors(newer, older, left / piece);
        // Points towards the ball, against the way in which the share grows.
        axis.subVectors(newer, older).normalize();
        levelAcross(axis, across);
        above.crossVectors(axis, across);
        return true;
      }
      left -= piece;
    }
    return false;
  }

  private draw(): void {
    // Once let go, it widens from 1 to 1.9 times its size as the strength runs out.
    const swell = this.follows ? 1 : 1 + 0.9 * (1 - this.strength);
    for (let i = 0; i < rings; i++) this.drawRing(i / (rings - 1), swell);
    for (let i = 0; i < scraps; i++) this.drawScrap(i, swell);
    for (let i = 0; i < hazes; i++) this.drawPuff(i, 0.12 + (0.8 * i) / hazes, swell, true);
    // The index goes on from the hazes, so the clouds get angles of their own, and the remainder
    // scatters them over the last tenth of the funnel.
    for (let i = hazes; i < hazes + clouds; i++) this.drawPuff(i, 0.9 + 0.1 * ((0.37 * i) % 1), swell, false);
  }

  private drawRing(share: number, swell: number): void {
    // While the path is still short the far rings are left out, so the funnel grows with the
    // flight.
    if (!this.walk(share)) return;
    const { spin, colours, tintShare } = this;
    const { camera } = this.targets;
    const radius = radiusAt(share) * swell;
    // The axis sways more towards the mouth, by 18 mm at most, and not at all at the narrow end.
    middle.addScaledVector(across, 0.018 * share * Math.sin(0.45 * spin + 5 * share));
    // Fades in over the first 8% and out over the last 30%; a share of 0.85 shows at half.
    const shown = Math.min(1, share / 0.08) * Math.min(1, (1 - share) / 0.3) * this.strength;
    toCamera.subVectors(camera.position, middle).normalize();
    for (let strand = 0; strand < strands; strand++) {
      const angle = (strand / strands + share * turns) * 2 * Math.PI - spin;
      this.pointOutward(angle);
      place.copy(middle).addScaledVector(outward, radius);
      // Has to be read before the next `pointOutward` overwrites `outward`.
      const near = 0.5 + 0.5 * outward.dot(toCamera); // 1 on the side that faces the camera
      this.pointOutward(angle + Math.PI / 2);
      // Turns the sideways direction into the strand's own slope: the way around for each metre
      // along the axis, less the axis. At the mouth that is about 4.3 to 1, so streaks lie nearly
      // crosswise there, while at the narrow end they run mostly along.
      outward.multiplyScalar((turns * 2 * Math.PI * radius) / length).sub(axis);
      colour.copy(colours[strand % colours.length]).lerp(this.tint, tintShare);
      colour.multiplyScalar(0.62 + 0.38 * near);
      const size = (0.035 + 0.04 * share) * swell;
      this.add(size, screenAngle(outward, place, camera), shown * (0.35 + 0.65 * near), strand % 2);
    }
  }

  private drawScrap(index: number, swell: number): void {
    // Steps by the golden ratio spread the scraps evenly between 0.1 and 0.95 of the length,
    // without random numbers: index 1 lies at about 0.625.
    const share = ((index * 0.618034) % 1) * 0.85 + 0.1;
    if (!this.walk(share)) return;
    const angle = 2.4 * index - this.spin * (1.5 + 0.1 * (index % 4));
    this.pointOutward(angle);
    // Outside the streaks, at 1.35 to 1.85 times the funnel's radius.
    place.copy(middle).addScaledVector(outward, radiusAt(share) * swell * (1.35 + 0.25 * (index % 3)));
    colour.copy(scrapColour).lerp(this.tint, 0.5 * this.tintShare);
    const size = 0.024 * (0.7 + 0.15 * (index % 4));
    this.add(size, 2 * angle, 0.9 * this.strength * Math.min(1, (1 - share) / 0.3), scrapCell);
  }

  private drawPuff(index: number, share: number, swell: number, isHaze: boolean): void {
    if (!this.walk(share)) return;
    const angle = 2.1 * index - 0.35 * this.spin;
    this.pointOutward(angle);
    // Haze fills the middle of the funnel; clouds circle near the rim of the mouth, whatever their
    // own share.
    place.copy(middle).addScaledVector(outward, isHaze ? 0 : 0.9 * radiusAt(1) * swell);
    colour.copy(isHaze ? this.colours[1 % this.colours.length] : cloudColour);
    colour.lerp(this.tint, 0.6 * this.tintShare);
    const size = isHaze ? 2.6 * radiusAt(share) : 0.13;
    // Once let go, the strength counts twice: at 0.5 the puffs are down to a quarter and vanish
    // before the streaks.
    const opacity = (isHaze ? 0.42 : 0.5) * this.strength * (this.follows ? 1 : this.strength);
    this.add(size * swell, angle, opacity, puffCell);
  }

  private pointOutward(angle: number): void {
    // The circle about the axis; it needs the `across` and `above` of the latest `walk`.
    outward.copy(across).multiplyScalar(Math.cos(angle)).addScaledVector(above, Math.sin(angle));
  }

  /** At `place`, in `colour`. */
  private add(size: number, turn: number, opacity: number, cell: number): void {
    const width = size * this.look.size;
    const shown = MathUtils.clamp(opacity, 0, 1) * this.look.opacity;
    this.batch.add(place, width, width, turn, colour, shown, facing, cell);
  }

  dispose(): void {
    this.batch.dispose();
  }
}

/**
 * Scratch values that the methods pass on to each other: `walk` fills the funnel's frame,
 * `pointOutward` the direction, and `add` reads `place` and `colour`. The order of calls within a
 * draw method therefore matters.
 */
const place = new Vector3();
const middle = new Vector3();
const axis = new Vector3();
const across = new Vector3();
const above = new Vector3();
const outward = new Vector3();
const toCamera = new Vector3();
const colour = new Color();
