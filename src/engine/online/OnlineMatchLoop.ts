/**
 * One side of a match between two devices.
 *
 * Both play by the host's clock: tick n is due n tick lengths after `startAt`. After a pause or a lost link one side
 * sends the whole match, and both go on from there after a countdown, with `startAt` moved by the time that passed.
 * A host that hears nothing doesn't play on alone either: it takes back what had no opponent and waits.
 *
 * Times are ms on this device's wall clock, but for `startAt` and `resumeAt`, which are of the host's.
 */
import { defaultMatchRules } from '#core/match/matchRules';
import type { MatchEvent, MatchState, PlayerInput } from '#core/match/matchState';
import { serverFor } from '#core/match/scoring';
import { clamp } from '#core/maths/detMath';
import { basePhysicsConfig, otherSide, type RacketPose, type Side } from '#core/physics/physicsConfig';
import { type MatchPhysics, setupMatchPhysics } from '#core/physics/physicsStamp';
import type { EngineControl, EngineLoop, LoopThread } from '#engine/EngineLoop';
import { PlayerHand } from '#engine/PlayerHand';
import { snapshotView } from '#engine/snapshotView';
import type { EngineFrame, EngineStats, InitOnline, OnlineStatus } from '#wire/engineProtocol';
import { ClockSync } from './ClockSync';
import { decodePacket, encodePacket, isReliablePacket, type Packet, type PlayPacket } from './packets';
import { RacketArrivals } from './RacketArrivals';
import { RacketDelay } from './RacketDelay';
import { RollbackMatch } from './RollbackMatch';
import { parseSharedMatch } from './sharedMatch';

const { tickRate } = basePhysicsConfig;
const tickMs = 1000 / tickRate;
const leadMs = 3000; // from the word to start or resume until play
const probeMs = 200;
const mostTicks = 60; // in one go, to catch up
const racketsSent = 4; // at most, in one go
const silenceMs = 1000; // after which the host holds: a browser takes seconds to see that a link is dead
const lateTicks = 0.25 * tickRate; // what is later is past for the other side
const earlyTicks = 0.25 * tickRate; // by which nothing honest is ahead
const pauseSlackMs = 500; // that a pause may come later than a packet would
const syncPatienceMs = 3000; // after which a reloaded host believes that nobody has the match
const countdownSlackMs = 20; // by which a countdown may be off before the page is told

interface Countdown {
  s: 'countdown' | 'resuming';
  end: number; // host time
  latest: number; // the clocks may not be compared yet, but it never lasts longer than this
  at: number; // as last told
}

type StartPacket = Extract<Packet, { type: 'start' }>;
type SyncPacket = Extract<Packet, { type: 'sync' }>;
type Pause = Extract<OnlineStatus, { s: 'paused' }>;

export class OnlineMatchLoop implements EngineLoop {
  private readonly side: Side;
  private readonly isHost: boolean;
  private readonly physics: MatchPhysics;
  private readonly physicsHash: string;
  private readonly player: PlayerHand;

  private match: RollbackMatch | null = null;
  private startAt = 0; // host time of tick 0
  private needsSync: boolean; // the peer may have a match that this side lost
  private readonly known: readonly [number, number]; // where it goes on when the peer has lost it too
  private isAsked = false; // guest: the host lost the match and waits for it
  private syncedTick = -1; // from which both sides last went on
  private pause: Pause | null = null; // a guest stands still until the host's word
  private isPauseOn = false; // until the server ends it
  private status: OnlineStatus['s'] | null = null; // as last told
  private countdown: Countdown | null = null;

  private linkUp = false;
  private heardAt = 0;
  private identifiedAt: number | null = null; // when the peer on this link showed that it runs the same physics
  private refused = false; // it runs another
  private readonly clock = new ClockSync();
  private firstOffset = 0; // guest: host time minus ours, until a probe on this link has told it
  private probe = { id: 0, sentAt: Number.NEGATIVE_INFINITY };

  private lastSentTick = 0; // whose racket the peer was told
  private readonly arrivals = new RacketArrivals();
  private readonly racketDelay = new RacketDelay();
  private readonly traffic = { packetsIn: 0, packetsOut: 0, bytesIn: 0, bytesOut: 0 };
  private stepMs = 0; // of the last advance
  private lagTicks = 0;

  /** Throws for physics that no match may run. */
  constructor(
    { side, needsSync, physics, physicsHash, points = [0, 0] }: InitOnline,
    private readonly thread: LoopThread,
  ) {
    this.side = side;
    this.isHost = side === 0;
    this.needsSync = needsSync;
    this.known = points;
    this.physics = setupMatchPhysics(physics);
    this.physicsHash = physicsHash;
    this.player = new PlayerHand(side);
  }

  pose(time: number, pose: RacketPose): void {
    this.player.pose(time, pose);
  }

  control(message: EngineControl, now: number): void {
    switch (message.k) {
      case 'net':
        this.receive(message.buf, now);
        break;
      case 'link':
        this.setLink(message.up, now);
        break;
      case 'freeze':
        this.freeze({ s: 'paused', side: message.side, tick: message.tick, until: message.until }, now);
        break;
      case 'thaw':
        this.thaw(now);
        break;
      default:
        this.player.control(message, this.match?.state ?? null);
    }
  }

  pump(now: number): EngineFrame | null {
    if (this.linkUp && now - this.probe.sentAt >= probeMs) this.sendProbe(now);
    if (this.mayStart(now)) this.start(now);
    this.holdInSilence(now);
    const { match } = this;
    if (!match) return null;

    const due = Math.min(Math.floor(this.matchTime(now)), this.pause?.tick ?? Number.POSITIVE_INFINITY);
    this.lagTicks = 0;
    if (!this.linkUp || this.status === 'paused-link' || due <= match.tick) return null;
    if (this.status !== 'playing' && !this.pause) this.tell({ s: 'playing' });
    this.needsSync = false;

    const begun = this.thread.now();
    const events = match.advance(Math.min(due, match.tick + mostTicks), due - lateTicks, this.playTick);
    this.sendRackets(match);
    this.stepMs = this.thread.now() - begun;
    this.lagTicks = due - match.tick;
    if (match.hasMissedServe) this.share(match, now);
    return this.frame(match, now, events);
  }

  private readonly playTick = (tick: number, match: RollbackMatch): PlayerInput =>
    this.player.play(this.timeOf(tick), match.state);

  /** Host time minus ours. */
  private get offset(): number {
    if (this.isHost) return 0;
    return this.clock.isMeasured ? this.clock.offset : this.firstOffset;
  }

  /** In ticks, with fractions. */
  private matchTime(now: number): number {
    return (now + this.offset - this.startAt) / tickMs;
  }

  private timeOf(tick: number): number {
    return this.startAt + tick * tickMs - this.offset;
  }

  // The link

  private setLink(up: boolean, now: number): void {
    if (up === this.linkUp || this.refused) return;
    this.linkUp = up;
    if (!up) {
      this.identifiedAt = null;
      this.isAsked = false;
      this.firstOffset = this.offset;
      this.clock.forget();
      if (this.match) this.tell({ s: 'paused-link' });
      if (this.needsSync) this.match = null; // begun anew without the peer's word, and not played yet
      return;
    }
    this.heardAt = now;
    this.identify();
    if (this.needsSync) this.send({ type: 'sync-request' });
    else if (this.pause) this.tell(this.pause);
    else if (this.isHost && this.match) this.share(this.match, now);
  }

  /** Back to the last tick that the guest was heard to have played, until it is heard again. */
  private holdInSilence(now: number): void {
    const { match } = this;
    if (!this.isHost || !match || this.status !== 'playing' || now - this.heardAt <= silenceMs) return;
    match.rewindTo(match.opponent.latestTick);
    this.tell({ s: 'paused-link' });
    this.show(match, now);
  }

  private noteWord(now: number): void {
    this.holdInSilence(now); // this device may have slept, and the timer comes after the messages
    this.heardAt = now;
    const isHeld = this.isHost && this.linkUp && this.status === 'paused-link';
    if (isHeld && this.match) this.share(this.match, now);
  }

  private identify(): void {
    this.send({ type: 'ident', hash: this.physicsHash });
  }

  private readonly send = (packet: Packet): void => {
    const buf = encodePacket(packet);
    this.traffic.packetsOut += 1;
    this.traffic.bytesOut += buf.byteLength;
    this.thread.post({ k: 'send', buf, reliable: isReliablePacket(packet) });
  };

  private receive(buf: ArrayBuffer, now: number): void {
    this.traffic.packetsIn += 1;
    this.traffic.bytesIn += buf.byteLength;
    const packet = this.refused ? null : decodePacket(buf);
    if (!packet) return;
    this.noteWord(now);
    switch (packet.type) {
      case 'ident':
        if (packet.hash === this.physicsHash) this.identifiedAt ??= now;
        else this.refuse();
        break;
      case 'ping':
        this.send({ ...packet, type: 'pong', tRemote: now + this.offset });
        break;
      case 'pong':
        this.clock.addSample(packet.t, packet.tRemote, now);
        if (this.match) this.match.rttMs = this.clock.rtt;
        this.correctCountdown();
        if (this.isAsked && !this.isPauseOn) this.answer(now);
        break;
      case 'start':
      case 'sync-request':
        this.answerHost(packet, now);
        break;
      case 'sync':
        this.takeShared(packet, now);
        break;
      default:
        this.hear(packet, now);
    }
  }

  /** Of the guest. A host that begins anew while there is a match has only missed the answer to its request. */
  private answerHost(packet: StartPacket | { type: 'sync-request' }, now: number): void {
    if (this.isHost || this.identifiedAt === null) return;
    if (this.match) {
      this.isAsked = true;
      if (this.clock.isMeasured && !this.isPauseOn) this.answer(now);
    } else if (packet.type === 'start') {
      this.needsSync = false;
      this.firstOffset = packet.startAt - leadMs - now;
      this.begin(packet.firstServer, packet.seed, packet.startAt, now);
    }
  }

  /** Not before the clocks are compared: a page loaded anew has set its own. */
  private answer(now: number): void {
    this.isAsked = false;
    if (this.match) this.share(this.match, now);
  }

  private refuse(): void {
    this.refused = true;
    this.identifiedAt = null;
    this.match = null;
    this.tell({ s: 'physics-mismatch', reason: 'peer' });
  }

  /** What the opponent did, and what the host decided. */
  private hear(packet: PlayPacket, now: number): void {
    const { match, pause } = this;
    if (!match) return;
    if (packet.type !== 'point') {
      const late = this.matchTime(now) - packet.tick;
      if (late < -earlyTicks) {
        // From before both went back to an earlier tick. Or this device slept, and its clock with it.
        if (this.isHost && this.status === 'playing') this.share(match, now);
        return;
      }
      if (packet.type === 'racket') {
        this.arrivals.add(now, packet.tick);
        this.racketDelay.arrival(late);
      }
      // From before both went on together, or from ticks that a pause took back.
      if (packet.tick <= this.syncedTick || (pause && packet.tick > pause.tick)) return;
    }
    match.receive(packet);
  }

  private sendProbe(now: number): void {
    this.probe = { id: (this.probe.id + 1) % 65536, sentAt: now };
    this.send({ type: 'ping', id: this.probe.id, t: now });
  }

  private sendRackets(match: RollbackMatch): void {
    const reached = match.tick;
    const first = Math.max(this.lastSentTick + 1, reached - racketsSent + 1);
    for (let tick = first; tick <= reached; tick++) {
      this.send({ type: 'racket', tick, pose: match.localRacketAt(tick) });
    }
    this.lastSentTick = reached;
  }

  // Start, pause and resume

  private mayStart(now: number): boolean {
    if (!this.isHost || this.match || this.isPauseOn) return false;
    if (!this.linkUp || this.identifiedAt === null) return false;
    return this.clock.ready && (!this.needsSync || now - this.identifiedAt >= syncPatienceMs);
  }

  private start(now: number): void {
    const { random } = this.thread;
    const firstServer = random() < 0.5 ? 0 : 1;
    const seed = this.physics.arcade ? Math.floor(random() * 2 ** 32) : 0;
    if (Math.max(...this.known) > 0) {
      this.match = this.newMatch(firstServer, seed);
      setScore(this.match.state, this.known);
      this.share(this.match, now);
      return;
    }
    const startAt = now + leadMs;
    this.send({ type: 'start', startAt, firstServer, seed });
    this.begin(firstServer, seed, startAt, now);
  }

  private begin(firstServer: Side, seed: number, startAt: number, now: number): void {
    this.match = this.newMatch(firstServer, seed);
    this.startAt = startAt;
    this.countDown(this.match, 'countdown', startAt, now);
  }

  private newMatch(firstServer: Side, seed: number): RollbackMatch {
    const { side, physics, send, clock } = this;
    const match = new RollbackMatch({ localSide: side, firstServer, seed, physics, send });
    if (clock.count > 0) match.rttMs = clock.rtt;
    return match;
  }

  /** Sends the match as it stands, for both to go on from. */
  private share(match: RollbackMatch, now: number): void {
    const shared = match.share();
    const resumeAt = now + this.offset + leadMs;
    const { tick } = match;
    this.identify(); // the peer's request may come before this side knows that the link is up
    this.send({ type: 'sync', tick, resumeAt, state: JSON.stringify(shared) });
    this.resume(match, resumeAt, now);
  }

  private takeShared({ tick, resumeAt, state }: SyncPacket, now: number): void {
    // The host decides points, so it takes a match only when it has lost its own.
    if (this.identifiedAt === null || (this.isHost && !this.needsSync)) return;
    const shared = parseSharedMatch(state, this.physics);
    if (shared?.sim.tick !== tick) return;
    if (this.isHost && !mayFollow(this.known, shared.sim.score.points)) return;
    if (!this.match) {
      this.match = this.newMatch(0, 0);
      setScore(this.match.state, this.known);
    }
    this.match.load(shared.sim, shared.points);
    this.needsSync = false;
    this.firstOffset = resumeAt - leadMs - now;
    this.resume(this.match, resumeAt, now);
    this.show(this.match, now);
  }

  private resume(match: RollbackMatch, resumeAt: number, now: number): void {
    const { tick } = match;
    this.pause = null;
    this.isPauseOn = false; // a page without a line to the server has missed its end
    this.syncedTick = tick;
    this.lastSentTick = tick;
    this.startAt = resumeAt - tick * tickMs;
    this.countDown(match, 'resuming', resumeAt, now);
  }

  private freeze(pause: Pause, now: number): void {
    if (this.refused || this.isPauseOn || pause.tick <= this.syncedTick) return;
    this.isPauseOn = true;
    const { match } = this;
    if (match) {
      const earliest = match.tick - (this.clock.rtt + pauseSlackMs) / tickMs;
      pause.tick = Math.round(clamp(pause.tick, earliest, match.tick + earlyTicks));
      if (match.tick > pause.tick) pause.tick = match.pauseAt(pause.tick);
    }
    this.pause = pause;
    this.tell(pause);
    if (match) this.show(match, now);
  }

  /** The host ends a pause; the guest waits for its word. */
  private thaw(now: number): void {
    const { match } = this;
    this.isPauseOn = false;
    if (this.isAsked && this.clock.isMeasured) this.answer(now);
    if (!match && this.identifiedAt !== null) this.identifiedAt = now; // the guest answers only now
    if (!this.isHost || !this.pause || !match) return;
    this.pause = null;
    if (this.linkUp) this.share(match, now);
    else this.tell({ s: 'paused-link' });
    this.show(match, now);
  }

  // What the page is told

  private tell(status: OnlineStatus): void {
    this.status = status.s;
    this.thread.post({ k: 'online', status });
  }

  private countDown(match: RollbackMatch, s: Countdown['s'], end: number, now: number): void {
    const latest = now + leadMs;
    this.countdown = { s, end, latest, at: Math.min(end - this.offset, latest) };
    this.tellCountdown(match, this.countdown);
  }

  /** The clocks are compared better with every probe. */
  private correctCountdown(): void {
    const { match, countdown } = this;
    if (!match || !countdown || this.status !== countdown.s) return;
    const at = Math.min(countdown.end - this.offset, countdown.latest);
    if (Math.abs(at - countdown.at) < countdownSlackMs) return;
    countdown.at = at;
    this.tellCountdown(match, countdown);
  }

  private tellCountdown({ state }: RollbackMatch, { s, end, at }: Countdown): void {
    const { score, rally } = state;
    const points: [number, number] = [score.points[0], score.points[1]];
    if (s === 'countdown') this.tell({ s, startAt: end, at });
    else this.tell({ s, resumeAt: end, at, points, server: rally.server });
  }

  /** The match where it stands still. */
  private show(match: RollbackMatch, now: number): void {
    this.thread.post({ k: 'frame', ...this.frame(match, now, match.takeEvents()) });
  }

  private frame(match: RollbackMatch, now: number, events: MatchEvent[]): EngineFrame {
    this.racketDelay.step();
    const { side, racketDelay } = this;
    const own = this.player.latest ?? match.state.rackets[side];
    const other = match.opponent.drawnAt(this.matchTime(now) - racketDelay.ticks);
    const { rollbacks } = match.stats;
    const time = this.timeOf(match.tick);
    const view = snapshotView(match.state, time, side === 0 ? [own, other] : [other, own], rollbacks);
    return { view, events, stats: this.figures(match, now) };
  }

  private figures({ stats, tick, opponent }: RollbackMatch, now: number): EngineStats {
    const { clock, arrivals } = this;
    const isMeasured = clock.count > 0;
    return {
      stepMs: this.stepMs,
      ticksPerSecond: tickRate,
      rttMs: isMeasured ? clock.rtt : null,
      jitterMs: isMeasured ? clock.jitter : null,
      rollbacks: stats.rollbacks,
      lastRollbackDepth: stats.lastRollbackDepth,
      mispredictions: stats.mispredictions,
      predictedHits: stats.predictedHits,
      lagTicks: this.lagTicks,
      net: {
        clockOffsetMs: this.offset,
        loss: arrivals.loss,
        remoteAgeMs: Math.max(0, (tick - opponent.latestTick) * tickMs),
        interpDelayMs: this.racketDelay.ticks * tickMs,
        maxGapMs: arrivals.maxGapMs(now),
        lastCorrectionM: stats.lastCorrectionM,
        maxCorrectionM: stats.maxCorrectionM,
        doubted: stats.doubted,
        host: this.isHost,
        ...this.traffic,
      },
    };
  }
}

/** Whether a host that lost the match may have decided this score: its page may have missed the last point. */
function mayFollow(known: readonly [number, number], [near, far]: readonly [number, number]): boolean {
  const more = [near - known[0], far - known[1]];
  return Math.min(...more) >= 0 && more[0] + more[1] <= 1;
}

/** Whoever has the ball in hand serves, and from there on the sides take turns as usual. */
function setScore({ score, rally }: MatchState, points: readonly [number, number]): void {
  score.points = [points[0], points[1]];
  if (serverFor(score, defaultMatchRules) !== rally.server) score.firstServer = otherSide(score.firstServer);
}
