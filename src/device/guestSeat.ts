/**
 * A guest's seat in a friend's match. The server knows an account again when it comes back by the friend's link, on
 * whatever page. A guest has no name, and shows the token of the seat instead.
 */

import { isText } from '#wire/readFields';
import { readStore, removeKey, writeStore } from './store';

interface GuestSeat {
  readonly code: string; // of the room
  readonly token: string;
}

const seatKey = 'brimvale.seat.v1';

export function saveGuestSeat({ code, token }: GuestSeat): void {
  writeStore(seatKey, { code, token });
}

export function guestSeatToken(code: string): string | null {
  const seat = readStore<GuestSeat>(seatKey, { code: '', token: '' });
  return seat.code === code && isText(seat.token) && seat.token !== '' ? seat.token : null;
}

/** Another tab may have a seat of its own by now. */
export function forgetGuestSeat({ code, token }: GuestSeat): void {
  if (guestSeatToken(code) === token) removeKey(seatKey);
}
