/** Matches and practice against the computer. */

import { clockSeed } from '#client/sessions/EngineStage';
import type { SingleMatch, SingleMatchEnd, SingleMatchOptions } from '#client/sessions/SingleMatch';
import { type ArcadeFlags, usualRubbers } from '#core/match/matchRules';
import { type AiLevel, aiPresets, spinResponseFor } from '#core/opponent/aiProfile';
import { loadHowToProgress } from '#device/howToProgress';
import { countryCodes } from '#elements/countryFlags';
import type { ApiClient } from '#net/ApiClient';
import { quickOpponentFx } from '#paint/opponentStyling';
import type { Menus } from '#ui/menus/Menus';
import { matchHighlight } from '#ui/menus/matchHighlight';
import { difficultyNames } from '#view/playTexts';
import type { PlayerLooks } from './PlayerLooks';
import type { PlayerPrefs } from './PlayerPrefs';
import type { QuickResults } from './QuickResults';
import type { Sessions } from './Sessions';
import type { SinglePlan } from './SingleRun';

const opponentNames = ['Alex', 'Sam', 'Robin', 'Kim', 'Jordan', 'Noa', 'Luca', 'Mika', 'Ren', 'Ari'] as const;

function pick<Item>(items: readonly Item[]): Item {
  return items[Math.floor(Math.random() * items.length)];
}

interface Parts {
  readonly touch: boolean;
  readonly account: Pick<ApiClient, 'loggedIn'>;
  readonly looks: Pick<PlayerLooks, 'rubber'>;
  readonly menus: Pick<Menus, 'main' | 'result'>;
  readonly prefs: Pick<PlayerPrefs, 'settings' | 'update'>;
  readonly results: Pick<QuickResults, 'report'>;
  readonly run: { start(plan: SinglePlan): unknown };
  readonly sessions: Pick<Sessions, 'backTo'>;
}

export class ComputerMatches {
  private level: AiLevel = 'medium'; // of the last match
  private last: SingleMatchOptions | null = null;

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
    const { menus, results, run, sessions } = this.parts;
    this.level = level;
    this.last = options;
    let settle = (): void => {};
    const settled = new Promise<void>((resolve) => {
      settle = resolve;
    });
    run.start({
      level,
      options,
      fx: options.mode === 'quick' ? quickOpponentFx(level, options.ai.style) : null,
      ways: { restart: () => this.restart(), quit: () => sessions.backTo(() => menus.main()) },
      left: settle,
      decided: ({ won, score: [scoreFor, scoreAgainst], durationS }) => {
        if (options.mode !== 'quick') return;
        void results.report({ difficulty: level, won, scoreFor, scoreAgainst, durationS }, settled);
      },
      ended: (match, end) => {
        this.showResult(match, end);
        settle();
      },
    });
  }

  private showResult(match: SingleMatch, { won, score }: SingleMatchEnd): void {
    const { menus, sessions } = this.parts;
    menus.result({
      won,
      score,
      text: matchHighlight(match.presenter.tally.figures(won), loadHowToProgress().done),
      primary: { label: 'Rematch', action: () => this.restart() },
      menu: () => sessions.backTo(() => menus.main()),
    });
  }
}
