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

  pause(): void {
    const { court, hud, menus, paddle } = this.parts;
    const { session, moment } = court;
    if (!session || moment !== 'play') return;
    court.moment = 'pause';
    hud.holdScoreTile('pause', true);
    session.s.setPaused(true);
    menus.pause({ resume: () => this.resume(), control: paddle.pauseChoice(), ...session.ways });
  }

  toggle(): void {
    if (this.parts.court.moment === 'pause') this.resume();
    else this.pause();
  }

  /** The player is gone: to another window, another app, or out of sight of a lost picture. */
  pauseUnattended(): void {
    const { session } = this.parts.court;
    if (session && !session.s.isPaused) this.pause();
  }

  private resume(): void {
    const { court, hud, menus } = this.parts;
    if (!court.session) return;
    court.moment = 'play';
    hud.holdScoreTile('pause', false);
    menus.hide();
    void reapplyImmersive();
    court.session.s.setPaused(false);
  }
}
