/**
 * Keeps each account's progress on the device, and brings finished matches to the server.
 *
 * A match is on the device before anything is sent, and waits there until the server has answered or refused it. The
 * account may change at every await: an answer goes to the account that its match belongs to.
 */

import type { TourRegionId } from '#core/tour/tourProgression';
import { serialQueue } from '#device/serialQueue';
import type { ResultReply, ResultReport } from '#net/ApiClient';
import { sendResults } from '#net/sendResults';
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
  save(userId: string, progress: TourProgress): boolean; // whether the device has it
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
  private refreshing = false;
  private isSaved = true; // the last change is on the device

  constructor(private readonly parts: Parts) {}

  /** With the matches that wait. */
  view(userId = this.parts.userId()): TourProgress {
    const progress = userId === null ? emptyTourProgress() : this.parts.load(userId);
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
    if (!this.parts.load(userId).pending?.some(({ id }) => id === entryId)) return null;
    return this.isSaved ? 'queued' : 'unsaved';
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

  /** From loading to saving nothing waits, so no other tab comes between. */
  private change(userId: string, change: ProgressChange): void {
    const { parts } = this;
    const before = parts.load(userId);
    const after = change(before);
    if (after === before) return;
    const isSaved = parts.save(userId, after);
    if (this.isSaved && !isSaved) parts.trouble(new Error('World Tour progress is not kept on this device'));
    this.isSaved = isSaved;
  }

  /** What fails here is a fault of ours: the network's failures are dealt with below. */
  private inTurn(task: () => Promise<void>): Promise<void> {
    return this.queue(() => task().catch((error) => this.parts.trouble(error)));
  }

  /** Oldest first: its stars may open the stage of the next. */
  private drain(): Promise<void> {
    const { parts } = this;
    return sendResults<TourResultEntry>({
      userId: () => parts.userId(),
      first: (userId) => parts.load(userId).pending?.[0],
      send: (entry) => parts.send(reportOf(entry)),
      answered: (...answer) => this.take(...answer),
      refused: (userId, { id }) => {
        this.change(userId, (progress) => removePendingResult(progress, id));
        parts.refused(id);
        parts.changed();
      },
      failing: ({ opponent }) => parts.trouble(new Error(`The server fails at a result of ${opponent}`)),
    });
  }

  private async take(userId: string, entry: TourResultEntry, reply: ResultReply): Promise<void> {
    const tour = reply.tour?.opponent === entry.opponent ? reply.tour : null;
    const counted = tour?.note ? null : tour;
    const { best } = this.parts.load(userId);
    this.change(userId, (progress) =>
      counted ? applyTourAnswer(progress, entry.id, counted) : removePendingResult(progress, entry.id),
    );
    const opened = counted ? regionsOpened(best, this.parts.load(userId).best) : [];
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
}

/** The server works out the stars by itself. */
function reportOf(entry: TourResultEntry): ResultReport {
  const { id, opponent, difficulty, won, scoreFor, scoreAgainst, durationS, challenge } = entry;
  return {
    id,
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
