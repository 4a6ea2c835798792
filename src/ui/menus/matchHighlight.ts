/** What the player did in a match. */
export interface MatchFigures {
  readonly won: boolean;
  readonly deficit: number; // the most points that the player was behind
  readonly longestRally: number; // strokes of both sides
  readonly fastestShot: number; // m/s
}

const comeback = 4; // points
const longRally = 8; // strokes

/** The one thing about a match that is most worth telling. Empty when nothing happened in it. */
export function matchHighlight({ won, deficit, longestRally, fastestShot }: MatchFigures): string {
  if (won && deficit >= comeback) return `You were ${deficit} points down and turned it round.`;
  if (longestRally >= longRally) return `Your longest rally went on for ${longestRally} strokes.`;
  const kmh = Math.round(fastestShot * 3.6);
  return kmh > 0 ? `Your fastest shot flew at ${kmh} km/h.` : '';
}
