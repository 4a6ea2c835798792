import { idleRoomMs, unjoinedRoomMs } from '#wire/rooms';
import type { RoomCloseReason } from '#wire/signalling';

const minutes = (ms: number): number => ms / 60_000;

export function roomClosedText(reason: RoomCloseReason, isAfterMatch: boolean): string {
  if (reason === 'idle') return `The room closed: no match for ${minutes(idleRoomMs)} minutes.`;
  if (reason === 'unjoined') {
    return `Nobody joined within ${minutes(unjoinedRoomMs)} minutes, so the room closed.`;
  }
  return isAfterMatch ? 'Your friend left the room.' : 'The room closed.';
}
