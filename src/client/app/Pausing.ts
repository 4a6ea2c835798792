/** The pause menu over a running session. */

import { reapplyImmersive } from '#device/shellBars';
import type { Hud } from '#ui/hud/Hud';
import type { Menus } from '#ui/menus/Menus';
import type { Court } from './Court';
import type { PaddleControl } from './PaddleControl';

interface Parts {
  readonly court: Court;
  readonly hud: Hud;
  readonly menus: Menus;
  readonly paddle: PaddleControl;
}

export class Pausing {
  constructor(private readonly parts: Parts) {}

  /** The mouse may have been lost to another window. */
  pause(hasFocus = true): void {
    const { court, menus, paddle } = this.parts;
    const { session, moment } = court;
    if (!session || moment !== 'play') return;
    if (session.kind === 'online') {
      session.pauses.pause(hasFocus);
      return;
    }
    // A decided match counts with its result, and the way out of a pause would pass that by.
    if (session.kind === 'single' && session.s.presenter.tellEnd()) return;
    this.open();
    if (session.kind === 'single') session.covered?.();
    session.s.setPaused(true);
    menus.pause({ resume: () => this.resume(), control: paddle.pauseChoice(), ...session.ways });
  }

  toggle(): void {
    const { moment, session } = this.parts.court;
    if (moment !== 'pause') this.pause();
    else if (session?.kind === 'online') session.pauses.toggle();
    else this.resume();
  }

  /** The player is gone, and a match on this device can wait: to another window, another app, or out of sight of a lost picture. */
  pauseUnattended(): void {
    const { session } = this.parts.court;
    if (session && session.kind !== 'online' && !session.s.isPaused) this.pause();
  }

  private resume(): void {
    const { session } = this.parts.court;
    if (!session || session.kind === 'online') return;
    this.close();
    session.s.setPaused(false);
  }

  /** A menu takes the player's hand off the paddle. */
  open(): void {
    const { court, hud } = this.parts;
    court.moment = 'pause';
    hud.holdScoreTile('pause', true);
  }

  close(): void {
    const { court, hud, menus } = this.parts;
    court.moment = 'play';
    hud.holdScoreTile('pause', false);
    menus.hide();
    void reapplyImmersive();
  }
}
