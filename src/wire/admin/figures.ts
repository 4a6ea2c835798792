/** What players do, day by day in UTC. */

export interface DayRow {
  date: string; // YYYY-MM-DD
  visits: number;
  activeUsers: number;
  newUsers: number;
  matchesStarted: number;
  matchesFinished: number;
  onlineMatches: number;
}

/**
 * Two counts instead of a quotient, so a reader must handle a `den` of 0 before dividing.
 */
export interface Ratio {
  num: number;
  den: number;
}

/**
 * Carries four of the ratios in `Playtest`, split by where visitors came from; invites, queue and
 * completion exist only for the whole.
 */
export interface SourceRow {
  utm: string | null;
  utmCampaign: string | null;
  visits: number;
  loadOk: Ratio;
  matchStarted: Ratio;
  secondMatch: Ratio;
  loadFailed: Ratio;
}

export interface Playtest {
  loadOk: Ratio;
  matchStarted: Ratio;
  secondMatch: Ratio;
  inviteToMatch: Ratio;
  queueMatched: Ratio;
  loadFailed: Ratio;
  completion: { computer: Ratio; private: Ratio; casual: Ratio; ranked: Ratio };
  /**
   * Either figure can be null, so check before formatting; `samples` tells how much they rest on.
   */
  msToFirstFrame: { median: number | null; p90: number | null; samples: number };
  excludedSessions: number; // page loads of the team and of programs
  bySource?: SourceRow[];
}

export interface AdminMetrics {
  days: DayRow[]; // the oldest first
  /**
   * Already divided, unlike a `Ratio`.
   */
  retention: { d1: number | null; d7: number | null; d30: number | null }; // shares from 0 to 1
  /**
   * Plain counts; a share between two steps is left to the reader.
   */
  funnel: {
    visit: number;
    matchStarted: number;
    matchFinished: number;
    signupShown: number;
    signupCompleted: number;
  };
  invites: { created: number; opened: number };
  playtest?: Playtest;
}
