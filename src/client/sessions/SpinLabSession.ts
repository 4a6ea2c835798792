import type { MatchPresenter } from '#client/MatchPresenter';
import type { LocalSession } from '#client/MatchSession';
import type { LessonPlace } from '#client/presenter/matchPlace';
import { clientConfig } from '#clientConfig';
import type { EngineName, MatchEvent } from '#core/match/matchState';
import { DrillJudge } from '#core/practice/DrillJudge';
import { advanceStreak, type DrillStreak, drillFeedback, resetStreak } from '#core/practice/drillFeedback';
import type { Drill, MissKind } from '#core/practice/drillTypes';
import type { PhysicsInfo } from '#view/physicsInfo';
import { classifySpin } from '#view/spinKinds';
import type { FrameView, InitLab } from '#wire/engineProtocol';
import { clockSeed, EngineStage } from './EngineStage';
import { IdlePaddle } from './IdlePaddle';
import { LabHud } from './LabHud';
import { offlinePhysicsInfo, physicsOption } from './offlinePhysics';

interface SpinLabOptions {
  drill: Drill;
  best: number; // the player's longest streak so far
  hints: boolean; // at the start
  seed?: number;
  bot?: number; // error rate of an automatic player, for tests
  physics?: EngineName; // default measured
}

const { lab } = clientConfig;

/** One drill against the ball machine. Ten good returns in a row clear it. */
export class SpinLabSession implements LocalSession {
  readonly physics: PhysicsInfo;
  idleReturns = 0; // not counted, because the paddle had not moved
  readonly misses: MissKind[] = [];
  hintsOn: boolean;
  onProgress: ((streak: DrillStreak) => void) | null = null;
  onCleared: ((best: number) => void) | null = null;
  onHints: ((on: boolean) => void) | null = null;

  private readonly stage: EngineStage;
  private readonly hud: LessonPlace[3];
  private readonly sfx: LessonPlace[2];
  private readonly rally: DrillJudge;
  private readonly labHud: LabHud;
  private readonly idle: IdlePaddle;
  private streak: DrillStreak;
  private cleared = false;
  private clearTimer: ReturnType<typeof setTimeout> | undefined;
  private paused = false;

  constructor(
    readonly options: SpinLabOptions,
    ...place: LessonPlace
  ) {
    const { drill, best, hints, bot } = options;
    const [, , sfx, hud] = place;
    this.sfx = sfx;
    this.hud = hud;
    this.physics = offlinePhysicsInfo(options.physics);
    this.rally = new DrillJudge(0, undefined, drill.want);
    this.hintsOn = hints;
    this.streak = { streak: 0, best };

    const init: InitLab = {
      k: 'init-lab',
      drill: drill.id,
      seed: options.seed ?? clockSeed(),
      ...(bot !== undefined && { bot }),
      ...physicsOption(this.physics.engine),
    };
    const shown = { opponentName: 'Ball machine', practice: true, quiet: true };
    this.stage = new EngineStage(init, shown, this.physics, place, {
      frame: (view, events) => {
        for (const event of events) this.judge(event, view);
      },
    });
    this.idle = new IdlePaddle(this.presenter.local, bot !== undefined);

    hud.root.classList.add('lab');
    hud.setScoreVisible(true);
    hud.setServer(null);
    hud.setPing(null);
    this.labHud = new LabHud(hud.root, drill.name, hints, (on) => this.setHints(on));
    this.labHud.set(0, best);
    hud.message(drill.name, drill.tip, lab.introMs);
  }

  get presenter(): MatchPresenter {
    return this.stage.presenter;
  }

  get progress(): DrillStreak & { cleared: boolean } {
    return { ...this.streak, cleared: this.cleared };
  }

  get isPaused(): boolean {
    return this.paused;
  }

  setPaused(paused: boolean): void {
    this.paused = paused;
    this.stage.engine.pause(paused);
  }

  setHints(on: boolean): void {
    this.hintsOn = on;
    this.labHud.setHints(on);
    this.onHints?.(on);
  }

  frame(dtS: number): void {
    this.presenter.frame(dtS, !this.paused);
  }

  private judge(event: MatchEvent, { ball }: FrameView): void {
    const verdict = this.rally.onEvent(event, ball.pos, ball);
    if (!verdict || this.cleared) return;
    if (verdict.kind === 'feed') {
      if (!this.hintsOn) return;
      const { kind } = classifySpin(ball.spin, ball.vel);
      this.hud.toast(this.options.drill.hint, kind === 'none' ? '' : kind);
    } else if (verdict.kind === 'return') {
      this.onReturn();
    } else {
      this.onMiss(verdict.miss);
    }
  }

  private onReturn(): void {
    if (this.idle.endBall()) {
      this.idleReturns += 1;
      const { title, line } = IdlePaddle.text;
      this.hud.message(title, line, lab.coachMs);
      return;
    }
    const { cleared, ...streak } = advanceStreak(this.streak);
    this.cleared = cleared;
    this.count(streak);
    if (cleared) this.finish();
  }

  private onMiss(miss: MissKind): void {
    this.idle.endBall();
    this.misses.push(miss);
    this.count(resetStreak(this.streak));
    const { title, line } = drillFeedback(this.options.drill, miss);
    this.hud.message(title, line, lab.coachMs);
  }

  private count(streak: DrillStreak): void {
    this.streak = streak;
    this.labHud.set(streak.streak, streak.best);
    this.onProgress?.({ ...streak });
  }

  private finish(): void {
    const { streak, best } = this.streak;
    this.sfx.matchEnd(true);
    this.hud.message('Drill cleared!', `${streak} in a row`, lab.clearedMs);
    this.clearTimer = setTimeout(() => this.onCleared?.(best), lab.clearedMs);
  }

  dispose(): void {
    clearTimeout(this.clearTimer);
    this.stage.dispose();
    this.labHud.dispose();
    this.hud.root.classList.remove('lab');
    this.hud.message('');
  }
}
