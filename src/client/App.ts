/**
 * The game on its page: makes all that lives as long as the page does, and puts it together.
 *
 * Nobody takes the whole of it. What a flow uses is handed to it here, so the order below is the order of who knows whom.
 */

import { CityAmbienceProxy } from '#audio/CityAmbienceProxy';
import { SoundEngine } from '#audio/SoundEngine';
import { bindUiSounds } from '#audio/uiSounds';
import { buildSettings } from '#buildSettings';
import { clientConfig } from '#clientConfig';
import { unlockAudioOnGesture } from '#device/audioUnlock';
import { isNative } from '#device/platform';
import { settingsZoom } from '#device/playerSettings';
import { loadRejoin } from '#device/rejoinStore';
import { setKeepAwakeReporter } from '#device/shellAwake';
import { listenBackButton } from '#device/shellEvents';
import { markTouchDevice } from '#device/touchDevice';
import { ApiClient } from '#net/ApiClient';
import { applyConsent } from '#net/applyConsent';
import { CatalogRefresher, onCatalogChange } from '#net/CatalogRefresher';
import { privacyRequested } from '#net/consent';
import { createFlags } from '#net/FlagsClient';
import { loadLinkConditions } from '#net/linkConditions';
import { MatchTelemetry } from '#net/MatchTelemetry';
import { sessionId } from '#net/pageSession';
import { startPresence } from '#net/presence';
import { StoreClient } from '#net/StoreClient';
import { track, visitAttribution } from '#net/usageEvents';
import type { Arena } from '#render/Arena';
import { watchResultCelebration } from '#ui/celebration';
import { ConsentDialog } from '#ui/consent/ConsentDialog';
import { watchDoublePresses } from '#ui/doublePresses';
import { onFullscreenChange, syncFullscreenButtons } from '#ui/fullscreen';
import { Hud } from '#ui/hud/Hud';
import { isLandscapePhone } from '#ui/hud/ScoreTileVisibility';
import { Menus } from '#ui/menus/Menus';
import { watchSoftKeyboard } from '#ui/softKeyboard';
import { Awards } from './app/Awards';
import { onBackButton } from './app/backButton';
import { ComputerMatches } from './app/ComputerMatches';
import { Court } from './app/Court';
import { Drills } from './app/Drills';
import { GraphicsLoss } from './app/GraphicsLoss';
import { InboxWatch } from './app/InboxWatch';
import { Links } from './app/Links';
import { MainLoop } from './app/MainLoop';
import { makeMenuActions } from './app/makeMenuActions';
import { PaddleControl } from './app/PaddleControl';
import { Pausing } from './app/Pausing';
import { PlayerLooks } from './app/PlayerLooks';
import { PlayerPrefs } from './app/PlayerPrefs';
import { listenToInput, listenToPage, listenToShell } from './app/pageEvents';
import { QuickResults } from './app/QuickResults';
import { rememberZoom } from './app/rememberZoom';
import { SceneReveal } from './app/SceneReveal';
import { ServiceWatch } from './app/ServiceWatch';
import { Sessions } from './app/Sessions';
import { SingleRun } from './app/SingleRun';
import { StatsFeed } from './app/StatsFeed';
import { StoreHost } from './app/StoreHost';
import { shellEvent } from './app/shellReports';
import { TourDoor } from './app/TourDoor';
import { Tutorial } from './app/Tutorial';
import { Venue } from './app/Venue';
import { Visitor } from './app/Visitor';
import { PointerInput } from './input/PointerInput';
import { TouchPad } from './input/TouchPad';
import { ZoomGestures } from './input/ZoomGestures';
import { OnlinePlay } from './online/OnlinePlay';
import { physicsFromUrl } from './sessions/offlinePhysics';

const { phoneMaxShortSidePx } = clientConfig.hudFx.landscapeTile;

/**
 * Called while the fields of `App` are set up, so a page without the layer fails before anything
 * else of the app is built.
 */
function screenLayer(): HTMLElement {
  const layer = document.getElementById('ui');
  if (!layer) throw new Error('The page has no screen layer.');
  return layer;
}

export class App {
  /**
   * Fields with a value here are made from top to bottom before the body of the constructor runs:
   * `sfx` has to stand before `ambience`, and `account` before `store`.
   */
  private readonly ui = screenLayer();
  readonly touch = markTouchDevice(document.documentElement);
  readonly physics = physicsFromUrl(location.search);
  readonly sfx = new SoundEngine();
  readonly ambience = new CityAmbienceProxy(this.sfx);
  readonly account = new ApiClient();
  readonly store = new StoreClient(this.account);
  readonly matches = new MatchTelemetry({ send: track });
  readonly court = new Court();

  /**
   * From here on the fields are filled late in the constructor. Until then they are undefined, so
   * the constructor works with local constants of the same names.
   */
  readonly input: PointerInput;
  readonly pad: TouchPad | null; // on touch devices
  readonly zoom: ZoomGestures;

  readonly hud: Hud;
  readonly menus: Menus;
  readonly consent: ConsentDialog;

  readonly prefs: PlayerPrefs;
  readonly looks: PlayerLooks;
  readonly paddle: PaddleControl;
  readonly visitor: Visitor;
  readonly service: ServiceWatch;
  readonly computerMatches: ComputerMatches;
  readonly drills: Drills;
  readonly tutorial: Tutorial;
  readonly online: OnlinePlay;
  readonly sessions: Sessions;
  readonly inbox: InboxWatch;
  readonly storeHost: StoreHost;
  readonly tour: TourDoor;
  private readonly reveal: SceneReveal;
  private readonly loop: MainLoop;

  /**
   * The orientation at the last layout. It starts with the present one, so the first `resize`
   * doesn't report a turn of the screen that never happened.
   */
  private landscape = innerWidth >= innerHeight;

  constructor(readonly arena: Arena) {
    const { account, ambience, court, matches, physics, sfx, store, touch, ui } = this;
    const { domElement: canvas } = arena.renderer;
    // Handed to the scene reveal and the page listeners, but fit to be called only once `input`,
    // `pad`, `reveal` and `hud` are assigned to `this`.
    const resize = (): void => this.resize();

    const input = new PointerInput(canvas, isNative || touch);
    const pad = touch ? new TouchPad(ui, input) : null;
    const prefs = new PlayerPrefs({ touch, arena, ambience, court, pad, sfx });
    const zoom = new ZoomGestures(canvas, input, settingsZoom(prefs.settings));
    const zoomSaver = rememberZoom(zoom, prefs);
    const looks = new PlayerLooks({ account, arena, court, prefs });
    const paddle = new PaddleControl({ touch, arena, court, input, pad, prefs });
    prefs.apply();
    looks.applyMenu();

    const hud = new Hud(ui, {
      // `pausing` is declared further down, as it needs the finished `hud`. These handlers may
      // name it because they run on a press; called during construction, they would throw.
      onPause: () => pausing.toggle(),
      onMute: () => hud.setMuted(prefs.toggleMute()),
      onHomeScreenHelp: () => {
        track('fullscreen_help_shown', { from: 'hud' });
        pausing.pauseUnattended();
      },
    });
    hud.setMuted(prefs.settings.muted);
    onFullscreenChange((on) => {
      syncFullscreenButtons(ui, on);
      track('fullscreen_toggled', { on, mode: touch ? 'touch' : 'pc' });
    });
    // Gets the app while most of its fields are still undefined, so the actions have to look them
    // up when they run, not when they are made. The settings are passed as a function for a like
    // reason: each call reads the present ones.
    const menus = new Menus(ui, makeMenuActions(this), () => prefs.settings);
    watchResultCelebration(menus.root);
    const consent = new ConsentDialog(document.body, applyConsent);

    const pausing = new Pausing({ court, hud, menus, paddle });
    const graphics = new GraphicsLoss(arena, () => pausing.pauseUnattended());
    // Told through the function whether a match holds the court; `onFree` below calls `idle` once
    // the court is free again.
    const catalog = new CatalogRefresher(() => !court.isFree);
    // Each new state of the store brings a hash of the catalog along, so a changed catalog is
    // noticed without a request of its own.
    store.onState = ({ catalogHash }) => catalog.checkHash(catalogHash);
    onCatalogChange(() => {
      arena.catalogChanged();
      looks.applyMenu();
    });
    const venue = new Venue({ arena, ambience });
    const sessions = new Sessions({
      court,
      arena,
      sfx,
      hud,
      menus,
      matches,
      prefs,
      looks,
      paddle,
      venue,
      // `links` is made later, since it needs the visitor, who in turn needs much of what follows.
      // The court must not come free before the constructor has got that far.
      onFree: () => {
        catalog.idle();
        links.openWaiting();
      },
    });
    const flags = createFlags({
      fetch: (query) => account.flags(query),
      sid: sessionId(),
      platform: touch ? 'touch' : 'pc',
      version: buildSettings.appVersion,
      // Both must hold: nobody is playing, and the page is in view.
      idle: () => court.isFree && !document.hidden,
      expose: (use) => track('flag_exposed', { ...use }),
    });
    const statsFeed = new StatsFeed({ ui, arena, court, input });
    const service = new ServiceWatch({ account, court, flags, menus, statsFeed });
    const visitor = new Visitor({
      touch,
      account,
      court,
      flags,
      looks,
      menus,
      prefs,
      store,
    });
    const storeHost = new StoreHost({ touch, account, arena, looks, menus, prefs, service, store, visitor });
    const links = new Links({ account, consent, court, menus, visitor });
    const awards = new Awards({ account, court, menus, sfx, store, visitor });
    const results = new QuickResults({ account, awards, court, menus, visitor });
    const reveal = new SceneReveal({ touch, arena, catalog, prefs, resize });

    // A fixed order, as this is a tuple: whoever unpacks it goes by position, not by name.
    const place = [arena, input, sfx, hud] as const;
    // What every way of playing needs. Each flow below spreads it and adds its own, so a new
    // common part is added once, here.
    const play = {
      touch,
      physics,
      place,
      account,
      arena,
      court,
      looks,
      matches,
      menus,
      paddle,
      prefs,
      sessions,
    };
    // One run shared by the computer matches and the tour, so it is made before both and kept in
    // no field.
    const run = new SingleRun({ ...play, hud });
    this.computerMatches = new ComputerMatches({ ...play, results, run });
    this.drills = new Drills(play);
    this.tutorial = new Tutorial(play);
    const tour = new TourDoor({ ...play, ui, ambience, awards, hud, pausing, run, sfx, store, venue });
    this.tour = tour;
    const online = new OnlinePlay(
      { ...play, awards, hud, pausing, service, store, storeHost, visitor },
      loadLinkConditions(location.search),
    );
    this.online = online;
    this.storeHost = storeHost;
    this.sessions = sessions;
    this.inbox = new InboxWatch({ ui, account, catalog, court, looks, visitor });

    // All fields must be filled before the listeners are set and `resize` is called below, as both
    // reach into the finished app.
    this.input = input;
    this.pad = pad;
    this.zoom = zoom;
    this.hud = hud;
    this.menus = menus;
    this.consent = consent;
    this.prefs = prefs;
    this.looks = looks;
    this.paddle = paddle;
    this.visitor = visitor;
    this.service = service;
    this.reveal = reveal;
    // Only put together here; no frame is drawn until `start` is called.
    this.loop = new MainLoop({
      arena,
      consent,
      court,
      input,
      menus,
      paddle,
      reveal,
      sessions,
      statsFeed,
      zoom,
      zoomSaver,
    });

    if (isNative) sfx.prepare();
    // The second function lets the gesture listener ask whether sound is running, besides trying
    // to unlock it.
    unlockAudioOnGesture(
      () => sfx.unlock(),
      () => sfx.running,
    );
    setKeepAwakeReporter((via) => shellEvent('wake_lock', { state: 'on', via }));
    // An address that asks for the privacy choices opens the dialog in any case; otherwise it is
    // left to the dialog whether to ask.
    if (privacyRequested(location.search)) consent.open(true);
    else consent.askIfNeeded();

    watchDoublePresses();
    watchSoftKeyboard();
    listenBackButton(() => onBackButton({ consent, court, menus, pausing }));
    listenToShell({ court, pausing, sfx });
    listenToInput({
      court,
      input,
      menus,
      pausing,
      // Looks up `online` only when the player leaves, and goes back through the sessions to the
      // online screen.
      leaveLobby: () => sessions.backTo(() => online.toOnline()),
    });
    listenToPage({ court, graphics, matches, pausing, visitor, zoomSaver, resize });
    // The first layout, done by hand, since the browser sends no resize event for the size the
    // page opens with.
    resize();
    track('visit', visitAttribution(document.referrer, location.search, location.hostname));

    const saved = loadRejoin();
    // The address is read even when a saved match is waiting, but its link is then dropped: below,
    // `follow` gets null in place of `asked`.
    const asked = links.openAddress();
    // Without a saved match this is already settled, so the links can wait for it in either case.
    const resumed = saved ? online.start({ kind: 'resume', saved }) : Promise.resolve();
    // The main menu shows only if nothing else claims the screen: with a saved match or a link,
    // that flow decides what comes first.
    if (!saved && !asked) menus.main();

    sfx.loadSamplesAfterFirstFrame();
    startPresence(() => account.loggedIn);
    bindUiSounds(ui, sfx);
    // The callback holds what has to wait for the visitor to be known. `met` goes on to the links,
    // so they can wait for the same moment.
    const met = visitor.meet(() => {
      service.allowStats();
      tour.follow();
      void results.sendUnsent();
    });
    // Sends the quick results and those of the tour. It runs when the browser is online again and
    // when the service answers; `void` marks that nobody waits for the outcome.
    const sendResults = (): void => {
      void results.sendUnsent();
      void tour.sendResults();
    };
    // A network that is back often carries nothing for some moments yet.
    addEventListener('online', sendResults);
    // Set before `service.start()` below, so that the first answer isn't missed.
    service.onAnswer = sendResults;
    void resumed.then(() => links.follow(saved ? null : asked, met)); // a match goes before any link
    service.start();
  }

  /**
   * Apart from the constructor, so the caller chooses when the frames begin.
   */
  start(): void {
    this.loop.start();
  }

  /**
   * Runs at the start and on every change of the view. A square window counts as landscape.
   */
  private resize(): void {
    const landscape = innerWidth >= innerHeight;
    this.arena.resize(innerWidth, innerHeight);
    this.input.viewChanged();
    this.reveal.sized();
    // Compared before the field is overwritten in the next line; the other way round, the pad
    // would never hear of a turn. From 800 x 400 to 400 x 800 it gets true, from 800 x 400 to 900
    // x 400 false.
    this.pad?.relayout(landscape !== this.landscape);
    this.landscape = landscape;
    this.hud.setLandscapePhone(isLandscapePhone(this.touch, innerWidth, innerHeight, phoneMaxShortSidePx));
  }
}
