import { canonicalJson } from '#core/maths/canonicalJson';
import { sha256Hex } from '#core/maths/sha256';

/**
 * Identifies the content of a catalogue: 16 hex digits, the same whatever the order of a record's members.
 *
 * What JSON can't carry is hashed as JSON would carry it: a number that isn't finite as null.
 */
export function catalogueHash(items: readonly unknown[], sets: object): string {
  const carried: unknown = JSON.parse(JSON.stringify({ items, sets }));
  return sha256Hex(canonicalJson(carried)).slice(0, 16);
}
