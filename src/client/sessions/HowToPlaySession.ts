/**
 * The guided tutorial: seven steps, each with a card that says what to do.
 *
 * Steps that follow each other share one engine where they can, so that the player is not torn out of play: a passive
 * partner for moving and serving, then the ball machine for the strokes.
 */

import type { MatchPresenter } from '#client/MatchPresenter';
import type { LocalSession } from '#client/MatchSession';
import type { LessonPlace } from '#client/presenter/matchPlace';
import { clientConfig } from '#clientConfig';
import type { EngineName, MatchEvent } from '#core/match/matchState';
import { restPose } from '#core/match/restPose';
import { aiPresets } from '#core/opponent/aiProfile';
import { spinResponseLevels } from '#core/physics/physicsConfig';
import { DrillJudge } from '#core/practice/DrillJudge';
import { type DrillFeedback, drillFeedback } from '#core/practice/drillFeedback';
import { drillById } from '#core/practice/drills';
import type { MissKind } from '#core/practice/drillTypes';
import { MoveTracker } from '#core/practice/MoveTracker';
import { ServeCounter } from '#core/practice/ServeCounter';
import { type TutorialStep, tutorialDrillId, tutorialSteps } from '#core/practice/tutorialSteps';
import type { ArenaFrame } from '#view/arenaFrame';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { FrameView } from '#wire/engineProtocol';
import { clockSeed, EngineStage } from './EngineStage';
import { HowToCard } from './HowToCard';
import { serveFaultTexts, wrongStrokeTexts } from './howToTexts';
import { IdlePaddle } from './IdlePaddle';
import { offlinePhysicsInfo, physicsOption } from './offlinePhysics';
import { ServeWatch } from './ServeWatch';

interface HowToPlayOptions {
  touch: boolean;
  drag: boolean; // the finger drags on the screen, without a pad
  physics?: EngineName; // default measured
  bot?: number; // error rate of an automatic player at the ball machine, for tests
  seed?: number; // default a new one for every stage
}

type StepResult = 'done' | 'skipped';

const { howto } = clientConfig;

const idleArenaFrame: ArenaFrame = {
  ball: { x: 0, y: 1.2, z: 0 },
  ballVisible: false,
  rackets: [restPose(0), restPose(1)],
};

/** The engine that runs, with what it takes to judge the player there. */
type Stage =
  | { kind: 'serve'; play: EngineStage; move: MoveTracker }
  | { kind: 'machine'; play: EngineStage; idle: IdlePaddle };

export class HowToPlaySession implements LocalSession {
  readonly physics: PhysicsInfo;
  skipped = 0; // steps
  onReach: ((step: string) => void) | null = null;
  onStepLeft: ((step: string, result: StepResult, seconds: number) => void) | null = null;
  onDone: (() => void) | null = null;
  onQuit: (() => void) | null = null;

  private readonly place: LessonPlace;
  private readonly hud: LessonPlace[3];
  private readonly card: HowToCard;
  private readonly input: 'mouse' | 'touch';
  private stage: Stage | null = null;
  private rally = new DrillJudge();

  private index = -1; // of the step; -1 before the start
  private count = 0; // successes on it
  private serveTotal = 0; // good serves of the stage
  private serveBase = 0; // those that the step has taken into account
  private advancing = false; // the goal is met, the next step is on its way
  private advanceTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly startedAt = performance.now();
  private stepStartedAt = this.startedAt;
  private paused = false;
  private disposed = false;

  constructor(
    readonly options: HowToPlayOptions,
    ...place: LessonPlace
  ) {
    this.place = place;
    this.hud = place[3];
    this.input = options.touch ? 'touch' : 'mouse';
    this.physics = offlinePhysicsInfo(options.physics);

    const { hud } = this;
    hud.root.classList.add('howto');
    hud.setScoreVisible(false);
    hud.setServer(null);
    hud.setPing(null);
    this.card = new HowToCard(hud.root, {
      quit: () => this.onQuit?.(),
      skip: () => this.skip(),
      next: () => this.advance('done'),
    });
  }

  get presenter(): MatchPresenter | null {
    return this.stage?.play.presenter ?? null;
  }

  get step(): TutorialStep {
    return tutorialSteps[Math.max(0, this.index)];
  }

  get seconds(): number {
    return secondsSince(this.startedAt);
  }

  get progress(): { step: string; index: number; count: number; stage: Stage['kind'] | null } {
    const { index, count } = this;
    return { step: this.step.id, index, count, stage: this.stage?.kind ?? null };
  }

  get isPaused(): boolean {
    return this.paused;
  }

  setPaused(paused: boolean): void {
    this.paused = paused;
    this.card.setPaused(paused);
    this.stage?.play.engine.pause(paused);
  }

  // The steps

  start(): void {
    this.enter(0);
  }

  private enter(index: number): void {
    if (this.disposed || index >= tutorialSteps.length) return;
    this.index = index;
    this.count = 0;
    this.stepStartedAt = performance.now();
    const { step } = this;
    this.onReach?.(step.id);
    if (step.id === 'done') {
      this.stopStage();
      this.onDone?.();
      return;
    }

    this.useStage(step.engine === 'none' ? null : step.engine);
    this.serveBase = this.serveTotal;
    this.rally = new DrillJudge(0, undefined, step.want);
    this.card.show({
      id: step.id,
      index,
      total: tutorialSteps.length,
      title: step.title,
      text: this.textOf(step),
      goal: step.goal,
      lines: step.howTo?.[this.input],
      rules: step.lines,
    });
    this.hud.message('');
  }

  private textOf({ text }: TutorialStep): string {
    const { touch, drag } = this.options;
    return (touch && drag && text.drag) || text[this.input];
  }

  private succeed(): void {
    this.count += 1;
    this.card.progress(this.count);
    if (this.count >= this.step.goal) this.meetGoal();
  }

  private meetGoal(): void {
    const [, , sfx] = this.place;
    this.advancing = true;
    sfx.matchEnd(true);
    this.hud.toast('Nice!', 'howto', howto.nextMs);
    this.advanceTimer = setTimeout(() => this.advance('done'), howto.nextMs);
  }

  private advance(result: StepResult): void {
    if (this.disposed) return;
    clearTimeout(this.advanceTimer);
    this.advancing = false;
    this.onStepLeft?.(this.step.id, result, secondsSince(this.stepStartedAt));
    this.enter(this.index + 1);
  }

  private skip(): void {
    if (this.index < 0 || this.step.id === 'done') return;
    if (!this.advancing) this.skipped += 1;
    this.advance(this.advancing ? 'done' : 'skipped');
  }

  // The engines

  private useStage(kind: Stage['kind'] | null): void {
    if (kind === (this.stage?.kind ?? null)) return;
    this.stopStage();
    document.body.classList.toggle('howto', kind === null);
    if (kind === null) return;
    this.stage = kind === 'serve' ? this.startServing() : this.startMachine();
    if (this.paused) this.stage.play.engine.pause(true);
  }

  private stopStage(): void {
    this.stage?.play.dispose();
    this.stage = null;
  }

  private startServing(): Stage {
    const serves = new ServeCounter(0);
    const watch = new ServeWatch(0);
    this.serveTotal = 0;
    const play = new EngineStage(
      {
        k: 'init-single',
        practice: true,
        servePractice: true,
        ai: aiPresets.easy,
        firstServer: 0,
        seed: this.options.seed ?? clockSeed(),
        spinResponse: spinResponseLevels.gentle,
        ...physicsOption(this.physics.engine),
      },
      {
        opponentName: 'Practice partner',
        practice: true,
        servePractice: true,
        spinReasons: true,
        quiet: true,
      },
      this.physics,
      this.place,
      {
        frame: (_, events) => {
          this.serveTotal = serves.feed(events);
          for (const event of events) this.watchServe(watch, event);
          while (this.isOn('serve') && this.serveBase < this.serveTotal) {
            this.serveBase += 1;
            this.succeed();
          }
        },
      },
    );
    return { kind: 'serve', play, move: new MoveTracker() };
  }

  private watchServe(watch: ServeWatch, event: MatchEvent): void {
    const fault = event.type === 'point' && event.winner !== 0 ? watch.fault(event.reason) : null;
    watch.event(event);
    if (fault && this.isOn('serve')) this.explain(serveFaultTexts[this.input][fault]);
  }

  private startMachine(): Stage {
    const { bot, seed = clockSeed() } = this.options;
    const play = new EngineStage(
      {
        k: 'init-lab',
        drill: tutorialDrillId,
        seed,
        ...(bot !== undefined && { bot }),
        ...physicsOption(this.physics.engine),
      },
      { opponentName: 'Ball machine', practice: true, quiet: true },
      this.physics,
      this.place,
      {
        frame: (view, events) => {
          for (const event of events) this.judge(event, view, idle);
        },
      },
    );
    const idle = new IdlePaddle(play.presenter.local, bot !== undefined);
    return { kind: 'machine', play, idle };
  }

  private judge(event: MatchEvent, { ball }: FrameView, idle: IdlePaddle): void {
    const verdict = this.rally.onEvent(event, ball.pos, ball);
    if (!verdict || verdict.kind === 'feed' || this.advancing) return;
    const stoodStill = idle.endBall();
    if (verdict.kind === 'miss') this.explain(this.missText(verdict.miss));
    else if (stoodStill) this.explain(IdlePaddle.text);
    else this.succeed();
  }

  private missText(miss: MissKind): DrillFeedback | null {
    const wrongStroke = miss === 'shape' && wrongStrokeTexts[this.step.id];
    if (wrongStroke) return wrongStroke;
    const drill = drillById(tutorialDrillId);
    return drill && drillFeedback(drill, miss);
  }

  private explain(text: DrillFeedback | null): void {
    if (text) this.hud.message(text.title, text.line, howto.coachMs);
  }

  /** Whether the player still works toward the goal of this step. */
  private isOn(step: string): boolean {
    return this.step.id === step && !this.advancing;
  }

  // The frames

  frame(dtS: number): void {
    const { stage, place } = this;
    if (!stage) {
      const [arena] = place;
      arena.render(idleArenaFrame, dtS);
      return;
    }
    stage.play.presenter.frame(dtS, !this.paused);
    if (stage.kind === 'serve' && this.isOn('move') && !this.paused) this.watchMove(stage);
  }

  private watchMove({ play, move }: Extract<Stage, { kind: 'serve' }>): void {
    move.feed(play.presenter.local.current.pos.x);
    if (move.reached !== this.count) {
      this.count = move.reached;
      this.card.progress(this.count);
    }
    if (move.done) this.meetGoal();
  }

  dispose(): void {
    this.disposed = true;
    clearTimeout(this.advanceTimer);
    this.stopStage();
    this.card.dispose();
    this.hud.root.classList.remove('howto');
    document.body.classList.remove('howto');
    this.hud.message('');
  }
}

function secondsSince(time: number): number {
  return Math.floor((performance.now() - time) / 1000);
}
