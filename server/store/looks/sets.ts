import type { LookSets } from '#core/catalogue/lookTypes';

export const sets: LookSets = {
  picnic: { name: 'Picnic' },
  honey: { name: 'Honey' },
  winter: { name: 'Winter' },
  ocean: { name: 'Ocean' },
  party: { name: 'Party' },
  space: { name: 'Deep Space' },
  inferno: { name: 'Inferno' },
};
