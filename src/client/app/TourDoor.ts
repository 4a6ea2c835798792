/** The way to the World Tour, which loads when a player first opens it, or when the server hasn't heard of a match. */

import type { Tour, TourParts } from '#client/tour/Tour';
import { hasUnsentTourResults } from '#device/tourTrace';
import { loadPart } from './loadPart';

export class TourDoor {
  private tour: Tour | null = null;
  private player: string | null = null; // account id

  constructor(private readonly parts: TourParts) {}

  async open(): Promise<void> {
    const { account, menus } = this.parts;
    const open = (): void => void this.open();
    if (!account.loggedIn) {
      menus.accounts.signInFor({ from: 'tour' }, open, () => menus.single());
      return;
    }
    const tour = await loadPart(menus, () => this.load(), 'The World Tour did not load');
    tour?.open();
  }

  /** Who is signed in may have changed. */
  follow(): void {
    const player = this.parts.account.me?.id ?? null;
    if (player === this.player) return;
    this.player = player;
    this.tour?.follow();
    void this.sendResults();
  }

  /** The server may be in reach again. */
  async sendResults(): Promise<void> {
    if (this.player === null || !hasUnsentTourResults(this.player)) return;
    const tour = await this.load().catch(() => null); // the next time will do
    tour?.send();
  }

  private async load(): Promise<Tour> {
    const { Tour } = await import('#client/tour/Tour');
    this.tour ??= new Tour(this.parts);
    return this.tour;
  }
}
