/** A brush stroke whose bulges stay where the ball passed. Every contact cuts it: a stroke throws drops, a bounce leaves a splat. */
import { Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { anyTurn, chance } from '#looks/chance';
import { lying, PictureBatch } from '#looks/PictureBatch';
import { BallTracker } from './BallTracker';
import { Ribbons } from './Ribbons';
import { Ring } from './Ring';
import { inkMaterial } from './ribbonMaterials';
import { screenAngle, tableTop } from './space';
import { TimedPath } from './TimedPath';
import type { Trail, TrailContact, TrailStep, TrailTargets } from './trail';
import { trailPicture } from './trailTextures';

interface Drop {
  born: number;
  lifeS: number;
  size: number; // m
  turn: number;
  readonly pos: Vector3;
  readonly vel: Vector3;
}

/**
 * Born at minus infinity, an unused drop has an endless age and is skipped when drawing.
 */
const drops = (count: number) =>
  new Ring<Drop>(count, () => ({
    born: Number.NEGATIVE_INFINITY,
    lifeS: 1,
    size: 0,
    turn: 0,
    pos: new Vector3(),
    vel: new Vector3(),
  }));

export class InkTrail implements Trail {
  alive = 0;

  private readonly tracker: BallTracker;
  private readonly ink = inkMaterial();
  private readonly strokes: Ribbons;
  /**
   * Shared by both strokes and rewritten between the two builds, so the order in drawStrokes
   * matters.
   */
  private readonly span = { now: 0, delayS: 0, lengthS: 0, leastLength: 0 };
  /**
   * The stroke that the last contact cut off. It gets no new points and only ages.
   */
  private cutPath = new TimedPath();
  private readonly droplets = drops(6);
  private readonly splats = drops(2);
  private readonly dropletBatch: PictureBatch;
  private readonly splatBatch: PictureBatch;

  constructor(
    { colors }: TrailStyle,
    private readonly targets: TrailTargets,
  ) {
    const { scene } = targets;
    this.tracker = new BallTracker(targets, colors, { scale: 2 });
    this.strokes = new Ribbons(targets, 2, 40, this, this.ink.material);
    const look = (name: 'inkDroplet' | 'inkSplat', order: number) =>
      ({ picture: trailPicture(name), order, additive: false, gain: 1 }) as const;
    this.dropletBatch = new PictureBatch(scene, this.droplets.items.length, look('inkDroplet', 6));
    this.splatBatch = new PictureBatch(scene, this.splats.items.length, look('inkSplat', 4));
  }

  /**
   * clock - ageS is the moment the ball passed that place. It stays the same as the stroke ages,
   * which keeps the bulges still. One bulge follows another after about 0.165 s, and the width at
   * the ball's end swings between 0.08 and 0.3 ball sizes.
   */
  width(u: number, ageS: number): number {
    const { ballSize, clock } = this.tracker;
    const bulge = 0.5 + 0.5 * Math.sin(38 * (clock - ageS));
    return ballSize * (0.08 + 0.22 * bulge) * (1 - u) ** 0.7;
  }

  update(step: Readonly<TrailStep>): void {
    const { tracker, ink } = this;
    tracker.track(step);
    ink.uniforms.uBody.value.copy(tracker.colour(0));
    ink.uniforms.uEdge.value.copy(tracker.colour(1));
    this.alive = this.drawStrokes() + this.drawDroplets(step.dtS) + this.drawSplats();
  }

  private drawStrokes(): number {
    const { tracker, strokes, span, cutPath } = this;
    const { clock, trailS, ballSize } = tracker;
    cutPath.prune(clock - trailS - 0.05);
    span.now = clock;
    span.leastLength = 0.5 * ballSize;
    span.delayS = tracker.delay(0.6);
    // The delay is taken off the length so that the far end stays at trailS: with a trail of 0.1 s
    // and a delay of 0.02 s, the band covers ages 0.02 to 0.1.
    span.lengthS = trailS - span.delayS;
    const isWet = strokes.build(0, tracker.path, span);
    span.delayS = 0;
    span.lengthS = trailS;
    const isCut = strokes.build(1, cutPath, span);
    // Once too little is left to draw, the rest is dropped.
    if (!isCut) cutPath.clear();
    strokes.visible = isWet || isCut;
    return Number(isWet) + Number(isCut);
  }

  private drawDroplets(dtS: number): number {
    const { tracker, dropletBatch: batch } = this;
    batch.begin();
    for (const { born, lifeS, size, turn, pos, vel } of this.droplets.items) {
      // Age is a share of the life. A droplet born 0.03 s ago that lives 0.12 s is at 0.25 and has
      // an opacity of about 0.71.
      const age = (tracker.clock - born) / lifeS;
      if (age >= 1) continue;
      pos.addScaledVector(vel, dtS);
      batch.add(pos, size, 0.55 * size, turn, tracker.colour(0), 0.95 * (1 - age));
    }
    return batch.end();
  }

  private drawSplats(): number {
    const { tracker, splatBatch: batch } = this;
    batch.begin();
    for (const { born, lifeS, size, turn, pos } of this.splats.items) {
      const age = (tracker.clock - born) / lifeS;
      if (age >= 1) continue;
      // A splat shrinks to 65% of its size, while the squared age holds its colour longer than a
      // droplet's: halfway through, the opacity is still 0.675.
      const dried = size * (1 - 0.35 * age);
      batch.add(pos, dried, dried, turn, tracker.colour(0), 0.9 * (1 - age * age), lying);
    }
    return batch.end();
  }

  contact({ kind, pos }: Readonly<TrailContact>): void {
    const { tracker } = this;
    // Fills the shared course that spray reads, and does so before cut hands the tracker an
    // emptied path.
    tracker.incoming(course);
    // A path of one or two points is too short for a band. Cutting it would throw away the earlier
    // stroke that may still be fading.
    if (tracker.path.size > 2) this.cut();
    if (kind === 'bounce') this.splash(pos.x, pos.z);
    else this.spray(pos);
  }

  /**
   * The two paths change places without copying points. The local cutPath still names the older
   * one, which is cleared and becomes the tracker's new path. An older cut stroke therefore
   * vanishes at once.
   */
  private cut(): void {
    const { tracker, cutPath } = this;
    this.cutPath = tracker.path;
    tracker.path = cutPath;
    cutPath.clear();
  }

  private splash(x: number, z: number): void {
    const { clock, trailS, ballSize } = this.tracker;
    const splat = this.splats.take();
    splat.born = clock;
    // A splat goes after 0.1 s even when the trail is longer.
    splat.lifeS = Math.min(trailS, 0.1);
    splat.pos.set(x, tableTop + 0.001, z);
    splat.size = 1.1 * ballSize;
    splat.turn = anyTurn();
  }

  /**
   * Three drops start behind the contact, against the incoming course, at 0.5, 0.95 and 1.4 ball
   * sizes, each smaller than the one before. They drift on at about a tenth of the ball's speed. A
   * ball slower than 1 m/s counts as 1, so the drops still move.
   */
  private spray(from: TrailContact['pos']): void {
    const { clock, trailS, ballSize, speed } = this.tracker;
    for (let i = 0; i < 3; i++) {
      const drop = this.droplets.take();
      drop.born = clock;
      drop.lifeS = trailS;
      drop.pos.copy(from).addScaledVector(course, -(0.5 + 0.45 * i) * ballSize);
      drop.vel.copy(course).multiplyScalar(0.1 * Math.max(speed, 1) * chance.range(0.8, 1.2));
      drop.vel.y += chance.range(-0.05, 0.05);
      drop.size = ballSize * (0.32 - 0.05 * i);
      drop.turn = screenAngle(course, from, this.targets.camera);
    }
  }

  /**
   * The strokes dispose of the ink material as well.
   */
  dispose(): void {
    this.strokes.dispose();
    this.dropletBatch.dispose();
    this.splatBatch.dispose();
  }
}

/**
 * Holds the incoming course from contact to spray, within one call.
 */
const course = new Vector3();
