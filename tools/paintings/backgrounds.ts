/** Every place to play in that the store sells. */
import { cityPlaces } from './cityPlaces';
import { gardenPlaces } from './gardenPlaces';
import { hallPlaces } from './hallPlaces';
import { mountainPlaces } from './mountainPlaces';
import { waterPlaces } from './waterPlaces';

export const backgrounds = {
  ...hallPlaces,
  ...cityPlaces,
  ...mountainPlaces,
  ...waterPlaces,
  ...gardenPlaces,
};
