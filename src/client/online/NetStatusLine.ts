/**
 * The line of the match display that says what is wrong with the connection, to the opponent or to the server, and that
 * nobody has to wait any longer.
 */

import type { Hud } from '#ui/hud/Hud';

const secondMs = 1000;
const freeNote = "Leaving now doesn't count as a forfeit";

export class NetStatusLine {
  private graceTimer: ReturnType<typeof setInterval> | undefined;
  private serverLost = false; // told once, and not yet mended
  private news = '';
  private isFree = false;

  constructor(private readonly hud: Pick<Hud, 'setNetStatus'>) {}

  /** The time is running that the opponent has to come back; no other news takes its place. */
  private get isCounting(): boolean {
    return this.graceTimer !== undefined;
  }

  private show(news: string): void {
    this.news = news;
    this.hud.setNetStatus(this.isFree ? [news, freeNote].filter(Boolean).join(' · ') : news);
  }

  /** Whether leaving costs nothing. */
  freeToGo(isFree: boolean): void {
    this.isFree = isFree;
    this.show(this.news);
  }

  connecting(): void {
    this.show('Connecting to opponent…');
  }

  linkLost(): void {
    if (!this.isCounting) this.show('Connection lost — reconnecting…');
  }

  /** The line stands, but nothing comes over it: their page hangs, or the browser hasn't noticed yet. */
  opponentSilent(): void {
    if (!this.isCounting) this.show('Waiting for your opponent…');
  }

  linkBack(): void {
    if (this.isCounting) return;
    if (this.serverLost) this.showServerLost();
    else this.clear();
  }

  showServerLost(): void {
    if (this.isCounting) return;
    this.serverLost = true;
    this.show('Reconnecting to the server…');
  }

  serverBack(linkUp: boolean): void {
    if (!this.serverLost) return;
    this.serverLost = false;
    if (linkUp && !this.isCounting) this.clear();
  }

  opponentGone(name: string, graceMs: number, pausesLeft: number): void {
    this.stopCounting();
    let seconds = Math.round(graceMs / secondMs);
    const count = (): void =>
      this.show(`${name} lost connection · ${seconds} s · pauses left ${pausesLeft}/2`);
    count();
    this.graceTimer = setInterval(() => {
      seconds = Math.max(0, seconds - 1);
      count();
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
    this.show('Opponent back — reconnecting…');
  }

  stopCounting(): void {
    clearInterval(this.graceTimer);
    this.graceTimer = undefined;
  }

  clear(): void {
    this.show('');
  }
}
