/**
 * The line to the signalling server, for as long as its owner wants it.
 *
 * A lost connection is made again and again. Each one first says who is there: by the room's token once there is a
 * room, which takes the same seat again, else by name. What was sent meanwhile follows.
 *
 * Some networks swallow the request or the greeting, and a phone that slept or changed its network may lose the line
 * unnoticed. A browser waits for minutes then. So the server is asked for a word when it was silent for a while, and when
 * the player is back at the page.
 */

import { apiBase, buildSettings } from '#buildSettings';
import {
  type ClientMessage,
  parseServerMessage,
  type ServerMessage,
  signallingVersion,
} from '#wire/signalling';

export type SocketIdentity = { token: string } | { guest: true; country: string };

/** What is used of a browser's WebSocket. */
export interface SocketLine extends EventTarget {
  send(text: string): void;
  close(): void;
}

const answerWithinMs = 15_000;
const answerBackWithinMs = 5000; // to a player who is back, and may be waited for
const silenceMs = 10_000;
const longestWaitMs = 2000;
const firstWaitMs = 250;

export class SignalingSocket {
  token: string | null = null; // of the room
  onMessage: ((message: ServerMessage) => void) | null = null;
  onStatus: ((isConnected: boolean) => void) | null = null;
  isHeard = false; // the server has answered on the line as it is now
  private isSeen = true; // the player looks at the page
  private line: SocketLine | null = null;
  private isOpen = false;
  private retries = 0; // since the server last answered
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private patience: ReturnType<typeof setTimeout> | undefined;
  private waiting: ClientMessage[] = [];

  constructor(
    private readonly identity: SocketIdentity,
    private readonly openLine: () => SocketLine = () => new WebSocket(signalAddress()),
  ) {
    this.connect();
  }

  send(message: ClientMessage): void {
    if (this.isOpen) this.line?.send(JSON.stringify(message));
    else this.waiting = [...this.waiting.filter((older) => !isReplaced(older, message)), message];
  }

  /** Nobody's match begins while they look elsewhere. */
  tellSeen(isSeen: boolean): void {
    this.isSeen = isSeen;
    if (!this.isOpen) return;
    if (isSeen && this.isHeard) this.expectAnswer(answerBackWithinMs);
    this.send({ t: 'seen', seen: isSeen });
  }

  /** The owner hears nothing more. */
  close(): void {
    clearTimeout(this.retryTimer);
    clearTimeout(this.patience);
    const { line } = this;
    this.line = null;
    this.isOpen = false;
    line?.close();
  }

  private connect(): void {
    const line = this.openLine();
    this.line = line;
    this.expectAnswer(answerWithinMs);
    const listen = (type: string, hear: (event: Event) => void) =>
      line.addEventListener(type, (event) => {
        if (this.line === line) hear(event);
      });
    listen('open', () => this.greet());
    listen('close', () => this.reconnect());
    listen('message', (event) => {
      const text: unknown = event instanceof MessageEvent ? event.data : null;
      const message = typeof text === 'string' ? parseServerMessage(text) : null;
      if (!message) return;
      clearTimeout(this.patience);
      this.patience = setTimeout(() => this.ask(), silenceMs);
      this.isHeard = true;
      this.retries = 0;
      this.onMessage?.(message);
    });
  }

  private ask(): void {
    if (!this.isSeen) return;
    this.expectAnswer(answerWithinMs);
    this.send({ t: 'seen', seen: true });
  }

  private expectAnswer(withinMs: number): void {
    clearTimeout(this.patience);
    this.patience = setTimeout(() => {
      this.line?.close(); // which it may take long to confirm
      this.reconnect();
    }, withinMs);
  }

  private greet(): void {
    this.isOpen = true;
    const first = this.token === null ? helloMessage(this.identity) : resumeMessage(this.token);
    this.send(this.isSeen ? first : { ...first, unseen: true });
    for (const message of this.waiting.splice(0)) this.send(message);
    this.onStatus?.(true);
  }

  private reconnect(): void {
    clearTimeout(this.patience);
    this.line = null;
    this.isOpen = false;
    this.isHeard = false;
    const waitMs = Math.min(longestWaitMs, firstWaitMs * 2 ** this.retries++);
    this.retryTimer = setTimeout(() => this.connect(), waitMs);
    this.onStatus?.(false);
  }
}

/** Over a long break the link is tried many times. Only the last try is worth telling, and the last report. */
function isReplaced(older: ClientMessage, message: ClientMessage): boolean {
  if (message.t !== 'signal') return message.t === 'report' && older.t === 'report';
  return older.t === 'signal' && (message.data.kind === 'offer' || message.data.kind === 'restart');
}

type First<T extends ClientMessage['t']> = Extract<ClientMessage, { t: T }>;

const resumeMessage = (token: string): First<'resume'> => ({ t: 'resume', token });

function helloMessage(identity: SocketIdentity): First<'hello'> {
  if ('token' in identity) return { t: 'hello', v: signallingVersion, token: identity.token };
  const { country } = identity;
  return {
    t: 'hello',
    v: signallingVersion,
    guest: true,
    ...(/^[A-Z]{2}$/.test(country) && { country }),
  };
}

function signalAddress(): string {
  if (buildSettings.signalUrl) return buildSettings.signalUrl;
  const address = new URL('/ws', apiBase || location.href);
  address.protocol = address.protocol === 'http:' ? 'ws:' : 'wss:';
  return address.href;
}
