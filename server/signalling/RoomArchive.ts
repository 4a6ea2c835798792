/**
 * Writes changed rooms, all at once and one batch after the other.
 *
 * Play doesn't wait for it: what changes meanwhile goes with the next batch.
 */

import { setTimeout } from 'node:timers/promises';
import type { RoomStore } from './onlineServices';

const writeAgainMs = 1000;

export class RoomArchive {
  private changes = new Map<string, string | null>();
  private writing: Promise<void> | null = null;
  private finishing = false;

  constructor(
    private readonly store: RoomStore,
    private readonly report: (error: unknown) => void,
  ) {}

  /** Null for a room that has closed. */
  keep(code: string, room: string | null): void {
    this.changes.set(code, room);
    this.writing ??= this.write();
  }

  /** Writes what is left, once more at most if the store fails. */
  async finish(): Promise<void> {
    this.finishing = true;
    await this.writing;
  }

  private async write(): Promise<void> {
    while (this.changes.size > 0) {
      const batch = this.changes;
      this.changes = new Map();
      try {
        await this.store.write(batch);
      } catch (error) {
        this.report(error);
        if (this.finishing) break;
        this.changes = new Map([...batch, ...this.changes]);
        await setTimeout(writeAgainMs);
      }
    }
    this.writing = null;
  }
}
