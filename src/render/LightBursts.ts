/**
 * The specks that each event throws: sparks off the racket, rings and chips off the table, a burst for a point.
 *
 * Strengths run from 0 to 1. Chance is drawn in a fixed order, so equal events look alike.
 */
import { Color, type PerspectiveCamera } from 'three';
import { clientConfig, type Range } from '#clientConfig';
import { addScaled, cross, dot, normalize, setVec, sub, type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig, isOverTable } from '#core/physics/physicsConfig';
import type { OpponentFx } from '#core/tour/tourTypes';
import { SPIN_COLORS } from '#paint/lookStyles';
import { accentBurstStrength, OPPONENT_FX } from '#paint/opponentStyling';
import type { HitFxRequest } from '#view/arenaFrame';
import { classifySpin } from '#view/spinKinds';
import type { FxRandom } from './FxRandom';
import { smoothRamp } from './fxWaves';
import { flatPool, flatRing, glow, LightSpecks, type SpeckKind, spark } from './LightSpecks';

const { fx } = clientConfig.visuals;
const { burstFx, smashBurst } = OPPONENT_FX;
const tableTop = basePhysicsConfig.table.height;
/**
 * Slower spin leaves the colour of a stroke alone; from `spinTintFull` on the tint has its full
 * share.
 */
const spinTintFrom = 150; // rad/s
const spinTintFull = 300;

const strokeSpark = spark(fx.sparks.streakS, 5, 4);
const smashSpark = spark(fx.sparks.streakS * 1.15, 5, 4);
const accentSpark = spark(burstFx.streakS, 2, 3);
const chip = spark(0.02, 9.8, 2);
const kickSpark = spark(0.03, 6, 3);
const mote = spark(0.015, 3, 3);
const pointSpark = spark(0.035, 3, 4);

/**
 * The velocity of all specks that stay in place; it must not be written to.
 */
const unmoved: Readonly<Vec3> = vec();

/**
 * Strength 0.5 in a range of 2 to 8 gives 5. Nothing is clamped, so a strength outside 0 to 1
 * leaves the range.
 */
function between([low, high]: Range, strength: number): number {
  return low + (high - low) * strength;
}

/**
 * The colour is no argument of `spawn` but a state of `specks`, so each event sets it before its
 * first speck. An event that forgot to would appear in the colour of the one before.
 */
export class LightBursts {
  readonly specks = new LightSpecks(fx.maxParticles);

  /**
   * Overwritten for every speck, so its value is good only up to the `spawn` that follows.
   */
  private readonly velocity = vec(); // scratch of one speck, as the next two
  private readonly direction = vec();
  private readonly tint = new Color();

  constructor(
    private readonly camera: PerspectiveCamera,
    private readonly random: FxRandom,
  ) {}

  /** Sparks in a cone round the ball's new path. */
  strokeSparks(
    request: Readonly<HitFxRequest>,
    path: Readonly<Vec3>,
    strength: number,
    smashy: boolean,
  ): void {
    const { sparks, tornadoSparks } = fx;
    this.tintStroke(request, strength);
    // A tornado adds its sparks to those of a smash, since the caller passes it as `smashy` too.
    const extra = (smashy ? sparks.smashExtra : 0) + (request.tornado ? tornadoSparks : 0);
    const count = Math.round(between(sparks.count, strength)) + extra;
    const lifeMs = smashy ? sparks.smashLifeMs : between(sparks.lifeMs, strength);
    const speed = between(sparks.speed, strength);
    const opacity = sparks.opacity * (0.45 + 0.55 * strength);
    const cone = (sparks.coneDeg * Math.PI) / 180;
    const { random, velocity } = this;
    for (let i = 0; i < count; i++) {
      // Each spark draws six numbers: two here, then angle, speed, life and width. Another draw in
      // between would change all effects after it.
      const aside = this.randomDir();
      const along = dot(aside, path);
      // Takes away the part along the path, which leaves a vector square to it. That holds only
      // for a path of length 1.
      setVec(aside, aside.x - path.x * along, aside.y - path.y * along, aside.z - path.z * along);
      // A direction exactly along the path leaves nothing over; the 1 avoids a division by zero,
      // and the spark flies straight ahead.
      const length = Math.sqrt(dot(aside, aside)) || 1;
      // The root spreads the sparks evenly over the cone instead of crowding them in the middle: a
      // draw of 0.25 gives half the cone's angle, so a quarter of them stay within that half.
      const angle = cone * Math.sqrt(random.next());
      const own = speed * random.range(0.55, 1.1);
      const forward = Math.cos(angle) * own;
      const outward = (Math.sin(angle) * own) / length;
      setVec(
        velocity,
        path.x * forward + aside.x * outward,
        path.y * forward + aside.y * outward,
        path.z * forward + aside.z * outward,
      );
      const life = (lifeMs / 1000) * random.range(0.7, 1);
      const width = sparks.width * random.range(0.7, 1.15);
      this.specks.spawn(smashy ? smashSpark : strokeSpark, request.pos, velocity, life, width, opacity);
    }
  }

  /** Hotter with strength, and toward the colour of a strong spin. */
  private tintStroke({ vel, spin }: Readonly<HitFxRequest>, strength: number): void {
    const { colour } = this.specks;
    const { color, hotColor, spinTint } = fx.sparks;
    // At full strength the colour goes 55 percent of the way to the hot one.
    colour.set(color).lerp(this.tint.set(hotColor), 0.55 * strength);
    // Spin can be classed only against a direction of flight, so without either the colour stays
    // as it is.
    if (!vel || !spin) return;
    const { kind, amount } = classifySpin(spin, vel, spinTintFrom);
    if (kind === 'none') return;
    colour.lerp(this.tint.set(SPIN_COLORS[kind]), spinTint * smoothRamp(spinTintFrom, spinTintFull, amount));
  }

  /** A short glow; over the table it stays above the top. */
  strokeFlash(pos: Readonly<Vec3>, strength: number, local: boolean): void {
    const { flash, sparks } = fx;
    this.specks.colour.set(sparks.color);
    let size = between(flash.size, strength) * (local ? flash.localScale : 1);
    // A ball 5 cm above the table limits the size to 0.05; at the table's height or below it, 0.02
    // is left, so the flash doesn't vanish.
    if (isOverTable(pos.x, pos.z)) size = Math.min(size, Math.max(0.02, pos.y - tableTop));
    // The flash of the player's own stroke stays at the ball, the other one moves 6 cm toward the
    // camera.
    const at = this.towardCamera(pos, local ? 0 : 0.06);
    this.specks.spawn(glow, at, unmoved, flash.lifeMs / 1000, size, between(flash.opacity, strength));
  }

  /** A wheel of sparks in an opponent's own colour. */
  accentBurst(request: Readonly<HitFxRequest>, accent: OpponentFx, path: Readonly<Vec3>): void {
    const { specks, random, velocity } = this;
    const { pos, smash, shape, shot } = request;
    const strength = accentBurstStrength(accent, smash ? 'smash' : shape, shot);
    // The level of a smash, less one percent so that rounding can't decide. A big burst glows 1.6
    // times and sparks 1.3 times as long.
    const big = strength > accent.burst.strength * smashBurst * 0.99;
    specks.colour.set(accent.burst.color);
    const glowShare = 0.6 + 0.4 * strength;
    specks.spawn(
      glow,
      this.towardCamera(pos, 0.07),
      unmoved,
      (burstFx.glowMs / 1000) * (big ? 1.6 : 1),
      burstFx.glowSize * glowShare,
      Math.min(1, burstFx.glowOpacity * glowShare),
    );

    const count = Math.min(burstFx.maxSparks, Math.round(burstFx.sparks * strength));
    // Level and square to the path: the product with it is -z * x + x * z = 0. The cross product
    // gives the second axis, so the wheel stands across the flight.
    const spoke = normalize(vec(-path.z, 0, path.x));
    const otherSpoke = cross(path, spoke);
    const start = random.range(0, 2 * Math.PI);
    for (let i = 0; i < count; i++) {
      // Even spacing with a jitter of 0.2 rad either way. Seven sparks lie about 0.9 apart, so
      // neighbours keep their order.
      const angle = start + (2 * Math.PI * i) / count + random.range(-0.2, 0.2);
      const speed = burstFx.speed * random.range(0.7, 1.15) * (0.75 + 0.25 * strength);
      const cos = Math.cos(angle) * speed;
      const sin = Math.sin(angle) * speed;
      // Carries the whole wheel along with the ball.
      const forward = burstFx.forward * speed;
      setVec(
        velocity,
        spoke.x * cos + otherSpoke.x * sin + path.x * forward,
        spoke.y * cos + otherSpoke.y * sin + path.y * forward,
        spoke.z * cos + otherSpoke.z * sin + path.z * forward,
      );
      const life = (burstFx.sparkMs / 1000) * random.range(0.75, 1) * (big ? 1.3 : 1);
      specks.spawn(accentSpark, pos, velocity, life, burstFx.sparkWidth, burstFx.sparkOpacity);
    }
  }

  /** A ring that grows on the table, and chips that jump off it. */
  bounce(x: number, z: number, strength: number): void {
    const { bounce } = fx;
    const { specks, random } = this;
    specks.colour.set(0xffffff);
    const ringOpacity = bounce.ringOpacity * (0.55 + 0.45 * strength);
    const ringSize = between(bounce.ringSize, strength);
    // Lies 4 mm above the top, as two surfaces at the same height would flicker.
    specks.spawn(flatRing, vec(x, tableTop + 0.004, z), unmoved, bounce.ringMs / 1000, ringSize, ringOpacity);

    specks.colour.set(0xf2f6fa);
    const from = vec(x, tableTop + 0.006, z);
    const count = Math.round(between(bounce.chips, strength));
    for (let i = 0; i < count; i++) {
      const angle = random.range(0, 2 * Math.PI);
      const outward = random.range(0.35, 0.9);
      const upward = random.range(0.5, 1.3) * (0.5 + 0.5 * strength);
      const life = (bounce.chipLifeMs / 1000) * random.range(0.7, 1);
      this.throwSpeck(
        chip,
        from,
        angle,
        outward,
        upward,
        life,
        0.0035,
        bounce.chipOpacity * (0.5 + 0.5 * strength),
      );
    }
  }

  /** The ball kicked forward: sparks after it. */
  kickSparks(x: number, z: number, outVel: Readonly<Vec3> | null): void {
    const { kickColor, kickSparks, kickSpeed, kickLifeMs } = fx.bounce;
    const { specks, random } = this;
    specks.colour.set(kickColor);
    const from = vec(x, tableTop + 0.006, z);
    // A ball without sideways motion has no direction to follow; the sparks then go toward
    // positive z.
    const moves = outVel !== null && Math.sqrt(outVel.x * outVel.x + outVel.z * outVel.z) > 1e-6;
    const path = moves ? Math.atan2(outVel.z, outVel.x) : Math.PI / 2;
    for (let i = 0; i < kickSparks; i++) {
      // Up to 0.35 rad, about 20 degrees, to either side of the ball's way.
      const angle = path + random.range(-0.35, 0.35);
      const speed = kickSpeed * random.range(0.7, 1.15);
      const upward = random.range(0.3, 0.8);
      const life = (kickLifeMs / 1000) * random.range(0.75, 1);
      this.throwSpeck(kickSpark, from, angle, speed, upward, life, 0.004, 0.85);
    }
  }

  /** The ball held by its spin: a pool of light where it sat down. */
  gripPuff(x: number, z: number): void {
    const { gripColor, gripLifeMs, gripSize, gripOpacity } = fx.bounce;
    const { specks, random } = this;
    const lifeS = gripLifeMs / 1000;
    specks.colour.set(gripColor);
    specks.spawn(flatPool, vec(x, tableTop + 0.005, z), unmoved, lifeS, gripSize, gripOpacity);
    const from = vec(x, tableTop + 0.004, z);
    for (let i = 0; i < 4; i++) {
      const angle = random.range(0, 2 * Math.PI);
      const outward = random.range(0.12, 0.3);
      const upward = random.range(0.15, 0.35);
      // The motes last 50 to 80 percent of the pool's life, so the pool is the last to go.
      this.throwSpeck(mote, from, angle, outward, upward, lifeS * random.range(0.5, 0.8), 0.003, gripOpacity);
    }
  }

  netGlow(pos: Readonly<Vec3>): void {
    this.specks.colour.set(0xffffff);
    this.specks.spawn(glow, pos, unmoved, 0.08, 0.05, 0.35);
  }

  /** Where the point was decided: a ring and a pool on the table or the floor, a glow in the air. */
  point(spot: Readonly<Vec3>, youWon: boolean): void {
    const { you, them, sparks, speed, width, lifeMs, glowSize, ringSize, opacity } = fx.point;
    const { specks, random, velocity } = this;
    const lifeS = lifeMs / 1000;
    specks.colour.set(youWon ? you : them);
    // Null means that there is no surface to lie on, so a smaller glow takes the place of pool and
    // ring.
    const ground = groundUnder(spot);
    if (ground === null) {
      specks.spawn(glow, spot, unmoved, lifeS, glowSize * 0.6, opacity);
    } else {
      const at = vec(spot.x, ground, spot.z);
      specks.spawn(flatPool, at, unmoved, lifeS, glowSize, opacity);
      specks.spawn(flatRing, at, unmoved, lifeS, ringSize, opacity);
    }

    const from = vec(spot.x, spot.y + 0.02, spot.z);
    for (let i = 0; i < sparks; i++) {
      const angle = (2 * Math.PI * i) / sparks + random.range(-0.2, 0.2);
      const rise = random.range(0.5, 1.1);
      // The root makes the drawn speed that of the whole motion, not just of its level part. With
      // a rise of 0.75 and a speed of 1 it divides by 1.25: 0.8 outward and 0.6 up.
      const own = random.range(speed[0], speed[1]) / Math.sqrt(1 + rise * rise);
      setVec(velocity, Math.cos(angle) * own, rise * own, Math.sin(angle) * own);
      specks.spawn(pointSpark, from, velocity, lifeS * random.range(0.75, 1), width, opacity);
    }
  }

  private throwSpeck(
    kind: SpeckKind,
    from: Readonly<Vec3>,
    angle: number,
    outward: number,
    upward: number,
    lifeS: number,
    size: number,
    opacity: number,
  ): void {
    // Angle 0 points along x and a quarter turn along z, the same sense that `atan2(z, x)` gives
    // in `kickSparks`.
    setVec(this.velocity, Math.cos(angle) * outward, upward, Math.sin(angle) * outward);
    this.specks.spawn(kind, from, this.velocity, lifeS, size, opacity);
  }

  private towardCamera(pos: Readonly<Vec3>, distance: number): Vec3 {
    return addScaled(pos, normalize(sub(this.camera.position, pos)), distance);
  }

  /** Any direction, each as likely. The vector is used again. */
  private randomDir(): Vec3 {
    // Slices of equal height cut equal areas from a sphere, so an even z is right here; an even
    // angle of height would crowd the poles.
    const z = this.random.range(-1, 1);
    const angle = this.random.range(0, 2 * Math.PI);
    // Keeps the length at 1: z = 0.6 leaves 0.8 across.
    const across = Math.sqrt(1 - z * z);
    setVec(this.direction, across * Math.cos(angle), across * Math.sin(angle), z);
    return this.direction;
  }
}

/** The height of a light that lies right under this place; null when the place is in the air. */
function groundUnder({ x, y, z }: Readonly<Vec3>): number | null {
  // Within 5 cm of the top counts as on the table, since a contact may be noted at the ball's
  // centre. A place well below the top falls through to the check for the floor.
  if (isOverTable(x, z) && Math.abs(y - tableTop) <= 0.05) return tableTop + 0.004;
  return y < 0.05 ? 0.004 : null;
}
