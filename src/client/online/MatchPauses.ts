/** The pauses of a match: asked for at the server, which grants and ends them. Meanwhile the engine stands still. */

import { wallClockMs } from '#engine/wallClock';
import type { PauseTerms, ResumedTerms } from '#wire/signalling';
import type { OnlineSeat } from './OnlineSeat';
import type { PairedPlay } from './PairedPlay';
import { type PauseAnswer, PauseBudget, type PauseView } from './PauseBudget';

export class MatchPauses {
  private readonly budget = new PauseBudget();
  private play: PairedPlay | null = null;

  constructor(
    private readonly seat: OnlineSeat,
    private readonly show: (view: PauseView) => void,
  ) {}

  get isPaused(): boolean {
    return this.budget.isOn || this.play?.frozen === true;
  }

  begin(play: PairedPlay, terms: ResumedTerms): void {
    this.play = play;
    this.take(terms);
  }

  /** The seat was taken, maybe again, and maybe in a pause. */
  take({ side, pauses, paused }: ResumedTerms): void {
    const wasOn = this.budget.isOn;
    this.budget.reset(side, pauses);
    if (paused) {
      this.paused(paused);
      return;
    }
    if (wasOn) this.show({ s: 'off' });
    this.thawIfFree();
  }

  ask(): PauseAnswer {
    const { play, seat } = this;
    const mayPause = play?.isPlaying === true && seat.isConnected; // a late request would turn play back
    const answer = this.budget.request(mayPause, performance.now());
    if (answer === 'send') seat.send({ t: 'pause', tick: play?.presenter.view?.tick ?? 0 });
    return answer;
  }

  resume(): void {
    if (this.budget.isMine) this.seat.send({ t: 'unpause' });
  }

  // The server's word

  paused({ left, ms, side, tick }: PauseTerms): void {
    this.budget.paused(side, left, ms, performance.now());
    this.play?.freeze(tick, side, wallClockMs() + Math.max(0, ms));
  }

  ended(): void {
    this.budget.ended();
    this.play?.thaw();
    this.show({ s: 'off' });
  }

  refused(code: string): void {
    const view = this.budget.refused(code);
    if (view) this.show(view);
  }

  /** Which costs them a pause. Returns what is left of theirs. */
  opponentDropped(): number {
    const wasOn = this.budget.isOn;
    const left = this.budget.opponentDropped();
    if (wasOn) this.show({ s: 'off' });
    return left;
  }

  /** The engine stands still now. */
  tell(): void {
    this.show(this.budget.view());
  }

  thawIfFree(): void {
    if (this.play?.frozen && !this.budget.isOn) this.play.thaw();
  }
}
