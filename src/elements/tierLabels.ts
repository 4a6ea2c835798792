/*
 * Gives each look tier the name that players read.
 */
import type { LookTier } from '#core/catalogue/lookTypes';

export const tierLabels: Readonly<Record<LookTier, string>> = {
  common: 'Common',
  rare: 'Rare',
  epic: 'Epic',
  legendary: 'Legendary',
  mythic: 'Mythic',
};
