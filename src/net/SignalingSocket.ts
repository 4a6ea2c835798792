/**
 * The line to the signalling server, for as long as its owner wants it.
 *
 * A lost connection is made again and again. Each one first says who is there: by the room's token once there is a
 * room, which takes the same seat again, else by name. What was sent meanwhile follows.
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

const longestWaitMs = 2000;
const firstWaitMs = 250;

export class SignalingSocket {
  token: string | null = null; // of the room
  onMessage: ((message: ServerMessage) => void) | null = null;
  onStatus: ((isConnected: boolean) => void) | null = null;
  private line: SocketLine | null = null;
  private isOpen = false;
  private retries = 0; // since the last connection that opened
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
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

  /** The owner hears nothing more. */
  close(): void {
    clearTimeout(this.retryTimer);
    const { line } = this;
    this.line = null;
    this.isOpen = false;
    line?.close();
  }

  private connect(): void {
    const line = this.openLine();
    this.line = line;
    const listen = (type: string, hear: (event: Event) => void) =>
      line.addEventListener(type, (event) => {
        if (this.line === line) hear(event);
      });
    listen('open', () => this.greet());
    listen('close', () => this.reconnect());
    listen('message', (event) => {
      const text: unknown = event instanceof MessageEvent ? event.data : null;
      const message = typeof text === 'string' ? parseServerMessage(text) : null;
      if (message) this.onMessage?.(message);
    });
  }

  private greet(): void {
    this.retries = 0;
    this.isOpen = true;
    this.send(this.token === null ? helloMessage(this.identity) : { t: 'resume', token: this.token });
    for (const message of this.waiting.splice(0)) this.send(message);
    this.onStatus?.(true);
  }

  private reconnect(): void {
    this.isOpen = false;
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

function helloMessage(identity: SocketIdentity): ClientMessage {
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
