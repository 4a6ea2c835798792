/**
 * The game on its page: owns all that lives as long as the page does, and the one session that may run.
 *
 * Each flow is a module under app/ and reaches the others through here.
 */

import { CityAmbienceProxy } from '#audio/CityAmbienceProxy';
import { SoundEngine } from '#audio/SoundEngine';
import { bindUiSounds } from '#audio/uiSounds';
import { clientConfig } from '#clientConfig';
import type { EngineName } from '#core/match/matchState';
import { unlockAudioOnGesture } from '#device/audioUnlock';
import { isNative } from '#device/platform';
import { settingsZoom } from '#device/playerSettings';
import { setKeepAwakeReporter } from '#device/shellAwake';
import { setMatchMode } from '#device/shellBars';
import { markTouchDevice } from '#device/touchDevice';
import { ApiClient } from '#net/ApiClient';
import { privacyRequested } from '#net/consent';
import type { FlagsClient } from '#net/FlagsClient';
import { MatchTelemetry } from '#net/MatchTelemetry';
import { setPresenceInMatch, startPresence } from '#net/presence';
import { productScreen, setAnalyticsConsent } from '#net/productAnalytics';
import { setEventConsent, track, visitAttribution } from '#net/usageEvents';
import type { Arena } from '#render/Arena';
import { watchResultCelebration } from '#ui/celebration';
import { ConsentDialog } from '#ui/consent/ConsentDialog';
import { onFullscreenChange, syncFullscreenButtons } from '#ui/fullscreen';
import { Hud } from '#ui/hud/Hud';
import { isLandscapePhone } from '#ui/hud/ScoreTileVisibility';
import { Menus } from '#ui/menus/Menus';
import { StatsPanel } from '#ui/StatsPanel';
import { Awards } from './app/Awards';
import { flagsSubject, makeFlags, sendVisitProps } from './app/accountNews';
import type { ActiveSession } from './app/activeSession';
import { ComputerMatches } from './app/ComputerMatches';
import { Drills } from './app/Drills';
import { type DebugApi, makeDebugApi } from './app/debugApi';
import { GraphicsLoss } from './app/GraphicsLoss';
import { MainLoop } from './app/MainLoop';
import { makeMenuActions } from './app/makeMenuActions';
import { rallyProps } from './app/matchFigures';
import { PaddleControl } from './app/PaddleControl';
import { PlayerLooks } from './app/PlayerLooks';
import { PlayerPrefs } from './app/PlayerPrefs';
import { listenToInput, listenToPage, listenToShell } from './app/pageEvents';
import { pause, togglePause } from './app/pausing';
import { rememberZoom } from './app/rememberZoom';
import { SceneReveal } from './app/SceneReveal';
import { ServiceWatch } from './app/ServiceWatch';
import { StatsFeed } from './app/StatsFeed';
import { letScreenSleep, shellEvent } from './app/shellReports';
import { Tutorial } from './app/Tutorial';
import { PointerInput } from './input/PointerInput';
import { TouchPad } from './input/TouchPad';
import { ZoomGestures } from './input/ZoomGestures';
import type { ZoomSaver } from './input/ZoomSaver';
import type { MatchPresenter } from './MatchPresenter';
import type { LessonPlace } from './presenter/matchPlace';
import { physicsFromUrl } from './sessions/offlinePhysics';

const { phoneMaxShortSidePx } = clientConfig.hudFx.landscapeTile;

/** Where the player may go when a session is over. */
export type MenuTarget = 'main' | 'lab';

function screenLayer(): HTMLElement {
  const layer = document.getElementById('ui');
  if (!layer) throw new Error('The page has no screen layer.');
  return layer;
}

export class App {
  readonly ui = screenLayer();
  readonly touch = markTouchDevice(document.documentElement);
  readonly physics: EngineName = physicsFromUrl(location.search);
  readonly sfx = new SoundEngine();
  readonly ambience = new CityAmbienceProxy(this.sfx);
  readonly account = new ApiClient();
  readonly matches = new MatchTelemetry({ send: track });
  readonly flags: FlagsClient;

  readonly input: PointerInput;
  readonly pad: TouchPad | null; // on touch devices
  readonly zoom: ZoomGestures;
  readonly zoomSaver: ZoomSaver;

  readonly hud: Hud;
  readonly menus: Menus;
  readonly stats: StatsPanel;
  readonly consent: ConsentDialog;
  readonly place: LessonPlace; // where sessions take place

  readonly prefs = new PlayerPrefs(this);
  readonly looks = new PlayerLooks(this);
  readonly paddle = new PaddleControl(this);
  readonly computerMatches = new ComputerMatches(this);
  readonly drills = new Drills(this);
  readonly tutorial = new Tutorial(this);
  readonly awards = new Awards(this);
  readonly service = new ServiceWatch(this);
  readonly reveal = new SceneReveal(this);
  readonly graphics: GraphicsLoss;
  readonly statsFeed: StatsFeed;
  private readonly loop = new MainLoop(this);

  active: ActiveSession | null = null;
  inResult = false; // the result of the active session is shown
  menuOpen = false; // the pause menu stands over it
  private landscape = innerWidth >= innerHeight;

  constructor(readonly arena: Arena) {
    const { ui, sfx, prefs } = this;
    this.graphics = new GraphicsLoss(this);
    const { domElement: canvas } = arena.renderer;
    this.input = new PointerInput(canvas, isNative || this.touch);
    this.pad = this.touch ? new TouchPad(ui, this.input) : null;
    this.zoom = new ZoomGestures(canvas, this.input, settingsZoom(prefs.settings));
    this.zoomSaver = rememberZoom(this.zoom, prefs);
    this.flags = makeFlags(this);
    prefs.apply();
    this.looks.applyMenu();

    this.hud = new Hud(ui, {
      onPause: () => togglePause(this),
      onMute: () => prefs.toggleMute(),
      onHomeScreenHelp: () => {
        track('fullscreen_help_shown', { from: 'hud' });
        pause(this);
      },
    });
    this.hud.setMuted(prefs.settings.muted);
    onFullscreenChange((on) => {
      syncFullscreenButtons(ui, on);
      track('fullscreen_toggled', { on, mode: this.touch ? 'touch' : 'pc' });
    });
    this.stats = new StatsPanel(ui);
    this.statsFeed = new StatsFeed(this);
    this.place = [arena, this.input, sfx, this.hud];
    this.menus = new Menus(ui, makeMenuActions(this), () => prefs.settings);
    watchResultCelebration(this.menus.root);

    if (isNative) sfx.prepare();
    unlockAudioOnGesture(
      () => sfx.unlock(),
      () => sfx.running,
    );
    setKeepAwakeReporter((via) => shellEvent('wake_lock', { state: 'on', via }));
    this.consent = new ConsentDialog(document.body, (record) => {
      setAnalyticsConsent(record.analytics);
      setEventConsent(record);
    });
    if (privacyRequested(location.search)) this.consent.open(true);
    else this.consent.askIfNeeded();

    listenToShell(this);
    listenToInput(this);
    listenToPage(this);
    this.resize();
    track('visit', visitAttribution(document.referrer, location.search, location.hostname));
    this.menus.main();

    sfx.loadSamplesAfterFirstFrame();
    startPresence(() => this.account.loggedIn);
    bindUiSounds(ui, sfx);
    void this.meetPlayer();
    this.service.start();
  }

  start(): void {
    this.loop.start();
  }

  debugApi(): DebugApi {
    return makeDebugApi(this);
  }

  /** Null without a session, and while a lesson only shows a card. */
  get presenter(): MatchPresenter | null {
    return this.active?.s.presenter ?? null;
  }

  get isPlaying(): boolean {
    return this.active !== null && !this.menuOpen && !this.inResult;
  }

  // The one session

  /** Ends what runs and makes room for a new session. */
  clearStage(): void {
    const { hud } = this;
    this.disposeActive();
    this.sfx.unlock();
    this.inResult = false;
    this.menuOpen = false;
    this.paddle.choose();
    this.menus.hide();
    hud.show(false); // lets go of the last match's score
    hud.show(true);
    hud.setPauseShown(true);
    this.looks.apply();
  }

  /** `mode` names the match for analytics. */
  enter(session: ActiveSession, mode?: string): void {
    this.active = session;
    if (mode) productScreen(`match-${mode}`);
    setPresenceInMatch(true);
    void setMatchMode(true);
    this.prefs.applySpinHints();
  }

  /** The session stays below its result, standing still. */
  stopForResult(): void {
    this.inResult = true;
    this.hud.setPauseShown(false);
    setPresenceInMatch(false);
    this.active?.s.setPaused(true);
  }

  private disposeActive(): void {
    const { active, presenter } = this;
    if (!active) return;
    this.matches.abandon('quit', rallyProps(presenter));
    this.active = null;
    active.s.dispose();
    void setMatchMode(false);
    this.arena.setOpponentFx(1, null);
    this.prefs.applySpinHints();
  }

  endSession(): void {
    this.disposeActive();
    setPresenceInMatch(false);
    this.looks.applyMenu();
    this.inResult = false;
    this.menuOpen = false;
    this.hud.show(false);
    this.hud.setPauseShown(true);
    void letScreenSleep('menu');
  }

  backTo(target: MenuTarget): void {
    this.endSession();
    if (target === 'lab') this.menus.spinLab();
    else this.menus.main();
  }

  // What more than one flow needs

  redrawMainMenu(): void {
    if (!this.active && this.menus.isShown('main-menu')) this.menus.main();
  }

  sendVisitProps(): void {
    sendVisitProps(this);
  }

  private async meetPlayer(): Promise<void> {
    const { account, flags, service } = this;
    const tellFlags = (): void => flags.subjectChanged(flagsSubject(account.me));
    account.onMeChange = () => {
      service.allowStats();
      tellFlags();
    };
    flags.onFlags(() => this.redrawMainMenu());
    await account.init();
    tellFlags();
    this.sendVisitProps();
    this.looks.applyMenu();
    this.redrawMainMenu();
  }

  resize(): void {
    const landscape = innerWidth >= innerHeight;
    this.arena.resize(innerWidth, innerHeight);
    this.input.viewChanged();
    this.reveal.sized();
    this.pad?.relayout(landscape !== this.landscape);
    this.landscape = landscape;
    this.hud.setLandscapePhone(isLandscapePhone(this.touch, innerWidth, innerHeight, phoneMaxShortSidePx));
  }
}
