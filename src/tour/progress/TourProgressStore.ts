/**
 * Keeps each account's progress on the device, and brings finished matches to the server.
 *
 * A match is on the device before anything is sent, and waits there until the server has answered or refused it.
 * Other tabs write to the same storage, so a change is always made to the record as it is stored at that moment. The
 * account may change at every await: an answer goes to the account that its match belongs to.
 */

import type { TourRegionId } from '#core/tour/tourProgression';
import { serialQueue } from '#device/serialQueue';
import type { ResultReply, ResultReport } from '#net/ApiClient';
import { ApiError } from '#net/ApiError';
import type { TourResults } from '#wire/tourResults';
import {
  addPendingResult,
  applyTourAnswer,
  emptyTourProgress,
  mergedBest,
  mergedMet,
  type ProgressChange,
  removePendingResult,
  replaceBestFromServer,
  type TourProgress,
  type TourResultEntry,
} from './tourProgress';
import { regionsOpened } from './tourStates';

interface Parts {
  userId(): string | null;
  load(userId: string): TourProgress;
  save(userId: string, progress: TourProgress): boolean; // whether it can be read back
  send(result: ResultReport): Promise<ResultReply>; // raises unless the game's own server answered
  fetch(): Promise<TourResults>; // the same
  answered(entry: TourResultEntry, reply: ResultReply, opened: readonly TourRegionId[], userId: string): void;
  refused(entryId: string): void; // for good
  changed(): void; // by the server
  trouble(error: Error): void; // for the operators
  readonly pendingMax: number;
}

export type Waiting = 'queued' | 'unsaved'; // on the device, or only in this page, since the device is full

export class TourProgressStore {
  private readonly queue = serialQueue();
  private readonly unsaved = new Map<string, TourProgress>(); // by account, while the device stores nothing
  private refreshing = false;

  constructor(private readonly parts: Parts) {}

  /** With the matches that wait. */
  view(userId = this.parts.userId()): TourProgress {
    const progress = userId === null ? emptyTourProgress() : this.read(userId);
    return { ...progress, best: mergedBest(progress), met: mergedMet(progress) };
  }

  update(change: ProgressChange): void {
    const userId = this.parts.userId();
    if (userId !== null) this.change(userId, change);
  }

  /** A match has ended: it is safe on this device from here on. */
  add(userId: string, entry: TourResultEntry): void {
    this.change(userId, (progress) => addPendingResult(progress, entry, this.parts.pendingMax));
  }

  /** Sends what waits, and tells whether that match still does. */
  async deliver(userId: string, entryId: string): Promise<Waiting | null> {
    await this.flush();
    if (!this.read(userId).pending?.some(({ id }) => id === entryId)) return null;
    return this.unsaved.has(userId) ? 'unsaved' : 'queued';
  }

  flush(): Promise<void> {
    return this.inTurn(() => this.drain());
  }

  /** Takes over the stars as the server has them, which may come from other devices. */
  async refresh(): Promise<void> {
    if (this.refreshing || this.parts.userId() === null) return;
    this.refreshing = true;
    await this.inTurn(async () => {
      await this.resync();
      await this.drain();
    });
    this.refreshing = false;
  }

  /** What fails here is a fault of ours: the network's failures are dealt with below. */
  private inTurn(task: () => Promise<void>): Promise<void> {
    return this.queue(() => task().catch((error) => this.parts.trouble(error)));
  }

  /** Oldest first: its stars may open the stage of the next. */
  private async drain(): Promise<void> {
    const { parts } = this;
    const userId = parts.userId();
    while (userId !== null && parts.userId() === userId) {
      const entry = this.read(userId).pending?.[0];
      if (!entry) return;
      let reply: ResultReply;
      try {
        reply = await parts.send(reportOf(entry));
      } catch (error) {
        if (!isRefused(error)) {
          if (isFault(error)) parts.trouble(new Error(`The server fails at a result of ${entry.opponent}`));
          return;
        }
        this.change(userId, (progress) => removePendingResult(progress, entry.id));
        parts.refused(entry.id);
        parts.changed();
        continue;
      }
      await this.take(userId, entry, reply);
    }
  }

  private async take(userId: string, entry: TourResultEntry, reply: ResultReply): Promise<void> {
    const tour = reply.tour?.opponent === entry.opponent ? reply.tour : null;
    const counted = tour?.note ? null : tour;
    const { best } = this.read(userId);
    this.change(userId, (progress) =>
      counted ? applyTourAnswer(progress, entry.id, counted) : removePendingResult(progress, entry.id),
    );
    const opened = counted ? regionsOpened(best, this.read(userId).best) : [];
    if (tour?.note === 'locked') await this.resync(); // this device was wrong about what is open
    this.parts.answered(entry, reply, opened, userId);
    this.parts.changed();
  }

  private async resync(): Promise<void> {
    const userId = this.parts.userId();
    if (userId === null) return;
    const results = await this.parts.fetch().catch(() => null);
    if (!results) return; // the stars that are known stay
    this.change(userId, (progress) => replaceBestFromServer(progress, results));
    this.parts.changed();
  }

  private read(userId: string): TourProgress {
    return this.unsaved.get(userId) ?? this.parts.load(userId);
  }

  /** From reading to writing nothing waits, so no other tab comes between. */
  private change(userId: string, change: ProgressChange): void {
    const before = this.read(userId);
    const after = change(before);
    if (after === before) return;
    if (this.parts.save(userId, after)) {
      this.unsaved.delete(userId);
      return;
    }
    if (this.unsaved.size === 0)
      this.parts.trouble(new Error('World Tour progress is not kept on this device'));
    this.unsaved.set(userId, after);
  }
}

/** The server works out the stars by itself. */
function reportOf(entry: TourResultEntry): ResultReport {
  const { opponent, difficulty, won, scoreFor, scoreAgainst, durationS, challenge } = entry;
  return {
    mode: 'tour',
    difficulty,
    detail: `tour:${opponent}`.slice(0, 32),
    won,
    scoreFor,
    scoreAgainst,
    durationS,
    tour: { opponent, challenge },
  };
}

/**
 * The server won't ever take this result, and says so in a word of its own, such as `bad-request`. What a proxy answers
 * in its place passes, and so do a sign-in that has ended and a server that is slow or busy.
 */
function isRefused(error: unknown): boolean {
  if (!(error instanceof ApiError)) return false;
  const { code, status } = error;
  const isLasting = status >= 400 && status < 500 && ![401, 408, 429].includes(status);
  return isLasting && code !== 'error' && /^[a-z-]+$/.test(code);
}

/** It may come again each time, and hold up all results behind this one. */
const isFault = (error: unknown): boolean => error instanceof ApiError && error.status === 500;
