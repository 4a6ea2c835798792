import type { LockedPlay } from '#ui/menuActions';

/** Everything is open to everybody until players can sign in. */
export function isLocked(_what: LockedPlay): boolean {
  return false;
}
