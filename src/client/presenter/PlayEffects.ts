/** What a player hears, sees in the arena and feels in the hand when something happens in play. */

import type { MatchEvent } from '#core/match/matchState';
import type { Vec3 } from '#core/maths/vec3';
import { buzzHit } from '#device/haptics';
import type { HitFxRequest } from '#view/arenaFrame';
import { classifySpin, classifySpinShot, shotBySpin } from '#view/spinKinds';
import type { MatchArena, MatchSound } from './matchPlace';
import type { Bounce, Stroke } from './PlayTally';

const swirlSpin = 150; // rad/s

export class PlayEffects {
  constructor(
    private readonly arena: MatchArena,
    private readonly sfx: MatchSound,
  ) {}

  stroke(stroke: Stroke): void {
    const { arena } = this;
    this.strokeSound(stroke);
    arena.rimTrail(stroke.event.rim ?? 0);
    if (stroke.isLocal) buzzHit(stroke.speed);
    arena.hitFx(hitRequest(stroke));

    const { event, ball } = stroke;
    const { kind, amount, side, cork } = classifySpinShot(ball.spin, ball.vel, event.shot, swirlSpin);
    if (kind === 'none') return;
    const turn = { top: 1, back: -1, side: Math.sign(side), cork: Math.sign(cork) }[kind];
    arena.spinBurst(kind, turn, amount);
  }

  private strokeSound({ event, speed, isLocal: near, ball }: Stroke): void {
    const { sfx } = this;
    const { shape, rim = 0 } = event;
    if (event.tornado) {
      sfx.tornado(near);
    } else if (shape === 'smash') {
      sfx.smash(speed, near);
    } else {
      const backspin = Math.max(0, -classifySpin(ball.spin, ball.vel, 0).top);
      sfx.paddle(speed, { backspin, near, rim });
    }
    if (shape === 'lob') sfx.whoosh(near);
    if (shape === 'drop' || shape === 'push') sfx.touch(near);
  }

  bounce({ event, isLocal: near, kind, isEdge }: Bounce): void {
    if (isEdge) this.sfx.edge(near);
    else this.sfx.table(near, kind);
    const { pos, vOut } = event;
    this.arena.markBounce(pos.x, pos.z, vOut.y, kind, vOut);
  }

  net({ pos, post }: Extract<MatchEvent, { type: 'net' }>, ballVel: Vec3): void {
    if (post) this.sfx.post();
    else this.sfx.net();
    this.arena.netFx(pos, ballVel);
  }

  tableSide(pos: Vec3): void {
    this.sfx.tableSide();
    this.arena.floorFx(pos);
  }

  floor(pos: Vec3): void {
    this.sfx.floor();
    this.arena.floorFx(pos);
  }
}

function hitRequest({ event, isLocal, speed, ball }: Stroke): HitFxRequest {
  const { side, pos, tornado, shape } = event;
  const shot = event.shot ?? (isLocal ? undefined : shotBySpin(ball.spin, ball.vel));
  const request: HitFxRequest = { side, pos, vel: ball.vel, spin: ball.spin, speed };
  if (tornado) request.tornado = true;
  if (shape === 'smash') request.smash = true;
  if (shape) request.shape = shape;
  if (shot) request.shot = shot;
  return request;
}
