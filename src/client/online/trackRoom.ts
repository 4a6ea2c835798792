import { roomRef } from '#net/roomRef';
import { track } from '#net/usageEvents';

/** Reports an event of a friend's room, with a reference that tells rooms apart but gives no code away. */
export async function trackRoom(event: string, code: string): Promise<void> {
  const room = await roomRef(code).catch(() => null);
  track(event, room ? { roomRef: room } : {});
}
