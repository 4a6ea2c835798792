import { buildSettings } from '#buildSettings';
import type { App } from '#client/App';
import { clientConfig } from '#clientConfig';
import { loadHowToProgress } from '#device/howToProgress';
import { playedMatches } from '#device/playedMatches';
import { hasTourProgress } from '#device/tourTrace';
import { productEvent } from '#net/productAnalytics';
import type { MenuActions } from '#ui/menuActions';
import type { AccountUser, WinsAndLosses } from '#wire/account';
import { isLocked } from './locks';

const previewSpeed = 5; // m/s, of the stroke that tries out the volume

export function makeMenuActions(app: App): MenuActions {
  const { account, computerMatches, drills, prefs, service, sfx, tutorial, zoom } = app;
  return {
    quickMatch: (level, arcade) => computerMatches.quick(level, arcade),
    newcomer: () => {
      if (playedMatches() > 0 || hasTourProgress()) return false;
      return account.me ? hasNeverPlayed(account.me) : account.token === null;
    },
    playNow: () => computerMatches.playNow(),
    practice: (servePractice, level) => computerMatches.practice(servePractice, level),
    spinLab: (drill) => drills.start(drill, true),
    labProgress: () => drills.progress,
    howToPlay: () => tutorial.start(),
    howToProgress: loadHowToProgress,
    locked: isLocked,

    setCountry: (country) => prefs.update({ country }),
    toggleMute: () => prefs.toggleMute(),
    privacyChoices: () => app.consent.open(true),
    changeSettings: (change) => prefs.change(change),
    previewSound: () => {
      sfx.unlock();
      sfx.paddle(previewSpeed);
    },
    versions: () => ({ game: buildSettings.appVersion, server: service.serverVersion }),
    changeRubber: (rubber) => app.looks.change(rubber),
    touch: () => app.touch,
    cameraZoom: () => zoom.zoom,
    resetCameraZoom: () => {
      const cameraZoom = clientConfig.camera.zoom.default;
      zoom.set(cameraZoom);
      prefs.update({ cameraZoom });
      productEvent('setting_changed', { setting: 'cameraZoom', value: 'reset' });
    },

    serviceConfig: () => service.config,
  };
}

function hasNeverPlayed({ stats: { single, online, friend } }: Readonly<AccountUser>): boolean {
  return single.played === 0 && gamesOf(online) === 0 && gamesOf(friend) === 0;
}

const gamesOf = (record?: Readonly<WinsAndLosses>): number => (record ? record.wins + record.losses : 0);
