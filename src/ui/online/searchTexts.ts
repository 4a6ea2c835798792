/** The figures of a search. Times are in ms. */

import type { QueueStatus } from './lobbyState';

type Status = Readonly<QueueStatus>;

const estimateGraceMs = 5000;
const fewPlayers = 5; // so few would only discourage

/** 0:00, 1:05, 12:30. */
export function formatClock(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

interface Estimate {
  readonly value: string;
  readonly note: string; // below the value
}

export function estimateOf(status: Pick<Status, 'estimateMs'> | null, waitedMs: number): Estimate {
  const estimateMs = status?.estimateMs ?? null;
  if (estimateMs !== null && waitedMs > estimateMs + estimateGraceMs) {
    return { value: '–', note: 'taking longer than usual' };
  }
  if (estimateMs === null || estimateMs < 1000) {
    return { value: '–', note: status ? 'Finding an opponent…' : '' };
  }
  return { value: formatClock(estimateMs), note: '' };
}

/** Null while too few are there to tell. */
export function playersOnline(status: Pick<Status, 'online' | 'searching'> | null): string | null {
  if (!status || status.online < fewPlayers) return null;
  const { online, searching } = status;
  return searching > 1 ? `${online} (${searching} searching)` : String(online);
}

/** Offers the computer to a guest, who finds more opponents with an account. */
export function guestOffer(signedInSearching: number): string {
  const offer = 'No guests online right now. Play the computer';
  if (signedInSearching <= 0) return `${offer}.`;
  return `${offer}, or sign in to reach ${signedInSearching} more player${signedInSearching === 1 ? '' : 's'}.`;
}
