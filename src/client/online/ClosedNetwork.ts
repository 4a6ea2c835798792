/**
 * Notices a network that passes the site on, but not the line that online play needs: some refuse it, some swallow it,
 * and some open it and let nothing through.
 *
 * A server that restarts looks the same for a moment. So the site has to answer twice in a row, and a line had time to
 * come in between.
 */

const gapMs = 7000;

export class ClosedNetwork {
  private answers = 0; // of the site, in a row, without a line
  private answeredAt = 0; // ms since the epoch
  private timer: ReturnType<typeof setInterval> | undefined;
  private onChange = () => {};

  constructor(
    private readonly needsLine: () => boolean,
    private readonly siteAnswers: () => Promise<boolean>,
  ) {}

  get isFound(): boolean {
    return this.answers > 1;
  }

  /** Until `forget`, or until no line is needed any more. */
  lookFor(onChange: () => void): void {
    this.onChange = onChange;
    this.timer ??= setInterval(() => void this.look(), gapMs);
  }

  forget(): void {
    clearInterval(this.timer);
    this.timer = undefined;
    this.answers = 0;
  }

  private async look(): Promise<void> {
    const hasAnswered = this.needsLine() && (await this.siteAnswers());
    if (!this.needsLine()) this.forget();
    if (this.timer === undefined) return;
    const { isFound } = this;
    const hasSlept = Date.now() - this.answeredAt > 2 * gapMs; // the page, and its line with it
    if (!hasAnswered || hasSlept) this.answers = 0;
    if (hasAnswered) {
      this.answers += 1;
      this.answeredAt = Date.now();
    }
    if (isFound !== this.isFound) this.onChange();
  }
}
