import type { Database, Queries } from '../database/openDatabase';

const gatherMs = 500;
const mostWaiting = 20_000; // more would come only from someone who floods the server
const mostFromPages = 2000; // different errors that are open: anybody can make some up
const others = 'Other errors';

export interface UsageEvent {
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
      const grouped = await groupErrors(tx, errors);
      for (const { source, message, detail, release, at } of grouped.toSorted(byMessage)) {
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

/** Past a limit, pages' errors that are new share one row. */
async function groupErrors(tx: Queries, errors: readonly ErrorReport[]): Promise<ErrorReport[]> {
  if (errors.every(({ source }) => source === 'server')) return [...errors];
  const open = await tx
    .selectFrom('errors')
    .where('source', '=', 'client')
    .where('resolvedAt', 'is', null)
    .select('message')
    .execute();
  const known = new Set(open.map(({ message }) => message));
  return errors.map((error) => {
    if (error.source === 'server' || known.has(error.message)) return error;
    if (known.size >= mostFromPages) return { ...error, message: others };
    known.add(error.message);
    return error;
  });
}

function byMessage(a: ErrorReport, b: ErrorReport): number {
  if (a.message === b.message) return a.at - b.at;
  return a.message < b.message ? -1 : 1;
}
