/** Offers the operators' messages when the player comes to the main menu: once for every count of unread ones. */

import { lookById } from '#core/catalogue/currentCatalogue';
import type { ApiClient } from '#net/ApiClient';
import { track } from '#net/usageEvents';
import { showInbox } from '#ui/inbox';
import type { Court } from './Court';
import type { PlayerLooks } from './PlayerLooks';
import type { Visitor } from './Visitor';

interface Parts {
  readonly ui: HTMLElement;
  readonly account: ApiClient;
  readonly court: Court;
  readonly looks: PlayerLooks;
  readonly visitor: Visitor;
}

export class InboxWatch {
  private isOpen = false;
  private shownFor = '';

  constructor(private readonly parts: Parts) {}

  async check(): Promise<void> {
    const { account, court, looks, ui, visitor } = this.parts;
    const { me } = account;
    if (!me?.unreadMessages || !court.isFree || this.isOpen) return;
    const shownFor = `${me.id}:${me.unreadMessages}`;
    if (shownFor === this.shownFor) return;
    this.shownFor = shownFor;
    this.isOpen = true;
    let isStale = false;
    await showInbox(ui, {
      load: () => account.messages(),
      still: () => {
        isStale = account.me?.id !== me.id || !court.isFree;
        return !isStale;
      },
      seen: (id) => account.markMessageSeen(id),
      lookName: (id) => lookById(id)?.name ?? null,
      opened: ({ kind, bolts, looks: gifts }) =>
        track('message_opened', { kind, hasBolts: bolts > 0, hasLooks: gifts.length > 0 }),
      closed: (hadGift) => {
        if (!hadGift) return;
        looks.applyMenu();
        void visitor.loadStore();
      },
    });
    this.isOpen = false;
    if (isStale) this.shownFor = '';
  }
}
