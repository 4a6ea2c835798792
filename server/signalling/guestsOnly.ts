/** Online play without accounts and without a memory: guests play guests, and a restart ends their matches. */

import type { RatingUpdate } from '#wire/account';
import type { Accounts, RoomStore } from './onlineServices';

export const noAccounts: Accounts = {
  async identify() {
    return { refused: { code: 'auth', message: 'Sign-in is off. Play as a guest.' } };
  },
  async recordMatch() {
    const nothing: RatingUpdate = { ranked: false, rating: 0, delta: 0, xp: null };
    return [nothing, nothing];
  },
};

export const noRoomStore: RoomStore = {
  async readAll() {
    return [];
  },
  async write() {
    // Rooms live in this process only.
  },
};
