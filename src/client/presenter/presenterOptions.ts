import type { Coach } from '#client/sessions/Coach';
import type { ArcadeFlags, RubberKind } from '#core/match/matchRules';
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import type { PhysicsConfig, Side } from '#core/physics/physicsConfig';
import type { PadSide } from '#device/playerSettings';
import type { CrowdSink } from '#view/crowdPointInfo';

/** How a match is shown. What is left out is off. */
export interface PresenterOptions {
  localSide: Side;
  opponentName: string;
  practice?: boolean; // no score
  servePractice?: boolean; // nobody returns; good serves are praised
  gamesToWin?: number; // default 1
  spinReasons?: boolean; // tell how misread spin lost a point
  quiet?: boolean; // a lesson does the talking: no banners for serves and points, fewer toasts
  arcade?: ArcadeFlags | null;
  touch?: { padSide: PadSide } | null; // played on a touch pad
  rubbers?: readonly [RubberKind, RubberKind] | null; // by side
  coach?: Coach | null;
  crowd?: { sink: CrowdSink; boss: boolean } | null;
  physics?: PhysicsConfig; // agreed on with another device; default that of offline matches
  measured?: MeasuredProfile | null; // null: the classic engine
  measuredArcade?: boolean; // the measured engine with its arcade layer
}
