/**
 * Stands between the game and the product-analytics client, which loads late and may fail: keeps what is said until
 * the client is there, turns screens into page views, and sends a page's first sixty records at most.
 */

import { filterProps, type Props } from './analyticsPrivacy';

/** What the game needs of an analytics client. */
export interface AnalyticsClient {
  capture(event: string, props: Props): void;
  register(props: Props): void; // for every later record
  identify(id: string): void;
  reset(): void; // forgets the player and what was registered
}

interface FacadeOptions {
  origin: string;
  title?: string;
  max?: number;
}

const mostClientErrors = 2;

export class AnalyticsFacade {
  private readonly origin: string;
  private readonly title: string;
  private readonly max: number;
  private client: AnalyticsClient | null = null;
  private pending: ((client: AnalyticsClient) => void)[] | null = []; // null once stopped
  private registered: Props = {};
  private sent = 0;
  private errors = 0;
  private lastScreen = '';
  private accountId: string | null = null;

  constructor({ origin, title = 'Kestrova', max = 60 }: FacadeOptions) {
    this.origin = origin;
    this.title = title;
    this.max = max;
  }

  get stopped(): boolean {
    return this.pending === null;
  }

  attach(client: AnalyticsClient): void {
    if (!this.pending) return;
    this.client = client;
    for (const call of this.pending.splice(0)) this.run(call);
  }

  /** For good. The client forgets the player, too. */
  stop(): void {
    this.run((client) => client.reset());
    this.client = null;
    this.pending = null;
  }

  landing(query = ''): void {
    this.lastScreen = 'landing';
    this.pageView('/', query, this.title);
  }

  screen(name: string): void {
    if (!name || name === this.lastScreen) return;
    this.lastScreen = name;
    this.pageView(`/screen/${name}`, '', `${this.title} · ${name}`);
  }

  event(name: string, props: Props = {}): void {
    if (name === 'client_error') {
      this.errors += 1;
      if (this.errors > mostClientErrors) return;
    }
    const kept = filterProps(props);
    this.runCounted((client) => client.capture(name, kept));
  }

  session(props: Props): void {
    const { id: _, ...kept } = filterProps(props);
    this.registered = { ...this.registered, ...kept };
    this.run((client) => client.register(kept));
  }

  account(id: string | null): void {
    if (id === this.accountId) return;
    if (this.accountId !== null) {
      const { registered } = this;
      this.run((client) => {
        client.reset();
        client.register(registered);
      });
    }
    this.accountId = id;
    if (id !== null) this.runCounted((client) => client.identify(id));
  }

  private pageView(path: string, query: string, title: string): void {
    const view = { $current_url: this.origin + path + query, $pathname: path, title };
    this.runCounted((client) => client.capture('$pageview', view));
  }

  private runCounted(call: (client: AnalyticsClient) => void): void {
    if (this.stopped || this.sent >= this.max) return;
    this.sent += 1;
    this.run(call);
  }

  private run(call: (client: AnalyticsClient) => void): void {
    if (!this.client) {
      this.pending?.push(call);
      return;
    }
    try {
      call(this.client);
    } catch {
      // The client's troubles are not the game's.
    }
  }
}
