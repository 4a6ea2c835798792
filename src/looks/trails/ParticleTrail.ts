/** Particles that the ball sheds at equal distances, and that then move by themselves. */
import { Color, Vector3 } from 'three';
import { clientConfig } from '#clientConfig';
import { chance } from '#looks/chance';
import { facing, PictureBatch, type PictureLook } from '#looks/PictureBatch';
import { farthestFlight } from './BallTracker';
import type { ParticleKind } from './particleKinds';
import { Ring } from './Ring';
import { levelAcross } from './space';
import type { Trail, TrailStep, TrailTargets } from './trail';

const { trailParticles, trail } = clientConfig.visuals.looks;
/**
 * At 0.01 s per frame, the ball must cover more than 2.5 cm.
 */
const slowest = 2.5; // m/s; a slower ball sheds nothing
const spinTint = 0.6;

interface Particle {
  ageS: number;
  lifeS: number;
  turn: number;
  spin: number;
  cell: number;
  readonly pos: Vector3;
  readonly vel: Vector3;
  readonly colour: Color;
}

interface ParticleLook {
  readonly colours: readonly number[];
  readonly picture: Omit<PictureLook, 'order'>;
  readonly size: number; // factor
  readonly opacity: number; // factor
  readonly isStretched: boolean; // lives longer in a longer trail
}

export class ParticleTrail implements Trail {
  alive = 0;

  /**
   * An infinite age marks an unused slot: move returns before it draws anything.
   */
  private readonly particles = new Ring<Particle>(trailParticles, () => ({
    ageS: Number.POSITIVE_INFINITY,
    lifeS: 1,
    turn: 0,
    spin: 0,
    cell: 0,
    pos: new Vector3(),
    vel: new Vector3(),
    colour: new Color(),
  }));
  private readonly batch: PictureBatch;
  private readonly colours: readonly Color[];
  private readonly tint = new Color();
  private readonly last = new Vector3(); // the ball, a frame ago
  /**
   * Whether the last frame was drawn too. Without that, last is out of date and the distance to it
   * means nothing.
   */
  private follows = false;
  private carry = 0; // m flown since particles were shed
  private shed = 0;
  /**
   * A share of a full turn, kept below 1.
   */
  private coilTurn = 0;

  constructor(
    targets: TrailTargets,
    private readonly kind: ParticleKind,
    private readonly look: ParticleLook,
  ) {
    this.colours = look.colours.map((colour) => new Color(colour));
    this.batch = new PictureBatch(targets.scene, trailParticles, { ...look.picture, order: 5 });
  }

  /**
   * follow runs first, so particles shed in this frame are also moved and drawn in it.
   */
  update(step: Readonly<TrailStep>): void {
    this.follow(step);
    this.batch.begin();
    for (let slot = 0; slot < trailParticles; slot++) this.move(this.particles.items[slot], slot, step.dtS);
    this.alive = this.batch.end();
  }

  private follow(step: Readonly<TrailStep>): void {
    const { ball, dtS, drawing } = step;
    const { last } = this;
    if (drawing) {
      place.copy(ball);
      const flown = this.follows ? last.distanceTo(place) : 0;
      // Too long a step is taken as a jump, not a flight, and sheds nothing. Either way last moves
      // on, so the next frame measures from the right place.
      if (flown < farthestFlight(dtS) && flown > slowest * dtS) this.shedAlong(flown, step);
      else this.carry = 0;
      last.copy(ball);
    }
    this.follows = drawing;
  }

  /**
   * Keeps the spacing even across frames by carrying over the unused distance. With a spacing of
   * 0.03 m, a carry of 0.01 and 0.07 flown, it sheds at 0.02 and 0.05 and carries 0.02 on. The
   * spacing must be above 0, or the loop would not end.
   */
  private shedAlong(flown: number, step: Readonly<TrailStep>): void {
    const { spacing, burst, coil } = this.kind;
    course.subVectors(place, this.last).normalize();
    let at = spacing - this.carry;
    for (; at <= flown; at += spacing) {
      for (let i = 0; i < burst; i++) {
        const particle = this.particles.take();
        particle.pos.copy(this.last).addScaledVector(course, at - trail.gap);
        // The share spreads a burst around the coil: two particles get 0 and 0.5, opposite each
        // other.
        this.start(particle, i / burst, step);
      }
      if (coil) this.coilTurn = (this.coilTurn + coil.turnsPerMetre * spacing) % 1;
    }
    this.carry = flown - (at - spacing);
  }

  /**
   * Relies on course, which shedAlong has just set. It rewrites each field but the position, since
   * the slot may hold an older particle's values.
   */
  private start(particle: Particle, share: number, { tint, trailS }: Readonly<TrailStep>): void {
    const { kind, look, colours } = this;
    const { vel, colour } = particle;
    particle.ageS = 0;
    // The trail's length counts relative to 0.09 s and within limits: 0.135 s gives 1.5 times the
    // life, and 0.3 s only twice.
    particle.lifeS = kind.lifeS * (look.isStretched ? Math.min(2, Math.max(0.5, trailS / 0.09)) : 1);
    particle.cell = look.picture.cells ? Math.floor(4 * chance.next()) : 0;
    particle.turn = kind.tilt * (chance.next() - 0.5);
    particle.spin = kind.spin * (chance.next() - 0.5);
    vel.copy(course).multiplyScalar(-kind.back);
    vel.x += kind.spread * (chance.next() - 0.5);
    vel.y += chance.range(kind.lift[0], kind.lift[1]);
    vel.z += kind.spread * (chance.next() - 0.5);
    // Must follow the lines that set the velocity, because the coil adds its drift to it.
    if (kind.coil) this.placeOnCoil(particle, kind.coil, share);
    // The counter runs on from burst to burst, so the colours take turns. The look needs at least
    // one colour.
    colour.copy(colours[this.shed++ % colours.length]);
    // Compared with null because 0 is a valid tint, black.
    if (tint !== null) colour.lerp(this.tint.set(tint), spinTint);
  }

  private placeOnCoil(
    { pos, vel }: Particle,
    { radius, drift, turnsPerMetre }: NonNullable<ParticleKind['coil']>,
    share: number,
  ): void {
    // Without turns there is no helix: particles land at a chance angle and anywhere from the
    // course out to the radius.
    const isCoiled = turnsPerMetre > 0;
    const angle = 2 * Math.PI * (isCoiled ? this.coilTurn + share : chance.next());
    levelAcross(course, across);
    outward.crossVectors(course, across).multiplyScalar(Math.sin(angle));
    outward.addScaledVector(across, Math.cos(angle));
    pos.addScaledVector(outward, isCoiled ? radius : radius * chance.next());
    vel.addScaledVector(outward, drift);
  }

  /**
   * Ages, moves and draws one particle. The slot stays the same for its whole life, so a kind can
   * use it to tell particles apart.
   */
  private move(particle: Particle, slot: number, dtS: number): void {
    const { kind, look } = this;
    const { pos, vel, lifeS } = particle;
    particle.ageS += dtS;
    const { ageS } = particle;
    if (ageS >= lifeS) return;
    vel.y -= kind.fall * dtS;
    pos.addScaledVector(vel, dtS);
    particle.turn += particle.spin * dtS;
    // Cell and turn are drawn anew in each frame, so the spin doesn't show on a flickering kind.
    if (kind.flickers) {
      particle.cell = Math.floor(4 * chance.next());
      particle.turn = 2 * Math.PI * chance.next();
    }
    const age = ageS / lifeS;
    const size = look.size * kind.size(age, ageS, slot);
    const opacity = look.opacity * kind.opacity(age, ageS, slot);
    this.batch.add(pos, size, size, particle.turn, particle.colour, opacity, facing, particle.cell);
  }

  dispose(): void {
    this.batch.dispose();
  }
}

const place = new Vector3();
const course = new Vector3();
const across = new Vector3();
const outward = new Vector3();
