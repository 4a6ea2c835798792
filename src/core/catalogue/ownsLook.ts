/*
 * Counts a default look as owned even when `owned` lacks it.
 */
import { isDefaultLook } from './lookTypes';

export function ownsLook(id: string, owned: readonly string[]): boolean {
  return isDefaultLook(id) || owned.includes(id);
}
