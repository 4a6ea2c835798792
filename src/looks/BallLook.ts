/** The ball: one for both players, dressed by whoever serves. */
import { type Texture, Vector3 } from 'three';
import { type BallFx, ballFx, defaultLookIds } from '#core/catalogue/lookTypes';
import type { Vec3 } from '#core/maths/vec3';
import type { Side } from '#core/physics/physicsConfig';
import { makeBallTexture } from '#paint/ballPictures';
import { ballRingExtent } from '#paint/ballShading';
import { ballSurfaceGhostTexture, ballSurfaceTexture } from '#paint/ballSurfaces';
import { builtInBallStyles } from '#paint/builtInStyles';
import { ballGhostTexture } from '#paint/lookSprites';
import { resolveBallStyle, resolveBallSurface } from '#paint/lookStyles';
import type { ArenaFrame } from '#view/arenaFrame';
import type { LooksTargets } from '#view/sceneLooks';
import { BallGlow } from './BallGlow';
import { BallRing } from './BallRing';
import { beatGlow, beatSize, flickerAt, heartbeatAt, tumbleOn, turnRate, wobbleAfter } from './ballMotion';
import type { LookTextures } from './LookTextures';
import type { BallSquash } from './trails/trail';

const classic = builtInBallStyles['ball-classic'];
const up = new Vector3(0, 1, 0);

export class BallLook {
  id: string = defaultLookIds.ball;
  ghostScale = 1; // size of what it leaves in its trail
  pulse = 1; // size
  isStill = false; // on a device that can't afford it

  private readonly glow: BallGlow;
  private readonly ring: BallRing;
  private fx: BallFx | null = null;
  private timeS = 0;
  private readonly flight = new Vector3(0, 0, 1); // m/s
  private readonly axis = up.clone(); // about which it turns by itself
  private readonly wobble = { since: Number.NEGATIVE_INFINITY, strength: 0, dir: up.clone(), k: 0 };

  constructor(
    private readonly targets: LooksTargets,
    private readonly textures: LookTextures,
  ) {
    this.glow = new BallGlow(targets, textures);
    this.ring = new BallRing(targets, textures);
  }

  setViewSide(side: Side): void {
    this.ring.viewSide = side;
  }

  wear(id: string): void {
    const { targets, glow, ring } = this;
    const { map, ghost } = this.pictures(id);
    if (id !== this.id) this.rest();
    this.id = id;
    targets.ball.material.map = map;
    for (const { material } of targets.trailGhosts) material.map = ghost;

    const surface = resolveBallSurface(id);
    this.fx = ballFx.find((name) => name === surface?.fx) ?? null;
    this.ghostScale = ballRingExtent(surface?.ring);
    ring.wear(id, surface?.ring ?? null);
    if (surface) {
      targets.ballLook(surface.shading, turnRate(surface, this.fx));
      glow.wear(id, surface.glow ?? null, surface.glow?.pulse ? 'breath' : null);
      return;
    }
    const style = resolveBallStyle(id);
    targets.ballLook('classic', 0);
    glow.wear(id, style.glow ?? null, style.pulse ?? null);
  }

  /** Asked for ahead of a ball's turn, they have come when it is played. */
  pictures(id: string): { map: Texture; ghost: Texture } {
    const { textures } = this;
    const surface = resolveBallSurface(id);
    if (surface) {
      return {
        map: textures.get(id, 'map', () => ballSurfaceTexture(id, surface)),
        ghost: textures.get(id, 'ghost', () => ballSurfaceGhostTexture(id, surface)),
      };
    }
    const style = resolveBallStyle(id);
    if (style === classic) return { map: this.targets.classic.ball, ghost: this.targets.classic.ghost };
    return {
      map: textures.get(id, 'map', () => makeBallTexture(style)),
      ghost: textures.get(id, 'ghost', () => ballGhostTexture(style)),
    };
  }

  private rest(): void {
    this.wobble.since = Number.NEGATIVE_INFINITY;
    this.axis.copy(up);
    this.targets.ballAxis(up);
  }

  private get liveFx(): BallFx | null {
    return this.isStill ? null : this.fx;
  }

  update({ ballVisible, ballVel }: Readonly<ArenaFrame>, timeS: number): void {
    const { glow, liveFx, ring, targets } = this;
    this.timeS = timeS;
    if (ballVel) this.flight.copy(ballVel);
    const beat = liveFx === 'heartbeat' ? heartbeatAt(timeS) : null;
    const light = liveFx === 'flicker' ? flickerAt(timeS) : 1;
    targets.ball.material.color.setScalar(light);
    this.pulse = beat === null ? 1 : beatSize(beat);
    ring.update(ballVisible);
    glow.update(ballVisible, timeS, this.pulse, beat === null ? light : beatGlow(beat));
  }

  /** `vel` after it, when known; `strength` from 0 to 1. */
  contact(kind: 'hit' | 'bounce', vel: Readonly<Vec3> | null, strength: number): void {
    const { axis, flight, liveFx, wobble } = this;
    if (liveFx === 'tumble' && kind === 'hit') {
      tumbleOn(axis);
      this.targets.ballAxis(axis);
    }
    if (liveFx !== 'wobble') return;
    wobble.since = this.timeS;
    wobble.strength = strength;
    if (kind === 'bounce') wobble.dir.copy(up);
    else wobble.dir.copy(vel ?? flight).normalize();
  }

  squash(): BallSquash | null {
    const { wobble } = this;
    wobble.k = wobbleAfter(this.timeS - wobble.since, wobble.strength);
    return wobble.k === 0 || this.isStill ? null : wobble;
  }
}
