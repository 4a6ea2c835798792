import type { LookItem } from '#core/catalogue/lookTypes';
import type { TourPersona } from '#core/tour/tourTypes';
import type { TourCityContent, TourNames, TourRegion } from '#tour/data/tourContent';
import type { TourProgress } from '#tour/progress/tourProgress';

/** What the tour's screens read. They change nothing of it. */
export interface TourView {
  readonly progress: TourProgress; // with unsent results
  readonly names: TourNames;
  readonly regions: readonly TourRegion[];
  city(id: string): TourCityContent | null;
  persona(stage: string): TourPersona | null;
}

/** What they show of other rooms. */
export interface TourDecor {
  art(look: LookItem): Element; // a look's thumbnail
}
