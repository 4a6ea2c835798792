/**
 * Small events on their way to the game's own server, a handful a request.
 *
 * Losing some is fine, disturbing the game is not: nothing waits for an answer, nothing is sent twice, and a server
 * that has no place for events is not asked again.
 */

import { reportLimits } from '#wire/reportLimits';

type EventValue = string | number | boolean | null | undefined;
export type EventProps = Readonly<Record<string, EventValue>>;

interface GameEvent {
  name: string;
  props?: EventProps;
}

interface EventBatcherOptions {
  endpoint: string;
  sid: string;
  base: EventProps; // on every event
  consent: () => string; // the label that every event carries
  token: () => string | null;
  post?: typeof fetch;
}

const longestWaitMs = 5000;

export class EventBatcher {
  private readonly options: EventBatcherOptions;
  private readonly post: typeof fetch;
  private queue: GameEvent[] = [];
  private timer: ReturnType<typeof setTimeout> | null = null;
  private off = false;

  constructor(options: EventBatcherOptions) {
    this.options = options;
    this.post = options.post ?? ((...request) => fetch(...request));
  }

  track(name: string, props: EventProps = {}): void {
    if (this.off) return;
    const all = { ...props, ...this.options.base, consent: this.options.consent() };
    this.queue.push({ name, props: all });
    if (this.queue.length >= reportLimits.events) this.flush();
    else this.timer ??= setTimeout(() => this.flush(), longestWaitMs);
  }

  flush(): void {
    if (this.timer !== null) clearTimeout(this.timer);
    this.timer = null;
    while (this.queue.length > 0 && !this.off) void this.send(this.queue.splice(0, reportLimits.events));
    this.queue = [];
  }

  private async send(events: GameEvent[]): Promise<void> {
    const { endpoint, sid, token } = this.options;
    const headers: Record<string, string> = { 'content-type': 'application/json' };
    const bearer = token();
    if (bearer) headers.authorization = `Bearer ${bearer}`;
    try {
      const body = JSON.stringify({ sid, events });
      const answer = await this.post(endpoint, { method: 'POST', headers, body, keepalive: true });
      if (answer.status === 404) this.off = true;
    } catch {
      // These are lost; the next ones are tried.
    }
  }
}
