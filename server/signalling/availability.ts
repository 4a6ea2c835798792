import type { MatchKind } from '#core/match/matchRules';
import type { GameConfig } from '#wire/gameSettings';
import { maintenanceState, serviceTexts } from '#wire/serviceNotices';
import type { Refused } from './onlineServices';

/** Why no match of this kind may begin now. Matches that run go on. */
export function closedNow(kind: MatchKind, config: Readonly<GameConfig>, now: number): Refused | null {
  const { state, message } = maintenanceState(config.maintenance, now);
  if (state === 'on') return { code: 'maintenance', message: message || serviceTexts.maintenance };
  const { ranked, guests, friendRooms } = config.disabled;
  const off = (text: string): Refused => ({ code: 'disabled', message: text });
  if (guests && (kind === 'guest' || kind === 'casual')) return off(serviceTexts.guests);
  if (ranked && kind === 'ranked') return off(serviceTexts.ranked);
  if (friendRooms && (kind === 'friend' || kind === 'casual')) return off(serviceTexts.friendRooms);
  return null;
}
