/**
 * The trails of a scene, of which the ball draws one at a time: after a computer opponent's stroke the opponent's,
 * during a tornado stroke its whirlwind, else that of the player's look. The others fade out.
 */
import { MathUtils } from 'three';
import type { TrailStyle } from '#core/catalogue/lookTypes';
import type { Vec3 } from '#core/maths/vec3';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { OpponentFx } from '#core/tour/tourTypes';
import { SPIN_COLORS } from '#paint/lookStyles';
import type { ArenaFrame } from '#view/arenaFrame';
import { classifySpin } from '#view/spinKinds';
import { makeArcadeTwister, makeOpponentTrail, makeTrail } from './makeTrail';
import type { BallSquash, Trail, TrailStep, TrailTargets } from './trail';

type TrailSource = 'look' | 'opponent' | 'tornado';

const colouredSpin = 150; // rad/s
const arcadeTrailS = 0.09;

export class BallTrails {
  // What the owner sets as it changes.
  viewSide: Side = 0;
  spinHints = true; // the trail takes the colour of the ball's spin
  trailMs = 90;
  tornado = false; // a tornado stroke is in flight

  /** Whose trail the ball draws; null for the classic ball, which draws none. */
  source: TrailSource | null = null;

  private readonly trails: Record<TrailSource, Trail | null> = { look: null, opponent: null, tornado: null };
  private lookStyle: TrailStyle | null = null;
  private opponentStyle: OpponentFx['trail'] | null = null;
  private readonly step: TrailStep = {
    dtS: 0,
    drawing: false,
    ball: { x: 0, y: 0, z: 0 },
    vel: null,
    tint: null,
    trailS: 0,
  };

  constructor(private readonly targets: TrailTargets) {}

  /** The look that the player wears; null for the classic one. The same style again changes nothing. */
  setLook(style: TrailStyle | null): void {
    if (style === this.lookStyle) return;
    this.lookStyle = style;
    this.replace('look', style && makeTrail(style, this.targets));
  }

  /** What the computer opponent brings; null for none. */
  setOpponent(style: OpponentFx['trail'] | null): void {
    if (style === this.opponentStyle) return;
    this.opponentStyle = style;
    this.replace('opponent', style && makeOpponentTrail(style, this.targets));
  }

  /** Only an arcade match has tornado strokes. */
  setArcade(on: boolean): void {
    if (on === (this.trails.tornado !== null)) return;
    this.tornado = false;
    this.replace('tornado', on ? makeArcadeTwister(this.targets) : null);
  }

  private replace(source: TrailSource, trail: Trail | null): void {
    this.trails[source]?.dispose();
    this.trails[source] = trail;
  }

  /** Once a frame, with the ball where it will be drawn. */
  update(frame: Readonly<ArenaFrame>, dtS: number): void {
    const { step, trails } = this;
    this.source = this.sourceOf(frame);
    step.dtS = dtS;
    step.ball = frame.ball;
    step.vel = frame.ballVel ?? null;
    step.tint = this.spinHints ? spinColour(frame) : null;
    step.trailS = this.trailMs / 1000;
    this.move('look', frame.ballVisible);
    this.move('opponent', frame.ballVisible);
    if (!trails.tornado) return;
    step.tint = null;
    step.trailS = arcadeTrailS;
    this.move('tornado', frame.ballVisible);
  }

  private move(source: TrailSource, ballVisible: boolean): void {
    this.step.drawing = ballVisible && this.source === source;
    this.trails[source]?.update(this.step);
  }

  private sourceOf({ rally }: Readonly<ArenaFrame>): TrailSource | null {
    if (this.tornado) return 'tornado';
    if (this.trails.opponent && rally?.lastHitter === otherSide(this.viewSide)) return 'opponent';
    return this.trails.look && 'look';
  }

  /** `strong`: a smash or a tornado stroke. */
  hit(pos: Readonly<Vec3>, vel: Readonly<Vec3> | null, speed: number, strong: boolean, side: Side): void {
    if (this.trails.opponent && side !== this.viewSide) return; // its strokes have a trail of their own
    const strength = strong ? 1 : MathUtils.clamp(speed / 14, 0.3, 1);
    this.trails.look?.contact?.({ kind: 'hit', pos, vel, strength });
  }

  bounce(pos: Readonly<Vec3>, outVy: number): void {
    if (this.source !== 'look') return;
    const strength = MathUtils.clamp(outVy / 5, 0.2, 0.6);
    this.trails.look?.contact?.({ kind: 'bounce', pos, vel: null, strength });
  }

  squash(): BallSquash | null {
    return this.tornado ? null : (this.trails.look?.squash?.() ?? null);
  }

  /** How many parts of a trail the last frame drew. */
  alive(source: TrailSource): number {
    return this.trails[source]?.alive ?? 0;
  }

  /** The ball must be drawn among transparent things. */
  get inSight(): boolean {
    return this.source !== null || this.alive('look') + this.alive('opponent') + this.alive('tornado') > 0;
  }

  dispose(): void {
    this.setLook(null);
    this.setOpponent(null);
    this.setArcade(false);
  }
}

function spinColour({ ballSpin, ballVel }: Readonly<ArenaFrame>): number | null {
  if (!ballSpin || !ballVel) return null;
  const { kind } = classifySpin(ballSpin, ballVel, colouredSpin);
  return kind === 'none' ? null : SPIN_COLORS[kind];
}
