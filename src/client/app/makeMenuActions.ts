import type { SoundEngine } from '#audio/SoundEngine';
import { buildSettings } from '#buildSettings';
import type { ZoomGestures } from '#client/input/ZoomGestures';
import type { OnlinePlay } from '#client/online/OnlinePlay';
import { clientConfig } from '#clientConfig';
import { loadHowToProgress } from '#device/howToProgress';
import { playedMatches } from '#device/playedMatches';
import { hasTourProgress } from '#device/tourTrace';
import type { ApiClient } from '#net/ApiClient';
import { keepLinkConditions } from '#net/linkConditions';
import { productEvent } from '#net/productAnalytics';
import type { StoreClient } from '#net/StoreClient';
import type { ConsentDialog } from '#ui/consent/ConsentDialog';
import type { Hud } from '#ui/hud/Hud';
import type { MenuActions } from '#ui/menuActions';
import type { OnlineActions } from '#ui/online/onlineActions';
import type { AccountUser, WinsAndLosses } from '#wire/account';
import type { ComputerMatches } from './ComputerMatches';
import type { Court } from './Court';
import type { Drills } from './Drills';
import type { InboxWatch } from './InboxWatch';
import { makeAccountActions } from './makeAccountActions';
import type { PlayerLooks } from './PlayerLooks';
import type { PlayerPrefs } from './PlayerPrefs';
import type { ServiceWatch } from './ServiceWatch';
import type { Sessions } from './Sessions';
import type { StoreHost } from './StoreHost';
import type { TourDoor } from './TourDoor';
import type { Tutorial } from './Tutorial';
import type { Visitor } from './Visitor';

const previewSpeed = 5; // m/s, of the stroke that tries out the volume

interface Parts {
  readonly touch: boolean;
  readonly account: ApiClient;
  readonly computerMatches: ComputerMatches;
  readonly consent: ConsentDialog;
  readonly court: Court;
  readonly drills: Drills;
  readonly hud: Hud;
  readonly inbox: InboxWatch;
  readonly looks: PlayerLooks;
  readonly online: OnlinePlay;
  readonly prefs: PlayerPrefs;
  readonly service: ServiceWatch;
  readonly sessions: Sessions;
  readonly sfx: SoundEngine;
  readonly store: StoreClient;
  readonly storeHost: StoreHost;
  readonly tour: TourDoor;
  readonly tutorial: Tutorial;
  readonly visitor: Visitor;
  readonly zoom: ZoomGestures;
}

/** Flows show screens, and screens start flows: so these actions look for a flow when they are called, not before. */
export function makeMenuActions(game: Parts): MenuActions {
  return {
    quickMatch: (level, arcade) => game.computerMatches.quick(level, arcade),
    newcomer: () => {
      const { account } = game;
      if (playedMatches() > 0 || hasTourProgress()) return false;
      return account.me ? hasNeverPlayed(account.me) : account.token === null;
    },
    playNow: () => game.computerMatches.playNow(),
    practice: (servePractice, level) => game.computerMatches.practice(servePractice, level),
    spinLab: (drill) => game.drills.start(drill, true),
    labProgress: () => game.drills.progress,
    howToPlay: () => game.tutorial.start(),
    howToProgress: loadHowToProgress,
    locked: () => !game.account.loggedIn,

    setCountry: (country) => {
      const { account, prefs, visitor } = game;
      prefs.update({ country });
      if (!account.loggedIn) return;
      void account.setCountry(country).then(
        () => visitor.refreshScreens(),
        () => {}, // the account's own flag is back at the next visit
      );
    },
    toggleMute: () => game.hud.setMuted(game.prefs.toggleMute()),
    privacyChoices: () => game.consent.open(true),
    changeSettings: (change) => {
      game.prefs.change(change);
      if (change.graphics !== undefined) game.visitor.describe();
    },
    previewSound: () => {
      game.sfx.unlock();
      game.sfx.paddle(previewSpeed);
    },
    versions: () => ({ game: buildSettings.appVersion, server: game.service.serverVersion }),
    changeRubber: (rubber) => game.looks.change(rubber),
    touch: () => game.touch,
    cameraZoom: () => game.zoom.zoom,
    resetCameraZoom: () => {
      const cameraZoom = clientConfig.camera.zoom.default;
      game.zoom.set(cameraZoom);
      game.prefs.update({ cameraZoom });
      productEvent('setting_changed', { setting: 'cameraZoom', value: 'reset' });
    },

    serviceConfig: () => game.service.config,
    mainShown: () => void game.inbox.check(),
    checkConfirmation: () => void game.visitor.recheckAccount(1000),

    account: makeAccountActions(game),
    online: makeOnlineActions(game),
    store: { open: () => void game.storeHost.open('menu') },
    tour: { open: () => void game.tour.open() },
  };
}

function makeOnlineActions(game: Pick<Parts, 'court' | 'online' | 'sessions'>): OnlineActions {
  const match = () => (game.court.session?.kind === 'online' ? game.court.session.s : null);
  return {
    online: (request) => void game.online.request(request),
    cancelOnline: () => game.sessions.backTo(() => game.online.toOnline()),
    leaveSearch: () => game.sessions.backTo(() => {}),
    retryConnect: () => match()?.retryConnect(),
    rankedMatch: () => match()?.kind === 'ranked',
    guestsAvailable: () => game.online.guestsOk,
    getLinkConditions: () => game.online.conditions,
    setLinkConditions: (conditions) => {
      game.online.conditions = conditions;
      keepLinkConditions(conditions);
    },
  };
}

function hasNeverPlayed({ stats: { single, online, friend } }: Readonly<AccountUser>): boolean {
  return single.played === 0 && gamesOf(online) === 0 && gamesOf(friend) === 0;
}

const gamesOf = (record?: Readonly<WinsAndLosses>): number => (record ? record.wins + record.losses : 0);
