import type { MatchPresenter } from '#client/MatchPresenter';
import type { ActiveSession } from './activeSession';

/**
 * Where the player stands:
 * - `menus`: nothing is played;
 * - `lobby`: an online match is being arranged, on screens of its own;
 * - `play`: the paddle is in the player's hand;
 * - `pause`: a menu stands over the match, which goes on meanwhile when it is online;
 * - `result`: the match is over and its result is shown.
 */
export type Moment = 'menus' | 'lobby' | 'play' | 'pause' | 'result';

/** The one session that may run, and the moment it is in. */
export class Court {
  session: ActiveSession | null = null;
  moment: Moment = 'menus';

  /** Null without a session, and while a lesson only shows a card. */
  get presenter(): MatchPresenter | null {
    return this.session?.s.presenter ?? null;
  }

  get isFree(): boolean {
    return this.session === null;
  }

  /** Between the first serve and the result, paused or not. */
  get inMatch(): boolean {
    return this.moment === 'play' || this.moment === 'pause';
  }

  /** To leave this lobby is to forfeit a running match: only a button that says so may do that. */
  get isMatchAtStake(): boolean {
    const { moment, session } = this;
    return moment === 'lobby' && session?.kind === 'online' && session.s.isAtStake;
  }

  take(session: ActiveSession, moment: 'lobby' | 'play'): void {
    this.session = session;
    this.moment = moment;
  }

  leave(): void {
    this.session = null;
    this.moment = 'menus';
  }
}
