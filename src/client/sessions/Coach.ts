/**
 * Teaches a new player to serve and to return, in the first matches and in practice.
 *
 * It follows the events of the match, keeps one line of advice for what the player should do now, and explains serves
 * that failed. Nobody reads while the ball comes: so a line stays through the break, until the player's next stroke.
 * A skill counts as learned after a few successes, and is never taught again on this device.
 */

import { isWhiff } from '#client/presenter/RallyStats';
import { clientConfig } from '#clientConfig';
import type { HitEvent, MatchEvent, PointEvent } from '#core/match/matchState';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import { type CoachProgress, loadCoachProgress, saveCoachProgress } from '#device/coachProgress';
import { playedMatches } from '#device/playedMatches';
import { isTouchDevice } from '#device/touchDevice';
import { type ServeFault, ServeWatch } from './ServeWatch';

type Hint = 'serve' | 'return' | 'recover';
type Input = 'mouse' | 'touch';

const meetTheBall = "Move your paddle into the ball's path and swipe forward";

const hintLines: Readonly<Record<Input, Readonly<Record<Hint, string>>>> = {
  mouse: {
    serve: 'Click (or Space) to toss, then swipe forward through the ball',
    return: meetTheBall,
    recover: '',
  },
  touch: {
    serve: 'Tap to toss, then flick up through the ball',
    return: meetTheBall,
    recover: 'Now bring your finger back down for the return',
  },
};

const faultLines: Readonly<Record<Input, Readonly<Record<ServeFault, string>>>> = {
  mouse: {
    missed: 'Missed it: swipe through the ball as it falls',
    net: 'Into the net: swipe a little higher',
    bounce: 'Fault: bounce it on your side, then theirs',
  },
  touch: {
    missed: 'Missed it: flick up through the ball as it falls',
    net: 'Into the net: flick a little higher',
    bounce: 'Fault: bounce it on your side, then theirs',
  },
};

interface CoachOptions {
  side: Side;
  touch: boolean;
  goal: number; // successes that make a skill learned
  passesBeforeReturn: number; // missed balls before the player is told how to return
}

export class Coach {
  hint: Hint | null = null;

  private readonly input: Input;
  private readonly serve: ServeWatch;
  private serveBounced = false; // the struck serve has met the player's half
  private returnPending = false; // the player hit a ball back, and it has not landed
  private lastHitter: Side | null = null;
  private passes = 0; // balls that the player let pass
  private fault: string | null = null; // to be shown with the lost point

  constructor(
    private readonly learned: CoachProgress,
    private readonly options: CoachOptions,
    private readonly onLearned: (learned: CoachProgress) => void,
  ) {
    this.input = options.touch ? 'touch' : 'mouse';
    this.serve = new ServeWatch(options.side);
  }

  get serveLearned(): boolean {
    return this.learned.serves >= this.options.goal;
  }

  get returnLearned(): boolean {
    return this.learned.returns >= this.options.goal;
  }

  get done(): boolean {
    return this.serveLearned && this.returnLearned;
  }

  get text(): string | null {
    return this.hint && hintLines[this.input][this.hint];
  }

  takeFault(): string | null {
    const { fault } = this;
    this.fault = null;
    return fault;
  }

  event(event: MatchEvent): void {
    switch (event.type) {
      case 'serveReady':
        this.serveBounced = false;
        this.returnPending = false;
        this.lastHitter = null;
        if (event.server === this.options.side) this.hint = this.serveLearned ? null : 'serve';
        else if (this.hint !== 'return') this.hint = null;
        break;
      case 'hit':
        this.onHit(event);
        break;
      case 'bounce':
        this.onBounce(event.side);
        break;
      case 'let':
        this.hint = null;
        this.returnPending = false;
        break;
      case 'point':
        this.onPoint(event);
        break;
    }
    this.serve.event(event);
  }

  private onHit({ side }: HitEvent): void {
    const { options, serve } = this;
    this.lastHitter = side;
    if (side !== options.side) {
      this.returnPending = false;
      this.adviseReturn();
      return;
    }
    const isServe = serve.stage === 'held';
    if (!isServe) this.returnPending = true;
    this.hint = isServe && options.touch && !this.serveLearned ? 'recover' : null;
  }

  private onBounce(half: Side): void {
    const isServe = this.serve.stage === 'struck';
    if (half === this.options.side) {
      if (isServe) this.serveBounced = true;
      this.returnPending = false;
    } else if (isServe && this.serveBounced) {
      this.serve.stage = 'none';
      this.learn('serves');
    } else if (this.returnPending) {
      this.returnPending = false;
      this.learn('returns');
    }
  }

  private onPoint({ winner, reason }: PointEvent): void {
    const { side } = this.options;
    this.returnPending = false;
    if (this.hint === 'recover') this.hint = null; // no ball comes back now
    if (winner === side) return;
    const fault = this.serveLearned ? null : this.serve.fault(reason);
    if (fault) this.fault = faultLines[this.input][fault];
    else if (this.lastHitter === otherSide(side) && isWhiff(reason)) {
      this.passes += 1;
      this.adviseReturn(); // now there is time to read it
    }
  }

  private adviseReturn(): void {
    if (!this.returnLearned && this.passes >= this.options.passesBeforeReturn) this.hint = 'return';
  }

  private learn(skill: keyof CoachProgress): void {
    if (this.learned[skill] >= this.options.goal) return;
    this.learned[skill] += 1;
    this.onLearned({ ...this.learned });
  }
}

/** Null for a player who needs none. */
export function createCoach(practice: boolean): Coach | null {
  const { matches, goal, passesBeforeReturn } = clientConfig.coach;
  if (!practice && playedMatches() >= matches) return null;
  const options: CoachOptions = { side: 0, touch: isTouchDevice(), goal, passesBeforeReturn };
  const coach = new Coach(loadCoachProgress(), options, saveCoachProgress);
  return coach.done ? null : coach;
}
