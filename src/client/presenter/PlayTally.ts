/**
 * What has happened in a match so far: the counts for telemetry and the debug interface, and the little that one
 * event must know of those before it.
 *
 * `speedFactor` turns the simulation's speeds into real ones.
 */

import type { HitEvent, MatchEvent, PointEvent, ShotLabel } from '#core/match/matchState';
import type { Vec3 } from '#core/maths/vec3';
import { type BallState, otherSide, type Side } from '#core/physics/physicsConfig';
import type { ShotShape } from '#core/strokes/shotShapes';
import type { MatchFigures } from '#ui/menus/matchHighlight';
import { type BounceKind, bounceKind } from '#view/spinKinds';
import { RallyStats } from './RallyStats';

type TossEvent = Extract<MatchEvent, { type: 'toss' }>;
export type BounceEvent = Extract<MatchEvent, { type: 'bounce' }>;

/** A hit as the player sees it. */
export interface Stroke {
  event: HitEvent;
  isLocal: boolean;
  isWhip: boolean; // the player's paddle whipped through it
  speed: number; // real, m/s
  ball: BallState; // leaving the paddle
}

/** A bounce on the table as the player sees it. */
export interface Bounce {
  event: BounceEvent;
  isLocal: boolean; // on the player's half
  kind: BounceKind | null;
  isEdge: boolean; // an edge ball that counts
  isReturn: boolean; // a ball that the player returned has landed
}

type ShapeCounts = Record<'smashes' | 'lobs' | 'dropShots' | 'flicks' | 'highTosses' | 'rimHits', number>;

const countOf: Readonly<Record<ShotShape, keyof ShapeCounts>> = {
  smash: 'smashes',
  lob: 'lobs',
  drop: 'dropShots',
  push: 'dropShots',
  flick: 'flicks',
};

const rimHit = 0.5;
const remembered = 6; // hits and bounces

interface LastHit {
  side: Side;
  shot: ShotLabel | null;
  shape: ShotShape | null;
  rim: number;
  spin: Vec3; // rad/s
  vel: Vec3; // m/s
}

interface RecentHit {
  side: Side;
  shape: ShotShape | null;
  rim: number;
  speed: number; // real, m/s
  pos: Vec3;
}

interface BounceRecord {
  side: Side;
  vIn: Vec3;
  vOut: Vec3;
  kind: BounceKind | null;
}

export class PlayTally {
  hits = 0; // of both sides
  localHits = 0;
  lastLocalHitSpeed = 0; // real, m/s
  fastestShot = 0; // of the player, m/s
  returns = 0; // of the player, that landed
  points = 0; // of the player
  deficit = 0; // the most points that the player was behind
  longestRun = 0; // points that the player won in a row
  spinFaults = 0; // points that the player lost to misread spin
  edges = 0; // edge balls that counted
  corkShots = 0;
  floats = 0;
  ghostServes = 0; // the player's serves that died where they landed
  whips = 0;
  readonly shapes: ShapeCounts = {
    smashes: 0,
    lobs: 0,
    dropShots: 0,
    flicks: 0,
    highTosses: 0,
    rimHits: 0,
  };
  readonly tornados: [number, number] = [0, 0]; // power shots, the player's first
  readonly rallies = new RallyStats();

  lastHit: LastHit | null = null;
  lastBounce: BounceRecord | null = null;
  readonly recentHits: RecentHit[] = [];
  readonly recentBounces: BounceRecord[] = [];

  rallyServer: Side = 0;
  rallyHits = 0; // of the rally, until the next serve
  rallyLive = false;

  private run = 0; // points in a row, up to now
  private serving: { side: Side; struck: boolean } | null = null;
  private returnPending = false; // the player hit a ball back, and it has not landed

  constructor(
    private readonly localSide: Side,
    private readonly speedFactor: number,
  ) {}

  serveReady(server: Side): void {
    this.rallyServer = server;
    this.rallyHits = 0;
  }

  toss({ side, height }: TossEvent): void {
    this.serving = { side, struck: false };
    if (side === this.localSide && height) this.shapes.highTosses += 1;
  }

  /** `ball` is the ball as the hit's frame shows it. */
  hit(event: HitEvent, ball: BallState, isWhip: boolean): Stroke {
    const { side, shot = null, shape = null, rim = 0, pos } = event;
    const isLocal = side === this.localSide;
    const stroke: Stroke = {
      event,
      isLocal,
      isWhip: isLocal && isWhip,
      speed: event.speed * this.speedFactor,
      ball,
    };
    this.hits += 1;
    this.rallyHits += 1;
    this.rallies.hit();
    this.rallyLive = true;
    const isServe = this.strikesServe(side);
    this.returnPending = isLocal && !isServe;

    if (event.tornado) this.tornados[isLocal ? 0 : 1] += 1;
    if (isLocal) this.countLocal(stroke);
    this.lastHit = { side, shot, shape, rim, spin: ball.spin, vel: ball.vel };
    remember(this.recentHits, { side, shape, rim, speed: stroke.speed, pos });
    return stroke;
  }

  private strikesServe(side: Side): boolean {
    const { serving } = this;
    if (serving && !serving.struck && serving.side === side) {
      serving.struck = true;
      return true;
    }
    this.serving = null;
    return false;
  }

  private countLocal({ event, speed, isWhip }: Stroke): void {
    this.localHits += 1;
    this.lastLocalHitSpeed = speed;
    this.fastestShot = Math.max(this.fastestShot, speed);
    if (event.shot === 'cork') this.corkShots += 1;
    if (event.shot === 'float') this.floats += 1;
    if (event.shape) this.shapes[countOf[event.shape]] += 1;
    if (event.rim && event.rim >= rimHit) this.shapes.rimHits += 1;
    if (isWhip) this.whips += 1;
  }

  bounce(event: BounceEvent): Bounce {
    const { side, vIn, vOut, edge } = event;
    const isLocal = side === this.localSide;
    const kind = bounceKind(vIn, vOut, this.speedFactor);
    const isEdge = edge === true && this.rallyLive;
    const isReturn = this.returnPending && !isLocal;
    this.returnPending = false;
    if (isEdge) this.edges += 1;
    if (isReturn) this.returns += 1;

    this.lastBounce = { side, vIn, vOut, kind };
    remember(this.recentBounces, this.lastBounce);

    const { serving } = this;
    if (serving?.struck && side === otherSide(serving.side)) {
      if (kind === 'grip' && serving.side === this.localSide) this.ghostServes += 1;
      this.serving = null;
    }
    return { event, isLocal, kind, isEdge, isReturn };
  }

  let(): void {
    this.rallies.let();
    this.endRally();
  }

  point({ winner, reason, score, spinFault }: PointEvent): void {
    const isLost = winner !== this.localSide;
    this.rallies.point(isLost, reason);
    if (isLost && spinFault) this.spinFaults += 1;
    this.run = isLost ? 0 : this.run + 1;
    this.longestRun = Math.max(this.longestRun, this.run);
    this.points = score[this.localSide];
    const behind = score[otherSide(this.localSide)] - score[this.localSide];
    this.deficit = Math.max(this.deficit, behind);
    this.endRally();
  }

  /** What the result screen may tell of the match. */
  figures(won: boolean): MatchFigures {
    const { deficit, fastestShot, longestRun, points, rallies, returns } = this;
    return {
      won,
      points,
      deficit,
      run: longestRun,
      returns,
      averageRally: rallies.average,
      longestRally: rallies.longest,
      fastestShot,
    };
  }

  private endRally(): void {
    this.rallyLive = false;
    this.returnPending = false;
  }
}

function remember<Item>(list: Item[], item: Item): void {
  list.push(item);
  if (list.length > remembered) list.shift();
}
