/**
 * The ball between strokes: moves it, tells the players what it touched and the scorekeeper what that means.
 */
import { copy, copyInto, type Vec3, vec } from '#core/maths/vec3';
import { type FlightContact, flightStep, stepBallWithContacts } from '#core/physics/classicBall';
import { type ContactRecord, measuredStep, newContactBuffer } from '#core/physics/contactTimeline';
import { integrateMeasured } from '#core/physics/measuredFlight';
import type { BallState, Side } from '#core/physics/physicsConfig';
import type { MatchEvent, MatchState, RallyEvent } from './matchState';
import type { PhysicsVariant } from './PointPhysics';
import type { Scorekeeper } from './Scorekeeper';

const audibleBounce = 0.3; // m/s off the floor; a slower ball only rolls
/**
 * The steps here run without rackets, so the contacts they find are never strokes.
 */
const noPaddles: never[] = [];

/**
 * Works with either flight model: a variant with a `setup` takes the measured path, one without it
 * the classic path. Both end in the same four private methods, so events and rulings look alike
 * whichever model found the contact.
 */
export class FreeBall {
  /** The ball at the end of the tick if it met nothing; written by `lookAhead`. */
  readonly ahead: BallState = { pos: vec(), vel: vec(), spin: vec() };

  /**
   * Reused for each measured step, so its records must be read before the next one.
   */
  private readonly buffer = newContactBuffer();
  private readonly velBefore = vec();

  constructor(
    private readonly emit: (event: MatchEvent) => void,
    private readonly keeper: Scorekeeper,
  ) {}

  lookAhead(ball: BallState, { dt, config, setup }: PhysicsVariant): BallState {
    return setup
      ? integrateMeasured(ball, dt, setup.wind, setup.profile, this.ahead)
      : flightStep(ball, dt, config, this.ahead);
  }

  /** Moves the ball by `dt`, a tick or what is left of it. */
  fly(state: MatchState, { config, setup }: PhysicsVariant, dt: number): void {
    const { ball } = state;
    if (setup) {
      // One measured step can meet several things. They are reported in the buffer's order, and
      // only the first `count` items belong to this step.
      measuredStep(ball, dt, setup, noPaddles, this.buffer, null);
      for (let i = 0; i < this.buffer.count; i++) this.report(state, this.buffer.items[i]);
      return;
    }
    // The classic step writes its result into the same ball, so the speed before a bounce has to
    // be kept aside first.
    copyInto(this.velBefore, ball.vel);
    const { contact } = stepBallWithContacts(ball, dt, config, ball);
    if (contact) this.reportClassic(state, contact);
  }

  /** After the match the ball rolls out unheard. */
  flySilently({ ball }: MatchState, { config, setup, dt }: PhysicsVariant): void {
    // The contacts are left unread in the buffer: no event goes out and the scorekeeper hears
    // nothing.
    if (setup) measuredStep(ball, dt, setup, noPaddles, this.buffer, null);
    else stepBallWithContacts(ball, dt, config, ball);
  }

  /** Any contact of the measured timeline but a paddle's. */
  report(state: MatchState, record: ContactRecord): void {
    // The net's three parts become one kind of event with two flags: a cord gives `cord` true, a
    // post gives `post` true, and the mesh gives neither. A paddle's record matches no case and is
    // passed over.
    const { kind, side, pos, velIn, velOut } = record;
    switch (kind) {
      case 'table':
      case 'tableEdge':
        this.bounce(state, side, pos, velIn, velOut, kind === 'tableEdge');
        break;
      case 'netCord':
      case 'netMesh':
      case 'post':
        this.net(state, pos, kind === 'netCord', kind === 'post');
        break;
      case 'tableSide':
        this.tableSide(state, pos);
        break;
      case 'floor':
        this.floor(state, pos, velOut);
        break;
    }
  }

  private reportClassic(state: MatchState, contact: FlightContact): void {
    // The ball has already been moved, so this is its speed at the end of the step, used as the
    // speed after the contact.
    const { vel } = state.ball;
    switch (contact.type) {
      case 'table':
        this.bounce(state, contact.side, contact.pos, this.velBefore, vel, contact.edge === true);
        break;
      case 'net':
        this.net(state, contact.pos, contact.cord, contact.post === true);
        break;
      case 'tableSide':
        this.tableSide(state, contact.pos);
        break;
      case 'floor':
        this.floor(state, contact.pos, vel);
        break;
    }
  }

  private bounce(state: MatchState, side: Side, pos: Vec3, velIn: Vec3, velOut: Vec3, edge: boolean): void {
    // The vectors are copied because `velBefore` and the buffer are overwritten by later steps,
    // while an event may be read long after.
    const event = { type: 'bounce', side, pos: copy(pos), vIn: copy(velIn), vOut: copy(velOut) } as const;
    // The `edge` key is there only for an edge ball; an ordinary bounce carries no `edge: false`.
    this.emit(edge ? { ...event, edge } : event);
    // Told after the event has gone out, so that the bounce comes before anything the scorekeeper
    // announces because of it.
    this.tellReferee(state, { type: 'table', side });
  }

  private net(state: MatchState, pos: Vec3, cord: boolean, post: boolean): void {
    const event = { type: 'net', pos: copy(pos), cord } as const;
    this.emit(post ? { ...event, post } : event);
    this.tellReferee(state, { type: 'net' });
  }

  private tableSide(state: MatchState, pos: Vec3): void {
    this.emit({ type: 'tableSide', pos: copy(pos) });
    this.tellReferee(state, { type: 'tableSide' });
  }

  private floor(state: MatchState, pos: Vec3, velOut: Vec3): void {
    // Only the sound depends on the speed. A ball leaving the floor at 0.2 m/s makes no event, but
    // the referee still hears of the floor.
    if (velOut.y > audibleBounce) this.emit({ type: 'floor', pos: copy(pos) });
    this.tellReferee(state, { type: 'floor' });
  }

  private tellReferee(state: MatchState, event: RallyEvent): void {
    // A toss counts too, since a tossed ball that drops loses the serve. In other phases contacts
    // are still announced but no longer judged.
    if (state.phase === 'rally' || state.phase === 'toss') this.keeper.hear(state, event);
  }
}
