/**
 * One match, played on two devices at once.
 *
 * Each side steps the whole simulation without waiting for the other: its own racket is known, the opponent's is
 * guessed. What a player really did (a toss, an armed power shot, a hit) arrives late, with its tick and, for a
 * hit, the ball as it left the racket. The match then goes back to before that tick and plays on from there with
 * the action in its place. Played again, a tick has no hits but those on record, so nothing is solved twice.
 *
 * Only the host (side 0) decides points, and only once no late hit can undo them. Neither side takes a hit at its
 * word that its own ball makes impossible.
 */
import { MatchSim } from '#core/match/MatchSim';
import type {
  ForcedEvent,
  ForcedHit,
  HitEvent,
  MatchEvent,
  MatchState,
  PlayerInput,
  PointDecision,
} from '#core/match/matchState';
import { copyInto, distance, vec } from '#core/maths/vec3';
import { basePhysicsConfig, otherSide, type RacketPose, type Side } from '#core/physics/physicsConfig';
import type { MatchPhysics } from '#core/physics/physicsStamp';
import { serveHoldPosition } from '#core/strokes/toss';
import type { ActionPacket, Packet, PlayPacket, PointPacket } from './packets';
import { RemoteRacket } from './RemoteRacket';
import type { SharedMatch } from './sharedMatch';
import { TickHistory, type TickRecord } from './TickHistory';
import { decisionOf, isSameVerdict, isVerdict } from './verdicts';

const { tickRate } = basePhysicsConfig;
const reach = 180; // ticks that can be played again
const actionsKept = reach + 60; // ticks
const mostActions = 100; // on record, before the opponent's are refused; a second brings one or two
const slackMs = 80; // that a packet may be later than usual
const confirmSpan = 90; // ticks before a hit in which a guess at it may lie
const sameHitSpan = 45; // ticks; two hits of a side that are closer are one, seen again
const farthestHit = 0.5; // m from the ball as this side has it; an honest one is within 0.1

interface Action {
  tick: number;
  origin: 'local' | 'remote' | 'guessed';
  event: ForcedEvent;
}

/** A point that a late hit may still undo. */
interface OpenPoint {
  tick: number;
  point: PointDecision;
  events: MatchEvent[];
}

interface RollbackStats {
  rollbacks: number;
  lastRollbackDepth: number; // ticks
  predictedHits: number;
  mispredictions: number;
  doubted: number; // guest: points of the host that this side had seen otherwise
  lastCorrectionM: number; // by which the ball moved
  maxCorrectionM: number;
}

interface RollbackOptions {
  readonly localSide: Side;
  readonly firstServer: Side;
  readonly seed: number;
  readonly physics: MatchPhysics;
  readonly send: (packet: Packet) => void;
}

export class RollbackMatch {
  rttMs = 100; // of the link
  readonly opponent: RemoteRacket;
  readonly stats: RollbackStats = {
    rollbacks: 0,
    lastRollbackDepth: 0,
    predictedHits: 0,
    mispredictions: 0,
    doubted: 0,
    lastCorrectionM: 0,
    maxCorrectionM: 0,
  };

  private readonly sim: MatchSim;
  private readonly localSide: Side;
  private readonly remoteSide: Side;
  private readonly isHost: boolean;
  private readonly send: (packet: Packet) => void;

  private readonly history = new TickHistory(reach);
  private actions: Action[] = [];
  private rollbackTo: number | null = null; // the earliest tick that has changed
  private floorTick = 0; // up to here nothing changes any more
  private lateTick = 0; // up to here the player strikes nothing
  private guessesHits = true; // whether the opponent's guessed racket may strike

  private openPoint: OpenPoint | null = null; // host
  private pointsCommitted = 0; // host: decided for good; guest: taken over
  private readonly arrivedPoints: PointDecision[] = []; // guest: for the next new tick

  private shown: MatchEvent[]; // not yet handed out
  private readonly shownHits: [number, number] = [Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY]; // ticks

  // Written anew each tick.
  private readonly forced: ForcedEvent[] = [];
  private readonly mayHit: [boolean, boolean] = [false, false];
  private readonly options = { allowHit: this.mayHit, forced: this.forced };
  private readonly remoteInput: PlayerInput;
  private readonly inputs: [PlayerInput, PlayerInput];
  private readonly ballBefore = vec();

  constructor({ localSide, firstServer, seed, physics, send }: RollbackOptions) {
    const { config, engine, profile, arcade, rubbers } = physics;
    this.localSide = localSide;
    this.remoteSide = otherSide(localSide);
    this.isHost = localSide === 0;
    this.send = send;
    const rules = { firstServer, scoreAuthority: this.isHost, arcade, seed, rubbers };
    this.sim = new MatchSim({ ...rules, physics: engine, profile }, config);
    this.shown = this.sim.drainEvents();
    this.opponent = new RemoteRacket(this.remoteSide, config);
    this.remoteInput = { racket: this.opponent.drawnAt(0) };
    this.inputs = [this.remoteInput, this.remoteInput];
  }

  get tick(): number {
    return this.sim.state.tick;
  }

  get state(): MatchState {
    return this.sim.state;
  }

  /** The player's own racket, as a recent tick was played with it. */
  localRacketAt(tick: number): RacketPose {
    return this.history.at(tick)?.local.racket ?? this.state.rackets[this.localSide];
  }

  /**
   * Host: whether the guest has already served, while its ball came into play here only now. It had seen the last
   * rally end earlier, and would wait for ever.
   */
  get hasMissedServe(): boolean {
    const { phase, phaseTick, rally } = this.state;
    if (!this.isHost || phase !== 'serveReady' || rally.server !== this.remoteSide) return false;
    const readyTick = this.tick - phaseTick;
    const isMissed = ({ event, tick }: Action): boolean =>
      event.type === 'toss' && tick > this.floorTick && tick <= readyTick;
    return this.actions.some(isMissed);
  }

  receive(packet: PlayPacket): void {
    if (packet.type === 'racket') {
      this.opponent.add(packet.tick, packet.pose);
    } else if (packet.type === 'point') {
      this.takePoint(packet);
    } else if (packet.side === this.remoteSide) {
      if (packet.type === 'hit') this.dropGuesses(packet.tick - confirmSpan);
      this.insert(packet);
    }
  }

  /**
   * Plays up to a tick and returns what there is to show. `play` tells what the player does in a new tick. Up to
   * `lateTick` that comes too late for the other side, and the player strikes nothing.
   */
  advance(
    target: number,
    lateTick: number,
    play: (tick: number, match: RollbackMatch) => PlayerInput,
  ): MatchEvent[] {
    this.lateTick = lateTick;
    this.settle();
    if (this.tick < target) this.applyPoints();
    while (this.tick < target) this.playNew(play(this.tick + 1, this));
    this.commitPoint();
    this.forgetOld();
    return this.takeEvents();
  }

  takeEvents(): MatchEvent[] {
    const { shown } = this;
    this.shown = [];
    return shown;
  }

  /** The match as it stands, for both sides to go on from: nothing before it changes any more. */
  share(): SharedMatch {
    this.settle();
    this.applyPoints();
    this.commitPoint();
    this.floorTick = this.tick;
    this.actions = [];
    this.opponent.forgetAfter(this.tick);
    return { sim: this.state, points: this.pointsCommitted };
  }

  /** Goes on from a state that the other side shared. */
  load(state: MatchState, points: number): void {
    const { sim } = this;
    const opening = this.shown.some(({ type }) => type === 'serveReady');
    this.shown = [];
    this.applyPoints(); // they are part of the state, but nobody has seen them yet
    this.doubt([pointsOf(state, 0), pointsOf(state, 1)], sim.state.score.points[1]);
    const wasOver = sim.state.score.winner !== null;
    sim.restore(state);
    if (opening && state.phase === 'serveReady') {
      this.shown.push({ type: 'serveReady', server: state.rally.server });
    }
    const { winner } = state.score;
    if (winner !== null && !wasOver) this.shown.push({ type: 'match', winner });

    this.actions = [];
    this.opponent.forgetAfter(state.tick);
    this.rollbackTo = null;
    this.openPoint = null;
    this.floorTick = state.tick;
    this.pointsCommitted = points;
    this.guessesHits = true;
    if (this.isHost) {
      sim.settleAwaitingPoint();
      this.openPointOf(sim.drainEvents());
    }
  }

  /** Goes back to where a pause was asked for and returns the tick reached. A rally that is over stays so. */
  pauseAt(tick: number): number {
    return this.rewindTo(Math.max(tick, this.openPoint?.tick ?? 0));
  }

  /** Takes back the ticks after the given one, as far as they can be, and returns the tick reached. */
  rewindTo(tick: number): number {
    const target = Math.max(tick, this.floorTick);
    const next = this.history.at(target + 1);
    if (target >= this.tick || !next) return this.tick;
    this.sim.restore(next.before);
    this.actions = this.actions.filter((action) => action.tick <= target);
    if (this.rollbackTo !== null && this.rollbackTo > target) this.rollbackTo = null;
    if (this.openPoint && this.openPoint.tick > target) this.openPoint = null;
    for (const side of [0, 1] as const) {
      if (this.shownHits[side] > target) this.shownHits[side] = Number.NEGATIVE_INFINITY;
    }
    this.opponent.forgetAfter(target);
    return target;
  }

  /** Drops the guesses that nobody confirmed in time, and plays again what has changed. */
  private settle(): void {
    const late = this.tick - this.ticksIn(this.rttMs + slackMs);
    const missed = this.actions.find(({ origin, tick }) => origin === 'guessed' && tick < late);
    if (missed) {
      this.stats.mispredictions += 1;
      this.guessesHits = false;
      this.dropGuesses(missed.tick);
    }
    if (this.rollbackTo !== null) this.playAgainFrom(Math.max(this.rollbackTo, this.floorTick + 1));
    this.rollbackTo = null;
  }

  private playAgainFrom(start: number): void {
    const { sim, stats, ballBefore } = this;
    const end = this.tick;
    const record = this.history.at(start);
    if (start > end || !record) return;
    stats.rollbacks += 1;
    stats.lastRollbackDepth = end - start + 1;
    copyInto(ballBefore, sim.state.ball.pos);

    sim.restore(record.before);
    if (this.openPoint && this.openPoint.tick >= start) this.openPoint = null;
    while (this.tick < end) this.playAgain();

    stats.lastCorrectionM = distance(ballBefore, sim.state.ball.pos);
    stats.maxCorrectionM = Math.max(stats.maxCorrectionM, stats.lastCorrectionM);
  }

  private playNew(input: PlayerInput): void {
    const { sim, localSide, remoteSide, mayHit } = this;
    const record = this.history.add(this.tick + 1, sim.snapshot(), input);
    const { tick } = record;
    this.collectForced(tick);
    const isRepeated = this.isForced(localSide);
    mayHit[localSide] = !isRepeated && tick > this.lateTick;
    mayHit[remoteSide] = this.guessesHits && !this.isForced(remoteSide);
    this.step(record);

    const events = sim.drainEvents();
    for (const event of events) {
      if (event.type === 'hit') {
        if (!this.isForced(event.side, 'hit')) this.recordHit(event);
      } else if (event.type === 'toss') {
        if (event.side === localSide && !isRepeated) this.act(event);
      } else if (event.type === 'armed') {
        if (event.side === localSide && !this.isForced(localSide, 'arm')) {
          this.act({ type: 'arm', side: localSide });
        }
      }
      if (!this.isHost || !isVerdict(event)) this.show(event);
    }
    this.openPointOf(events);
  }

  private playAgain(): void {
    const record = this.history.at(this.tick + 1);
    if (!record) throw new Error(`tick ${this.tick + 1} is not on record`);
    record.before = this.sim.snapshot();
    this.collectForced(record.tick);
    this.mayHit.fill(false);
    this.step(record);

    const events = this.sim.drainEvents();
    for (const event of events) {
      if (event.type === 'hit' || event.type === 'serveReady') this.show(event);
    }
    this.openPointOf(events);
  }

  private step({ tick, local }: TickRecord): void {
    const { inputs, remoteInput, opponent } = this;
    const farthest = this.ticksIn(this.rttMs / 2) + 2;
    const isTossed = this.state.phase === 'toss';
    remoteInput.racket = isTossed ? opponent.servingAt(tick, farthest) : opponent.predictedAt(tick, farthest);
    inputs[this.localSide] = local;
    inputs[this.remoteSide] = remoteInput;
    this.sim.step(inputs, this.options);
  }

  private collectForced(tick: number): void {
    this.forced.length = 0;
    for (const { tick: at, origin, event } of this.actions) {
      if (at === tick && (origin !== 'remote' || this.isPossible(event))) this.forced.push(event);
    }
  }

  /** Whether the opponent can have done this in the next tick. */
  private isPossible(event: ForcedEvent): boolean {
    if (event.type !== 'hit') return true;
    const { phase, rally, ball } = this.state;
    const { pos } = event.ball;
    if (phase !== 'serveReady' && phase !== 'toss') return distance(pos, ball.pos) <= farthestHit;
    // A server may have gone elsewhere with the ball since the last of its poses that arrived.
    const held = serveHoldPosition(event.side, event.ball, this.sim.physics);
    return event.side === rally.server && distance(pos, { ...held, y: ball.pos.y }) <= farthestHit;
  }

  /** Whether this tick's course is on record for a side. Arming changes nothing of it. */
  private isForced(side: Side, type?: ForcedEvent['type']): boolean {
    for (const event of this.forced) {
      if (event.side === side && (type ? event.type === type : event.type !== 'arm')) return true;
    }
    return false;
  }

  /** Puts on record what the player just did, and tells the opponent. */
  private act(event: ForcedEvent): void {
    const { tick } = this;
    this.actions.push({ tick, origin: 'local', event });
    this.send({ ...event, tick });
  }

  private recordHit({ side, shape, rim, shot, tornado }: HitEvent): void {
    const { lastHit, state } = this.sim;
    if (lastHit?.side !== side) return;
    const hit: ForcedHit = { type: 'hit', ...lastHit };
    if (shape) hit.shape = shape;
    if (rim) hit.rim = rim;
    if (shot) hit.shot = shot;
    if (state.spinFault) hit.spinFault = state.spinFault.kind;
    if (state.arcade) hit.arcade = { meter: state.arcade.meter[side], tornado: tornado === true };
    if (side === this.localSide) {
      this.act(hit);
      this.guessesHits = true;
    } else {
      this.actions.push({ tick: this.tick, origin: 'guessed', event: hit });
      this.stats.predictedHits += 1;
    }
  }

  /** Puts an action of the opponent in its place, or as near as the match can still go back. */
  private insert(packet: ActionPacket): void {
    if (this.actions.length >= mostActions) return;
    const tick = Math.max(packet.tick, this.floorTick + 1, this.tick - reach + 1);
    this.actions.push({ tick, origin: 'remote', event: packet });
    this.change(tick);
  }

  private dropGuesses(from: number): void {
    const isDropped = ({ origin, tick }: Action): boolean => origin === 'guessed' && tick >= from;
    for (const action of this.actions) if (isDropped(action)) this.change(action.tick);
    this.actions = this.actions.filter((action) => !isDropped(action));
  }

  private change(tick: number): void {
    if (tick <= this.tick) this.rollbackTo = Math.min(this.rollbackTo ?? tick, tick);
  }

  private show(event: MatchEvent): void {
    if (event.type === 'hit') {
      const { shownHits, tick } = this;
      if (Math.abs(tick - shownHits[event.side]) < sameHitSpan) return;
      shownHits[event.side] = tick;
    }
    this.shown.push(event);
  }

  private openPointOf(events: readonly MatchEvent[]): void {
    if (!this.isHost || !events.some(isVerdict)) return;
    const { tick, state } = this;
    this.openPoint = { tick, point: decisionOf(events, state.score), events: events.filter(isVerdict) };
  }

  /** Decides the open point for good, once no hit of the opponent can be on its way that would undo it. */
  private commitPoint(): void {
    const { openPoint } = this;
    if (!openPoint || this.tick - openPoint.tick < this.ticksIn(this.rttMs / 2 + slackMs)) return;
    if (this.opponent.latestTick < openPoint.tick) return; // nobody knows yet what the guest did
    // The point may rest on a hit that the opponent never made.
    if (this.actions.some(({ origin, tick }) => origin === 'guessed' && tick <= openPoint.tick)) return;
    this.openPoint = null;
    this.floorTick = Math.max(this.floorTick, openPoint.tick);
    this.pointsCommitted += 1;
    this.send({ type: 'point', index: this.pointsCommitted, point: openPoint.point });
    this.shown.push(...openPoint.events);
  }

  private takePoint({ index, point }: PointPacket): void {
    if (this.isHost || index <= this.pointsCommitted) return;
    this.pointsCommitted = index;
    this.arrivedPoints.push(point);
    // The host's hits came before its point: what is still a guess never happened. With it the rally would have
    // ended later here than there, and the next serve would begin late.
    this.dropGuesses(0);
  }

  private applyPoints(): void {
    for (const point of this.arrivedPoints) this.applyPoint(point);
    this.arrivedPoints.length = 0;
  }

  /**
   * Guest: counts what the host gives itself, or takes away, unlike the match was seen here. After a broken line only
   * points that were written down are `won`: without a word of the host this side guesses that it misses.
   */
  private doubt([hosts, own]: readonly [number, number], won: number): void {
    if (!this.isHost) this.stats.doubted += Math.max(0, hosts - pointsOf(this.state, 0), won - own);
  }

  /** Where the rally ended: the next serve begins when it does at the host, however late the word comes. */
  private applyPoint(point: PointDecision): void {
    const { sim } = this;
    this.doubt(point.score.points, pointsOf(sim.state, 1));
    if (!isSameVerdict(sim.state.rally.outcome, point)) this.dropLastHit();
    const now = this.tick;
    const { awaitingPoint, phaseTick } = sim.state;
    const rallyEnd = awaitingPoint ? Math.max(now - phaseTick, now - reach, this.floorTick) : now;
    const next = rallyEnd < now ? this.history.at(rallyEnd + 1) : null;
    if (next) sim.restore(next.before);
    sim.applyRemotePoint(point);
    this.floorTick = this.tick;
    this.shown.push(...sim.drainEvents());
    while (this.tick < now) this.playAgain();
  }

  /**
   * The host decided otherwise than the rally ended here, or before it did: it had not heard of the player's last
   * hit. Without that hit the match goes on here as it does there.
   */
  private dropLastHit(): void {
    const { actions } = this;
    for (let i = actions.length - 1; i >= 0; i--) {
      const { origin, event, tick } = actions[i];
      if (origin !== 'local' || event.type !== 'hit' || tick <= this.floorTick) continue;
      actions.splice(i, 1);
      this.playAgainFrom(tick);
      return;
    }
  }

  private forgetOld(): void {
    const oldest = this.tick - actionsKept;
    if (this.actions.some(({ tick }) => tick < oldest)) {
      this.actions = this.actions.filter(({ tick }) => tick >= oldest);
    }
    this.opponent.forgetBefore(this.tick - 2 * reach);
  }

  /** Nothing is worth waiting for longer than the match can go back, however slow the link claims to be. */
  private ticksIn(ms: number): number {
    return Math.min(reach, Math.ceil((ms / 1000) * tickRate));
  }
}

/** With the one that a rally has brought and nobody has written down yet. */
function pointsOf({ score, rally, awaitingPoint }: MatchState, side: Side): number {
  const { outcome } = rally;
  return score.points[side] + (awaitingPoint && outcome?.kind === 'point' && outcome.winner === side ? 1 : 0);
}
