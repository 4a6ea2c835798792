/**
 * How much of the server anybody may take: so much at once, and as much again in so many milliseconds.
 *
 * Behind one address may sit a family, a hall of 1,000 players or a phone network, and one among them who means harm.
 * So whoever is known has an allowance of their own, which no neighbour can use up. What they share is only a ceiling
 * that protects disk and processor. Where it is reached play goes on, and leaves less behind.
 */

const second = 1000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;

export const own = {
  // Of a connection. The game's page has one wish for each; more come of mistyped codes.
  wishes: [5, minute],
  messages: [300, 6 * second],
  signals: [100, 5 * second],
  attempts: [10, 10 * second], // each makes the opponent's page begin a connection anew
  // Of an account, when its household has used up what it shares.
  wrongCodes: [10, day], // or thousands of made-up accounts would find a room
  roomsLeft: [10, 30 * minute], // it gets the same one back
  calls: [10, minute], // a page sends them while its player goes from match to match
  matches: [40, 2 * day], // also those that it had left before they were recorded
  // Of a name, for whoever signs in to it. No household should be able to lock a player out everywhere.
  triesOfHousehold: [100, hour],
  triesOfAll: [1000, hour],
  triesOfSession: [100, hour], // of a password that is asked for again: a signed-in device is no quicker way to guess it
} as const;

export const shared = {
  calls: [10_000, minute], // 1,000 players send 7,000 when all open the game at once
  // Tries of each route that checks a secret, makes an account or sends mail. At once are only so many that nobody
  // elsewhere waits for long: a password costs 10 ms. Sign-ins past that stand in line.
  signIns: [120, minute], // for four classes at once, or one that mistypes. 1,000 players are in after 8 minutes
  fewTries: [20, minute], // of what a player does once in a while
  diskKb: [50_000, day], // 1,000 players leave as much when they play all day
  wrongCodes: [300, minute], // with 100 open rooms to find, one hit in 25 days
  roomsLeft: [1000, 30 * minute], // by players who went away while they waited for a friend
  newErrors: [50, day], // more would hide the real ones
  errors: [20_000, day], // or a made-up one could stand above them
  pages: [2000, hour], // newly opened, or one could make up all that operators see
} as const;

export const mostSockets = 1800; // of one household: each takes memory and a file handle
/** Connections that search, wait for a friend or play. */
export const mostBusy = {
  guests: 1400, // of one household. One phone could open them all, and leaves the rest to players with a name
  windows: 10, // of one account
} as const;
