import type { PlayerSummary } from '#wire/account';
import type { ClientMessage, ServerMessage } from '#wire/signalling';
import type { Seat } from './seats';

/** Where a connection comes from. */
export interface Caller {
  readonly id: string; // of the connection
  readonly address: string; // of the household
  readonly userAgent: string;
  readonly since: number; // ms since the epoch
}

/** What carries a line. */
interface Wire {
  write(message: ServerMessage): void;
  close(): void;
  check(): Promise<void>;
}

/** One open connection, and who speaks on it. It serves one wish: a search, a room or a rematch. */
export class Line {
  player: PlayerSummary | null = null; // once identified
  sessionId: string | null = null; // the sign-in by which the player was identified
  signInSeenAt = 0; // when it was last known to stand; ms since the epoch
  early: ClientMessage[] | null = null; // what came while the player was being identified
  isEngaged = false; // has a wish that wasn't refused
  isSeen = true; // the player looks at the page. Older pages don't tell
  seat: Seat | null = null;
  rttMs: number | null = null; // to the server, once measured
  closed = false;
  private isCalled = false;

  constructor(
    readonly caller: Caller,
    private readonly wire: Wire,
  ) {}

  send(message: ServerMessage): void {
    if (!this.closed) this.wire.write(message);
  }

  refuse(code: string, message: string): void {
    this.send({ t: 'error', code, message });
  }

  /** Somebody is here to play, and waits for the player to look at the page. Or nobody does any more. */
  call(isOn: boolean): void {
    if (isOn === this.isCalled) return;
    this.isCalled = isOn;
    this.send({ t: 'call', on: isOn });
  }

  /** The player looks at the page, which waits for a word as a sign that its line still lives. */
  answerLook(): void {
    this.isCalled = false;
    this.send({ t: 'call', on: false });
  }

  /** The player has this seat on a newer page, and this one must leave it to that. */
  tellElsewhere(): void {
    this.refuse('elsewhere', 'Your game goes on in another window.');
  }

  /** Settles once the page has answered, or is lost. */
  check(): Promise<void> {
    return this.wire.check();
  }

  /** The page comes back by itself, on another line. */
  close(): void {
    this.wire.close();
  }
}

/** A player who is here. */
export interface Present {
  line: Line;
  player: PlayerSummary;
}
