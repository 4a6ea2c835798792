/**
 * Tells the server that somebody is here: every half minute in the menus, once at the start of a match, and goodbye
 * when the page is hidden. Hidden pages say nothing.
 */

interface PresenceOptions {
  endpoint: string;
  sid: string;
  signedIn: () => boolean;
  post?: typeof fetch;
  beacon?: (url: string, body: string) => boolean;
}

const pingGapMs = 30_000;
const longestIdleWaitMs = 2000;

export class PresencePinger {
  private readonly options: PresenceOptions;
  private readonly post: typeof fetch;
  private readonly beacon: (url: string, body: string) => boolean;
  private inMatch = false;
  private started = false;
  private live = false; // the page has settled after its start
  private gone = false; // goodbye was said
  private off = false; // the server keeps no presence
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: PresenceOptions) {
    this.options = options;
    this.post = options.post ?? ((...request) => fetch(...request));
    this.beacon = options.beacon ?? ((url, body) => navigator.sendBeacon(url, body));
  }

  start(): void {
    if (this.started || location.pathname.replace(/\/+$/, '') === '/admin') return;
    this.started = true;
    document.addEventListener('visibilitychange', () => (isVisible() ? this.wake() : this.leave()));
    addEventListener('pagehide', () => this.leave());
    requestAnimationFrame(() => whenIdle(() => this.settle()));
  }

  setInMatch(inMatch: boolean): void {
    if (inMatch === this.inMatch) return;
    this.inMatch = inMatch;
    if (this.live && isVisible()) this.ping();
  }

  wake(): void {
    if (this.live) this.ping();
  }

  private settle(): void {
    this.live = true;
    if (isVisible()) this.ping();
  }

  private ping(): void {
    clearTimeout(this.timer);
    if (this.off) return;
    this.gone = false;
    void this.send();
    if (!this.inMatch) this.timer = setTimeout(() => this.ping(), pingGapMs);
  }

  private async send(): Promise<void> {
    const { endpoint, sid, signedIn } = this.options;
    try {
      const answer = await this.post(endpoint, {
        method: 'POST',
        headers: { 'content-type': 'text/plain' },
        body: JSON.stringify({ sid, state: this.inMatch ? 'match' : 'menu', signedIn: signedIn() }),
        keepalive: true,
        credentials: 'omit',
      });
      if (answer.status !== 404) return;
      this.off = true;
      clearTimeout(this.timer);
    } catch {
      // The next ping may get through.
    }
  }

  private leave(): void {
    clearTimeout(this.timer);
    if (!this.live || this.gone || this.off) return;
    this.gone = true;
    const { endpoint, sid } = this.options;
    try {
      this.beacon(endpoint, JSON.stringify({ sid, gone: true }));
    } catch {
      // The server notices the silence.
    }
  }
}

const isVisible = (): boolean => document.visibilityState === 'visible';

function whenIdle(act: () => void): void {
  if ('requestIdleCallback' in window) requestIdleCallback(act, { timeout: longestIdleWaitMs });
  else setTimeout(act);
}
