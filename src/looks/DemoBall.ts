/** A ball that flies over the table and back while a ball or a trail is tried on and none is in play. */
import { vec } from '#core/maths/vec3';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import type { ArenaFrame } from '#view/arenaFrame';

const legS = 1.5;
const reach = 1.25; // m from the net
const climb = 0.28; // m
const spinRate = 120; // rad/s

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
    const across = Math.sin(1.7 * leg); // each leg takes another line
    ball.x = 0.35 * across * (1 - 2 * done);
    ball.y = basePhysicsConfig.table.height + 0.12 + 4 * climb * done * (1 - done);
    ball.z = way * reach * (2 * done - 1);
    ballVel.x = (-0.7 * across) / legS;
    ballVel.y = (4 * climb * (1 - 2 * done)) / legS;
    ballVel.z = (way * 2 * reach) / legS;
    const speed = Math.hypot(ballVel.x, ballVel.z);
    ballSpin.x = (spinRate * ballVel.z) / speed;
    ballSpin.z = (-spinRate * ballVel.x) / speed;
    const rally: ArenaFrame['rally'] = { server: viewSide, lastHitter: viewSide, bounces: [0, 0] };
    return { ...frame, ball, ballVel, ballSpin, ballVisible: true, rally };
  }
}
