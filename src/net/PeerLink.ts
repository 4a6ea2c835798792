/**
 * The direct line to the opponent's device.
 *
 * Two channels, agreed in advance: `fast` for packets that may be lost or overtake each other, `sure` for those that
 * must arrive in order. Offers, answers and ICE candidates travel over the signalling socket. Every start builds a new
 * connection, and the old one may still have something to say: each attempt is a record of its own, and whatever
 * belongs to another than the current one is dropped.
 */

import { buildSettings } from '#buildSettings';
import type { IceRoute, IceServer, PeerSignal } from '#wire/signalling';
import { findChosenRoute } from './iceRoute';
import type { LinkConditions } from './linkConditions';

interface Attempt {
  readonly connection: RTCPeerConnection;
  readonly fast: RTCDataChannel;
  readonly sure: RTCDataChannel;
  readonly earlyCandidates: RTCIceCandidateInit[]; // came before the peer's offer or answer was set
}

const routePollMs = 1000;
const lastWordMs = 2000; // that a lost packet may take to be sent again: the last point may be in it

export class PeerLink {
  route: IceRoute | null = null;
  iceRttMs: number | null = null;
  onPacket: ((packet: ArrayBuffer) => void) | null = null;
  onUp: ((isUp: boolean) => void) | null = null;
  onFail: (() => void) | null = null; // once a start, and only while the link is down
  private up = false;
  private closed = false;
  private failed = false;
  private attempt: Attempt | null = null;
  private routePoll: ReturnType<typeof setInterval> | undefined;
  private lastSure = Promise.resolve(); // the latest delayed packet of `sure` has gone out

  constructor(
    private readonly iceServers: readonly IceServer[],
    private readonly initiator: boolean, // makes the offers
    private readonly signal: (data: PeerSignal) => void,
    private readonly conditions: Readonly<LinkConditions> | null = null,
  ) {}

  get isUp(): boolean {
    return this.up;
  }

  start(): void {
    const attempt = this.connect();
    if (attempt && this.initiator) void this.describe(attempt, 'offer');
  }

  /** Ends the connection. The link can be started again. */
  halt(): void {
    const { attempt } = this;
    this.attempt = null;
    attempt?.connection.close();
    this.setUp(false);
  }

  /** For good. What was said last still arrives. */
  close(): void {
    const { attempt } = this;
    this.closed = true;
    clearInterval(this.routePoll);
    this.attempt = null;
    this.setUp(false);
    setTimeout(() => attempt?.connection.close(), lastWordMs);
  }

  handleSignal(signal: PeerSignal): void {
    if (this.closed) return;
    if (signal.kind === 'offer') void this.takeOffer(signal.sdp);
    else if (signal.kind === 'answer') void this.takeAnswer(signal.sdp);
    else if (signal.kind === 'ice') this.takeCandidate(signal);
    else if (this.initiator) this.start();
  }

  send(packet: ArrayBuffer, reliable: boolean): void {
    const channel = reliable ? this.attempt?.sure : this.attempt?.fast;
    if (channel?.readyState !== 'open') return;
    const { delayMs, jitterMs, loss } = this.conditions ?? { delayMs: 0, jitterMs: 0, loss: 0 };
    if (!reliable && Math.random() < loss) return;
    if (delayMs + jitterMs === 0) {
      channel.send(packet);
      return;
    }
    void this.sendLater(channel, packet, delayMs + Math.random() * jitterMs);
  }

  async detectRoute(): Promise<void> {
    const stats = await this.attempt?.connection.getStats().catch(() => null);
    const chosen = stats && findChosenRoute(stats);
    if (!chosen) return;
    this.route = chosen.route;
    this.iceRttMs = chosen.rttMs ?? this.iceRttMs;
  }

  private connect(): Attempt | null {
    this.halt();
    if (this.closed) return null;
    this.failed = false;
    try {
      this.attempt = this.openAttempt();
    } catch {
      this.fail(); // a browser that allows no peer connections
    }
    return this.attempt;
  }

  private openAttempt(): Attempt {
    const connection = new RTCPeerConnection({
      iceServers: this.iceServers.length > 0 ? [...this.iceServers] : fallbackIceServers(),
      bundlePolicy: 'max-bundle',
    });
    const attempt: Attempt = {
      connection,
      fast: connection.createDataChannel('fast', {
        negotiated: true,
        id: 0,
        ordered: false,
        maxRetransmits: 0,
      }),
      sure: connection.createDataChannel('sure', { negotiated: true, id: 1 }),
      earlyCandidates: [],
    };
    const whileCurrent = (act: () => void) => () => {
      if (this.attempt === attempt) act();
    };
    for (const channel of [attempt.fast, attempt.sure]) {
      channel.binaryType = 'arraybuffer';
      channel.onopen = whileCurrent(() => this.checkUp(attempt));
      channel.onclose = whileCurrent(() => this.setUp(false));
      channel.onmessage = ({ data }: MessageEvent<unknown>) => {
        if (this.attempt === attempt && data instanceof ArrayBuffer) this.onPacket?.(data);
      };
    }
    connection.onicecandidate = ({ candidate }) => {
      if (this.attempt !== attempt || !candidate?.candidate) return;
      const { sdpMid, sdpMLineIndex } = candidate;
      this.signal({ kind: 'ice', candidate: candidate.candidate, sdpMid, sdpMLineIndex });
    };
    connection.oniceconnectionstatechange = whileCurrent(() => {
      if (connection.iceConnectionState === 'failed') this.fail();
    });
    connection.onconnectionstatechange = whileCurrent(() => this.followState(attempt));
    return attempt;
  }

  private followState(attempt: Attempt): void {
    const { connectionState } = attempt.connection;
    if (connectionState === 'connected') {
      this.checkUp(attempt); // back after a short break, with its channels still open
      void this.detectRoute();
      this.routePoll ??= setInterval(() => void this.detectRoute(), routePollMs);
    }
    if (connectionState === 'failed') this.fail();
    if (['failed', 'disconnected', 'closed'].includes(connectionState)) this.setUp(false);
  }

  private async sendLater(channel: RTCDataChannel, packet: ArrayBuffer, delayMs: number): Promise<void> {
    let due = new Promise<void>((resolve) => setTimeout(resolve, delayMs));
    if (channel.ordered) {
      const { lastSure } = this;
      due = due.then(() => lastSure);
      this.lastSure = due;
    }
    await due;
    if (channel.readyState === 'open') channel.send(packet);
  }

  private checkUp({ fast, sure }: Attempt): void {
    if (fast.readyState === 'open' && sure.readyState === 'open') this.setUp(true);
  }

  private setUp(isUp: boolean): void {
    if (this.up === isUp) return;
    this.up = isUp;
    this.onUp?.(isUp);
  }

  private fail(): void {
    if (this.up || this.failed) return;
    this.failed = true;
    this.onFail?.();
  }

  private async describe(attempt: Attempt, kind: 'offer' | 'answer'): Promise<void> {
    try {
      await attempt.connection.setLocalDescription();
    } catch {
      return; // closed meanwhile
    }
    if (this.attempt !== attempt) return;
    this.signal({ kind, sdp: attempt.connection.localDescription?.sdp ?? '' });
  }

  private async takeOffer(sdp: string): Promise<void> {
    const attempt = this.connect();
    if (!attempt) return;
    try {
      await this.setRemote(attempt, { type: 'offer', sdp });
    } catch {
      return; // no offer that this browser can read; the next attempt brings another
    }
    await this.describe(attempt, 'answer');
  }

  private async takeAnswer(sdp: string): Promise<void> {
    const { attempt } = this;
    if (!attempt) return;
    try {
      await this.setRemote(attempt, { type: 'answer', sdp });
    } catch {
      // A second answer: two offers went out closely, and what was taken answered the older one.
      const isSecond = attempt.connection.signalingState === 'stable';
      if (isSecond && this.attempt === attempt && !this.up) this.start();
    }
  }

  private async setRemote(attempt: Attempt, description: RTCSessionDescriptionInit): Promise<void> {
    await attempt.connection.setRemoteDescription(description);
    for (const candidate of attempt.earlyCandidates.splice(0)) addCandidate(attempt, candidate);
  }

  private takeCandidate({ candidate, sdpMid, sdpMLineIndex }: PeerSignal & { kind: 'ice' }): void {
    const { attempt } = this;
    if (!attempt) return;
    const init: RTCIceCandidateInit = { candidate, sdpMid, sdpMLineIndex };
    if (attempt.connection.remoteDescription) addCandidate(attempt, init);
    else attempt.earlyCandidates.push(init);
  }
}

/** One candidate that can't be used leaves the others. */
function addCandidate({ connection }: Attempt, candidate: RTCIceCandidateInit): void {
  connection.addIceCandidate(candidate).catch(() => {});
}

function fallbackIceServers(): RTCIceServer[] {
  return buildSettings.stunUrl === '' ? [] : [{ urls: [buildSettings.stunUrl] }];
}
