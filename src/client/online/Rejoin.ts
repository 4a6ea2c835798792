import { forgetGuestSeat, saveGuestSeat } from '#device/guestSeat';
import { isNative } from '#device/platform';
import { type RejoinRecord, saveRejoin } from '#device/rejoinStore';
import type { PlayedSoFar } from '#wire/signalling';

/** Keeps what it takes to come back to the match after a reload, for as long as there is one. */
export class Rejoin {
  constructor(public record: Readonly<RejoinRecord> | null) {}

  /** A match taken up again goes on with what is known of it: to this page, else to the server. */
  begin(match: Readonly<Omit<RejoinRecord, 'hits' | 'points'>>, soFar?: Readonly<PlayedSoFar>): void {
    const { hits, points } = this.record ?? soFar ?? { hits: 0, points: [0, 0] };
    this.keep({ ...match, hits, points: [...points] });
    if (match.me.guest && match.kind === 'casual') saveGuestSeat(match);
  }

  private keep(record: Readonly<RejoinRecord> | null): void {
    this.record = record;
    saveRejoin(record);
  }

  forget(): void {
    if (this.record) forgetGuestSeat(this.record);
    this.keep(null);
  }

  keepPoints(points: readonly [number, number]): void {
    const { record } = this;
    if (!record || (record.points[0] === points[0] && record.points[1] === points[1])) return;
    this.keep({ ...record, points: [...points] });
  }

  /** In the phone app the record has an end, which every report puts off. */
  keepHits(hits: number): void {
    if (this.record && (isNative || this.record.hits !== hits)) this.keep({ ...this.record, hits });
  }
}
