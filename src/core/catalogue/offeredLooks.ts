/** Looks that players may still own but that are neither sold nor shown any more. */
import { resolveEquipped } from './currentCatalogue';
import { defaultLookIds, isDefaultLook, type LookItem, type LookSet, lookTypes } from './lookTypes';

const retiredTrailLooks: ReadonlySet<string> = new Set([
  'trail-bubbles',
  'trail-sparks',
  'trail-tornado',
  'trail-flames',
  'trail-lightning',
  'trail-tour-champion',
]);

export function isRetiredLook(id: string): boolean {
  return retiredTrailLooks.has(id);
}

/** What the arena shows of what a player has on: retired looks give way to the default ones. */
export function resolveShownLooks(equipped: unknown): LookSet {
  const looks = resolveEquipped(equipped);
  for (const type of lookTypes) {
    if (isRetiredLook(looks[type])) looks[type] = defaultLookIds[type];
  }
  return looks;
}

export function isOfferedLook(look: LookItem): boolean {
  return !isRetiredLook(look.id);
}

/** A trail list with nothing but the classic trail counts as empty, so that its tab says so. */
export function emptyIfOnlyClassicTrail(looks: readonly LookItem[]): readonly LookItem[] {
  return looks.every((look) => look.type === 'trail' && isDefaultLook(look.id)) ? [] : looks;
}
