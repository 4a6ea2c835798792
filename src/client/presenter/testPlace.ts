import type { ArenaFrame } from '#view/arenaFrame';
import type { EngineStats } from '#wire/engineProtocol';
import type { MatchPlace } from './matchPlace';

/** Of an engine that keeps up, with nobody at the other end. */
export const stats: EngineStats = {
  stepMs: 0,
  ticksPerSecond: 120,
  rttMs: null,
  jitterMs: null,
  rollbacks: 0,
  lastRollbackDepth: 0,
  mispredictions: 0,
  predictedHits: 0,
  lagTicks: 0,
};

/** A place without picture, sound or player, which writes down what a match asks of it. Tests play here. */
export class TestPlace {
  readonly notes: { call: string; args: unknown[] }[] = [];
  frame: ArenaFrame | null = null; // the last one drawn
  frameS = 0; // its length

  // What the player does next.
  action: { toss: number } | null = null;
  charge: number | null = null;
  arm = false;
  sample: ((x: number, y: number, timeMs: number, isMoved: boolean) => void) | null = null;

  /** What was asked under this name, in order. */
  asked(call: string): unknown[][] {
    return this.notes.filter((note) => note.call === call).map(({ args }) => args);
  }

  private readonly note =
    (call: string) =>
    (...args: unknown[]): void => {
      this.notes.push({ call, args });
    };

  readonly place: MatchPlace = [
    {
      floorFx: this.note('floorFx'),
      hitFx: this.note('hitFx'),
      markBounce: this.note('markBounce'),
      netFx: this.note('netFx'),
      pointFx: this.note('pointFx'),
      pointerToPlane: (x, y, planeY, out = { x: 0, y: 0, z: 0 }) =>
        Object.assign(out, { x, y: planeY, z: 1.7 - y }),
      render: (frame, dtS) => {
        this.frame = frame;
        this.frameS = dtS;
      },
      rimTrail: this.note('rimTrail'),
      setArcade: this.note('setArcade'),
      setSmashCue: this.note('setSmashCue'),
      setTornado: this.note('setTornado'),
      setViewSide: this.note('setViewSide'),
      setWideFollow: this.note('setWideFollow'),
      spinBurst: this.note('spinBurst'),
      spinHints: true,
    },
    {
      charge: () => this.charge,
      consumeAction: () => {
        const { action } = this;
        this.action = null;
        return action;
      },
      consumeArm: () => {
        const { arm } = this;
        this.arm = false;
        return arm;
      },
      held: false,
      onSample: (listener) => {
        this.sample = listener;
      },
      overshootX: 0,
      overshootY: 0,
      queueArm: this.note('queueArm'),
      touch: false,
    },
    {
      armed: this.note('armed'),
      edge: this.note('edge'),
      floor: this.note('floor'),
      matchEnd: this.note('matchEnd'),
      net: this.note('net'),
      paddle: this.note('paddle'),
      point: this.note('point'),
      post: this.note('post'),
      smash: this.note('smash'),
      table: this.note('table'),
      tableSide: this.note('tableSide'),
      tornado: this.note('tornado'),
      toss: this.note('toss'),
      touch: this.note('touch'),
      unlock: this.note('unlock'),
      whoosh: this.note('whoosh'),
    },
    {
      arcade: { onArm: null, setMode: this.note('arcade.setMode'), update: this.note('arcade.update') },
      coach: this.note('coach'),
      message: this.note('message'),
      playStarted: this.note('playStarted'),
      setBallInPlay: this.note('setBallInPlay'),
      setGames: this.note('setGames'),
      setPing: this.note('setPing'),
      setPlayers: this.note('setPlayers'),
      setRubbers: this.note('setRubbers'),
      setScore: this.note('setScore'),
      setScoreVisible: this.note('setScoreVisible'),
      setServer: this.note('setServer'),
      toast: this.note('toast'),
      tossMeter: this.note('tossMeter'),
    },
  ];
}
