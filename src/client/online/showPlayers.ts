import { levelText } from '#elements/levelText';
import type { Hud } from '#ui/hud/Hud';
import type { PlayerSummary } from '#wire/account';

type Board = Pick<Hud, 'setGames' | 'setPlayers' | 'setScore' | 'setScoreVisible'>;

/** Puts both players and their points on the scoreboard, the player at this device first. */
export function showPlayers(
  board: Board,
  [me, opponent]: readonly [PlayerSummary, PlayerSummary],
  points: readonly [number, number],
): void {
  const areRated = !me.guest && !opponent.guest;
  board.setPlayers(
    [me.country, opponent.country],
    [me.name || 'You', opponent.name],
    areRated ? [levelText(me), levelText(opponent)] : undefined,
  );
  board.setGames(null);
  board.setScoreVisible(true);
  board.setScore(points, false);
}
