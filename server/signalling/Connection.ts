import type { WebSocket } from 'ws';
import { type PeerSignal, parseClientMessage, type ServerMessage } from '#wire/signalling';
import { neighbourhoodOf } from '../HouseholdLimiter';
import { Limiter } from '../Limiter';
import { own } from '../limits';
import type { World } from '../World';
import { type Caller, Line } from './Line';
import type { Lobby } from './Lobby';

const firstMessageMs = 10_000;
const mostPingsMissed = 2;
const answerMs = 3000; // to a question whether anybody is there
// Bytes that the other end is slow to take.
const mostUnsent = 1024 * 1024;
const mostUnsentForSignals = 128 * 1024;

type SocketLimits = ReturnType<typeof socketLimits>;

export const socketLimits = (world: World) => ({
  messages: new Limiter<Line>(...own.messages, world),
  signals: new Limiter<Line>(...own.signals, world),
  attempts: new Limiter<Line>(...own.attempts, world),
});

/** One socket, held to its limits. Whoever breaks them is cut off, and never at the opponent's cost. */
export class Connection {
  readonly household: string;
  readonly neighbourhood: string;
  private readonly line: Line;
  private readonly firstDue: NodeJS.Timeout;
  private unanswered = 0; // pings
  private pingedAt = 0;
  private checking: Promise<void> | null = null;

  constructor(
    private readonly socket: WebSocket,
    caller: Caller,
    private readonly lobby: Lobby,
    private readonly limits: SocketLimits,
    private readonly report: (error: unknown) => void,
  ) {
    this.household = caller.address;
    this.neighbourhood = neighbourhoodOf(caller.address);
    this.line = new Line(caller, {
      write: (message) => this.write(message),
      close: () => socket.close(),
      check: () => this.check(),
    });
    this.firstDue = setTimeout(() => socket.terminate(), firstMessageMs);
    lobby.opened(this.line);
    socket.on('message', (data, isBinary) => this.read(isBinary ? '' : String(data)));
    socket.on('pong', () => {
      this.unanswered = 0;
      this.line.rttMs = performance.now() - this.pingedAt;
    });
    socket.on('error', () => {
      // It closes by itself, which is all that there is to do.
    });
    socket.on('close', () => {
      clearTimeout(this.firstDue);
      this.guard(() => lobby.lost(this.line));
    });
    this.ping();
  }

  get isBusy(): boolean {
    return this.lobby.isBusy(this.line);
  }

  get isSignedIn(): boolean {
    return this.line.sessionId !== null;
  }

  end(): void {
    this.socket.terminate();
  }

  ping(): void {
    if (this.unanswered >= mostPingsMissed) {
      this.socket.terminate();
      return;
    }
    this.unanswered++;
    this.pingedAt = performance.now();
    this.socket.ping();
  }

  /** Phones drop a page without a goodbye. */
  private check(): Promise<void> {
    const { socket } = this;
    this.checking ??= new Promise((resolve) => {
      const impatience = setTimeout(() => socket.terminate(), answerMs);
      const settle = () => {
        clearTimeout(impatience);
        socket.off('pong', settle).off('close', settle);
        this.checking = null;
        resolve();
      };
      socket.on('pong', settle).on('close', settle);
      this.ping();
    });
    return this.checking;
  }

  private write(message: ServerMessage): void {
    const unsent = this.socket.bufferedAmount;
    if (message.t === 'signal' && unsent > mostUnsentForSignals) return;
    if (unsent > mostUnsent) this.socket.terminate();
    else this.socket.send(JSON.stringify(message));
  }

  private read(text: string): void {
    if (!this.limits.messages.take(this.line)) {
      this.socket.terminate();
      return;
    }
    const message = parseClientMessage(text);
    if (!message || (message.t === 'signal' && !this.mayPass(message.data))) return;
    clearTimeout(this.firstDue);
    this.guard(() => this.lobby.receive(this.line, message));
  }

  private mayPass({ kind }: PeerSignal): boolean {
    const { signals, attempts } = this.limits;
    const isAttempt = kind === 'offer' || kind === 'restart';
    return signals.take(this.line) && (!isAttempt || attempts.take(this.line));
  }

  /** A fault of ours in one room stays in that room. */
  private guard(act: () => void): void {
    try {
      act();
    } catch (error) {
      this.report(error);
    }
  }
}
