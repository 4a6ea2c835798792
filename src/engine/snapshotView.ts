/*
 * Builds the frame that the page gets from a match state, the two racket poses and the timing
 * passed in. Balls, scores, vectors and pairs are copied one by one, since a plain spread would
 * still share the nested objects that the simulation may go on changing.
 */
import { copyBall, copyScore } from '#core/match/copyState';
import type { ArcadeState, MatchState } from '#core/match/matchState';
import { copy } from '#core/maths/vec3';
import type { RacketPose } from '#core/physics/physicsConfig';
import type { ArcadeView, FrameView } from '#wire/engineProtocol';

/** What the page may see of a state. Shares nothing with it, so that the simulation can go on. */
export function snapshotView(
  state: MatchState,
  time: number, // wall clock ms of the state's tick
  rackets: readonly [Readonly<RacketPose>, Readonly<RacketPose>],
  corrections: number,
): FrameView {
  const { rally } = state;
  const view: FrameView = {
    tick: state.tick,
    time,
    corrections,
    phase: state.phase,
    phaseTick: state.phaseTick,
    ball: copyBall(state.ball),
    rackets: [copyPose(rackets[0]), copyPose(rackets[1])],
    rally: {
      server: rally.server,
      lastHitter: rally.lastHitter,
      bounces: [rally.bounces[0], rally.bounces[1]],
    },
    score: copyScore(state.score),
  };
  // Without arcade rules the field is absent rather than null.
  if (state.arcade) view.arcade = arcadeView(state.arcade);
  return view;
}

function copyPose(pose: Readonly<RacketPose>): RacketPose {
  // The spread carries over plain fields such as the curl; the three vectors need copies of their
  // own.
  return { ...pose, pos: copy(pose.pos), vel: copy(pose.vel), normal: copy(pose.normal) };
}

function arcadeView({ meter, armed, tornado, wind, slow, tornados }: ArcadeState): ArcadeView {
  return {
    meter: [meter[0], meter[1]],
    armed: [armed[0], armed[1]],
    tornado,
    wind: copy(wind),
    slow,
    tornados: [tornados[0], tornados[1]],
  };
}
