const announcedGames = 3;

/** Tells a player who is about to reach the day's limit of XP from the computer; empty when that is far off. */
export function xpHeadsUp(gained: number, today: number | undefined, limit: number): string {
  if (today === undefined || gained <= 0) return '';
  const left = limit - today;
  const games = Math.ceil(left / gained);
  if (left <= 0 || games > announcedGames) return '';
  const count = games === 1 ? 'about 1 more game' : `about ${games} more games`;
  return `Heads-up: ${left} of today's ${limit} computer XP left (${count} like this one)`;
}
