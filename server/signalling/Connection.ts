import type { WebSocket } from 'ws';
import { type PeerSignal, parseClientMessage, type ServerMessage } from '#wire/signalling';
import { Allowance } from './Allowance';
import { Line } from './Line';
import type { Lobby } from './Lobby';

const firstMessageMs = 10_000;
const mostPingsMissed = 2;
// Bytes that the other end is slow to take.
const mostUnsent = 1024 * 1024;
const mostUnsentForSignals = 128 * 1024;

/** One socket, held to its limits. Whoever breaks them is cut off, and never at the opponent's cost. */
export class Connection {
  private readonly line: Line;
  private readonly firstDue: NodeJS.Timeout;
  private readonly messages = new Allowance(300, 50);
  private readonly signals = new Allowance(100, 20);
  private readonly attempts = new Allowance(10, 1); // each makes the opponent's page begin a connection anew
  private unanswered = 0; // pings

  constructor(
    private readonly socket: WebSocket,
    address: string,
    private readonly lobby: Lobby,
    private readonly report: (error: unknown) => void,
  ) {
    this.line = new Line(address, (message) => this.write(message));
    this.firstDue = setTimeout(() => socket.terminate(), firstMessageMs);
    lobby.opened(this.line);
    socket.on('message', (data, isBinary) => this.read(isBinary ? '' : String(data)));
    socket.on('pong', () => {
      this.unanswered = 0;
    });
    socket.on('error', () => {
      // It closes by itself, which is all that there is to do.
    });
    socket.on('close', () => {
      clearTimeout(this.firstDue);
      this.guard(() => lobby.lost(this.line));
    });
  }

  ping(): void {
    if (this.unanswered >= mostPingsMissed) {
      this.socket.terminate();
      return;
    }
    this.unanswered++;
    this.socket.ping();
  }

  private write(message: ServerMessage): void {
    const unsent = this.socket.bufferedAmount;
    if (message.t === 'signal' && unsent > mostUnsentForSignals) return;
    if (unsent > mostUnsent) this.socket.terminate();
    else this.socket.send(JSON.stringify(message));
  }

  private read(text: string): void {
    if (!this.messages.take()) {
      this.socket.terminate();
      return;
    }
    const message = parseClientMessage(text);
    if (!message || (message.t === 'signal' && !this.mayPass(message.data))) return;
    clearTimeout(this.firstDue);
    this.guard(() => this.lobby.receive(this.line, message));
  }

  private mayPass({ kind }: PeerSignal): boolean {
    const isAttempt = kind === 'offer' || kind === 'restart';
    return this.signals.take() && (!isAttempt || this.attempts.take());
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
