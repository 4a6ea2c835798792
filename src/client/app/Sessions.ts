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
import type { Venue } from './Venue';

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
  readonly venue: Venue;
  readonly onFree: () => void; // nothing is played any more
}

export class Sessions {
  constructor(private readonly parts: Parts) {}

  /** Ends what runs and makes room for a new session. From one match of the World Tour to the next the city stays. */
  clear(nextMode?: string): void {
    const { hud, menus, venue } = this.parts;
    this.makeRoom();
    if (nextMode !== 'tour') venue.leave();
    menus.hide();
    hud.show(false); // lets go of the last match's score
    hud.show(true);
    hud.setPauseShown(true);
  }

  /** The same for an online match, which begins on screens of its own. */
  clearForLobby(): void {
    const { hud, venue } = this.parts;
    this.makeRoom();
    venue.leave();
    hud.show(false);
  }

  private makeRoom(): void {
    const { arena, paddle, sfx } = this.parts;
    this.dispose();
    arena.previewLook(null); // the player may come straight from the Store
    arena.setShowcaseStage(null);
    sfx.unlock();
    paddle.choose();
  }

  /** `mode` names the match for analytics. */
  enter(session: ActiveSession, mode?: string): void {
    this.take(session, 'play');
    if (mode) productScreen(`match-${mode}`);
    setPresenceInMatch(true);
  }

  enterLobby(session: ActiveSession): void {
    this.take(session, 'lobby');
  }

  private take(session: ActiveSession, moment: 'lobby' | 'play'): void {
    const { court, prefs } = this.parts;
    court.take(session, moment);
    void setMatchMode(true);
    prefs.applySpinHints();
  }

  /** The session stays below its result, standing still. */
  showResult(): void {
    const { court, hud } = this.parts;
    const { session } = court;
    court.moment = 'result';
    hud.setPauseShown(false);
    setPresenceInMatch(false);
    if (session && session.kind !== 'online') session.s.setPaused(true);
  }

  end(): void {
    const { hud, venue } = this.parts;
    this.dispose();
    venue.leave();
    setPresenceInMatch(false);
    hud.show(false);
    hud.setNetStatus('');
    hud.setPing(null);
    hud.setPauseShown(true);
    void letScreenSleep('menu');
  }

  /** Out of the session and on to a screen. An opponent is told. */
  backTo(showScreen: () => void): void {
    const { session } = this.parts.court;
    if (session?.kind === 'online') session.s.leave();
    this.end();
    showScreen();
  }

  private dispose(): void {
    const { arena, court, looks, matches, onFree, prefs } = this.parts;
    const { session, presenter } = court;
    if (!session) return;
    matches.abandon('quit', rallyProps(presenter));
    court.leave();
    if (session.kind === 'single') session.left?.();
    session.s.dispose();
    void setMatchMode(false);
    arena.setOpponentFx(1, null);
    arena.setViewSide(0); // online the player may have stood on the other
    looks.applyMenu();
    prefs.applySpinHints();
    onFree();
  }
}
