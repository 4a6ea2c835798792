/** Matches and practice against the computer. */

import type { App } from '#client/App';
import { SingleMatch, type SingleMatchEnd, type SingleMatchOptions } from '#client/sessions/SingleMatch';
import type { ArcadeFlags, RubberKind } from '#core/match/matchRules';
import { type AiLevel, aiPresets, spinResponseFor } from '#core/opponent/aiProfile';
import { countPlayedMatch } from '#device/playedMatches';
import { countryCodes } from '#elements/countryFlags';
import { track } from '#net/usageEvents';
import { quickOpponentFx } from '#paint/opponentStyling';
import { difficultyNames } from '#ui/menus/pickers';
import { isLocked } from './locks';
import { arcadeProps, rallyProps, rubberProps, strokeProps } from './matchFigures';
import { reportFrameTimes } from './shellReports';

const opponentNames = ['Alex', 'Sam', 'Robin', 'Kim', 'Jordan', 'Noa', 'Luca', 'Mika', 'Ren', 'Ari'] as const;
const usualRubbers = ['inverted', 'inverted'] as const;

function pick<Item>(items: readonly Item[]): Item {
  return items[Math.floor(Math.random() * items.length)];
}

export class ComputerMatches {
  private level: AiLevel = 'medium'; // of the last match
  private last: SingleMatchOptions | null = null;
  private startedAt = 0;

  constructor(private readonly app: App) {}

  quick(level: AiLevel, arcade?: ArcadeFlags): void {
    const { prefs, touch } = this.app;
    prefs.update({ difficulty: level });
    this.start(level, {
      ...this.opponent(level),
      rubbers: [this.allowedRubber(), 'inverted'],
      ...(arcade && { arcade }),
      ...(arcade && touch && { touch: { padSide: prefs.settings.padSide } }),
    });
  }

  /** A newcomer's first game: no questions, and nothing that the menus would remember. */
  playNow(): void {
    this.start('easy', { ...this.opponent('easy'), rubbers: usualRubbers, entry: 'play-now' });
  }

  practice(servePractice: boolean, level: AiLevel): void {
    this.app.prefs.update({ difficulty: level });
    this.start(level, {
      ...this.opponent(level),
      mode: 'practice',
      opponentName: 'Practice partner',
      spinResponse: spinResponseFor(level, true),
      servePractice,
      rubbers: [this.app.looks.rubber, 'inverted'],
    });
  }

  restart(): void {
    if (this.last) this.start(this.level, this.last);
  }

  private allowedRubber(): RubberKind {
    return isLocked('controlPaddle') ? 'inverted' : this.app.looks.rubber;
  }

  private opponent(level: AiLevel): SingleMatchOptions {
    const { country } = this.app.prefs.settings;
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
    const { app } = this;
    const { rubbers = usualRubbers } = options;
    app.clearStage();
    this.level = level;
    this.last = options;
    app.looks.applyRubbers(rubbers);
    app.arena.setOpponentFx(1, options.mode === 'quick' ? quickOpponentFx(level, options.ai.style) : null);

    const match = new SingleMatch({ ...options, physics: app.physics }, ...app.place);
    match.presenter.onFirstReturn = () => app.matches.firstReturn();
    match.onEnd = (end) => {
      if (app.active?.s === match) this.finish(match, end);
    };
    this.startedAt = performance.now();
    const { mode } = options;
    const props = { mode, physics: match.physics.engine, ...this.matchProps(options) };
    if (mode === 'practice') {
      track('match_started', props);
      app.matches.untracked(mode);
    } else {
      void app.matches.start(props);
    }
    app.enter({ kind: 'single', s: match }, mode);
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
    const { app, level } = this;
    const { presenter, options } = match;
    const { mode } = options;
    const won = winner === 0;
    const durationS = Math.round((performance.now() - this.startedAt) / 1000);
    app.stopForResult();
    app.hud.holdScoreTile('result', true);
    reportFrameTimes(app, mode);
    if (mode !== 'practice') {
      app.matches.finish('completed', {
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
      void app.awards.report({ mode, difficulty: level, detail, won, scoreFor, scoreAgainst, durationS });
    }
    app.menus.result({
      won,
      score,
      primary: { label: 'Rematch', action: () => this.restart() },
      menu: () => app.backTo('main'),
    });
  }
}
