/** A ball that flies over the table and back while a ball or a trail is tried on and none is in play. */
import { vec } from '#core/maths/vec3';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import type { ArenaFrame } from '#view/arenaFrame';

const legS = 1.5;
const reach = 1.25; // m from the net
const climb = 0.28; // m
const spinRate = 120; // rad/s

/** Where across the table a leg begins: each takes another line. */
const turnX = (leg: number): number => 0.35 * Math.sin(1.7 * leg);

export class DemoBall {
  private leg = 0;
  private readonly ball = vec();
  private readonly ballVel = vec();
  private readonly ballSpin = vec();

  /** `onTurn`: somebody would have hit it. */
  fly(frame: Readonly<ArenaFrame>, timeS: number, viewSide: Side, onTurn: () => void): ArenaFrame {
    const { ball, ballVel, ballSpin } = this;
    const leg = Math.floor(timeS / legS);
    const done = timeS / legS - leg; // share
    if (leg !== this.leg) onTurn();
    this.leg = leg;
    const way = leg % 2 === 0 ? 1 : -1;
    const from = turnX(leg);
    const across = turnX(leg + 1) - from;
    ball.x = from + across * done;
    ball.y = basePhysicsConfig.table.height + 0.12 + 4 * climb * done * (1 - done);
    ball.z = way * reach * (2 * done - 1);
    ballVel.x = across / legS;
    ballVel.y = (4 * climb * (1 - 2 * done)) / legS;
    ballVel.z = (way * 2 * reach) / legS;
    const speed = Math.hypot(ballVel.x, ballVel.z);
    ballSpin.x = (spinRate * ballVel.z) / speed;
    ballSpin.z = (-spinRate * ballVel.x) / speed;
    const rally: ArenaFrame['rally'] = { server: viewSide, lastHitter: viewSide, bounces: [0, 0] };
    return { ...frame, ball, ballVel, ballSpin, ballVisible: true, rally };
  }
}
