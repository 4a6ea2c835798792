import type { LessonPlace } from '#client/presenter/matchPlace';
import { HowToPlaySession } from '#client/sessions/HowToPlaySession';
import { usualRubbers } from '#core/match/matchRules';
import type { EngineName } from '#core/match/matchState';
import { advanceHowToProgress, loadHowToProgress, saveHowToProgress } from '#device/howToProgress';
import type { ApiClient } from '#net/ApiClient';
import { track } from '#net/usageEvents';
import type { Menus } from '#ui/menus/Menus';
import type { Court } from './Court';
import { labBotFromUrl } from './labBot';
import type { PaddleControl } from './PaddleControl';
import type { PlayerLooks } from './PlayerLooks';
import type { Sessions } from './Sessions';

interface Parts {
  readonly touch: boolean;
  readonly physics: EngineName;
  readonly place: LessonPlace;
  readonly account: ApiClient;
  readonly court: Court;
  readonly looks: PlayerLooks;
  readonly menus: Menus;
  readonly paddle: PaddleControl;
  readonly sessions: Sessions;
}

/** How to play, from the main menu to its last card. */
export class Tutorial {
  constructor(private readonly parts: Parts) {}

  start(): void {
    const { touch, physics, place, account, court, looks, paddle, sessions } = this.parts;
    sessions.clear();
    looks.applyRubbers(usualRubbers);

    let progress = loadHowToProgress();
    const replay = progress.done;
    const drag = paddle.current === 'drag';
    const bot = labBotFromUrl(location.search);
    const lesson = new HowToPlaySession({ touch, drag, physics, bot }, ...place);
    lesson.onReach = (step) => {
      const next = advanceHowToProgress(progress, step, step === 'done');
      const isNew = next.step !== progress.step || next.done !== progress.done;
      progress = next;
      if (isNew) saveHowToProgress(progress);
    };
    lesson.onStepLeft = (step, result, seconds) => track('howto_step', { step, result, seconds });
    lesson.onQuit = () => this.quit();
    lesson.onDone = () => {
      if (court.session?.s === lesson) this.finish(lesson);
    };
    track('howto_started', { from: 'main', signedIn: account.loggedIn, touch, replay });
    sessions.enter({
      kind: 'tutorial',
      s: lesson,
      ways: { quit: () => this.quit(), quitLabel: 'Back to menu' },
    });
    lesson.start();
  }

  private finish({ skipped, seconds }: HowToPlaySession): void {
    this.parts.sessions.end();
    this.parts.menus.online.howToDone((next) => track('howto_finished', { skipped, seconds, next }), skipped);
  }

  private quit(): void {
    const { court, menus, sessions } = this.parts;
    const { session } = court;
    if (session?.kind !== 'tutorial') return;
    track('howto_quit', { step: session.s.step.id, seconds: session.s.seconds });
    sessions.backTo(() => menus.main());
  }
}
