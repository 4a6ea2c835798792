/** Timers by name. Starting one again moves it. */
export class Timers<Name extends string> {
  private readonly running = new Map<Name, NodeJS.Timeout>();
  private disposed = false;

  start(name: Name, ms: number, act: () => void): void {
    this.stop(name);
    if (this.disposed) return;
    const timer = setTimeout(() => {
      this.running.delete(name);
      act();
    }, ms);
    this.running.set(name, timer);
  }

  isRunning(name: Name): boolean {
    return this.running.has(name);
  }

  stop(name: Name): void {
    clearTimeout(this.running.get(name));
    this.running.delete(name);
  }

  stopAll(): void {
    for (const name of [...this.running.keys()]) this.stop(name);
  }

  dispose(): void {
    this.disposed = true;
    this.stopAll();
  }
}
