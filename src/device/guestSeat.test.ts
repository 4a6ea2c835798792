import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { forgetGuestSeat, guestSeatToken, saveGuestSeat } from './guestSeat';
import { memoryStorage } from './memoryStorage';

beforeEach(() => void vi.stubGlobal('localStorage', memoryStorage()));
afterEach(() => void vi.unstubAllGlobals());

it('a guest has one seat, in one room, and an older tab can’t forget that of a newer one', () => {
  saveGuestSeat({ code: 'ABC234', token: 'old' });
  saveGuestSeat({ code: 'ABC234', token: 'new' });
  forgetGuestSeat({ code: 'ABC234', token: 'old' });
  expect([guestSeatToken('ABC234'), guestSeatToken('XYZ234')]).toEqual(['new', null]);
  forgetGuestSeat({ code: 'ABC234', token: 'new' });
  expect(localStorage.length).toBe(0);
});
