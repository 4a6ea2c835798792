/** Questions about the signed-in account. What an older server leaves out reads as no. */

import type { AccountUser, PlayerSummary } from '#wire/account';

type Account = Readonly<AccountUser>;

/** No online play and no buying until the e-mail address is confirmed. */
export function isEmailLocked(user: Account): boolean {
  return user.emailLocked === true;
}

export function isEmailPendingOrLocked(user: Account): boolean {
  return isEmailLocked(user) || Boolean(user.pendingEmail);
}

/** The game asks for an e-mail address before play. */
export function needsEmail(user: Account): boolean {
  return user.needsEmail === true;
}

export function statsPanelAllowed(user: Account | null, fallback: boolean): boolean {
  return user?.statsPanel ?? fallback;
}

export function hasLooks(user: Account): boolean {
  return user.looks !== undefined && user.looks !== null;
}

export function hasRenames(user: Account): boolean {
  return typeof user.renames === 'number';
}

export function hasLevel(user: Account): boolean {
  return typeof user.level === 'number';
}

export function playerSummary(user: Account): PlayerSummary {
  const { id, username, country, stats, level = 1, resets = 0 } = user;
  return { id, name: username, country, rating: stats.rating, level, resets };
}
