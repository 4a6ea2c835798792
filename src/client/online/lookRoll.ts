/** Of looks that both players see, a match can show only one of each: the server draws lots whose it is. */

import { isDefaultLook, type LookRoll, type LookSet } from '#core/catalogue/lookTypes';
import { resolveShownLooks } from '#core/catalogue/offeredLooks';
import { sharedLookSlots } from '#core/catalogue/sharedLooks';
import type { Side } from '#core/physics/physicsConfig';
import type { RollRow } from '#ui/online/rollView';

type Worn = Readonly<Partial<LookSet>> | null;

/** What the player sees: the own looks, but for those that the lot gave to the opponent. */
export function mergeRolledLooks(mine: Worn, theirs: Worn, roll: LookRoll, side: Side): LookSet {
  const merged = resolveShownLooks(mine);
  const others = resolveShownLooks(theirs);
  for (const slot of sharedLookSlots) {
    if (roll[slot] !== side) merged[slot] = others[slot];
  }
  return merged;
}

/** The slots in which the lot made a difference. */
export function rollRows(mine: Worn, theirs: Worn, roll: LookRoll, side: Side): RollRow[] {
  const own = resolveShownLooks(mine);
  const others = resolveShownLooks(theirs);
  return sharedLookSlots
    .filter((slot) => own[slot] !== others[slot])
    .map((slot) => ({
      slot,
      mine: own[slot],
      theirs: others[slot],
      winner: roll[slot] === side ? 'self' : 'opponent',
    }));
}

/** What the opponent brought to the match and the player might want as well. */
export function playedWithLooks(theirs: Worn, roll: LookRoll, side: Side): string[] {
  const others = resolveShownLooks(theirs);
  const seen = sharedLookSlots.filter((slot) => roll[slot] !== side).map((slot) => others[slot]);
  return [...new Set([others.paddle, ...seen])].filter((id) => !isDefaultLook(id));
}
