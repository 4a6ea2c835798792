/** The band-pass of the audio EQ cookbook, whose peak stays at 1 whatever its width. */
export class BandpassFilter {
  private b0 = 0;
  private b2 = 0;
  private a1 = 0;
  private a2 = 0;
  private x1 = 0; // last two inputs
  private x2 = 0;
  private y1 = 0; // last two outputs
  private y2 = 0;

  set(rate: number, frequency: number, q: number): void {
    const angle = (2 * Math.PI * Math.min(frequency, 0.45 * rate)) / rate;
    const alpha = Math.sin(angle) / (2 * q);
    const a0 = 1 + alpha;
    this.b0 = alpha / a0;
    this.b2 = -alpha / a0;
    this.a1 = (-2 * Math.cos(angle)) / a0;
    this.a2 = (1 - alpha) / a0;
  }

  reset(): void {
    this.x1 = this.x2 = this.y1 = this.y2 = 0;
  }

  run(x: number): number {
    const y = this.b0 * x + this.b2 * this.x2 - this.a1 * this.y1 - this.a2 * this.y2;
    this.x2 = this.x1;
    this.x1 = x;
    this.y2 = this.y1;
    this.y1 = y;
    return y;
  }
}
