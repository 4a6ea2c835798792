/**
 * Flat marks laid along the ball's way at equal distances. What is left to each kind: how a mark is drawn, and what
 * a stroke or a bounce does.
 */
import { MathUtils, type Matrix4, Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { BallTracker } from './BallTracker';
import { Ring } from './Ring';
import { ShapeBatch } from './ShapeBatch';
import { Strides } from './Strides';
import type { Shape } from './shapes';
import { levelAcross, levelled } from './space';
import type { Trail, TrailContact, TrailStep, TrailTargets } from './trail';

export interface Mark {
  born: number;
  number: number; // within its run
  side: 1 | -1;
  flatAt: number; // when it was laid on the table
  endsAt: number;
  endS: number; // how long it takes to go
  muted: boolean;
  readonly pos: Vector3;
  readonly across: Vector3;
  readonly along: Vector3; // towards the ball
}

interface MarkLayout {
  readonly shape: Shape;
  readonly count: number;
  readonly step: number; // between two marks, in balls
  readonly gap: number; // kept clear behind the ball, in balls
  readonly scale: number; // of a ball, for all of these
}

const { smoothstep } = MathUtils;
const never = Number.NEGATIVE_INFINITY;
const open = Number.POSITIVE_INFINITY;

export abstract class MarkTrail implements Trail {
  alive = 0;

  protected readonly tracker: BallTracker;
  protected readonly batch: ShapeBatch;
  protected readonly marks: Ring<Mark>;
  private readonly strides: Strides;
  private readonly across = new Vector3();
  private number = 0;

  constructor(
    { colors, additive }: TrailStyle,
    private readonly targets: TrailTargets,
    private readonly layout: MarkLayout,
  ) {
    this.tracker = new BallTracker(targets, colors, { scale: layout.scale });
    this.strides = new Strides(this.tracker);
    this.batch = new ShapeBatch(targets.scene, layout.count, layout.shape, { order: 5, additive });
    this.marks = new Ring<Mark>(layout.count, () => ({
      born: never,
      number: 0,
      side: 1,
      flatAt: open,
      endsAt: open,
      endS: 1,
      muted: false,
      pos: new Vector3(),
      across: new Vector3(),
      along: new Vector3(),
    }));
  }

  abstract contact(contact: Readonly<TrailContact>): void;
  protected abstract placed(mark: Mark): void;
  /** `age` is a share of its life, `left` what is left of it while it ends, else 1. */
  protected abstract draw(mark: Readonly<Mark>, age: number, left: number): void;

  update(step: Readonly<TrailStep>): void {
    const { tracker, strides, batch } = this;
    tracker.track(step);
    strides.begin(step.dtS);
    if (!tracker.emitting) this.across.set(0, 0, 0);
    while (strides.next(this.layout.step * tracker.ballSize)) this.lay();
    batch.begin();
    for (const mark of this.marks.items) {
      const age = (tracker.clock - mark.born) / tracker.trailS;
      const left = 1 - Math.max(0, (tracker.clock - mark.endsAt) / mark.endS);
      if (age < 1 && left > 0) this.draw(mark, age, left);
    }
    this.alive = batch.end();
  }

  private lay(): void {
    const { at, along, since } = this.strides;
    this.turnAcross(along);
    const mark = this.marks.take();
    mark.born = since;
    mark.number = this.number++;
    mark.flatAt = open;
    mark.endsAt = open;
    mark.muted = false;
    mark.pos.copy(at);
    mark.along.copy(along);
    mark.across.copy(this.across);
    this.placed(mark);
  }

  /** The marks don't twist about a way that bends: each leans as the last one did. */
  private turnAcross(along: Readonly<Vector3>): void {
    this.across.addScaledVector(along, -this.across.dot(along));
    if (this.across.lengthSq() > 0.04) this.across.normalize();
    else levelAcross(along, this.across);
  }

  protected restart(place: TrailContact['pos']): void {
    this.strides.restart(spot.copy(place));
    this.number = 0;
  }

  protected endAll(endS: number): void {
    for (const mark of this.marks.items) {
      if (mark.endsAt !== open) continue;
      mark.endsAt = this.tracker.clock;
      mark.endS = endS;
    }
  }

  /** How much of a mark shows at its age, so near to the ball. */
  protected shown({ pos }: Readonly<Mark>, age: number): number {
    const { ball, ballSize, active } = this.tracker;
    const { gap } = this.layout;
    const near = active ? smoothstep(pos.distanceTo(ball), gap * ballSize, (gap + 0.25) * ballSize) : 1;
    return near * (1 - smoothstep(age, 0.55, 1));
  }

  /** How a mark lies, from 0 as the ball flew to 1 flat on the table. In flight it turns its face to the player. */
  protected frame({ pos, across, along }: Readonly<Mark>, flatness: number, out: Matrix4): Matrix4 {
    x.copy(across);
    y.copy(along);
    if (flatness > 0) {
      levelled(along, level);
      levelAcross(level, z);
      if (z.dot(across) < 0) z.negate();
      x.lerp(z, flatness).normalize();
      y.lerp(level, flatness);
      y.addScaledVector(x, -y.dot(x)).normalize();
    }
    z.crossVectors(x, y);
    toPlayer.subVectors(this.targets.camera.position, pos).normalize();
    if (z.dot(toPlayer) < 0) toPlayer.negate();
    z.lerp(toPlayer, facing * (1 - flatness));
    y.crossVectors(z, x).normalize();
    z.crossVectors(x, y);
    return out.makeBasis(x, y, z);
  }

  dispose(): void {
    this.batch.dispose();
  }
}

const facing = 0.6; // share by which marks turn to the player
const spot = new Vector3();
const toPlayer = new Vector3();
const level = new Vector3();
const x = new Vector3();
const y = new Vector3();
const z = new Vector3();
