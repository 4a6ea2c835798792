/*
 * Invents the usage events of one page visit as a walk through a funnel: arrival, loading, up to
 * four matches, then perhaps an invitation or a sign-up prompt. Each step draws from the caller's
 * generator, so the same state of it gives the same visit. A failed load or a match given up cuts
 * the walk short.
 */
import type { Rng } from '#core/maths/Rng';
import type { UsageEvent } from '../../server/reports/Reports';

/**
 * Repeated entries are weights: two of five visits have no source. The kinds below work the same
 * way.
 */
const sources = [
  {},
  {},
  { utm: 'forum' },
  { utm: 'video', utmCampaign: 'spring' },
  { utm: 'video', utmCampaign: 'autumn' },
] as const;

const kinds = [
  { mode: 'quick' },
  { mode: 'quick' },
  { mode: 'online', kind: 'ranked' },
  { mode: 'online', kind: 'friend' },
  { mode: 'online', kind: 'guest' },
] as const;

/** What the page of one visitor tells: many come, fewer play, some play again. */
export function visitEvents(rng: Rng, accountId: string | null, now: number): UsageEvent[] {
  const sid = `seed-${Math.floor(rng.next() * 1e12)}`;
  const events: UsageEvent[] = [];
  const tell = (name: string, props: object, by = sid) => {
    // Counting the events so far spaces them a second apart: the fifth stands at now + 4000.
    const createdAt = now + events.length * 1000;
    events.push({ sid: by, accountId, name, props: JSON.stringify(props), createdAt });
  };
  const pick = <T>(list: readonly T[]): T => list[Math.floor(rng.next() * list.length)];

  tell('visit', pick(sources));
  if (rng.next() < 0.05) {
    tell('load_failed', { reason: 'no WebGL' });
    return events;
  }
  const friendsRoom = rng.next() < 0.1 ? sid : null;
  if (friendsRoom) tell('invite_opened', { roomRef: friendsRoom });
  tell('load_ok', { msToFirstFrame: 400 + Math.floor(rng.next() * 3000) });
  for (let matchIndex = 1; rng.next() < 0.7 && matchIndex < 5; matchIndex += 1) {
    const opponent = pick(kinds);
    const match = { ...opponent, matchId: `${sid}-${matchIndex}`, matchIndex };
    if (opponent.mode === 'online' && opponent.kind !== 'friend') {
      tell('search_joined', opponent, 'server');
      // The failed search still uses up its matchIndex, so numbers can be skipped.
      if (rng.next() < 0.2) continue; // nobody was there
      tell('search_paired', opponent, 'server');
    }
    tell('match_started', friendsRoom ? { ...match, roomRef: friendsRoom } : match);
    if (rng.next() < 0.2) {
      tell('match_abandoned', { ...match, reason: 'quit' });
      break;
    }
    tell('match_finished', { ...match, outcome: 'completed' });
  }
  if (rng.next() < 0.2) tell('invite_created', { roomRef: sid });
  if (!accountId && rng.next() < 0.4) tell('signup_shown', { from: 'menu' });
  return events;
}
