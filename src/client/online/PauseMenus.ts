/** The menus over an online match, which never stands still for one player alone. */

import type { Court } from '#client/app/Court';
import type { PaddleControl } from '#client/app/PaddleControl';
import type { Pausing } from '#client/app/Pausing';
import type { Menus } from '#ui/menus/Menus';
import type { OnlineMatch } from './OnlineMatch';
import type { PauseView } from './PauseBudget';

interface Parts {
  readonly court: Court;
  readonly menus: Pick<Menus, 'pause' | 'pauseCard' | 'pauseOnline' | 'pauseOverBudget'>;
  readonly paddle: Pick<PaddleControl, 'pauseChoice'>;
  readonly pausing: Pick<Pausing, 'open' | 'close'>;
}

type Match = Pick<OnlineMatch, 'isFreeToGo' | 'isPaused' | 'opponentName' | 'pause' | 'unpause'>;

const changesLater = 'A change applies between points.';

export class PauseMenus {
  private shown: PauseView['s'] | null = null;
  private readonly isFree = (): boolean => this.match.isFreeToGo;

  constructor(
    private readonly match: Match,
    private readonly parts: Parts,
    private readonly leave: () => void,
  ) {}

  /** Without focus the player is in another window: a menu will do, and no pause is spent. */
  pause(hasFocus: boolean): void {
    const { match } = this;
    if (!hasFocus) {
      if (!match.isPaused) this.showMenu();
      return;
    }
    const answer = match.pause();
    if (answer === 'over') this.show({ s: 'over' });
    if (answer === 'menu') this.showMenu();
  }

  /** The opponent's pause is not the player's to end. */
  toggle(): void {
    if (this.shown === 'mine') this.match.unpause();
    if (this.shown !== 'theirs') this.close();
  }

  /** The server's word on a pause. */
  show(view: PauseView): void {
    if (view.s === 'off') {
      this.close();
      return;
    }
    const { menus } = this.parts;
    const { isFree, leave } = this;
    const resume = (): void => this.toggle();
    this.open(view.s);
    const control = this.parts.paddle.pauseChoice(changesLater);
    if (view.s === 'over') menus.pauseOverBudget({ resume, quit: leave, isFree, control });
    else if (view.s === 'mine') menus.pauseOnline({ ...view, resume, leave, isFree, control });
    else menus.pauseCard({ ...view, name: this.match.opponentName, leave, isFree });
  }

  private showMenu(): void {
    this.open(null);
    const { isFree, leave, parts } = this;
    const control = parts.paddle.pauseChoice(changesLater);
    parts.menus.pause({ online: true, resume: () => this.close(), quit: leave, isFree, control });
  }

  private open(shown: PauseView['s'] | null): void {
    this.shown = shown;
    this.parts.pausing.open();
  }

  private close(): void {
    this.shown = null;
    if (this.parts.court.moment === 'pause') this.parts.pausing.close();
  }
}
