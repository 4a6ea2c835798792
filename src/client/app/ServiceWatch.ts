/** Keeps the menus in step with what the operators set on the server. */

import { buildSettings } from '#buildSettings';
import type { App } from '#client/App';
import { statsPanelAllowed } from '#net/accountFacts';
import { serviceConfigSignature } from '#ui/serviceStatus';
import type { PublicConfig } from '#wire/publicConfig';

const pollMs = 30_000;

export class ServiceWatch {
  config: PublicConfig | null = null;
  serverVersion = '…';
  private shown = serviceConfigSignature(null, Date.now()); // what the menus last had to tell

  constructor(private readonly app: App) {}

  start(): void {
    void this.refresh();
    setInterval(() => void this.refresh(), pollMs);
  }

  /** What is known stays in force while the server can't be reached. */
  private async refresh(): Promise<void> {
    const config = await this.app.account.config().catch(() => null);
    this.serverVersion = config ? config.serverVersion || '–' : 'unreachable';
    if (config) {
      this.apply(config);
      this.app.flags.check(config.flagsRevision);
    }
    this.allowStats();
    this.app.stats.setVersions(buildSettings.appVersion, this.serverVersion);
  }

  private apply(config: PublicConfig): void {
    const signature = serviceConfigSignature(config, Date.now());
    const isNews = signature !== this.shown;
    this.config = config;
    this.shown = signature;
    if (isNews) this.app.redrawMainMenu();
  }

  allowStats(): void {
    const { stats, account } = this.app;
    stats.setAllowed(statsPanelAllowed(account.me, this.config?.debugPanel === true));
  }
}
