import type { SharedLookSlot } from '#core/catalogue/lookTypes';
import type { MatchKind } from '#core/match/matchRules';
import type { PlayerSummary } from '#wire/account';

/** A look that both players see: whose the lot chose. The looks are given by their ids. */
export interface RollRow {
  readonly slot: SharedLookSlot;
  readonly mine: string;
  readonly theirs: string;
  readonly winner: 'self' | 'opponent';
}

/** What two players bring to their match, shown while it counts down. */
export interface RollView {
  readonly kind: MatchKind;
  readonly me: PlayerSummary;
  readonly opponent: PlayerSummary;
  readonly paddles: { readonly mine: string; readonly theirs: string };
  readonly rows: readonly RollRow[];
}
