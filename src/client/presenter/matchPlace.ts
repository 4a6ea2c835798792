import type { SoundEngine } from '#audio/SoundEngine';
import type { PointerInput } from '#client/input/PointerInput';
import type { Arena } from '#render/Arena';
import type { ArcadeHud } from '#ui/hud/ArcadeHud';
import type { Hud } from '#ui/hud/Hud';

export type MatchArena = Pick<
  Arena,
  | 'floorFx'
  | 'hitFx'
  | 'markBounce'
  | 'netFx'
  | 'pointFx'
  | 'pointerToPlane'
  | 'render'
  | 'rimTrail'
  | 'setArcade'
  | 'setSmashCue'
  | 'setTornado'
  | 'setViewSide'
  | 'setWideFollow'
  | 'spinBurst'
  | 'spinHints'
>;

export type MatchInput = Pick<
  PointerInput,
  | 'charge'
  | 'consumeAction'
  | 'consumeArm'
  | 'held'
  | 'onSample'
  | 'overshootX'
  | 'overshootY'
  | 'queueArm'
  | 'touch'
>;

export type MatchSound = Pick<
  SoundEngine,
  | 'armed'
  | 'edge'
  | 'floor'
  | 'matchEnd'
  | 'net'
  | 'paddle'
  | 'point'
  | 'post'
  | 'smash'
  | 'table'
  | 'tableSide'
  | 'tornado'
  | 'toss'
  | 'touch'
  | 'unlock'
  | 'whoosh'
>;

export interface MatchHud
  extends Pick<
    Hud,
    | 'coach'
    | 'message'
    | 'playStarted'
    | 'setBallInPlay'
    | 'setGames'
    | 'setPing'
    | 'setPlayers'
    | 'setRubbers'
    | 'setScore'
    | 'setScoreVisible'
    | 'setServer'
    | 'toast'
    | 'tossMeter'
  > {
  readonly arcade: Pick<ArcadeHud, 'onArm' | 'setMode' | 'update'>;
}

/** Where a match takes place: as much of the page's long-lived parts as it uses. */
export type MatchPlace = readonly [arena: MatchArena, input: MatchInput, sfx: MatchSound, hud: MatchHud];

/** The same for a lesson, which puts a board of its own into the display. */
export type LessonPlace = readonly [
  arena: MatchArena,
  input: MatchInput,
  sfx: MatchSound,
  hud: MatchHud & Pick<Hud, 'root'>,
];
