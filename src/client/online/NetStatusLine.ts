/** The line of the match display that says what is wrong with the connection, to the opponent or to the server. */

import type { Hud } from '#ui/hud/Hud';

const secondMs = 1000;

export class NetStatusLine {
  private graceTimer: ReturnType<typeof setInterval> | undefined;
  private serverLost = false; // told once, and not yet mended

  constructor(private readonly hud: Pick<Hud, 'setNetStatus'>) {}

  /** The time is running that the opponent has to come back; no other news takes its place. */
  private get isCounting(): boolean {
    return this.graceTimer !== undefined;
  }

  connecting(): void {
    this.hud.setNetStatus('Connecting to opponent…');
  }

  linkLost(): void {
    if (!this.isCounting) this.hud.setNetStatus('Connection lost — reconnecting…');
  }

  /** The line stands, but nothing comes over it: their page hangs, or the browser hasn't noticed yet. */
  opponentSilent(): void {
    if (!this.isCounting) this.hud.setNetStatus('Waiting for your opponent…');
  }

  linkBack(): void {
    if (this.isCounting) return;
    if (this.serverLost) this.showServerLost();
    else this.clear();
  }

  showServerLost(): void {
    if (this.isCounting) return;
    this.serverLost = true;
    this.hud.setNetStatus('Reconnecting to the server…');
  }

  serverBack(linkUp: boolean): void {
    if (!this.serverLost) return;
    this.serverLost = false;
    if (linkUp && !this.isCounting) this.clear();
  }

  opponentGone(name: string, graceMs: number, pausesLeft: number): void {
    this.stopCounting();
    let seconds = Math.round(graceMs / secondMs);
    const show = (): void =>
      this.hud.setNetStatus(`${name} lost connection · ${seconds} s · pauses left ${pausesLeft}/2`);
    show();
    this.graceTimer = setInterval(() => {
      seconds = Math.max(0, seconds - 1);
      show();
    }, secondMs);
  }

  /** After a break in which their return could have been missed. */
  opponentPresent(linkUp: boolean): void {
    this.stopCounting();
    if (linkUp) this.clear();
    else this.linkLost();
  }

  opponentBack(): void {
    this.stopCounting();
    this.hud.setNetStatus('Opponent back — reconnecting…');
  }

  stopCounting(): void {
    clearInterval(this.graceTimer);
    this.graceTimer = undefined;
  }

  clear(): void {
    this.hud.setNetStatus('');
  }
}
