/** Work that goes on after the answer: the player needn't wait for it, and can't tell from the time whether there was any. */
export class Errands {
  private readonly running = new Set<Promise<void>>();

  constructor(private readonly report: (error: unknown) => void) {}

  begin(work: () => Promise<void>): void {
    const errand = work()
      .catch(this.report)
      .finally(() => this.running.delete(errand));
    this.running.add(errand);
  }

  /** When all that was begun is done. */
  async settle(): Promise<void> {
    while (this.running.size > 0) await Promise.all(this.running);
  }
}
