/*
 * Switches the match's phase and restarts its tick count at zero.
 */
import type { MatchPhase, MatchState } from './matchState';

export function enterPhase(state: MatchState, phase: MatchPhase): void {
  state.phase = phase;
  state.phaseTick = 0;
}
