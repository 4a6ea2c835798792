/** Drawn speed lines that tremble, stars and dust at every contact, and a ball that squashes. The simple form, an opponent's, is one line. */
import { Color, MathUtils, Vector3 } from 'three';
import { anyTurn, chance } from '#looks/chance';
import { hasPicture } from '#looks/PictureBatch';
import { BallTracker } from './BallTracker';
import { FlyingPictures } from './FlyingPictures';
import { Ribbons } from './Ribbons';
import { swooshMaterial } from './ribbonMaterials';
import { fullForm, type TrailForm } from './SilkTrail';
import { SquashSpring } from './SquashSpring';
import { tableTop } from './space';
import type { BallSquash, Trail, TrailColours, TrailContact, TrailStep, TrailTargets } from './trail';
import { trailPicture } from './trailTextures';

/** Cells of the picture. */
const burst = 0;
const chip = 1;
const puff = 2;
const glint = 3;

/** Place beside the ball and width in balls, length as a share of the trail; the rest trembles. */
const line = (beside: number, length: number, width: number) => ({
  beside,
  length,
  width,
  shift: 0,
  stretch: 1,
});

const white: Readonly<Color> = new Color(0xffffff);
/**
 * The lines keep their random shape this long, about five frames at sixty a second, so they look
 * redrawn by hand instead of flickering.
 */
const redrawS = 1 / 12;

/**
 * The tracker supplies clock, path, speed and colours; the lines are rebuilt from its path in
 * every update, while the sketches are launched once and then fly on their own. The spring runs
 * beside them and is only read through `squash`.
 */
export class ToonTrail implements Trail {
  alive = 0;

  private readonly tracker: BallTracker;
  /**
   * The index is the strip number that `width` and `bend` receive. The first line runs behind the
   * middle of the ball, the others to its two sides and shorter.
   */
  private readonly lines = [line(0, 1, 0.42), line(1.15, 0.6, 0.3), line(-1.15, 0.78, 0.32)];
  private readonly swoosh = swooshMaterial(trailPicture('swoosh'));
  private readonly strokes: Ribbons;
  private readonly sketches: FlyingPictures;
  private readonly spring = new SquashSpring();
  /**
   * One record for all lines, filled again before each build; only the delay stays as it is.
   */
  private readonly span = { now: 0, delayS: 0.012, lengthS: 0, leastLength: 0 };
  private redrawInS = 0;
  private glintInS = 0.4;

  constructor(
    { colors }: TrailColours,
    private readonly targets: TrailTargets,
    private readonly form: TrailForm = fullForm,
  ) {
    this.tracker = new BallTracker(targets, colors);
    // Must come before the ribbons are made, as they take their number of strips from here.
    if (form.simple) this.lines.length = 1;
    this.strokes = new Ribbons(targets, this.lines.length, 24, this, this.swoosh.material, 6);
    const sheet = { picture: trailPicture('toon'), order: 7, additive: false, cells: 2 };
    this.sketches = new FlyingPictures(targets.scene, 32, sheet);
  }

  width(_u: number, _ageS: number, strip: number): number {
    return this.tracker.ballSize * this.lines[strip].width * this.form.width;
  }

  bend(middle: Vector3, side: Readonly<Vector3>, _ageS: number, strip: number): void {
    const { beside, shift } = this.lines[strip];
    middle.addScaledVector(side, 0.5 * (beside + shift) * this.tracker.ballSize);
  }

  update(step: Readonly<TrailStep>): void {
    const { dtS } = step;
    // First, because the lines and the glint read this frame's clock, speed and path from the
    // tracker.
    this.tracker.track(step);
    this.spring.update(dtS);
    this.tremble(dtS);
    this.alive = this.drawLines();
    if (this.form.simple) return;
    this.glintInS -= dtS;
    // The countdown runs on below zero while the tracker is inactive, so a glint that is due
    // appears in the first active frame.
    if (this.glintInS <= 0 && this.tracker.active) this.twinkle();
    this.alive += this.sketches.update(dtS);
  }

  private tremble(dtS: number): void {
    this.redrawInS -= dtS;
    if (this.redrawInS > 0) return;
    // Set anew, not added to: after a long frame the lines change once and don't catch up.
    this.redrawInS = redrawS;
    for (const each of this.lines) {
      each.shift = chance.range(-0.35, 0.35);
      each.stretch = chance.range(0.85, 1.1);
    }
  }

  private drawLines(): number {
    const { tracker, swoosh, strokes, span } = this;
    // Nothing up to 0.8 m/s, half at 1.3, full from 1.8.
    const opacity = MathUtils.clamp(tracker.speed - 0.8, 0, 1);
    let drawn = 0;
    // When this fails, `drawn` stays 0 and the strokes are hidden below, so lines of an earlier
    // frame don't stay in the scene.
    if (opacity > 0 && hasPicture(swoosh.uniforms.uPicture.value)) {
      span.now = tracker.clock;
      span.leastLength = 0.5 * tracker.ballSize;
      for (let i = 0; i < this.lines.length; i++) {
        // The third line, for example, covers between 0.78 * 0.85 = 0.663 and 0.78 * 1.1 = 0.858
        // of the trail's time.
        span.lengthS = tracker.trailS * this.lines[i].length * this.lines[i].stretch;
        if (strokes.build(i, tracker.path, span)) drawn++;
      }
    }
    swoosh.uniforms.uOpacity.value = opacity;
    swoosh.uniforms.uFill.value.copy(tracker.colour(0));
    strokes.visible = drawn > 0;
    return drawn;
  }

  /** A glint somewhere on the ball's rim, flying with it. */
  private twinkle(): void {
    const { ball, ballSize, direction, speed } = this.tracker;
    const angle = anyTurn();
    this.glintInS = chance.range(0.35, 0.8);
    // A point on a circle of 0.65 balls in the screen's plane; the camera's rotation then turns it
    // into the world, so the glint sits on the rim as the viewer sees it.
    place.set(Math.cos(angle), Math.sin(angle), 0).multiplyScalar(0.65 * ballSize);
    place.applyQuaternion(this.targets.camera.quaternion).add(ball);
    // A little slower than the ball, so the glint slips back during its short life.
    flight.copy(direction).multiplyScalar(0.9 * speed);
    const look = { cell: glint, lifeS: 0.22, from: 0.2 * ballSize, to: 0.6 * ballSize, fade: 2 };
    this.sketches.launch(place, flight, white, look);
  }

  contact(contact: Readonly<TrailContact>): void {
    this.spring.contact(contact);
    if (contact.kind === 'bounce') this.raiseDust(contact.pos);
    else this.burst(contact);
  }

  /**
   * Only x and z are taken from the contact; the height comes from the table. One puff goes to
   * each side along x.
   */
  private raiseDust({ x, z }: TrailContact['pos']): void {
    const { ballSize } = this.tracker;
    const look = { cell: puff, lifeS: 0.32, from: 0.45 * ballSize, to: 0.9 * ballSize, opacity: 0.95 };
    for (const side of [-1, 1]) {
      place.set(x + side * 0.3 * ballSize, tableTop + 0.2 * ballSize, z);
      flight.set(side * chance.range(0.18, 0.3), chance.range(0.04, 0.1), chance.range(-0.05, 0.05));
      this.sketches.launch(place, flight, white, { ...look, drag: 5, fade: 1.6 });
    }
  }

  private burst({ pos, vel, strength }: Readonly<TrailContact>): void {
    const { ballSize, direction } = this.tracker;
    // A contact without a velocity falls back on the direction of flight, which serves the star's
    // place only.
    ahead.copy(vel ?? direction);
    const size = ballSize * (0.7 + 0.3 * strength);
    // The copy is normalised and `ahead` keeps its length, because the chips below take a share of
    // the full velocity.
    place
      .copy(ahead)
      .normalize()
      .multiplyScalar(0.9 * ballSize)
      .add(pos);
    const star = { cell: burst, lifeS: 0.12, from: 1.5 * size, to: 2.1 * size, turn: anyTurn(), fade: 0.4 };
    this.sketches.launch(place, flight.set(0, 0, 0), this.tracker.colour(0), star);
    // Three chips at strength 0, four at 0.5, five at 1.
    for (let i = 0; i < 3 + Math.round(2 * strength); i++) {
      flight.set(
        chance.range(-0.5, 0.5),
        chance.range(0.9, 1.5) * (0.6 + 0.4 * strength),
        chance.range(-0.5, 0.5),
      );
      if (vel) flight.addScaledVector(ahead, 0.08);
      this.sketches.launch(pos, flight, white, {
        cell: chip,
        lifeS: chance.range(0.5, 0.7),
        from: 0.62 * ballSize,
        gravity: -9,
        bounce: 0.5,
        turn: anyTurn(),
        spin: chance.range(-10, 10),
        fade: 0.18,
      });
    }
  }

  squash(): BallSquash | null {
    const { active, direction, speed } = this.tracker;
    // The spring hands out the same record at every call, so a caller that wants to keep the
    // values must copy them.
    return active ? this.spring.squash(direction, speed) : null;
  }

  dispose(): void {
    this.strokes.dispose();
    this.sketches.dispose();
  }
}

/**
 * Scratch vectors shared by all trails of this class. They carry nothing from one call to the
 * next, and `flight` is overwritten for every chip, so whatever is launched must not hold on to
 * it.
 */
const place = new Vector3();
const flight = new Vector3();
const ahead = new Vector3();
