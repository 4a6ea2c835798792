import { expect, it } from 'vitest';
import { ratingRank } from './ratingRanks';

it.each([
  [1650, 'Master'],
  [1649, 'Diamond'],
  [1350, 'Platinum'],
  [1200, 'Gold'],
  [1050, 'Silver'],
  [1049.5, 'Bronze'],
  [-200, 'Bronze'],
])('a rating of %d is %s', (rating, rank) => {
  expect(ratingRank(rating)).toBe(rank);
});
