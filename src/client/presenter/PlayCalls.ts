/** What the match display says while a match is played: who serves, how a point was lost, what a stroke was. */

import { clientConfig } from '#clientConfig';
import type { PointEvent } from '#core/match/matchState';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import { isTouchDevice } from '#device/touchDevice';
import type { ToastTone } from '#ui/hud/Hud';
import { arcadeLabel, pointTexts, rubberCall, serveHint, spinFaultTexts } from '#view/playTexts';
import { classifySpinShot, spinLabels } from '#view/spinKinds';
import type { MatchHud } from './matchPlace';
import type { Bounce, Stroke } from './PlayTally';
import type { PresenterOptions } from './presenterOptions';

const { hudFx, coach: coachTiming } = clientConfig;

// rad/s
const namedSpin = 190;
const namedCorkscrew = 150;
const heavySpin = 300;

interface Announcement {
  text: string;
  tone: ToastTone;
  ms: number;
}

export class PlayCalls {
  private readonly announcements: Announcement[]; // one before each serve, until all are made
  private readonly hint = serveHint(isTouchDevice());
  private servePending = false; // the player's serve has not arrived

  constructor(
    private readonly hud: MatchHud,
    private readonly options: PresenterOptions,
  ) {
    const { arcade, rubbers } = options;
    const labels = rubbers ? rubberCall(this.mine(rubbers)) : null;
    hud.setRubbers(labels);
    this.announcements = [];
    if (arcade)
      this.announcements.push({ text: arcadeLabel(arcade), tone: 'arcade', ms: hudFx.arcadeIntroMs });
    if (labels)
      this.announcements.push({ text: labels.join(' vs '), tone: 'rubber', ms: hudFx.rubberIntroMs });
  }

  /** Turns a pair by side into one with the player's part first. */
  mine<Item>(pair: readonly [Item, Item]): [Item, Item] {
    const { localSide } = this.options;
    return [pair[localSide], pair[otherSide(localSide)]];
  }

  serveReady(server: Side): void {
    const { hud } = this;
    this.servePending = false;
    hud.setServer(server === this.options.localSide ? 0 : 1);

    const announcement = this.announcements.shift();
    if (announcement) hud.toast(announcement.text, announcement.tone, announcement.ms);
    this.callServe(server);
  }

  callServe(server: Side): void {
    const { hud, options } = this;
    if (options.quiet) return;
    if (server === options.localSide) {
      const title = options.servePractice ? 'Serve practice' : 'Your serve';
      const isCoached = options.coach?.hint === 'serve';
      if (isCoached) hud.message(title, '', coachTiming.faultMs);
      else hud.message(title, this.hint, hudFx.serveBannerMs);
    } else {
      hud.message(`${options.opponentName} to serve`, '', hudFx.serveBannerMs);
    }
  }

  toss(side: Side): void {
    const isLocal = side === this.options.localSide;
    if (isLocal) this.servePending = true;
    if (isLocal || !this.options.quiet) this.hud.playStarted();
  }

  stroke({ event, isLocal, isWhip, ball }: Stroke, spinHints: boolean): void {
    const { hud, options } = this;
    if (!options.quiet) {
      hud.playStarted();
      if (event.tornado) hud.toast(hudFx.tornadoText, 'tornado', hudFx.tornadoMs);
    }
    if (!isLocal || !spinHints || event.tornado) return; // the power shot has a name of its own
    const spin = classifySpinShot(ball.spin, ball.vel, event.shot, namedSpin, namedCorkscrew);
    if (spin.kind !== 'none') {
      hud.toast(`${spin.amount > heavySpin ? 'Heavy ' : ''}${spinLabels[spin.kind]}!`, spin.kind);
    } else if (isWhip && !options.quiet) {
      hud.toast(hudFx.whipText, 'whip', hudFx.whipMs);
    }
  }

  bounce({ isLocal, isEdge }: Bounce): void {
    if (isEdge) this.hud.toast(hudFx.edgeText, 'edge', hudFx.edgeMs);
    if (!this.servePending || isLocal) return;
    this.servePending = false;
    if (this.options.servePractice) this.hud.message('Good serve!', '', hudFx.goodServeBannerMs);
  }

  let(): void {
    this.hud.message('Let', 'Serve again', hudFx.letBannerMs);
  }

  point({ winner, reason, spinFault, score }: PointEvent): void {
    const { hud, options } = this;
    const isWon = winner === options.localSide;
    if (!options.practice) hud.setScore(this.mine(score));
    const coached = options.coach?.takeFault();
    if (options.quiet) return;

    const { won, lost } = pointTexts[reason];
    if (coached) {
      hud.message(lost, coached, coachTiming.faultMs, 'lost');
    } else if (!isWon && spinFault && options.spinReasons) {
      const { title, advice } = spinFaultTexts[spinFault];
      hud.message(title, advice, hudFx.spinFaultMs, 'lost');
    } else if (!isWon || !options.servePractice) {
      hud.message(isWon ? won : lost, '', hudFx.pointBannerMs, isWon ? 'won' : 'lost');
    }
  }

  game(games: readonly [number, number]): void {
    if ((this.options.gamesToWin ?? 1) > 1) this.hud.setGames(this.mine(games));
  }
}
