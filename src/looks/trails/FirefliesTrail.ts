/** Three motes circle the ball, each with a thread of light. A stroke flings them off, and they come back. */
import { Vector3 } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import { isOverTable } from '#core/physics/physicsConfig';
import { chance } from '#looks/chance';
import { PictureBatch } from '#looks/PictureBatch';
import { BallTracker } from './BallTracker';
import { FlyingPictures } from './FlyingPictures';
import { Ribbons } from './Ribbons';
import { threadMaterial } from './ribbonMaterials';
import { longestStepS } from './SquashSpring';
import { tableTop } from './space';
import { TimedPath } from './TimedPath';
import type { Trail, TrailContact, TrailStep, TrailTargets } from './trail';
import { trailPicture } from './trailTextures';

/**
 * A stroke makes a mote 'free', the end of freeS makes it 'returning', and an offset under 3 mm
 * puts it back in 'orbit'. axis, u and w are unit vectors at right angles to each other, which
 * keeps the orbit a true circle.
 */
interface Mote {
  state: 'orbit' | 'free' | 'returning';
  freeS: number; // left
  readonly phase: number;
  readonly speed: number; // rad/s
  readonly axis: Vector3;
  readonly u: Vector3; // the orbit's plane
  readonly w: Vector3;
  readonly pos: Vector3;
  readonly vel: Vector3;
  readonly offset: Vector3; // from its orbit, on the way back
  readonly path: TimedPath;
}

/**
 * The cross product with the x axis gives a first direction in the orbit's plane, so an axis
 * parallel to x would leave u at zero. The index spaces the motes a third of a turn apart and sets
 * their speeds to 9, 10.7 and 12.4 rad/s.
 */
function mote(x: number, y: number, z: number, index: number): Mote {
  const axis = new Vector3(x, y, z).normalize();
  const u = new Vector3(1, 0, 0).cross(axis).normalize();
  return {
    state: 'orbit',
    freeS: 0,
    phase: (index * 2 * Math.PI) / 3,
    speed: 9 + 1.7 * index,
    axis,
    u,
    w: axis.clone().cross(u).normalize(),
    pos: new Vector3(),
    vel: new Vector3(),
    offset: new Vector3(),
    path: new TimedPath(),
  };
}

export class FirefliesTrail implements Trail {
  alive = 0;

  private readonly tracker: BallTracker;
  private readonly motes = [mote(0.2, 1, 0.1, 0), mote(1, 0.3, 0.4, 1), mote(-0.5, 0.4, 1, 2)];
  private readonly lights: PictureBatch;
  private readonly flashes: FlyingPictures;
  private readonly thread = threadMaterial();
  private readonly threads: Ribbons;
  /**
   * One object serves every thread. delayS and leastLength stay 0, so a thread begins at its mote
   * and has no least length.
   */
  private readonly span = { now: 0, delayS: 0, lengthS: 0, leastLength: 0 };
  private swell = 0; // of the orbits, swinging
  private swellSpeed = 0;

  constructor({ colors }: TrailStyle, targets: TrailTargets) {
    const { scene } = targets;
    this.tracker = new BallTracker(targets, colors);
    const look = { picture: trailPicture('mote'), order: 6, additive: true };
    this.lights = new PictureBatch(scene, this.motes.length, look);
    this.flashes = new FlyingPictures(scene, 3, look);
    this.threads = new Ribbons(targets, this.motes.length, 40, this, this.thread.material);
  }

  /**
   * Ribbons calls this while it builds a thread. The width tapers from 0.14 of the ball's size at
   * the mote to 0.042 at the far end.
   */
  width(u: number): number {
    return this.tracker.ballSize * 0.14 * (1 - 0.7 * u);
  }

  update(step: Readonly<TrailStep>): void {
    const { tracker, lights, threads } = this;
    const { dtS } = step;
    tracker.track(step);
    // A damped spring pulls the swell back to 0, overshooting a little. The step is capped because
    // a long frame would make this stiff spring overshoot more and more instead of settling.
    const springS = Math.min(dtS, longestStepS);
    this.swellSpeed += (-140 * this.swell - 12 * this.swellSpeed) * springS;
    this.swell += this.swellSpeed * springS;
    const colour = tracker.colour(0);
    this.thread.uniforms.uColour.value.copy(colour);
    lights.begin();
    this.span.now = tracker.clock;
    this.span.lengthS = tracker.trailS;
    for (let i = 0; i < this.motes.length; i++) {
      const each = this.motes[i];
      // Clearing the path keeps a thread from stretching between the old place and the new one.
      // Going back to 'orbit' drops any leftover flight or offset.
      if (!tracker.active || tracker.restarted) {
        each.state = 'orbit';
        each.path.clear();
      }
      if (!tracker.active) continue;
      this.move(each, dtS);
      // The push comes after the move, so the thread's newest point is where the light is drawn in
      // this frame.
      each.path.push(tracker.clock, each.pos);
      each.path.prune(tracker.clock - tracker.trailS - 0.05);
      const size = 0.95 * tracker.ballSize;
      lights.add(each.pos, size, size, 0, colour, 0.95);
      threads.build(i, each.path, this.span);
    }
    threads.visible = tracker.active;
    this.alive = lights.end() + this.flashes.update(dtS);
  }

  private orbitPoint({ phase, speed, u, w }: Mote, out: Vector3): Vector3 {
    const { clock, ball, ballSize } = this.tracker;
    // The angle comes from the clock alone, so the orbit runs on while its mote is away. At clock
    // 0 and with no swell, the first mote sits 0.875 ball sizes from the ball along u.
    const angle = phase + speed * clock;
    const radius = 0.875 * ballSize * (1 + 0.5 * this.swell);
    out.copy(ball).addScaledVector(u, Math.cos(angle) * radius);
    return out.addScaledVector(w, Math.sin(angle) * radius);
  }

  /**
   * The orbit point is worked out first in any state, since a mote whose free time ends in this
   * frame needs it for its offset.
   */
  private move(each: Mote, dtS: number): void {
    const { pos, vel, offset } = each;
    this.orbitPoint(each, orbit);
    if (each.state === 'free') {
      vel.y -= 4 * dtS;
      // The exponential makes the drag nearly independent of the frame rate.
      vel.multiplyScalar(Math.exp(-3 * dtS));
      pos.addScaledVector(vel, dtS);
      if (vel.y < 0 && pos.y < tableTop + 0.004 && isOverTable(pos.x, pos.z)) {
        pos.y = tableTop + 0.004;
        vel.y *= -0.45;
      }
      each.freeS -= dtS;
      if (each.freeS > 0) return;
      each.state = 'returning';
      // The offset is taken from where the mote is now, so the way back starts without a jump.
      offset.subVectors(pos, orbit);
    } else if (each.state === 'returning') {
      // The offset shrinks, not the distance to a fixed point, so the mote closes in on an orbit
      // that moves with the ball. After 0.1 s about a quarter of it is left.
      offset.multiplyScalar(Math.exp(-14 * dtS));
      pos.addVectors(orbit, offset);
      if (offset.length() < 0.003) each.state = 'orbit';
    } else {
      pos.copy(orbit);
    }
  }

  /**
   * A bounce only kicks the swell, and the motes stay in orbit. Any other contact launches a
   * flash, even while the tracker is inactive, but flings the motes only when it is active.
   */
  contact({ kind, pos, vel, strength }: Readonly<TrailContact>): void {
    if (kind === 'bounce') {
      this.swellSpeed += 6 * strength;
      return;
    }
    const { ballSize, active } = this.tracker;
    const size = { lifeS: 0.1, from: 1.4 * ballSize, to: 2.2 * ballSize, opacity: 0.7 };
    this.flashes.launch(pos, noWind, this.tracker.colour(0), size);
    if (!active) return;
    wind.copy(vel ?? noWind).multiplyScalar(0.12);
    for (const each of this.motes) this.fling(each, strength);
  }

  /**
   * Uses the same angle as orbitPoint, so the mote leaves along its own circle and outwards. It
   * reads wind, which contact must set first. At strength 1 that is 0.6 m/s along the circle and
   * 0.65 m/s outwards, before wind and chance are added.
   */
  private fling(each: Mote, strength: number): void {
    const angle = each.phase + each.speed * this.tracker.clock;
    outward.copy(each.u).multiplyScalar(Math.cos(angle)).addScaledVector(each.w, Math.sin(angle));
    each.state = 'free';
    each.freeS = chance.range(0.16, 0.21);
    each.vel.crossVectors(each.axis, outward).multiplyScalar(0.25 + 0.35 * strength);
    each.vel.addScaledVector(outward, 0.2 + 0.45 * strength).add(wind);
    each.vel.x += chance.range(-0.08, 0.08);
    each.vel.y += chance.range(0, 0.15);
    each.vel.z += chance.range(-0.08, 0.08);
  }

  dispose(): void {
    // The ribbons dispose of the thread's material too.
    for (const part of [this.lights, this.flashes, this.threads]) part.dispose();
  }
}

const noWind: Readonly<Vector3> = new Vector3();
const wind = new Vector3();
const orbit = new Vector3();
const outward = new Vector3();
