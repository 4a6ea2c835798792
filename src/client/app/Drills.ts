import type { LessonPlace } from '#client/presenter/matchPlace';
import { SpinLabSession } from '#client/sessions/SpinLabSession';
import type { EngineName } from '#core/match/matchState';
import { drillById } from '#core/practice/drills';
import type { Drill } from '#core/practice/drillTypes';
import { loadLabProgress, recordLabBest, saveLabProgress } from '#device/labProgress';
import type { MatchTelemetry } from '#net/MatchTelemetry';
import { track } from '#net/usageEvents';
import { nextDrill } from '#ui/menus/drillProgress';
import type { Menus } from '#ui/menus/Menus';
import type { Court } from './Court';
import { labBotFromUrl } from './labBot';
import type { PlayerPrefs } from './PlayerPrefs';
import type { Sessions } from './Sessions';

interface Parts {
  readonly physics: EngineName;
  readonly place: LessonPlace;
  readonly court: Court;
  readonly matches: MatchTelemetry;
  readonly menus: Menus;
  readonly prefs: PlayerPrefs;
  readonly sessions: Sessions;
}

const mode = 'spinlab';

/** The Spin Lab's drills and the player's progress in them. */
export class Drills {
  progress = loadLabProgress();
  private hints: boolean | null = null; // of the drill played last; kept from one to the next

  constructor(private readonly parts: Parts) {}

  /** `fresh`: from the Spin Lab's own screen, and not from a drill before. */
  start(id: string, fresh: boolean): void {
    const drill = drillById(id);
    if (!drill) return;
    const { physics, place, court, matches, menus, prefs, sessions } = this.parts;
    sessions.clear();
    const hints = fresh || this.hints === null ? prefs.settings.spinHints : this.hints;
    this.hints = hints;

    const best = this.progress[id]?.best ?? 0;
    const lab = new SpinLabSession(
      { drill, best, hints, bot: labBotFromUrl(location.search), physics },
      ...place,
    );
    lab.onHints = (on) => {
      this.hints = on;
      prefs.applySpinHints();
    };
    lab.onProgress = (streak) => {
      const { cleared } = lab.progress; // kept at once: the player may leave before the result shows
      if (cleared || streak.best > (this.progress[id]?.best ?? 0)) this.record(id, streak.best, cleared);
    };
    const startedAt = performance.now();
    lab.onCleared = (streak) => {
      if (court.session?.s === lab) this.clear(drill, streak, startedAt);
    };
    lab.presenter.onFirstReturn = () => matches.firstReturn();
    track('match_started', { mode, drill: id, physics });
    matches.untracked(mode);
    sessions.enter(
      {
        kind: 'lab',
        s: lab,
        ways: {
          restart: () => this.start(id, false),
          quit: () => sessions.backTo(() => menus.spinLab()),
          quitLabel: 'Back to Spin Lab',
        },
      },
      mode,
    );
  }

  private clear(drill: Drill, best: number, startedAt: number): void {
    const { menus, sessions } = this.parts;
    sessions.showResult();
    const durationS = Math.round((performance.now() - startedAt) / 1000);
    track('match_finished', { mode, drill: drill.id, won: true, durationS });
    menus.labCleared(drill, best, nextDrill(drill.id, this.progress), {
      next: ({ id }) => this.start(id, false),
      retry: () => this.start(drill.id, false),
      back: () => sessions.backTo(() => menus.spinLab()),
    });
  }

  private record(id: string, best: number, isCleared: boolean): void {
    this.progress = recordLabBest(this.progress, id, best, isCleared);
    saveLabProgress(this.progress);
  }
}
