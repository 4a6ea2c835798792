import type { App } from '#client/App';
import { HowToPlaySession } from '#client/sessions/HowToPlaySession';
import { advanceHowToProgress, loadHowToProgress, saveHowToProgress } from '#device/howToProgress';
import { trackHowTo } from '#net/usageEvents';
import { labBotFromUrl } from './labBot';

/** How to play, from the main menu to its last card. */
export class Tutorial {
  constructor(private readonly app: App) {}

  start(): void {
    const { app } = this;
    const { touch, physics } = app;
    app.clearStage();
    app.looks.applyRubbers(['inverted', 'inverted']);

    let progress = loadHowToProgress();
    const replay = progress.done;
    const drag = app.paddle.current === 'drag';
    const bot = labBotFromUrl(location.search);
    const lesson = new HowToPlaySession({ touch, drag, physics, bot }, ...app.place);
    lesson.onReach = (step) => {
      const next = advanceHowToProgress(progress, step, step === 'done');
      const isNew = next.step !== progress.step || next.done !== progress.done;
      progress = next;
      if (isNew) saveHowToProgress(progress);
    };
    lesson.onStepLeft = (step, result, seconds) => trackHowTo('howto_step', { step, result, seconds });
    lesson.onQuit = () => this.quit();
    lesson.onDone = () => {
      if (app.active?.s === lesson) this.finish(lesson);
    };
    trackHowTo('howto_started', { from: 'main', signedIn: app.account.loggedIn, touch, replay });
    app.enter({ kind: 'tutorial', s: lesson });
    lesson.start();
  }

  private finish({ skipped, seconds }: HowToPlaySession): void {
    this.app.endSession();
    this.app.menus.howToDone((next) => trackHowTo('howto_finished', { skipped, seconds, next }), skipped);
  }

  quit(): void {
    const { active } = this.app;
    if (active?.kind !== 'tutorial') return;
    trackHowTo('howto_quit', { step: active.s.step.id, seconds: active.s.seconds });
    this.app.backTo('main');
  }
}
