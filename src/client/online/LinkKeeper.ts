/**
 * Brings the peer link up, and up again.
 *
 * Side 0 makes the offers; side 1 can only ask for one. Before play a connection has so long to come about, then the
 * player decides; in play it is tried again until it stands.
 */

import { clientConfig } from '#clientConfig';
import type { Side } from '#core/physics/physicsConfig';
import type { LinkConditions } from '#net/linkConditions';
import { PeerLink } from '#net/PeerLink';
import type { IceServer, PeerSignal } from '#wire/signalling';

const restartMs = 2500; // the first time; a slow line needs longer, so each further try gets as much more
const longestRestartMs = 10_000;

interface LinkHooks {
  signal(data: PeerSignal): void;
  packet(packet: ArrayBuffer): void;
  up(isUp: boolean): void;
  failed(): void; // the first connection didn't come about
}

export class LinkKeeper {
  wasUp = false;
  private readonly link: PeerLink;
  private connectTimer: ReturnType<typeof setTimeout> | undefined;
  private restartTimer: ReturnType<typeof setTimeout> | undefined;
  private restarts = 0; // since the link was last up
  private played = false;

  constructor(
    ice: readonly IceServer[],
    private readonly side: Side,
    private readonly hooks: LinkHooks,
    conditions: LinkConditions | null,
  ) {
    this.link = new PeerLink(ice, side === 0, hooks.signal, conditions);
    this.link.onPacket = hooks.packet;
    this.link.onFail = () => this.fail();
    this.link.onUp = (isUp) => {
      if (isUp) {
        this.wasUp = true;
        clearTimeout(this.connectTimer);
        this.stopRestarts();
        this.restarts = 0;
      }
      hooks.up(isUp);
    };
  }

  get isUp(): boolean {
    return this.link.isUp;
  }

  get route(): PeerLink['route'] {
    return this.link.route;
  }

  get iceRttMs(): number | null {
    return this.link.iceRttMs;
  }

  detectRoute(): Promise<void> {
    return this.link.detectRoute();
  }

  /** The host waits for nobody; a guest who comes back must ask for an offer. */
  begin(rejoined: boolean): void {
    this.armTimeout();
    if (this.side === 0 || rejoined) this.restart();
  }

  retry(): void {
    this.armTimeout();
    this.restart();
  }

  restart(): void {
    if (this.side === 0) this.link.start();
    else this.hooks.signal({ kind: 'restart' });
  }

  /** From now on a lost link is tried again and again. */
  startedPlay(): void {
    this.played = true;
    clearTimeout(this.connectTimer);
  }

  keepRestarting(): void {
    if (this.restartTimer !== undefined) return;
    this.restarts += 1;
    const waitMs = Math.min(this.restarts * restartMs, longestRestartMs);
    this.restartTimer = setTimeout(() => {
      this.restartTimer = undefined;
      if (this.isUp) return;
      this.restart();
      this.keepRestarting();
    }, waitMs);
  }

  handleSignal(data: PeerSignal): void {
    this.link.handleSignal(data);
  }

  send(packet: ArrayBuffer, reliable: boolean): void {
    this.link.send(packet, reliable);
  }

  halt(): void {
    this.stopTimers();
    this.link.halt();
  }

  stopTimers(): void {
    clearTimeout(this.connectTimer);
    this.stopRestarts();
  }

  close(): void {
    this.stopTimers();
    this.link.close();
  }

  private armTimeout(): void {
    clearTimeout(this.connectTimer);
    this.connectTimer = setTimeout(() => this.fail(), clientConfig.net.connectTimeoutMs);
  }

  private stopRestarts(): void {
    clearTimeout(this.restartTimer);
    this.restartTimer = undefined;
  }

  private fail(): void {
    if (this.played || this.isUp) return;
    clearTimeout(this.connectTimer);
    this.link.halt();
    this.hooks.failed();
  }
}
