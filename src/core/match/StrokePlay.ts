/**
 * The strokes of a match: finds them, or takes them as another device found them, puts the new ball into play and
 * books the hit.
 */
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import type { BallState } from '#core/physics/physicsConfig';
import type { AssistLevel } from '#core/strokes/measuredAssist';
import type { ShotIntent } from '#core/strokes/shotShapes';
import { copyBall } from './copyState';
import { countHit, plainStroke, type StrokeFacts } from './countHit';
import { enterPhase } from './enterPhase';
import type { FreeBall } from './FreeBall';
import { LabRally } from './LabRally';
import type { MatchRules, RubberKind } from './matchRules';
import type { EngineName, ForcedHit, LastHit, MatchEvent, MatchState } from './matchState';
import type { PhysicsVariant } from './PointPhysics';
import { findContact, isFloatChop, mayMeetBall, playContact, shotLabel, type Turn } from './racketHits';
import { mayStrike } from './referee';
import type { Scorekeeper } from './Scorekeeper';
import { intendedServe, swungServe } from './serving';

const sides = [0, 1] as const;
const tickEnd = 65535; // subticks

/**
 * Strokes arrive in three ways: found during a rally, struck as a serve, or forced from outside.
 * All of them end in book, which announces the hit before the referee hears of it.
 */
export class StrokePlay {
  /**
   * MatchSim clears it before each tick. If a tick books several hits, the last one stays.
   */
  lastHit: LastHit | null = null; // of the last tick

  private readonly lab: LabRally | null; // null in the other engines

  constructor(
    private readonly engine: EngineName,
    private readonly profile: MeasuredProfile | null,
    private readonly rubbers: readonly [RubberKind, RubberKind],
    private readonly rules: MatchRules,
    assist: AssistLevel,
    private readonly freeBall: FreeBall,
    private readonly keeper: Scorekeeper,
    private readonly emit: (event: MatchEvent) => void,
  ) {
    const inLab = engine === 'lab' && profile;
    // The lab engine plays the whole tick itself and reports each stroke through this callback,
    // which books it without flying the rest of the tick.
    this.lab = inLab
      ? new LabRally(profile, rubbers, assist, rules, freeBall, (state, stroke, { physics }, at, ordinal) => {
          this.book(state, stroke, physics, subtickOf(at), ordinal);
        })
      : null;
  }

  /** A tick of a rally: strokes, flight and contacts. */
  rally(state: MatchState, turn: Turn): void {
    const { physics } = turn;
    if (this.lab && physics.setup) this.lab.play(state, turn, physics.setup);
    else if (!this.meetRackets(state, turn)) this.freeBall.fly(state, physics, physics.dt);
  }

  /** The first side whose racket meets the ball has the tick. */
  private meetRackets(state: MatchState, turn: Turn): boolean {
    const { engine, freeBall } = this;
    const { physics } = turn;
    let ahead: BallState | null = null;
    // Side 0 is tried first and wins the tick if both rackets could meet the ball.
    for (const side of sides) {
      if (!mayMeetBall(state, state.ball, side, turn, this.rules)) continue;
      // Worked out once at most and shared by both sides; skipped when neither may meet the ball.
      ahead ??= freeBall.lookAhead(state.ball, physics);
      const contact = findContact(state, ahead, side, turn, engine);
      if (!contact) continue;

      const stroke = playContact(state, ahead, side, contact, turn, this.rubbers[side]);
      state.ball = stroke.ball;
      const subtick = engine === 'classic' ? tickEnd : subtickOf(stroke.at);
      // Booked before the rest of the tick is flown, so that lastHit holds the ball as it left the
      // racket.
      this.book(state, stroke, physics, subtick, 0);
      this.flyRest(state, physics, subtick);
      return true;
    }
    return false;
  }

  /** The server strikes the ball, as it is in `from`. */
  serve(state: MatchState, from: BallState, intent: ShotIntent | undefined, physics: PhysicsVariant): void {
    const { config, bySide } = physics;
    const { server } = state.rally;
    const racket = state.rackets[server];
    const chop = state.chop[server];
    const served = intent
      ? intendedServe(from, intent, this.rubbers[server], server, physics, this.profile, this.engine)
      : swungServe(from, racket, chop, server, bySide[server], this.profile);
    state.ball = copyBall(served);
    // Must come before book: the referee may end the rally on this hit, and entering the rally
    // afterwards would undo that.
    enterPhase(state, 'rally');
    const shot = intent ? null : shotLabel(isFloatChop(chop, racket, config), racket);
    // The serve uses up its tick, so no rest is flown and the ball moves on from the next tick.
    this.book(state, { ...plainStroke(server), shot }, physics, tickEnd, 0);
  }

  force(state: MatchState, hit: ForcedHit, physics: PhysicsVariant): void {
    const { side, overTable, arcade, subtick = tickEnd, contactOrdinal = 0 } = hit;
    // Read before the next line replaces the ball. A side that may not strike now has no incoming
    // ball.
    const incoming = mayStrike(state.rally, side) ? state.ball : null;
    state.ball = copyBall(hit.ball);
    // A hit can be forced while the ball is still held or tossed, which skips what is left of
    // those phases.
    if (state.phase !== 'rally') enterPhase(state, 'rally');
    const stroke: StrokeFacts = {
      side,
      overTable,
      incoming,
      tornado: arcade?.tornado ?? false,
      spinFault: hit.spinFault ?? null,
      shot: hit.shot ?? null,
      shape: hit.shape ?? null,
      rim: hit.rim ?? 0,
    };
    // The meter given with the hit is passed on; strokes found here pass none.
    this.book(state, stroke, physics, subtick, contactOrdinal, arcade?.meter);
    this.flyRest(state, physics, subtick);
  }

  /** The classic ball waits at the contact until the next tick. */
  private flyRest(state: MatchState, physics: PhysicsVariant, subtick: number): void {
    // A contact at a quarter of the tick is subtick 16384, which leaves about 0.75 of dt, or 6.25
    // ms of a 1/120 s tick.
    const rest = (physics.dt * (tickEnd - subtick)) / tickEnd;
    if (physics.setup && rest > 0) this.freeBall.fly(state, physics, rest);
  }

  private book(
    state: MatchState,
    stroke: StrokeFacts,
    { config }: PhysicsVariant,
    subtick: number,
    contactOrdinal: number,
    knownMeter?: number,
  ): void {
    const { side, overTable } = stroke;
    // The hit goes out first, because hear may end the rally and emit the point, which has to
    // follow its hit.
    this.emit(countHit(state, stroke, config.racket.swingScale, knownMeter));
    this.keeper.hear(state, { type: 'hit', side, overTable });
    this.lastHit = { side, ball: copyBall(state.ball), subtick, contactOrdinal, overTable };
  }
}

/**
 * Turns a fraction of the tick into a whole number from 0 to 65535, so 0.5 gives 32768. Fractions
 * outside 0 to 1 are clamped, and one that is not finite counts as the end of the tick.
 */
function subtickOf(fraction: number): number {
  if (!Number.isFinite(fraction)) return tickEnd;
  return Math.min(tickEnd, Math.max(0, Math.round(fraction * tickEnd)));
}
