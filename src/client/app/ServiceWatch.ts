/** Keeps the menus in step with what the operators set on the server. */

import type { ApiClient } from '#net/ApiClient';
import { statsPanelAllowed } from '#net/accountFacts';
import type { FlagsClient } from '#net/FlagsClient';
import { hearServerTime, serverNow } from '#net/serverClock';
import type { Menus } from '#ui/menus/Menus';
import type { PublicConfig } from '#wire/publicConfig';
import { serviceConfigSignature } from '#wire/serviceNotices';
import type { Court } from './Court';
import type { StatsFeed } from './StatsFeed';

const pollMs = 30_000;

interface Parts {
  readonly account: ApiClient;
  readonly court: Court;
  readonly flags: FlagsClient;
  readonly menus: Menus;
  readonly statsFeed: StatsFeed;
}

export class ServiceWatch {
  config: PublicConfig | null = null;
  serverVersion = '…';
  isUnreachable = false; // the server didn't answer when it was last asked
  onAnswer: (() => void) | null = null;
  private shown = serviceConfigSignature(null, serverNow()); // what the menus last had to tell

  constructor(private readonly parts: Parts) {}

  start(): void {
    void this.refresh();
    setInterval(() => void this.refresh(), pollMs);
  }

  /** What is known stays in force while the server can't be reached. */
  async refresh(): Promise<void> {
    const askedAt = Date.now();
    const config = await this.parts.account.config().catch(() => null);
    this.isUnreachable = config === null;
    this.serverVersion = config ? config.serverVersion || '–' : 'unreachable';
    if (config) {
      if (config.now !== null) hearServerTime(config.now, askedAt);
      this.apply(config);
      this.parts.flags.check(config.flagsRevision);
      this.onAnswer?.();
    }
    this.allowStats();
    this.parts.statsFeed.setServerVersion(this.serverVersion);
  }

  private apply(config: PublicConfig): void {
    const before = this.config;
    const signature = serviceConfigSignature(config, serverNow());
    const isNews = signature !== this.shown;
    const hasNewSignIn =
      config.googleClientId !== (before?.googleClientId ?? null) ||
      config.emailAuth !== (before?.emailAuth ?? false);
    this.config = config;
    this.shown = signature;
    if (this.parts.court.isFree && (isNews || hasNewSignIn)) this.parts.menus.tell('service');
  }

  allowStats(): void {
    const { account, statsFeed } = this.parts;
    void statsFeed.allow(statsPanelAllowed(account.me, this.config?.debugPanel === true));
  }
}
