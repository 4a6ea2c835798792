/** Keeps the menus in step with what the operators set on the server. */

import { buildSettings } from '#buildSettings';
import type { ApiClient } from '#net/ApiClient';
import { statsPanelAllowed } from '#net/accountFacts';
import type { FlagsClient } from '#net/FlagsClient';
import type { StatsPanel } from '#ui/StatsPanel';
import { serviceConfigSignature } from '#ui/serviceStatus';
import type { PublicConfig } from '#wire/publicConfig';
import type { Visitor } from './Visitor';

const pollMs = 30_000;

interface Parts {
  readonly account: ApiClient;
  readonly flags: FlagsClient;
  readonly stats: StatsPanel;
  readonly visitor: Visitor;
}

export class ServiceWatch {
  config: PublicConfig | null = null;
  serverVersion = '…';
  private shown = serviceConfigSignature(null, Date.now()); // what the menus last had to tell

  constructor(private readonly parts: Parts) {}

  start(): void {
    void this.refresh();
    setInterval(() => void this.refresh(), pollMs);
  }

  /** What is known stays in force while the server can't be reached. */
  private async refresh(): Promise<void> {
    const config = await this.parts.account.config().catch(() => null);
    this.serverVersion = config ? config.serverVersion || '–' : 'unreachable';
    if (config) {
      this.apply(config);
      this.parts.flags.check(config.flagsRevision);
    }
    this.allowStats();
    this.parts.stats.setVersions(buildSettings.appVersion, this.serverVersion);
  }

  private apply(config: PublicConfig): void {
    const signature = serviceConfigSignature(config, Date.now());
    const isNews = signature !== this.shown;
    this.config = config;
    this.shown = signature;
    if (isNews) this.parts.visitor.redrawMainMenu();
  }

  allowStats(): void {
    const { stats, account } = this.parts;
    stats.setAllowed(statsPanelAllowed(account.me, this.config?.debugPanel === true));
  }
}
