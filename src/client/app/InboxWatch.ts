/** Offers the operators' messages when the player comes to the main menu. Closed, they wait until new ones come. */

import { lookById } from '#core/catalogue/currentCatalogue';
import type { ApiClient } from '#net/ApiClient';
import type { CatalogRefresher } from '#net/CatalogRefresher';
import { track } from '#net/usageEvents';
import { showInbox, unseen } from '#ui/inbox';
import type { InboxMessage } from '#wire/inbox';
import type { Court } from './Court';
import type { PlayerLooks } from './PlayerLooks';
import type { Visitor } from './Visitor';

const catalogueWaitMs = 3000;

interface Parts {
  readonly ui: HTMLElement;
  readonly account: ApiClient;
  readonly catalog: CatalogRefresher;
  readonly court: Court;
  readonly looks: PlayerLooks;
  readonly visitor: Visitor;
}

export class InboxWatch {
  private isOpen = false;
  private shownFor = ''; // the player and the number of unread messages
  private readonly offered = new Set<number>(); // messages, read or left unread

  constructor(private readonly parts: Parts) {}

  async check(): Promise<void> {
    const { account, court, looks, ui, visitor } = this.parts;
    const { me } = account;
    if (!me?.unreadMessages || !court.isFree || this.isOpen) return;
    const shownFor = `${me.id}:${me.unreadMessages}`;
    if (shownFor === this.shownFor) return;
    this.isOpen = true;
    let isDone = false; // otherwise the next visit to the menu tries again
    let unread: readonly InboxMessage[] = [];
    await showInbox(ui, {
      load: async () => {
        unread = unseen(await account.messages());
        isDone = unread.every(({ id }) => this.offered.has(id));
        if (isDone) return [];
        await this.knowLooks(unread);
        return unread;
      },
      still: () => {
        isDone = account.me?.id === me.id && court.isFree;
        return isDone;
      },
      seen: (id) => account.markMessageSeen(id),
      lookName: (id) => lookById(id)?.name ?? null,
      opened: ({ kind, bolts, looks: gifts }) => {
        for (const { id } of unread) this.offered.add(id);
        track('message_opened', { kind, hasBolts: bolts > 0, hasLooks: gifts.length > 0 });
      },
      closed: (hadGift) => {
        if (!hadGift) return;
        looks.applyMenu();
        void visitor.loadStore();
      },
    });
    this.isOpen = false;
    if (isDone) this.shownFor = shownFor;
  }

  /** A look may be newer than the catalogue that this browser has stored. */
  private async knowLooks(messages: readonly InboxMessage[]): Promise<void> {
    if (messages.every(({ looks }) => looks.every(lookById))) return;
    const enough = new Promise((resolve) => setTimeout(resolve, catalogueWaitMs));
    await Promise.race([this.parts.catalog.refresh(), enough]);
  }
}
