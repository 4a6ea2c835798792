/**
 * The light effects of play, and what else an event shakes: the paddle that hit, the camera, the net.
 *
 * What the effects need to know of the last moments (where the ball last touched something) is kept even while they
 * are switched off.
 */
import { type PerspectiveCamera, type Scene, Vector3, type WebGLRenderer } from 'three';
import { clientConfig } from '#clientConfig';
import { length, normalize, type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import type { OpponentFx } from '#core/tour/tourTypes';
import { dataSaverOn, prefersReducedData } from '#device/dataSaving';
import type { HitFxRequest } from '#view/arenaFrame';
import type { BounceKind } from '#view/spinKinds';
import { FxRandom } from './FxRandom';
import { decayingWave, kickCourse, smoothRamp } from './fxWaves';
import { LightBursts } from './LightBursts';

const { fx } = clientConfig.visuals;
const { height: tableTop } = basePhysicsConfig.table;
/**
 * Adding a frame's time to infinity leaves it infinite, so an effect that never started can't
 * drift into its active span.
 */
const longAgo = Number.POSITIVE_INFINITY;
const contactLastsS = 1.5;

/** What the page address (`fx=0`, `fx=1`) and the device ask of the effects. */
interface FxWishes {
  /**
   * Null leaves the choice to the settings, the data saver and the speed of the device.
   */
  forced: boolean | null;
  saveData: boolean;
  readonly reducedMotion: boolean; // followed as it changes
}

function readFxWishes(): FxWishes {
  const choice = new URLSearchParams(location.search).get('fx');
  const motion = matchMedia('(prefers-reduced-motion: reduce)');
  return {
    forced: choice === '0' ? false : choice === '1' ? true : null,
    saveData: dataSaverOn() || prefersReducedData(),
    // A getter, so that a change of the system setting counts from the next shake on. Copying this
    // object by spread would freeze the value.
    get reducedMotion() {
      return motion.matches;
    },
  };
}

/** Where the ball touched something, and how many seconds ago. */
interface Touch {
  readonly pos: Vec3;
  age: number;
}

interface Kick {
  age: number;
  /**
   * From 0.35 for the softest stroke to 1 for the hardest; 0 before the first.
   */
  amount: number;
  dir: 1 | -1; // which way the paddle turns
}

/**
 * A function, since each side needs a record of its own to age and restart.
 */
const noKick = (): Kick => ({ age: longAgo, amount: 0, dir: 1 });

/**
 * Events set an age to 0 and store a size; `update` ages all records alike, and `kick` and `shake`
 * work out the present offset from them on request. Calling these two twice in a frame therefore
 * changes nothing.
 */
export class HitEffects {
  enabled = true;
  /** For the net's material: where the net was touched, how far it swings there now, how wide the bulge is. */
  readonly netUniform = { value: new Vector3(0, 0, fx.net.width) };

  private readonly random = new FxRandom();
  private readonly bursts: LightBursts;
  /**
   * Indexed by side, like `hitsShown` and `kicks`.
   */
  private readonly accents: [OpponentFx | null, OpponentFx | null] = [null, null];
  private readonly hitsShown = [0, 0];

  // Ages are in seconds.
  private readonly kicks: readonly [Kick, Kick] = [noKick(), noKick()];
  private readonly cameraShake = { age: longAgo, angle: 0, phase: 0 };
  /**
   * `reach` carries the sign of the direction in which the ball flew.
   */
  private readonly netSwing = { age: longAgo, reach: 0 };
  private readonly lastContact: Touch = { pos: vec(), age: longAgo };
  private readonly lastBounce: Touch = { pos: vec(), age: longAgo };

  private frozen = false; // by debug tools, which then move the clock
  private frozenStepS = 0;
  private readonly projected = new Vector3(); // scratch

  constructor(
    scene: Scene,
    private readonly renderer: Pick<WebGLRenderer, 'getDrawingBufferSize'>,
    private readonly camera: PerspectiveCamera,
    private readonly wishes: FxWishes = readFxWishes(),
  ) {
    // Shares the one source of chance with the camera shake, so the order of events decides which
    // numbers each of them gets. It must exist before `warmObject` is read in the next line.
    this.bursts = new LightBursts(camera, this.random);
    scene.add(this.warmObject);
  }

  /** What the shader warm-up compiles. */
  get warmObject() {
    return this.bursts.specks.mesh;
  }

  get active(): boolean {
    return this.enabled && this.bursts.specks.alive;
  }

  setGate(slowDevice: boolean): void {
    const { forced, saveData } = this.wishes;
    // A forced choice beats everything, even on a slow device with data saving on. Without one, a
    // single objection is enough to switch the effects off.
    const enabled = forced ?? (fx.enabled && !saveData && !slowDevice);
    // Repeated calls with the same outcome must not wipe effects under way.
    if (enabled === this.enabled) return;
    this.enabled = enabled;
    if (!enabled) this.clear();
  }

  setAccent(side: Side, accent: OpponentFx | null): void {
    this.accents[side] = accent;
  }

  clear(): void {
    this.bursts.specks.clear();
    for (const each of [...this.kicks, this.cameraShake, this.netSwing]) each.age = longAgo;
    // Set here directly, so the net hangs straight without waiting for the next `update`.
    this.netUniform.value.y = 0;
  }

  /** `local`: struck by the player whose view this is. */
  hit(request: Readonly<HitFxRequest>, local: boolean): void {
    // Comes before the check of `enabled`, so that a point decided right after switching on still
    // finds its place.
    this.noteContact(request.pos);
    if (!this.enabled) return;
    const { side, pos, vel, speed } = request;
    this.hitsShown[side]++;
    const strength = smoothRamp(fx.softSpeed, fx.hardSpeed, speed);
    const tornado = request.tornado === true;
    const smashy = request.smash === true || speed >= fx.smashSpeed || tornado;
    // Without a velocity the ball is taken to fly slightly upward to the other end: side 0 plays
    // at positive z, so toward negative z. The bursts need a path of length 1.
    const path = normalize(vel ?? vec(0, 0.3, side === 0 ? -1 : 1));

    this.bursts.strokeSparks(request, path, strength, smashy);
    this.bursts.strokeFlash(pos, strength, local);
    const kick = this.kicks[side];
    kick.age = 0;
    kick.amount = 0.35 + 0.65 * strength;
    // Seen from the far end, left and right are swapped. A path with x = 0.5 gives 1 for a camera
    // at z = 2.7 and -1 for one at z = -2.7.
    kick.dir = (this.camera.position.z < 0 ? -path.x : path.x) >= 0 ? 1 : -1;
    if (smashy && (local || tornado || fx.shake.opponent)) {
      // Tornado is asked first, as a stroke can be both. A stroke that is smashy by its speed
      // alone gets a gain of 1.
      this.shakeCamera(strength, tornado ? fx.tornadoShake : request.smash ? fx.shake.smashKick : 1);
    }
    const accent = this.accents[side];
    if (accent && !local) this.bursts.accentBurst(request, accent, path);
  }

  private shakeCamera(strength: number, gain: number): void {
    if (this.wishes.reducedMotion) return;
    const { cameraShake } = this;
    cameraShake.age = 0;
    // Degrees to radians, then 60 to 100 percent of it by strength, before the gain.
    cameraShake.angle =
      ((fx.shake.maxDeg * Math.PI) / 180) * fx.shake.strength * (0.6 + 0.4 * strength) * gain;
    cameraShake.phase = this.random.range(0, 2 * Math.PI);
  }

  bounce(
    x: number,
    z: number,
    verticalSpeed: number,
    kind: BounceKind | null = null,
    outVel: Readonly<Vec3> | null = null,
  ): void {
    const pos = vec(x, tableTop, z);
    // A bounce is kept twice: the next stroke or net touch replaces `lastContact`, but not this
    // one.
    touch(this.lastBounce, pos);
    this.noteContact(pos);
    if (!this.enabled) return;
    const share = Math.abs(verticalSpeed) / fx.bounce.fullVy;
    // Harder than `fullVy` counts as 1. A share that is not finite becomes 0, so no NaN reaches
    // the sizes and counts of specks.
    this.bursts.bounce(x, z, Number.isFinite(share) ? Math.min(1, share) : 0);
    if (kind === 'kick') this.bursts.kickSparks(x, z, outVel);
    if (kind === 'grip') this.bursts.gripPuff(x, z);
  }

  net(pos: Readonly<Vec3>, velocity: Readonly<Vec3> | null): void {
    this.noteContact(pos);
    if (!this.enabled) return;
    // An unknown speed counts as half the full one, which gives 0.35 + 0.65 * 0.5 = 0.675 of the
    // amplitude.
    const speed = velocity ? length(velocity) : fx.net.fullSpeed / 2;
    const toward = velocity && velocity.z < 0 ? -1 : 1;
    this.netSwing.age = 0;
    this.netSwing.reach = toward * fx.net.amplitude * (0.35 + 0.65 * Math.min(1, speed / fx.net.fullSpeed));
    this.netUniform.value.x = pos.x;
    this.bursts.netGlow(pos);
  }

  /** Shows where the point was decided, if the player can see the place. */
  point(youWon: boolean, ball: Readonly<Vec3> | null): void {
    const spot = this.enabled && this.pointSpot(ball);
    if (spot) this.bursts.point(spot, youWon);
  }

  noteContact(pos: Readonly<Vec3>): void {
    touch(this.lastContact, pos);
  }

  private pointSpot(ball: Readonly<Vec3> | null): Readonly<Vec3> | null {
    // The order matters: the latest touch first, then the latest bounce if that touch is too old
    // or out of view, and the ball itself last.
    for (const { pos, age } of [this.lastContact, this.lastBounce]) {
      if (age < contactLastsS && this.onScreen(pos)) return pos;
    }
    return ball && this.onScreen(ball) ? ball : null;
  }

  private onScreen({ x, y, z }: Readonly<Vec3>): boolean {
    const at = this.projected.set(x, y, z).project(this.camera);
    // Projected coordinates run from -1 to 1 across the screen, so 0.92 leaves a margin at the
    // edges. A place behind the camera projects to a z above 1 and drops out here.
    return at.z < 1 && Math.abs(at.x) < 0.92 && Math.abs(at.y) < 0.92;
  }

  /** Once a frame, before drawing. */
  update(dtS: number): void {
    // While frozen, the frame's own time is ignored and only the steps asked for since the last
    // frame count: two of 16 ms make 0.032 s.
    const stepS = this.frozen ? this.frozenStepS : dtS;
    this.frozenStepS = 0;
    this.kicks[0].age += stepS;
    this.kicks[1].age += stepS;
    this.cameraShake.age += stepS;
    this.netSwing.age += stepS;
    this.lastContact.age += stepS;
    this.lastBounce.age += stepS;
    const { specks } = this.bursts;
    specks.update(stepS, this.renderer, this.camera);
    const { decayMs, hz } = fx.net;
    // The swing is followed for four decay times. The wave takes its age as a share of that span,
    // and so the frequency as the number of swings within it.
    const swingS = (4 * decayMs) / 1000;
    this.netUniform.value.y = this.netSwing.reach * decayingWave(this.netSwing.age / swingS, hz * swingS, 0);
  }

  /** How the paddle that hit gives way: a turn, and a push toward its own end. */
  kick(side: Side, out: { rot: number; dz: number }): void {
    const { age, amount, dir } = this.kicks[side];
    const now = amount * kickCourse((age * 1000) / fx.kick.ms);
    out.rot = -dir * ((fx.kick.deg * Math.PI) / 180) * now;
    // Side 0 is pushed toward positive z and side 1 toward negative z; millimetres become metres.
    out.dz = ((side === 0 ? 1 : -1) * fx.kick.mm * now) / 1000;
  }

  /** How far the camera is off, in radians. */
  shake(out: { pitch: number; roll: number }): void {
    const { age, angle, phase } = this.cameraShake;
    const k = (age * 1000) / fx.shake.ms;
    const cycles = (fx.shake.hz * fx.shake.ms) / 1000;
    out.pitch = angle * decayingWave(k, cycles, phase);
    // Smaller, slower and shifted in phase against the pitch, so the two don't move in step.
    out.roll = 0.6 * angle * decayingWave(k, 0.8 * cycles, phase + 1.3);
  }

  /** What debug tools drive the effects with. */
  debugApi(ballPosition: () => Readonly<Vec3> | null, viewSide: () => Side) {
    return {
      hit: (options: Partial<HitFxRequest> & { local?: boolean } = {}) => {
        const side = options.side ?? viewSide();
        const pos = options.pos ?? ballPosition() ?? vec(0, 1, 1.2);
        // `side` and `pos` come after the spread, so an `undefined` in the options can't undo
        // their defaults.
        const request = { vel: null, spin: null, speed: 6, ...options, side, pos };
        this.hit(request, options.local ?? side === viewSide());
      },
      bounce: (x: number, z: number, verticalSpeed = 2.4, kind?: BounceKind | null, outVel?: Vec3 | null) =>
        this.bounce(x, z, verticalSpeed, kind, outVel),
      // Touches the top edge of the net; a positive speed flies toward positive z.
      net: (x: number, speed = 5) =>
        this.net(vec(x, tableTop + basePhysicsConfig.net.height, 0), vec(0, 0, speed)),
      point: (youWon: boolean, contact?: Vec3) => {
        if (contact) this.noteContact(contact);
        this.point(youWon, ballPosition());
      },
      freeze: (on: boolean) => {
        this.frozen = on;
        this.frozenStepS = 0;
      },
      step: (ms: number) => {
        // Adds up until the next `update` uses it, and has an effect only while frozen.
        this.frozenStepS += ms / 1000;
      },
      info: () => {
        const { time, until, slots } = this.bursts.specks;
        const { enabled, active, hitsShown, wishes, netUniform } = this;
        return {
          enabled,
          active,
          time,
          until,
          taken: slots.taken,
          hits: [...hitsShown],
          reducedMotion: wishes.reducedMotion,
          net: netUniform.value.y,
        };
      },
    };
  }

  dispose(): void {
    this.bursts.specks.dispose();
  }
}

/**
 * Copies the coordinates, so a vector that the caller changes later doesn't move the record.
 */
function touch(record: Touch, { x, y, z }: Readonly<Vec3>): void {
  record.pos.x = x;
  record.pos.y = y;
  record.pos.z = z;
  record.age = 0;
}
