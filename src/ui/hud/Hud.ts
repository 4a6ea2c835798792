/**
 * The match display over the arena.
 *
 * It shows what it is told and keeps no state of the game. Side 0 is always the player at this screen: callers turn
 * scores and servers round before they hand them over.
 */

import './hud.css';
import { clientConfig } from '#clientConfig';
import type { Side } from '#core/physics/physicsConfig';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { hideHomeScreenHelp, makeFullscreenButton, showHomeScreenHelp } from '#ui/fullscreen';
import { ArcadeHud } from './ArcadeHud';
import { Banner, type Outcome } from './Banner';
import { keepPresses } from './keepPresses';
import { Scoreboard } from './Scoreboard';
import { ScoreTileVisibility } from './ScoreTileVisibility';
import { TossMeter } from './TossMeter';

type Pair<T> = readonly [T, T];

interface HudHooks {
  onPause(): void;
  onMute(): void;
  onHomeScreenHelp?(): void;
}

/** How a toast looks; the spin kinds have their own colours. */
export type ToastTone =
  | ''
  | 'arcade'
  | 'rubber'
  | 'tornado'
  | 'whip'
  | 'edge'
  | 'howto'
  | 'away' // a longer note
  | 'top'
  | 'back'
  | 'side'
  | 'cork';

const { fadeMs, revealMs } = clientConfig.hudFx.landscapeTile;

export class Hud {
  readonly root = makeElement('div', {
    class: 'hud',
    testid: 'hud',
    style: `--tile-fade: ${fadeMs}ms`,
    hidden: '',
  });
  readonly arcade: ArcadeHud;
  private readonly scoreboard = new Scoreboard();
  private readonly banner = new Banner(this.root, () => this.applyCoach());
  private readonly tossEl = new TossMeter();
  private readonly muteBtn: HTMLButtonElement;
  private readonly pauseBtn: HTMLButtonElement;
  private readonly toastEl = makeElement('div', { class: 'toast', testid: 'toast' });
  private readonly pingEl = makeElement('div', { class: 'ping', testid: 'ping' });
  private readonly statusEl = makeElement('div', { class: 'net-status', testid: 'net-status' });
  private readonly coachEl = makeElement('div', {
    class: 'coach-hint',
    testid: 'coach-hint',
    role: 'status',
    hidden: '',
  });
  /** What the eye finds in many places, for who listens to the match. */
  private readonly spoken = {
    score: makeElement('span', { testid: 'spoken-score' }),
    words: makeElement('span', { testid: 'spoken-words' }),
  };
  private readonly portrait = window.matchMedia?.('(orientation: portrait)');
  private readonly tile = new ScoreTileVisibility(
    (visible) => this.root.classList.toggle('tile-off', !visible),
    revealMs,
  );
  private isLandscapePhone = false;
  private firstServe = false;
  private shownPing: number | 'down' | null = null;
  private toastTimer = 0;
  private toastHeldUntil = 0; // ms on the page's clock; until then a held toast stays
  private wantCoach: string | null = null;
  private shownCoach: string | null = null;

  constructor(parent: HTMLElement, hooks: HudHooks) {
    this.muteBtn = makeButton(
      makeIcon('speakerHigh', 'ic ic-on'),
      () => hooks.onMute(),
      'sq-btn mute-btn',
      'mute',
    );
    this.muteBtn.append(makeIcon('speakerSlash', 'ic ic-off'));
    this.muteBtn.setAttribute('aria-label', 'Mute');
    this.pauseBtn = makeButton(makeIcon('pause'), () => hooks.onPause(), 'sq-btn pause-btn', 'pause');
    this.pauseBtn.setAttribute('aria-label', 'Pause');
    keepPresses(this.muteBtn);
    keepPresses(this.pauseBtn);
    const fullscreenBtn = makeFullscreenButton('fullscreen', () => {
      showHomeScreenHelp(parent);
      hooks.onHomeScreenHelp?.();
    });
    this.setMuted(false);

    const { scoreboard, banner } = this;
    this.root.append(
      scoreboard.board,
      scoreboard.games,
      scoreboard.call,
      makeElement('div', { class: 'hud-controls' }, this.muteBtn, fullscreenBtn, this.pauseBtn),
      banner.banner,
      banner.sub,
      this.toastEl,
      this.pingEl,
      this.statusEl,
    );
    this.arcade = new ArcadeHud(this.root);
    const { score, words } = this.spoken;
    const spoken = makeElement('div', { class: 'unseen', 'aria-live': 'polite' }, score, ' ', words);
    this.root.append(this.tossEl.root, this.coachEl, spoken);
    parent.append(this.root);
  }

  show(on: boolean): void {
    this.root.hidden = !on;
    if (on) return;
    this.tile.reset();
    hideHomeScreenHelp();
  }

  setPauseShown(on: boolean): void {
    this.pauseBtn.classList.toggle('off', !on);
  }

  setMuted(muted: boolean): void {
    this.muteBtn.setAttribute('aria-pressed', String(muted));
  }

  setLandscapePhone(on: boolean): void {
    this.isLandscapePhone = on;
    this.root.classList.toggle('tile-brief', on);
    this.tile.setLandscapePhone(on);
    this.applyCoach();
  }

  /** Keeps the scoreboard up on a phone held sideways, until every key has let go of it. */
  holdScoreTile(key: string, on: boolean): void {
    this.tile.hold(key, on);
  }

  setPlayers(countries: Pair<string>, names: Pair<string>, levels: Pair<string> = ['', '']): void {
    this.scoreboard.setPlayers(countries, names, levels);
    this.scoreboard.setServer(null);
    this.tile.reset();
    this.firstServe = true;
  }

  setRubbers(labels: Pair<string> | null): void {
    this.scoreboard.setRubbers(labels);
  }

  setServer(side: Side | null): void {
    this.scoreboard.setServer(side);
    if (side === null || !this.firstServe) return;
    this.firstServe = false;
    this.tile.reveal();
  }

  setScore(points: Pair<number>, animate = true): void {
    if (!this.scoreboard.setScore(points, animate)) return;
    this.spoken.score.textContent = `${points[0]} to ${points[1]}.`;
    if (animate) this.tile.reveal();
  }

  setGames(games: Pair<number> | null): void {
    this.scoreboard.setGames(games);
  }

  setScoreVisible(on: boolean): void {
    this.root.classList.toggle('no-score', !on);
  }

  /** `outcome` sets the words that stand for a point won and for one lost alike apart. */
  message(text: string, sub = '', ms = 1600, outcome: Outcome = ''): void {
    this.banner.show(text, sub, ms, outcome);
    this.spoken.words.textContent = [text, sub].filter(Boolean).join(' – ');
  }

  clearMessage(text: string): void {
    this.banner.clearText(text);
  }

  /** During a rally the scoreboard is see-through, as high balls fly behind it. */
  setBallInPlay(on: boolean): void {
    this.root.classList.toggle('ball-in-play', on);
  }

  /** Announcements never cover the play. */
  playStarted(): void {
    if (this.banner.isUp) this.banner.leave();
  }

  /** While a held toast shows, only another held one may take its place. */
  toast(text: string, tone: ToastTone = '', ms = 900, hold = false): void {
    const now = performance.now();
    if (!hold && now < this.toastHeldUntil) return;
    this.toastHeldUntil = hold ? now + ms : 0;
    clearTimeout(this.toastTimer);
    this.toastEl.textContent = text;
    this.toastEl.className = `toast show ${tone}`.trimEnd();
    this.toastTimer = window.setTimeout(() => {
      this.toastEl.className = 'toast';
    }, ms);
  }

  setPing(rttMs: number | 'down' | null): void {
    const ping = typeof rttMs === 'number' ? Math.round(rttMs) : rttMs;
    if (ping === this.shownPing) return;
    this.shownPing = ping;
    this.pingEl.hidden = ping === null;
    if (ping === null) return;
    this.pingEl.textContent = ping === 'down' ? 'No connection' : `${ping} ms`;
    this.pingEl.className = `ping ${pingGrade(ping)}`;
  }

  setNetStatus(text: string): void {
    this.statusEl.textContent = text;
  }

  tossMeter(level: number | null): void {
    this.tossEl.set(level);
  }

  coach(text: string | null): void {
    this.wantCoach = text;
    this.applyCoach();
  }

  /** On a phone a banner takes over the coach's line, so that both are read in one place. */
  private applyCoach(): void {
    const covered = this.banner.isUp && (this.isLandscapePhone || this.portrait?.matches);
    const text = covered ? null : this.wantCoach;
    this.banner.setAdvice((covered && this.wantCoach) || '');
    if (text === this.shownCoach) return;
    this.shownCoach = text;
    this.coachEl.hidden = text === null;
    if (text !== null) this.coachEl.textContent = text;
  }
}

function pingGrade(ping: number | 'down'): string {
  if (ping === 'down') return 'down';
  return ping < 50 ? 'good' : ping < 110 ? 'ok' : 'bad';
}
