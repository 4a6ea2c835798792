import type { MatchKind } from '#core/match/matchRules';
import type { GameConfig } from '#wire/gameSettings';
import type { Refused } from './onlineServices';

/** Why no match of this kind may begin now. Matches that run go on. */
export function closedNow(kind: MatchKind, config: Readonly<GameConfig>, now: number): Refused | null {
  const { disabled, maintenance } = config;
  const { on, startsAt, endsAt, message } = maintenance;
  const begun = on || (startsAt !== null && startsAt <= now);
  if (begun && (endsAt === null || now < endsAt)) {
    return { code: 'maintenance', message: message.trim() || 'Paused for maintenance.' };
  }
  const off = (text: string): Refused => ({ code: 'disabled', message: text });
  if (disabled.guests && (kind === 'guest' || kind === 'casual')) {
    return off('Guest play is off right now. Sign in to play online.');
  }
  if (disabled.ranked && kind === 'ranked') return off('Ranked play is paused right now.');
  if (disabled.friendRooms && (kind === 'friend' || kind === 'casual')) {
    return off('Private games are paused right now.');
  }
  return null;
}
