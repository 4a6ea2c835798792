import type { LookRoll } from '#core/catalogue/lookTypes';
import type { ArcadeFlags, MatchKind } from '#core/match/matchRules';
import type { Side } from '#core/physics/physicsConfig';
import type { RatingUpdate } from '#wire/account';
import { pausesPerSide } from '#wire/rooms';
import type { CancelReason, MatchReport, MatchResult } from '#wire/signalling';
import { newId } from '../accounts/secrets';
import type { World } from '../World';
import type { MatchEnd } from './judgeResults';
import { drawLooks } from './lots';

/** What stays the same from one match of a room to the next. */
export interface RoomTerms {
  kind: MatchKind;
  arcade: ArcadeFlags | null;
  waitMs: number | null; // in the queue
  createdAt: number;
}

/** The match in play, or the last one. Times are ms since the epoch. */
export interface Match {
  id: string;
  roll: LookRoll;
  pauses: [number, number]; // left
  pairedAt: number;
  startedAt: number | null; // null: whoever leaves now loses nothing
  stands: boolean; // false: friends who have hardly begun, and may begin anew
  left?: Side; // for good, before the match was settled
  lastReport?: MatchReport | null; // by then
  results: [MatchResult | null, MatchResult | null]; // as each side told
  end: MatchEnd | CancelReason | null;
  recorded: [RatingUpdate, RatingUpdate] | null;
}

export function newMatch(world: World): Match {
  return {
    id: newId(world),
    roll: drawLooks(world),
    pauses: [pausesPerSide, pausesPerSide],
    pairedAt: world.now(),
    startedAt: null,
    stands: false,
    results: [null, null],
    end: null,
    recorded: null,
  };
}
