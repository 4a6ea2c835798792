type Change<T> = (record: T) => T; // the very same when nothing changes

interface Storage<T> {
  load(userId: string): T;
  save(userId: string, record: T): boolean; // whether it can be read back
}

/**
 * A record for each account, on the device. While that stores nothing, being full say, the page itself keeps them.
 *
 * Other tabs write to the same storage, so a change is always made to the record as it is stored at that moment.
 */
export class AccountRecords<T> {
  private readonly unsaved = new Map<string, T>();

  constructor(
    private readonly storage: Storage<T>,
    private readonly trouble: () => void = () => {}, // the device has begun to store nothing
  ) {}

  isSaved(userId: string): boolean {
    return !this.unsaved.has(userId);
  }

  read(userId: string): T {
    return this.unsaved.get(userId) ?? this.storage.load(userId);
  }

  /** From reading to writing nothing waits, so no other tab comes between. */
  change(userId: string, change: Change<T>): void {
    const before = this.read(userId);
    const after = change(before);
    if (after === before) return;
    if (this.storage.save(userId, after)) {
      this.unsaved.delete(userId);
      return;
    }
    if (this.unsaved.size === 0) this.trouble();
    this.unsaved.set(userId, after);
  }
}
