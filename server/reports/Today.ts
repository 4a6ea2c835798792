import type { Queries } from '../database/openDatabase';
import { dayMs, utcDay } from '../utcDay';
import { DayTally } from './DayTally';
import { type DayFigures, tallyEvents } from './dayFigures';
import { countRecords } from './dayRecords';

/** The figures of the day that isn't over. Each time only the events that are new are read. */
export class Today {
  private day = 0;
  private tally = new DayTally();
  private place = { createdAt: 0, id: 0 };
  private counting: Promise<unknown> = Promise.resolve();

  /** One after the other, or two operators would count the same events twice. */
  count(db: Queries, until: number): Promise<DayFigures> {
    const counted = this.counting.then(() => this.countNew(db, until));
    this.counting = counted.catch(() => {
      this.day = 0; // some events may be counted already, so it begins anew. Whoever asked is told.
    });
    return counted;
  }

  private async countNew(db: Queries, until: number): Promise<DayFigures> {
    const day = utcDay(until);
    if (day !== this.day) {
      this.day = day;
      this.tally = new DayTally();
      this.place = { createdAt: day * dayMs, id: 0 };
    }
    this.place = await tallyEvents(db, this.tally, this.place, until);
    const counted = await countRecords(db, day, this.tally.accounts);
    return { ...this.tally.figures(), ...counted, matchesSoFar: counted.matches };
  }
}
