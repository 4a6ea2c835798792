/** Two accounts who want to play each other again, and meet by a ticket. */

import { rematchOfferMs } from '#wire/rooms';
import { newToken } from '../accounts/secrets';
import type { World } from '../World';
import type { Present } from './Line';
import type { Refused } from './onlineServices';

interface Ticket {
  accounts: readonly [string, string];
  first: Present | null; // waits for the other
  timer: NodeJS.Timeout;
}

const missed: Refused = { code: 'rematch-expired', message: 'Your opponent did not come to the rematch.' };

export class RematchTickets {
  private readonly tickets = new Map<string, Ticket>();

  constructor(
    private readonly world: World,
    private readonly pair: (players: [Present, Present]) => void,
  ) {}

  add(accounts: readonly [string, string]): string {
    const text = newToken(this.world);
    const timer = setTimeout(() => {
      this.tickets.get(text)?.first?.line.refuse(missed.code, missed.message);
      this.tickets.delete(text);
    }, rematchOfferMs);
    this.tickets.set(text, { accounts, first: null, timer });
    return text;
  }

  /** The same player may come again, after a lost connection. */
  join(player: Present, text: string): Refused | null {
    const ticket = this.tickets.get(text);
    if (!ticket?.accounts.includes(player.player.id)) return missed;
    const { first } = ticket;
    if (!first || first.line.closed || first.player.id === player.player.id) {
      ticket.first = player;
      return null;
    }
    clearTimeout(ticket.timer);
    this.tickets.delete(text);
    this.pair([first, player]);
    return null;
  }

  /** The account plays somebody else. */
  withdraw(accountId: string): void {
    for (const ticket of this.tickets.values()) {
      if (ticket.first?.player.id !== accountId) continue;
      ticket.first.line.refuse(missed.code, missed.message);
      ticket.first = null;
    }
  }

  dispose(): void {
    for (const { timer } of this.tickets.values()) clearTimeout(timer);
  }
}
