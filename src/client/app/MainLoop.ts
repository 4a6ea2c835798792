/** Draws one picture for every frame that the screen asks for, as long as the page lives. */

import type { PointerInput } from '#client/input/PointerInput';
import type { ZoomGestures } from '#client/input/ZoomGestures';
import type { ZoomSaver } from '#client/input/ZoomSaver';
import type { MatchPresenter } from '#client/MatchPresenter';
import { clientConfig } from '#clientConfig';
import { restPose } from '#core/match/restPose';
import { basePhysicsConfig, derivedConstants, type RacketPose } from '#core/physics/physicsConfig';
import { isNative } from '#device/platform';
import { hideSplash } from '#device/shellEvents';
import { schedulePaintDeferredFlags } from '#elements/countryFlags';
import { wallClockMs } from '#engine/wallClock';
import { productEvent } from '#net/productAnalytics';
import { reportLoadFailed } from '#net/usageEvents';
import type { Arena } from '#render/Arena';
import type { ConsentDialog } from '#ui/consent/ConsentDialog';
import type { Menus } from '#ui/menus/Menus';
import type { ActiveSession } from './activeSession';
import { afterTwoFrames, bootMark, liftBootCover, waitBootMark } from './bootCover';
import type { Court } from './Court';
import { showLoadFailure } from './loadPart';
import type { PaddleControl } from './PaddleControl';
import type { SceneReveal } from './SceneReveal';
import type { Sessions } from './Sessions';
import type { StatsFeed } from './StatsFeed';
import { letScreenSleep, shellEvent } from './shellReports';

const longestStepS = 0.1; // a page that stood still doesn't make the scene jump
const menuWarmUpMs = 8000;
const latencyStaleMs = 500;

const { menuPaddlePortrait, zoom } = clientConfig.camera;
const { profileAfterMs } = clientConfig.visuals.renderBudget;

/** Higher and nearer the net than at rest, or the menu of an upright phone would cover it. */
function portraitPose(): RacketPose {
  const pose = restPose(0);
  pose.pos.y = basePhysicsConfig.table.height + menuPaddlePortrait.above;
  pose.pos.z = derivedConstants(basePhysicsConfig).halfLength - menuPaddlePortrait.inFromEnd;
  return pose;
}

/** A lesson, and a card over a match that waits, are there to be pressed. */
function wantsMouse(session: ActiveSession | null): boolean {
  if (session?.kind === 'online') return true;
  return session !== null && session.kind !== 'tutorial' && !session.s.isPaused;
}

interface Parts {
  readonly arena: Arena;
  readonly consent: ConsentDialog;
  readonly court: Court;
  readonly input: PointerInput;
  readonly menus: Menus;
  readonly paddle: PaddleControl;
  readonly reveal: SceneReveal;
  readonly sessions: Sessions;
  readonly statsFeed: StatsFeed;
  readonly zoom: ZoomGestures;
  readonly zoomSaver: ZoomSaver;
}

export class MainLoop {
  private last = performance.now(); // time stamp of the last frame
  private menuWarm = false; // the menu's scene can be drawn without a stutter
  private zoomFor: ActiveSession | null = null; // whose zoom is being watched
  private playedMs = 0;
  private profileSent = false;

  private drawnSample = 0; // wall-clock ms of the newest pointer sample that was drawn
  private inputLatencyMs: number | null = null;

  private readonly menuRackets = { landscape: restPose(0), portrait: portraitPose() };
  private readonly menuFrame: {
    ball: RacketPose['pos'];
    ballVisible: boolean;
    rackets: [RacketPose, RacketPose];
  } = {
    ball: { x: 0, y: 1.2, z: 0 },
    ballVisible: false,
    rackets: [this.menuRackets.landscape, restPose(1)],
  };
  private readonly upright = matchMedia('(orientation: portrait)');

  constructor(private readonly parts: Parts) {}

  start(): void {
    liftBootCover();
    this.parts.reveal.start();
    afterTwoFrames(() => {
      bootMark('menu-painted');
      afterTwoFrames(() => this.onMenuVisible());
    });
  }

  private onMenuVisible(): void {
    bootMark('menu_visible');
    void waitBootMark()
      .then(hideSplash)
      .finally(() => schedulePaintDeferredFlags());
    shellEvent('app_open', { ms_to_menu: Math.round(performance.now()) });
    void letScreenSleep('boot');
    void this.parts.arena.warmUpMenu(menuWarmUpMs).finally(() => {
      bootMark('warm-up');
      this.menuWarm = true;
    });
    requestAnimationFrame((time) => {
      this.last = time;
      this.loop(time);
    });
  }

  private readonly loop = (time: number): void => {
    try {
      this.frame(time);
    } finally {
      requestAnimationFrame(this.loop); // one bad frame must not be the last
    }
  };

  private frame(time: number): void {
    const { consent, court, input, menus, paddle, reveal, sessions, statsFeed } = this.parts;
    const { moment, presenter, session } = court;
    const isPlaying = moment === 'play';
    const frameMs = time - this.last;
    const dt = Math.min(longestStepS, frameMs / 1000);
    this.last = time;

    input.setLock(isPlaying && wantsMouse(session));
    this.followZoom(session, isPlaying);
    this.watchGraphics(session, isPlaying ? dt * 1000 : 0);
    consent.setIdle(court.isFree);

    const played = presenter || moment !== 'lobby' ? session : null;
    if (played) played.s.frame(dt, !isPlaying);
    else if (this.menuWarm) this.drawMenuScene(dt);
    reveal.frame(played !== null || this.menuWarm, played !== null);
    paddle.frame();
    this.measureLatency(presenter);
    statsFeed.frame(frameMs, this.inputLatencyMs);
    if (presenter?.hasFailed) {
      reportLoadFailed('engine');
      sessions.backTo(() =>
        showLoadFailure(
          menus,
          'The match could not be played',
          'If that does not help, this browser may block web workers, which the game needs: try another one.',
        ),
      );
    }
  }

  private drawMenuScene(dt: number): void {
    const { menuFrame, menuRackets } = this;
    menuFrame.rackets[0] = isNative && this.upright.matches ? menuRackets.portrait : menuRackets.landscape;
    this.parts.arena.render(menuFrame, dt);
  }

  private followZoom(active: ActiveSession | null, isPlaying: boolean): void {
    const { arena, zoom: gestures, zoomSaver } = this.parts;
    gestures.enabled = isPlaying;
    if (active !== this.zoomFor) {
      this.zoomFor = active;
      if (active) zoomSaver.matchStarted(gestures.zoom);
      else zoomSaver.matchEnded();
    }
    arena.setZoom(active ? gestures.zoom : zoom.default);
  }

  /** Tells once how the picture was made on this device, after some play or when a short match is over. */
  private watchGraphics(active: ActiveSession | null, playedMs: number): void {
    if (this.profileSent) return;
    this.playedMs += playedMs;
    if (this.playedMs < profileAfterMs && (active || this.playedMs === 0)) return;
    this.profileSent = true;
    productEvent('graphics_profile', { ...this.parts.arena.graphicsProfile() });
  }

  private measureLatency(presenter: MatchPresenter | null): void {
    const sample = presenter?.local.lastSampleTime ?? 0;
    const now = wallClockMs();
    if (sample > this.drawnSample) {
      this.drawnSample = sample;
      this.inputLatencyMs = now - sample;
    } else if (now - this.drawnSample > latencyStaleMs) {
      this.inputLatencyMs = null;
    }
  }
}
