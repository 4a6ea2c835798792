/** So many at once, and so many a second after that. */
export class Allowance {
  private left: number;
  private at = performance.now();

  constructor(
    private readonly atOnce: number,
    private readonly aSecond: number,
  ) {
    this.left = atOnce;
  }

  /** False for one too many. */
  take(): boolean {
    const now = performance.now();
    this.left = Math.min(this.atOnce, this.left + ((now - this.at) / 1000) * this.aSecond);
    this.at = now;
    if (this.left < 1) return false;
    this.left--;
    return true;
  }
}
