/** A match against the computer on this device: room for it, its telemetry, its end. */

import type { LessonPlace } from '#client/presenter/matchPlace';
import { SingleMatch, type SingleMatchEnd, type SingleMatchOptions } from '#client/sessions/SingleMatch';
import { usualRubbers } from '#core/match/matchRules';
import type { EngineName } from '#core/match/matchState';
import type { AiLevel } from '#core/opponent/aiProfile';
import type { OpponentFx } from '#core/tour/tourTypes';
import { countPlayedMatch } from '#device/playedMatches';
import type { MatchTelemetry } from '#net/MatchTelemetry';
import { track } from '#net/usageEvents';
import type { Arena } from '#render/Arena';
import type { Hud } from '#ui/hud/Hud';
import type { MatchHooks, WaysOut } from './activeSession';
import type { Court } from './Court';
import { arcadeProps, rallyProps, rubberProps, strokeProps } from './matchFigures';
import type { PlayerLooks } from './PlayerLooks';
import { isSceneShown } from './SceneReveal';
import type { Sessions } from './Sessions';
import { reportFrameTimes } from './shellReports';
import { steadyPicture } from './steadyPicture';

export interface SinglePlan extends MatchHooks {
  readonly level: AiLevel;
  readonly options: SingleMatchOptions;
  readonly fx: OpponentFx | null; // of the opponent
  readonly ways: WaysOut;
  /** The last point has fallen. What must last is kept now: the player may be gone before the result stands. */
  decided?(end: SingleMatchEnd): void;
  /** The match stands still below its result, and telemetry is told. */
  ended(match: SingleMatch, end: SingleMatchEnd): void;
}

interface Parts {
  readonly physics: EngineName;
  readonly place: LessonPlace;
  readonly arena: Arena;
  readonly court: Court;
  readonly hud: Hud;
  readonly looks: PlayerLooks;
  readonly matches: MatchTelemetry;
  readonly sessions: Sessions;
}

const settingUp = 'Setting up the table…';

export class SingleRun {
  constructor(private readonly parts: Parts) {}

  start(plan: SinglePlan): SingleMatch {
    const { arena, court, looks, matches, physics, place, sessions } = this.parts;
    const { options, ways, covered, left } = plan;
    const { mode } = options;
    sessions.clear(mode);
    looks.applyRubbers(options.rubbers ?? usualRubbers);
    arena.setOpponentFx(1, plan.fx);

    const match = new SingleMatch({ ...options, physics }, ...place);
    match.presenter.onFirstReturn = () => matches.firstReturn();
    match.onDecided = (end) => plan.decided?.(end);
    match.onEnd = (end) => {
      if (court.session?.s === match) this.finish(plan, match, end);
    };
    const props = { mode, physics: match.physics.engine, ...matchProps(plan) };
    if (mode === 'practice') {
      track('match_started', props);
      matches.untracked(mode);
    } else {
      void matches.start(props);
    }
    sessions.enter({ kind: 'single', s: match, ways, covered, left }, mode);
    void this.begin(match);
    return match;
  }

  /** Nobody should lose a point behind an empty page. */
  private async begin(match: SingleMatch): Promise<void> {
    const { hud } = this.parts;
    if (!isSceneShown()) hud.message(settingUp, '', 0);
    await match.beginAfter(steadyPicture());
    hud.clearMessage(settingUp);
  }

  private finish(plan: SinglePlan, match: SingleMatch, end: SingleMatchEnd): void {
    const { arena, hud, matches, sessions } = this.parts;
    const { mode } = plan.options;
    const { presenter } = match;
    sessions.showResult();
    hud.holdScoreTile('result', true);
    reportFrameTimes(arena, mode);
    if (mode !== 'practice') {
      matches.finish('completed', {
        mode,
        won: end.won,
        durationS: end.durationS,
        ...strokeProps(presenter),
        ...rallyProps(presenter),
        ...matchProps(plan, presenter.tally.tornados),
      });
      countPlayedMatch();
    }
    plan.ended(match, end);
  }
}

function matchProps({ level, options }: SinglePlan, tornados?: [number, number]) {
  const { rubbers = usualRubbers, arcade, entry } = options;
  return {
    difficulty: level,
    ...rubberProps(rubbers),
    ...arcadeProps(arcade, tornados),
    ...(entry && { entry }),
  };
}
