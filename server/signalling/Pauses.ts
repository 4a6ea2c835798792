import type { Side } from '#core/physics/physicsConfig';
import type { PauseTerms, ServerMessage } from '#wire/signalling';
import type { World } from '../World';

const pauseMs = 45_000;

/** The pauses of one match. Each side has a few, and pays with them for a lost connection too. */
export class Pauses {
  private current: { side: Side; tick: number; until: number } | null = null;
  private timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly left: [number, number],
    private readonly world: World,
    private readonly tellBoth: (news: ServerMessage) => void,
  ) {}

  /** The one that is on, and how long it still lasts. */
  get terms(): PauseTerms | null {
    if (!this.current) return null;
    const { side, tick, until } = this.current;
    return { side, left: this.left, ms: Math.max(0, until - this.world.now()), tick };
  }

  /** False: the side has none left. */
  pay(side: Side): boolean {
    if (this.left[side] === 0) return false;
    this.left[side]--;
    return true;
  }

  begin(side: Side, tick: number): void {
    this.current = { side, tick, until: this.world.now() + pauseMs };
    this.timer = setTimeout(() => this.end(), pauseMs);
    this.tellBoth({ t: 'paused', side, left: this.left, ms: pauseMs, tick });
  }

  end(): void {
    if (!this.current) return;
    this.drop();
    this.tellBoth({ t: 'pause-ended' });
  }

  /** The match is over, and nobody needs to hear of it. */
  drop(): void {
    clearTimeout(this.timer);
    this.current = null;
  }
}
