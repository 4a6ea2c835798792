/** The ranks of the ranked ladder, best first; each starts at its rating. */
const RATING_RANKS = [
  { rank: 'Master', from: 1650 },
  { rank: 'Diamond', from: 1500 },
  { rank: 'Platinum', from: 1350 },
  { rank: 'Gold', from: 1200 },
  { rank: 'Silver', from: 1050 },
  { rank: 'Bronze', from: Number.NEGATIVE_INFINITY },
] as const;

type RankName = (typeof RATING_RANKS)[number]['rank'];

export function ratingRank(rating: number): RankName {
  return RATING_RANKS.find(({ from }) => rating >= from)?.rank ?? 'Bronze';
}
