/** Matches and practice against the computer. */

import type { LessonPlace } from '#client/presenter/matchPlace';
import { clockSeed } from '#client/sessions/EngineStage';
import { SingleMatch, type SingleMatchEnd, type SingleMatchOptions } from '#client/sessions/SingleMatch';
import type { ArcadeFlags } from '#core/match/matchRules';
import type { EngineName } from '#core/match/matchState';
import { type AiLevel, aiPresets, spinResponseFor } from '#core/opponent/aiProfile';
import { countPlayedMatch } from '#device/playedMatches';
import { countryCodes } from '#elements/countryFlags';
import type { ApiClient } from '#net/ApiClient';
import type { MatchTelemetry } from '#net/MatchTelemetry';
import { track } from '#net/usageEvents';
import { quickOpponentFx } from '#paint/opponentStyling';
import type { Arena } from '#render/Arena';
import type { Hud } from '#ui/hud/Hud';
import type { Menus } from '#ui/menus/Menus';
import { matchHighlight } from '#ui/menus/matchHighlight';
import { difficultyNames } from '#ui/menus/pickers';
import type { Awards } from './Awards';
import type { Court } from './Court';
import { arcadeProps, rallyProps, rubberProps, strokeProps } from './matchFigures';
import type { PlayerLooks } from './PlayerLooks';
import type { PlayerPrefs } from './PlayerPrefs';
import type { Sessions } from './Sessions';
import { reportFrameTimes } from './shellReports';

const opponentNames = ['Alex', 'Sam', 'Robin', 'Kim', 'Jordan', 'Noa', 'Luca', 'Mika', 'Ren', 'Ari'] as const;
const usualRubbers = ['inverted', 'inverted'] as const;

function pick<Item>(items: readonly Item[]): Item {
  return items[Math.floor(Math.random() * items.length)];
}

interface Parts {
  readonly touch: boolean;
  readonly physics: EngineName;
  readonly place: LessonPlace;
  readonly account: ApiClient;
  readonly arena: Arena;
  readonly awards: Awards;
  readonly court: Court;
  readonly hud: Hud;
  readonly looks: PlayerLooks;
  readonly matches: MatchTelemetry;
  readonly menus: Menus;
  readonly prefs: PlayerPrefs;
  readonly sessions: Sessions;
}

export class ComputerMatches {
  private level: AiLevel = 'medium'; // of the last match
  private last: SingleMatchOptions | null = null;
  private startedAt = 0;

  constructor(private readonly parts: Parts) {}

  quick(level: AiLevel, arcade?: ArcadeFlags): void {
    const { account, looks, prefs, touch } = this.parts;
    prefs.update({ difficulty: level });
    this.start(level, {
      ...this.opponent(level),
      rubbers: [account.loggedIn ? looks.rubber : 'inverted', 'inverted'],
      ...(arcade && { arcade }),
      ...(arcade && touch && { touch: { padSide: prefs.settings.padSide } }),
    });
  }

  /** A newcomer's first game: no questions, nothing that the menus would remember, and the first serve. */
  playNow(): void {
    const seed = 2 * (clockSeed() >> 1);
    this.start('easy', { ...this.opponent('easy'), rubbers: usualRubbers, entry: 'play-now', seed });
  }

  practice(servePractice: boolean, level: AiLevel): void {
    this.parts.prefs.update({ difficulty: level });
    this.start(level, {
      ...this.opponent(level),
      mode: 'practice',
      opponentName: 'Practice partner',
      spinResponse: spinResponseFor(level, true),
      servePractice,
      rubbers: [this.parts.looks.rubber, 'inverted'],
    });
  }

  restart(): void {
    if (this.last) this.start(this.level, { ...this.last, seed: undefined });
  }

  private opponent(level: AiLevel): SingleMatchOptions {
    const { country } = this.parts.prefs.settings;
    return {
      mode: 'quick',
      ai: aiPresets[level],
      playerCountry: country,
      opponentCountry: pick(countryCodes.filter((code) => code !== country)),
      opponentName: `${pick(opponentNames)} (${difficultyNames[level]})`,
      spinResponse: spinResponseFor(level, false),
    };
  }

  private start(level: AiLevel, options: SingleMatchOptions): void {
    const { arena, court, looks, matches, menus, physics, place, sessions } = this.parts;
    const { rubbers = usualRubbers } = options;
    sessions.clear();
    this.level = level;
    this.last = options;
    looks.applyRubbers(rubbers);
    arena.setOpponentFx(1, options.mode === 'quick' ? quickOpponentFx(level, options.ai.style) : null);

    const match = new SingleMatch({ ...options, physics }, ...place);
    match.presenter.onFirstReturn = () => matches.firstReturn();
    match.onEnd = (end) => {
      if (court.session?.s === match) this.finish(match, end);
    };
    this.startedAt = performance.now();
    const { mode } = options;
    const props = { mode, physics: match.physics.engine, ...this.matchProps(options) };
    if (mode === 'practice') {
      track('match_started', props);
      matches.untracked(mode);
    } else {
      void matches.start(props);
    }
    sessions.enter(
      {
        kind: 'single',
        s: match,
        ways: { restart: () => this.restart(), quit: () => sessions.backTo(() => menus.main()) },
      },
      mode,
    );
  }

  private matchProps(
    { rubbers = usualRubbers, arcade, entry }: SingleMatchOptions,
    tornados?: [number, number],
  ) {
    return {
      difficulty: this.level,
      ...rubberProps(rubbers),
      ...arcadeProps(arcade, tornados),
      ...(entry && { entry }),
    };
  }

  private finish(match: SingleMatch, { winner, score }: SingleMatchEnd): void {
    const { level } = this;
    const { arena, awards, hud, matches, menus, sessions } = this.parts;
    const { presenter, options } = match;
    const { mode } = options;
    const won = winner === 0;
    const durationS = Math.round((performance.now() - this.startedAt) / 1000);
    sessions.showResult();
    hud.holdScoreTile('result', true);
    reportFrameTimes(arena, mode);
    if (mode !== 'practice') {
      matches.finish('completed', {
        mode,
        won,
        durationS,
        ...strokeProps(presenter),
        ...rallyProps(presenter),
        ...this.matchProps(options, presenter.tally.tornados),
      });
      countPlayedMatch();
    }
    if (mode === 'quick') {
      const [scoreFor, scoreAgainst] = score;
      const detail = `${mode}:${level}`;
      void awards.report({ mode, difficulty: level, detail, won, scoreFor, scoreAgainst, durationS });
    }
    menus.result({
      won,
      score,
      text: matchHighlight(presenter.tally.figures(won)),
      primary: { label: 'Rematch', action: () => this.restart() },
      menu: () => sessions.backTo(() => menus.main()),
    });
  }
}
