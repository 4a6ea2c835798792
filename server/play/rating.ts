/** The usual expected score: 400 points more than the opponent win ten games of eleven. */
import { progressLimits } from '#wire/admin/formLimits';

export const lowestRating = progressLimits.rating.lowest;
const placementMatches = 5; // move the rating twice as much

interface Rated {
  rating: number;
  wins: number;
  losses: number;
}

export function ratingAfter({ rating, wins, losses }: Rated, opponent: Rated, won: boolean): number {
  const expected = 1 / (1 + 10 ** ((opponent.rating - rating) / 400));
  const weight = wins + losses < placementMatches ? 64 : 32;
  return Math.max(lowestRating, Math.round(rating + weight * ((won ? 1 : 0) - expected)));
}
