/** A silk band that a stroke cracks like a whip. The simple form, an opponent's, has neither sheen nor rings. */
import { MathUtils, Matrix4, Quaternion, Vector3 } from 'three';
import { hasPicture, PictureBatch } from '#looks/PictureBatch';
import { BallTracker } from './BallTracker';
import { Ribbons } from './Ribbons';
import { Ring } from './Ring';
import { silkMaterial } from './ribbonMaterials';
import { ShapeBatch } from './ShapeBatch';
import { hoop } from './shapes';
import { forward, up } from './space';
import type { Trail, TrailColours, TrailContact, TrailStep, TrailTargets } from './trail';
import { softDot, trailPicture } from './trailTextures';

/** A simpler trail, as opponents have it. */
export interface TrailForm {
  readonly simple: boolean;
  readonly width: number; // factor
}

export const fullForm: TrailForm = { simple: false, width: 1 };

interface Hoop {
  born: number;
  lifeS: number;
  radius: number; // m, at its end
  opacity: number;
  readonly pos: Vector3;
  readonly facing: Quaternion;
}

/**
 * Makes an unused slot infinitely old, so the age tests in bend and drawHoops pass over it without
 * a separate flag.
 */
const never = Number.NEGATIVE_INFINITY;
/**
 * Looked up by the kind of contact. The radius is in ball sizes here and becomes metres in
 * contact.
 */
const hoopKinds = {
  hit: { lifeS: 0.22, radius: 1.4, opacity: 0.75 },
  bounce: { lifeS: 0.16, radius: 0.7, opacity: 0.4 },
} as const;

/**
 * A contact only writes start times and strengths; the motion is worked out from the tracker's
 * clock in each update. Width and bend have no caller in this class: the band is given the trail
 * itself.
 */
export class SilkTrail implements Trail {
  alive = 0;

  private readonly tracker: BallTracker;
  private readonly silk = silkMaterial(trailPicture('silk'));
  private readonly band: Ribbons;
  private readonly sheen: PictureBatch;
  private readonly hoopBatch: ShapeBatch;
  private readonly hoops = new Ring<Hoop>(4, () => ({
    born: never,
    lifeS: 1,
    radius: 0,
    opacity: 0,
    pos: new Vector3(),
    facing: new Quaternion(),
  }));
  /**
   * A fifth stroke takes the slot of the oldest whip.
   */
  private readonly whips = new Ring(4, () => ({ since: never, reach: 0 }));
  /**
   * One object, refilled by drawBand before each build.
   */
  private readonly span = { now: 0, delayS: 0, lengthS: 0, leastLength: 0 };
  private shown = 0;
  private flash = 0;

  constructor(
    { colors }: TrailColours,
    targets: TrailTargets,
    private readonly form: TrailForm = fullForm,
  ) {
    const { scene } = targets;
    this.tracker = new BallTracker(targets, colors, { lingerS: 1 / 6 });
    this.band = new Ribbons(targets, 1, 40, this, this.silk.material);
    this.sheen = new PictureBatch(scene, 1, { picture: softDot(), order: 6, additive: true });
    this.hoopBatch = new ShapeBatch(scene, this.hoops.items.length, hoop, { order: 5, additive: true });
  }

  /**
   * In the full form the band is 1.2 ball sizes wide at u = 0 and 0.48 at u = 1.
   */
  width(u: number): number {
    const { simple, width } = this.form;
    return this.tracker.ballSize * (simple ? 0.7 : 1.2) * width * (1 - 0.6 * u);
  }

  /** Waves run from the ball down the band and die out. */
  bend(middle: Vector3, side: Readonly<Vector3>, ageS: number): void {
    for (const { since, reach } of this.whips.items) {
      const goneS = this.tracker.clock - since;
      // The front moves down the band at 0.9 s of age per second: 0.2 s after a stroke it has
      // reached the points 0.18 s old. The sine is 0 at the front, so the band doesn't jump there.
      const wave = 0.9 * goneS - ageS;
      // After 0.8 s the swing is under 1% of its reach, so cutting it off isn't seen. Waves of
      // several strokes add up.
      if (goneS < 0.8 && wave > 0) {
        middle.addScaledVector(side, reach * Math.exp(-6 * goneS) * Math.sin(70 * wave));
      }
    }
  }

  update(step: Readonly<TrailStep>): void {
    const { tracker } = this;
    tracker.track(step);
    // Fades in over 1/8 s and out over 1/6 s, the time the tracker gets as lingerS.
    const change = tracker.active ? 8 * step.dtS : -6 * step.dtS;
    this.shown = MathUtils.clamp(this.shown + change, 0, 1);
    // An exponential gives the same decay at any frame rate: two steps of 0.01 s equal one of 0.02
    // s.
    this.flash *= Math.exp(-9 * step.dtS);
    this.alive = this.drawBand();
    // In the simple form hoopBatch never reaches end, the one place that can make its mesh
    // visible.
    if (!this.form.simple) this.alive += this.drawSheen() + this.drawHoops();
  }

  private drawBand(): number {
    const { tracker, silk, span } = this;
    const { clock, trailS, ballSize } = tracker;
    span.now = clock;
    span.lengthS = trailS;
    span.leastLength = ballSize;
    // The order matters: the band is built only when it has some opacity and its picture is there.
    const isShown =
      this.shown > 0 && hasPicture(silk.uniforms.uFibres.value) && this.band.build(0, tracker.path, span);
    silk.uniforms.uColour.value.copy(tracker.colour(0));
    silk.uniforms.uOpacity.value = (this.form.simple ? 0.55 : 0.9) * this.shown * (1 + this.flash);
    // The remainder keeps the offset below 1 however long the clock runs.
    silk.uniforms.uScroll.value = (0.6 * clock) % 1;
    this.band.visible = isShown;
    return Number(isShown);
  }

  private drawSheen(): number {
    const { clock, ball, ballSize, active } = this.tracker;
    const size = ballSize * 1.6 * (1 + 0.04 * Math.sin(5 * clock));
    this.sheen.begin();
    if (active) this.sheen.add(ball, size, size, 0, this.tracker.colour(0), 0.16 * (1 + this.flash));
    return this.sheen.end();
  }

  private drawHoops(): number {
    const { tracker, hoopBatch } = this;
    hoopBatch.begin();
    for (const { born, lifeS, radius, opacity, pos, facing } of this.hoops.items) {
      const age = (tracker.clock - born) / lifeS;
      if (age >= 1) continue;
      const start = 0.3 * tracker.ballSize;
      // Widens fast, then slows: at half its life a hoop has covered 0.875 of the way from 0.3
      // ball sizes to its radius, and has about 35% of its opacity.
      scale.setScalar(start + (radius - start) * (1 - (1 - age) ** 3));
      hoopBatch.add(matrix.compose(pos, facing, scale), tracker.colour(0), opacity * (1 - age) ** 1.5);
    }
    return hoopBatch.end();
  }

  contact({ kind, pos, vel, strength }: Readonly<TrailContact>): void {
    const { clock, ballSize } = this.tracker;
    if (kind === 'hit') {
      const whip = this.whips.take();
      whip.since = clock;
      whip.reach = 0.22 * ballSize * strength;
      this.flash = 0.9 * strength;
    }
    const { lifeS, radius, opacity } = hoopKinds[kind];
    const started = this.hoops.take();
    started.born = clock;
    started.lifeS = lifeS;
    // Even a contact of strength 0 gets half the radius. A hit of strength 1 ends at 1.4 * 1.5 =
    // 2.1 ball sizes.
    started.radius = ballSize * radius * (0.5 + strength);
    started.opacity = opacity;
    started.pos.copy(pos);
    axis.copy(vel ?? up);
    // setFromUnitVectors needs unit vectors, and a speed near zero has no direction to normalise,
    // so the hoop then faces up, as it does when there is no velocity.
    if (axis.lengthSq() < 1e-6) axis.copy(up);
    started.facing.setFromUnitVectors(forward, axis.normalize());
  }

  dispose(): void {
    for (const part of [this.band, this.sheen, this.hoopBatch]) part.dispose();
  }
}

const axis = new Vector3();
const scale = new Vector3();
const matrix = new Matrix4();
