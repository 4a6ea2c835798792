/** How much the forms of the console take. The page keeps operators to it, the server everybody. */

/** Characters. */
export const longest = {
  reason: 500,
  versionNote: 200,
  overrideNote: 200,
  playerNote: 2000,
  banReason: 200, // the player reads it
  banNote: 500,
  messageTitle: 60,
  messageBody: 500,
} as const;

export const mostBanDays = 3650;
export const mostGiftBolts = 100_000;
export const mostAdjustedBolts = 100_000; // given or taken at once

export const progressLimits = {
  xp: { lowest: 0, highest: 10_000_000 },
  rating: { lowest: 100, highest: 4000 }, // matches take it no lower either
  streak: { lowest: 0, highest: 999 },
} as const;
