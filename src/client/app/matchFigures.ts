/** What is told of a match when it starts, ends or is left. */

import type { MatchPresenter } from '#client/MatchPresenter';
import type { ArcadeFlags, RubberKind } from '#core/match/matchRules';
import type { EventProps } from '#net/EventBatcher';

export function rubberProps([own, theirs]: readonly [RubberKind, RubberKind]): EventProps {
  return { rubber: own, oppRubber: theirs };
}

/** `tornados` is the number of power shots, the player's first. */
export function arcadeProps(
  arcade: Readonly<ArcadeFlags> | undefined,
  tornados?: readonly [number, number],
): EventProps {
  if (!arcade) return {};
  const { wind, bigBall, slowMo } = arcade;
  const counts = tornados && { tornados: tornados[0], tornadosAgainst: tornados[1] };
  return { arcade: true, wind, bigBall, slowMo, ...counts };
}

export function rallyProps(presenter: MatchPresenter | null): EventProps {
  if (!presenter) return {};
  const { rallies } = presenter.tally;
  return { ...rallies.rallyProps(), ...rallies.lagProps() };
}

export function strokeProps({ tally }: MatchPresenter): EventProps {
  const { spinFaults, edges, corkShots, floats, ghostServes, whips, shapes } = tally;
  return { spinFaults, edges, corkShots, floats, ghostServes, whips, ...shapes };
}
