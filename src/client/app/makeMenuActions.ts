import type { SoundEngine } from '#audio/SoundEngine';
import { buildSettings } from '#buildSettings';
import type { ZoomGestures } from '#client/input/ZoomGestures';
import { clientConfig } from '#clientConfig';
import { loadHowToProgress } from '#device/howToProgress';
import { playedMatches } from '#device/playedMatches';
import { hasTourProgress } from '#device/tourTrace';
import type { ApiClient } from '#net/ApiClient';
import { productEvent } from '#net/productAnalytics';
import type { ConsentDialog } from '#ui/consent/ConsentDialog';
import type { Hud } from '#ui/hud/Hud';
import type { MenuActions } from '#ui/menuActions';
import type { AccountUser, WinsAndLosses } from '#wire/account';
import type { ComputerMatches } from './ComputerMatches';
import type { Drills } from './Drills';
import { isLocked } from './locks';
import type { PlayerLooks } from './PlayerLooks';
import type { PlayerPrefs } from './PlayerPrefs';
import type { ServiceWatch } from './ServiceWatch';
import type { Tutorial } from './Tutorial';
import type { Visitor } from './Visitor';

const previewSpeed = 5; // m/s, of the stroke that tries out the volume

interface Parts {
  readonly touch: boolean;
  readonly account: ApiClient;
  readonly computerMatches: ComputerMatches;
  readonly consent: ConsentDialog;
  readonly drills: Drills;
  readonly hud: Hud;
  readonly looks: PlayerLooks;
  readonly prefs: PlayerPrefs;
  readonly service: ServiceWatch;
  readonly sfx: SoundEngine;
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
    locked: isLocked,

    setCountry: (country) => game.prefs.update({ country }),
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
  };
}

function hasNeverPlayed({ stats: { single, online, friend } }: Readonly<AccountUser>): boolean {
  return single.played === 0 && gamesOf(online) === 0 && gamesOf(friend) === 0;
}

const gamesOf = (record?: Readonly<WinsAndLosses>): number => (record ? record.wins + record.losses : 0);
