/** Begins and ends sessions, with all that has to follow on the page. */

import type { SoundEngine } from '#audio/SoundEngine';
import { setMatchMode } from '#device/shellBars';
import type { MatchTelemetry } from '#net/MatchTelemetry';
import { setPresenceInMatch } from '#net/presence';
import { productScreen } from '#net/productAnalytics';
import type { Arena } from '#render/Arena';
import type { Hud } from '#ui/hud/Hud';
import type { Menus } from '#ui/menus/Menus';
import type { ActiveSession } from './activeSession';
import type { Court } from './Court';
import { rallyProps } from './matchFigures';
import type { PaddleControl } from './PaddleControl';
import type { PlayerLooks } from './PlayerLooks';
import type { PlayerPrefs } from './PlayerPrefs';
import { letScreenSleep } from './shellReports';

/** Where the player may go when a session is over. */
export type MenuTarget = 'main' | 'lab';

interface Parts {
  readonly court: Court;
  readonly arena: Arena;
  readonly sfx: SoundEngine;
  readonly hud: Hud;
  readonly menus: Menus;
  readonly matches: MatchTelemetry;
  readonly prefs: PlayerPrefs;
  readonly looks: PlayerLooks;
  readonly paddle: PaddleControl;
}

export class Sessions {
  constructor(private readonly parts: Parts) {}

  /** Ends what runs and makes room for a new session. */
  clear(): void {
    const { hud, looks, menus, paddle, sfx } = this.parts;
    this.dispose();
    sfx.unlock();
    paddle.choose();
    menus.hide();
    hud.show(false); // lets go of the last match's score
    hud.show(true);
    hud.setPauseShown(true);
    looks.apply();
  }

  /** `mode` names the match for analytics. */
  enter(session: ActiveSession, mode?: string): void {
    this.parts.court.take(session, 'play');
    if (mode) productScreen(`match-${mode}`);
    setPresenceInMatch(true);
    void setMatchMode(true);
    this.parts.prefs.applySpinHints();
  }

  /** The session stays below its result, standing still. */
  showResult(): void {
    const { court, hud } = this.parts;
    court.moment = 'result';
    hud.setPauseShown(false);
    setPresenceInMatch(false);
    court.session?.s.setPaused(true);
  }

  end(): void {
    const { hud, looks } = this.parts;
    this.dispose();
    setPresenceInMatch(false);
    looks.applyMenu();
    hud.show(false);
    hud.setPauseShown(true);
    void letScreenSleep('menu');
  }

  backTo(target: MenuTarget): void {
    const { menus } = this.parts;
    this.end();
    if (target === 'lab') menus.spinLab();
    else menus.main();
  }

  private dispose(): void {
    const { arena, court, matches, prefs } = this.parts;
    const { session, presenter } = court;
    if (!session) return;
    matches.abandon('quit', rallyProps(presenter));
    court.leave();
    session.s.dispose();
    void setMatchMode(false);
    arena.setOpponentFx(1, null);
    prefs.applySpinHints();
  }
}
