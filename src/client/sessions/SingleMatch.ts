import type { MatchPresenter } from '#client/MatchPresenter';
import type { LocalSession } from '#client/MatchSession';
import type { MatchPlace } from '#client/presenter/matchPlace';
import type { PresenterOptions } from '#client/presenter/presenterOptions';
import { clientConfig } from '#clientConfig';
import { type ArcadeFlags, defaultMatchRules, type RubberKind } from '#core/match/matchRules';
import type { EngineName } from '#core/match/matchState';
import type { AiProfile } from '#core/opponent/aiProfile';
import { playedMatches } from '#device/playedMatches';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { InitSingle } from '#wire/engineProtocol';
import { createCoach } from './Coach';
import { clockSeed, EngineStage } from './EngineStage';
import { offlinePhysicsInfo, physicsOption } from './offlinePhysics';

export interface SingleMatchOptions {
  mode: 'quick' | 'practice' | 'tour';
  ai: Readonly<AiProfile>;
  playerCountry: string;
  opponentCountry: string;
  opponentName: string;
  playerName?: string; // default "You"
  spinResponse: number; // how strongly the computer reads spin
  rubbers?: readonly [RubberKind, RubberKind]; // the player's first; default inverted on both
  arcade?: ArcadeFlags; // not in practice
  touch?: PresenterOptions['touch'];
  servePractice?: boolean;
  crowd?: PresenterOptions['crowd']; // on the World Tour only
  entry?: string; // how the player came here, for telemetry
  physics?: EngineName; // default measured
  seed?: number; // an odd one lets the computer serve first
}

export interface SingleMatchEnd {
  won: boolean;
  score: [number, number]; // the player's points first
  durationS: number; // on the wall clock, to the last point
}

/** A match against the computer on this device: a quick match, practice or a round of the World Tour. */
export class SingleMatch implements LocalSession {
  readonly physics: PhysicsInfo;
  onDecided: ((end: SingleMatchEnd) => void) | null = null; // the last point has fallen
  onEnd: ((end: SingleMatchEnd) => void) | null = null; // and has sunk in

  private readonly stage: EngineStage;
  private paused = false;
  private isWaiting = false; // for its picture

  constructor(
    readonly options: SingleMatchOptions,
    ...place: MatchPlace
  ) {
    const { mode, opponentName, rubbers, servePractice = false } = options;
    const practice = mode === 'practice';
    const arcade = practice ? undefined : options.arcade;
    this.physics = offlinePhysicsInfo(options.physics);

    const seed = options.seed ?? clockSeed();
    const init: InitSingle = {
      k: 'init-single',
      practice,
      servePractice,
      ai: options.ai,
      firstServer: seed % 2 === 0 ? 0 : 1,
      seed,
      spinResponse: options.spinResponse,
      ...(arcade && { arcade }),
      ...(rubbers && { rubbers }),
      ...physicsOption(this.physics.engine),
    };
    const shown = {
      opponentName,
      practice,
      servePractice,
      gamesToWin: defaultMatchRules.gamesToWin,
      spinReasons: practice || playedMatches() < clientConfig.hudFx.spinFaultMatches,
      arcade,
      touch: options.touch,
      rubbers,
      coach: createCoach(practice),
      crowd: mode === 'tour' ? options.crowd : null,
    };
    this.stage = new EngineStage(init, shown, this.physics, place);
    this.watchEnd();

    const [, , , hud] = place;
    hud.setPlayers(
      [options.playerCountry, options.opponentCountry],
      [options.playerName ?? 'You', opponentName],
    );
    hud.setScore([0, 0], false);
    hud.setGames(null);
    hud.setScoreVisible(!practice);
    hud.setPing(null);
  }

  private watchEnd(): void {
    const { presenter } = this;
    const startedAt = performance.now();
    presenter.onDecided = (winner, score) => {
      const durationS = Math.round((performance.now() - startedAt) / 1000);
      const end = { won: winner === 0, score, durationS };
      presenter.onMatchEnd = () => this.onEnd?.(end);
      this.onDecided?.(end);
    };
  }

  get presenter(): MatchPresenter {
    return this.stage.presenter;
  }

  get isPaused(): boolean {
    return this.paused;
  }

  setPaused(paused: boolean): void {
    this.paused = paused;
    this.applyPause();
  }

  /** Stands still until then, and says nothing. Whoever pauses it meanwhile is heeded as well. */
  async beginAfter(ready: Promise<void>): Promise<void> {
    this.setWaiting(true);
    await ready;
    this.setWaiting(false);
  }

  private setWaiting(isWaiting: boolean): void {
    this.isWaiting = isWaiting;
    this.stage.isHushed = isWaiting;
    this.applyPause();
  }

  private applyPause(): void {
    this.stage.engine.pause(!this.isRunning);
  }

  private get isRunning(): boolean {
    return !this.paused && !this.isWaiting;
  }

  frame(dtS: number): void {
    this.presenter.frame(dtS, this.isRunning);
  }

  dispose(): void {
    this.stage.dispose();
  }
}
