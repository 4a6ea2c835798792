import type { PlayerSummary } from '#wire/account';
import type { ClientMessage, ServerMessage } from '#wire/signalling';
import type { Seat } from './seats';

/** One open connection, and who speaks on it. It serves one wish: a search, a room or a rematch. */
export class Line {
  player: PlayerSummary | null = null; // once identified
  early: ClientMessage[] | null = null; // what came while the player was being identified
  isEngaged = false; // has a wish that wasn't refused
  seat: Seat | null = null;
  closed = false;

  constructor(
    readonly address: string,
    private readonly write: (message: ServerMessage) => void,
  ) {}

  send(message: ServerMessage): void {
    if (!this.closed) this.write(message);
  }

  refuse(code: string, message: string): void {
    this.send({ t: 'error', code, message });
  }
}

/** A player who is here. */
export interface Present {
  line: Line;
  player: PlayerSummary;
}
