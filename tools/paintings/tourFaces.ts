/**
 * The paddles that the bosses of the World Tour give. A boss's trail and aura take the colours of
 * `TOUR_PADDLE_COLOURS`, and so does the mean of each picture.
 */
import type { Field } from './fields';
import type { PaddleFace } from './paddleFile';
import { tourAfrica } from './tourAfrica';
import { tourAmericas } from './tourAmericas';
import { tourCentralEurope } from './tourCentralEurope';
import { tourEastAsia } from './tourEastAsia';
import { tourIndoPacific } from './tourIndoPacific';
import { tourWestEurope } from './tourWestEurope';

export interface TourFace extends PaddleFace {
  glow?: Field; // 0 to 1; the paddles of the six finals
}

export const tourFaces: Record<string, () => TourFace> = {
  ...tourAmericas,
  ...tourAfrica,
  ...tourWestEurope,
  ...tourCentralEurope,
  ...tourIndoPacific,
  ...tourEastAsia,
};
