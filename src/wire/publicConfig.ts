/** The remote game settings as every player may read them, at `/api/config`. Times are ms since the epoch. */

import { isRecord } from '#core/maths/canonicalJson';
import { numberOr, recordOf, textOr } from './readFields';

export interface MaintenanceWindow {
  on: boolean;
  message: string;
  startsAt: number | null;
  endsAt: number | null;
}

export interface DisabledModes {
  ranked: boolean;
  guests: boolean;
  signUps: boolean;
  google: boolean;
  friendRooms: boolean;
}

export interface ServiceBannerRecord {
  text: string;
  link: string | null; // https, or a path of the site
  startsAt: number | null;
  endsAt: number | null;
}

/** What the operators set for all players. */
export interface ServiceSettings {
  disabled: DisabledModes;
  maintenance: MaintenanceWindow;
  banner: ServiceBannerRecord | null;
}

export interface PublicConfig extends ServiceSettings {
  emailAuth: boolean;
  googleClientId: string | null;
  homeUrl: string | null; // what other devices of the home open in place of "localhost"
  serverVersion: string;
  debugPanel: boolean;
  flagsRevision: number;
  now: number | null; // the server's time; null from an older one
}

type Outside = Readonly<Record<string, unknown>>;

/** A whole record from whatever the server sent, or null when that is no settings record at all. */
export function parsePublicConfig(value: unknown): PublicConfig | null {
  if (!isRecord(value)) return null;
  return {
    ...parseServiceSettings(value),
    emailAuth: value.emailAuth === true,
    googleClientId: textOr('', value.googleClientId) || null,
    homeUrl: textOr('', value.homeUrl) || null,
    serverVersion: textOr('', value.serverVersion),
    debugPanel: value.debugPanel === true,
    flagsRevision: numberOr(0, value.flagsRevision),
    now: numberOr(null, value.now),
  };
}

export function parseServiceSettings(value: Outside): ServiceSettings {
  const disabled = recordOf(value.disabled);
  const maintenance = recordOf(value.maintenance);
  const banner = isRecord(value.banner) ? value.banner : null;
  return {
    disabled: {
      ranked: disabled.ranked === true,
      guests: disabled.guests === true,
      signUps: disabled.signUps === true,
      google: disabled.google === true,
      friendRooms: disabled.friendRooms === true,
    },
    maintenance: {
      on: maintenance.on === true,
      message: textOr('', maintenance.message),
      startsAt: numberOr(null, maintenance.startsAt),
      endsAt: numberOr(null, maintenance.endsAt),
    },
    banner: banner && {
      text: textOr('', banner.text),
      link: textOr('', banner.link) || null,
      startsAt: numberOr(null, banner.startsAt),
      endsAt: numberOr(null, banner.endsAt),
    },
  };
}
