import type { Database } from '../database/openDatabase';
import { Limiter } from '../Limiter';
import { dayMs } from '../utcDay';
import type { World } from '../World';
import { type ErrorReport, ErrorRows, writeErrors } from './ErrorRows';

const gatherMs = 500;
const mostWaiting = 20_000; // more would come only from someone who floods the server
const eventsADay = 1_000_000; // of all together: they are kept for months
const fullLine = `Pages told of ${eventsADay} events in a day. Not all that follow are kept, and the figures miss them.`;

export interface UsageEvent {
  sid: string;
  accountId: string | null;
  name: string;
  props: string; // JSON
  createdAt: number;
}

/**
 * Usage events and error reports: taken at once, written together a moment later. They are the only thing that a
 * crash may lose.
 */
export class Reports {
  private readonly errorRows: ErrorRows;
  private readonly allowed: Limiter;
  private readonly mayTell: Limiter;
  private events: UsageEvent[] = [];
  private errors: ErrorReport[] = [];
  private timer: NodeJS.Timeout | null = null;
  private writing: Promise<void> = Promise.resolve();

  constructor(
    private readonly database: Database,
    world: World,
    private readonly log: (line: string) => void,
    private readonly report: (error: unknown) => void,
  ) {
    this.errorRows = new ErrorRows(database, world);
    this.allowed = new Limiter(eventsADay, dayMs, world);
    this.mayTell = new Limiter(1, dayMs, world);
  }

  addEvents(events: readonly UsageEvent[]): void {
    if (!this.allowed.take('', events.length)) {
      if (this.mayTell.take('')) this.log(fullLine);
      return;
    }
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
    const placed = await this.errorRows.place(errors); // once, however often the transaction runs
    await this.database.transaction(async (tx) => {
      const rowsAtOnce = 500; // the databases take so many values in one statement
      for (let from = 0; from < events.length; from += rowsAtOnce) {
        await tx
          .insertInto('events')
          .values(events.slice(from, from + rowsAtOnce))
          .execute();
      }
      await writeErrors(tx, placed);
    });
  }
}
