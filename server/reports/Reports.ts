import type { Database } from '../database/openDatabase';

const gatherMs = 500;
const mostWaiting = 20_000; // more would come only from someone who floods the server

interface UsageEvent {
  sid: string;
  accountId: string | null;
  name: string;
  props: string; // JSON
  createdAt: number;
}

interface ErrorReport {
  source: 'client' | 'server';
  message: string;
  detail: string; // JSON
  release: string;
  at: number;
}

/**
 * Usage events and error reports: taken at once, written together a moment later. They are the only thing that a
 * crash may lose.
 */
export class Reports {
  private events: UsageEvent[] = [];
  private errors: ErrorReport[] = [];
  private timer: NodeJS.Timeout | null = null;
  private writing: Promise<void> = Promise.resolve();

  constructor(
    private readonly database: Database,
    private readonly report: (error: unknown) => void,
  ) {}

  addEvents(events: readonly UsageEvent[]): void {
    if (this.events.length + events.length <= mostWaiting) this.events.push(...events);
    this.writeSoon();
  }

  addError(error: ErrorReport): void {
    if (this.errors.length < mostWaiting) this.errors.push(error);
    this.writeSoon();
  }

  private writeSoon(): void {
    this.timer ??= setTimeout(() => this.write(), gatherMs);
  }

  /** When all that was taken is written. */
  write(): Promise<void> {
    if (this.timer) clearTimeout(this.timer);
    this.timer = null;
    const { events, errors } = this;
    this.events = [];
    this.errors = [];
    this.writing = this.writing.then(() => this.store(events, errors)).catch(this.report);
    return this.writing;
  }

  private async store(events: UsageEvent[], errors: ErrorReport[]): Promise<void> {
    await this.database.transaction(async (tx) => {
      const rowsAtOnce = 500; // the databases take so many values in one statement
      for (let from = 0; from < events.length; from += rowsAtOnce) {
        await tx
          .insertInto('events')
          .values(events.slice(from, from + rowsAtOnce))
          .execute();
      }
      // In one order everywhere, so that two processes never wait for each other.
      for (const { source, message, detail, release, at } of errors.toSorted(byMessage)) {
        await tx
          .insertInto('errors')
          .values({
            source,
            message,
            count: 1,
            firstSeen: at,
            lastSeen: at,
            lastDetail: detail,
            lastRelease: release,
          })
          .onConflict((conflict) =>
            conflict.columns(['source', 'message']).doUpdateSet((row) => ({
              count: row('errors.count', '+', 1),
              lastSeen: at,
              lastDetail: detail,
              lastRelease: release,
              resolvedAt: null, // it is back
            })),
          )
          .execute();
      }
    });
  }
}

function byMessage(a: ErrorReport, b: ErrorReport): number {
  if (a.message === b.message) return a.at - b.at;
  return a.message < b.message ? -1 : 1;
}
