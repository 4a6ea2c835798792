/**
 * Deep copies of the match's records. Written out member by member, because a rollback copies the whole state
 * 120 times a second, and again for every tick that it plays anew.
 */
import { copy } from '#core/maths/vec3';
import type { BallState, RacketPose } from '#core/physics/physicsConfig';
import type { ArcadeState, MatchScore, MatchState, RallyState } from './matchState';

/**
 * Gives all three vectors their own copies, so stepping the ball further leaves the copy as it
 * was.
 */
export function copyBall(ball: BallState): BallState {
  return { pos: copy(ball.pos), vel: copy(ball.vel), spin: copy(ball.spin) };
}

function copyRacket(racket: RacketPose): RacketPose {
  const pose: RacketPose = { pos: copy(racket.pos), vel: copy(racket.vel), normal: copy(racket.normal) };
  // Tested against undefined and not for truth, so a curl of 0 is kept. A racket without curl gets
  // a copy without the member, not one that holds undefined.
  if (racket.curl !== undefined) pose.curl = racket.curl;
  return pose;
}

/**
 * The bounce list is sliced because it grows during a rally. A null outcome stays null; a spread
 * is deep enough for the others, since their members are plain strings and numbers.
 */
function copyRally(rally: RallyState): RallyState {
  return {
    server: rally.server,
    lastHitter: rally.lastHitter,
    serving: rally.serving,
    bounces: [rally.bounces[0], rally.bounces[1]],
    bounceOrder: rally.bounceOrder.slice(),
    serveTouchedNet: rally.serveTouchedNet,
    outcome: rally.outcome && { ...rally.outcome },
  };
}

export function copyScore(score: MatchScore): MatchScore {
  return {
    points: [score.points[0], score.points[1]],
    games: [score.games[0], score.games[1]],
    firstServer: score.firstServer,
    winner: score.winner,
  };
}

/**
 * The pairs are rebuilt because the arcade rules write into them in place: a shared meter would
 * let a later return change an older snapshot.
 */
function copyArcade(arcade: ArcadeState): ArcadeState {
  return {
    meter: [arcade.meter[0], arcade.meter[1]],
    armed: [arcade.armed[0], arcade.armed[1]],
    rallyHits: arcade.rallyHits,
    tornado: arcade.tornado,
    tornados: [arcade.tornados[0], arcade.tornados[1]],
    pointNo: arcade.pointNo,
    game: arcade.game,
    wind: copy(arcade.wind),
    slow: arcade.slow,
    seed: arcade.seed,
  };
}

/**
 * Both chop lists need their own slices, since traceChops pushes and shifts them every time it
 * runs. A new member of MatchState has to be added here, and in isMatchState as well.
 */
export function snapshotState(state: MatchState): MatchState {
  return {
    tick: state.tick,
    phase: state.phase,
    phaseTick: state.phaseTick,
    ball: copyBall(state.ball),
    rackets: [copyRacket(state.rackets[0]), copyRacket(state.rackets[1])],
    rally: copyRally(state.rally),
    score: copyScore(state.score),
    lastActivityTick: state.lastActivityTick,
    awaitingPoint: state.awaitingPoint,
    spinFault: state.spinFault && { side: state.spinFault.side, kind: state.spinFault.kind },
    chop: [state.chop[0].slice(), state.chop[1].slice()],
    hitChop: state.hitChop,
    arcade: state.arcade && copyArcade(state.arcade),
  };
}
