import type { App } from '#client/App';
import { SpinLabSession } from '#client/sessions/SpinLabSession';
import { drillById } from '#core/practice/drills';
import type { Drill } from '#core/practice/drillTypes';
import { loadLabProgress, recordLabBest, saveLabProgress } from '#device/labProgress';
import { track } from '#net/usageEvents';
import { nextDrill } from '#ui/menus/drillProgress';
import { labBotFromUrl } from './labBot';

const mode = 'spinlab';

/** The Spin Lab's drills and the player's progress in them. */
export class Drills {
  progress = loadLabProgress();
  hints: boolean | null = null; // of the drill played last; kept from one to the next

  constructor(private readonly app: App) {}

  /** `fresh`: from the Spin Lab's own screen, and not from a drill before. */
  start(id: string, fresh: boolean): void {
    const drill = drillById(id);
    if (!drill) return;
    const { app } = this;
    app.clearStage();
    const hints = fresh || this.hints === null ? app.prefs.settings.spinHints : this.hints;
    this.hints = hints;

    const best = this.progress[id]?.best ?? 0;
    const { physics } = app;
    const lab = new SpinLabSession(
      { drill, best, hints, bot: labBotFromUrl(location.search), physics },
      ...app.place,
    );
    lab.onHints = (on) => {
      this.hints = on;
      app.prefs.applySpinHints();
    };
    lab.onProgress = (streak) => {
      const { cleared } = lab.progress; // kept at once: the player may leave before the result shows
      if (cleared || streak.best > (this.progress[id]?.best ?? 0)) this.record(id, streak.best, cleared);
    };
    const startedAt = performance.now();
    lab.onCleared = (streak) => {
      if (app.active?.s === lab) this.clear(drill, streak, startedAt);
    };
    lab.presenter.onFirstReturn = () => app.matches.firstReturn();
    track('match_started', { mode, drill: id, physics });
    app.matches.untracked(mode);
    app.enter({ kind: 'lab', s: lab }, mode);
  }

  private clear(drill: Drill, best: number, startedAt: number): void {
    const { app } = this;
    app.stopForResult();
    const durationS = Math.round((performance.now() - startedAt) / 1000);
    track('match_finished', { mode, drill: drill.id, won: true, durationS });
    app.menus.labCleared(drill, best, nextDrill(drill.id, this.progress), {
      next: ({ id }) => this.start(id, false),
      retry: () => this.start(drill.id, false),
      back: () => app.backTo('lab'),
    });
  }

  private record(id: string, best: number, isCleared: boolean): void {
    this.progress = recordLabBest(this.progress, id, best, isCleared);
    saveLabProgress(this.progress);
  }
}
