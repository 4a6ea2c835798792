/** Recorded matches as operators read them. Times are ms since the epoch. */

export interface MatchPlayer {
  id: string;
  username: string;
  country: string;
}

export interface MatchRecord {
  id: string;
  createdAt: number;
  mode: string; // "online" for ranked, "friend", "single"
  detail: string; // of a match against the computer: "quick:hard", "tour:paris-r1"
  a: MatchPlayer | null; // null: the computer
  b: MatchPlayer | null;
  winner: string | null; // "a" or "b"
  scoreA: number | null;
  scoreB: number | null;
  ratingADelta: number | null;
  ratingBDelta: number | null;
  xpA: number | null;
  xpB: number | null;
  voidedAt: number | null;
  voidedBy: string | null; // the operator's name
  forfeit: boolean;
  notCounted: string | null; // why not: "short", "pair", "disputed", "too-soon"
  waitMs: number | null; // in the queue
  ratingGap: number | null;
}

interface RatingPreview {
  ratingBefore: number;
  ratingAfter: number;
}

export interface MatchDetail {
  match: MatchRecord;
  reversible: { rating: boolean; xp: boolean }; // what a void can take back
  preview: { a?: RatingPreview; b?: RatingPreview };
}

export interface VoidAnswer {
  reversed?: { rating: boolean; xp: boolean };
}
