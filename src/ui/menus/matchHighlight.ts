/** What the player did in a match. */
export interface MatchFigures {
  readonly won: boolean;
  readonly points: number; // of the player
  readonly deficit: number; // the most points that the player was behind
  readonly run: number; // the most points that the player won in a row
  readonly returns: number; // balls that came back onto the opponent's half
  readonly averageRally: number; // strokes of both sides
  readonly longestRally: number;
  readonly fastestShot: number; // m/s
}

const comeback = 4; // points
const beaten = { points: 2, returns: 6 }; // at most, of who hasn't found the stroke yet
const patientRally = 9; // strokes on average

/** The one thing about a match that is most worth telling. Empty when nothing happened in it. */
export function matchHighlight(figures: MatchFigures, knowsHowTo: boolean): string {
  const { won, deficit, points, returns, averageRally } = figures;
  if (won && deficit >= comeback) return `You were ${deficit} points down and turned it round.`;
  if (!won && points <= beaten.points && returns <= beaten.returns) {
    return knowsHowTo
      ? 'A free rally in Practice gives you time to find the ball.'
      : 'How to play shows the stroke in two minutes.';
  }
  if (!won && averageRally >= patientRally) {
    return `You returned ${returns} balls. Now swipe faster: it is fast balls that win points.`;
  }
  return bestFeat(figures);
}

/** Each figure is measured by what a good match brings, so that the rarer one is told. */
function bestFeat({ fastestShot, longestRally, returns, run }: MatchFigures): string {
  const feats = [
    { worth: run / 5, text: `You won ${run} points in a row.` },
    { worth: longestRally / 16, text: `Your longest rally went on for ${longestRally} strokes.` },
    { worth: fastestShot / 16, text: `Your fastest shot flew at ${Math.round(fastestShot * 3.6)} km/h.` },
  ];
  const best = feats.reduce((one, other) => (other.worth > one.worth ? other : one));
  if (best.worth >= 1) return best.text;
  return returns > 1 ? `You returned ${returns} balls.` : '';
}
