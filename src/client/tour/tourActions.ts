import type { TourView } from '#tour/screens/tourView';

/** All that the tour's screens may do. They reach progress, matches and the account through this alone. */
export interface TourActions {
  view(): TourView;
  setCountry(country: string): void;
  opened(): void; // the player has come from the menus
  shown(): void; // a screen of the tour stands: time for a reward that waits
  cityOpened(id: string): void;
  prematchOpened(stage: string): void;
  play(stage: string): void;
  equip(look: string): Promise<unknown>;
}
