/** The remote game settings as every player may read them, at `/api/config`. Times are ms since the epoch. */

import { isRecord } from '#core/maths/canonicalJson';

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

export interface PublicConfig {
  disabled: DisabledModes;
  maintenance: MaintenanceWindow;
  banner: ServiceBannerRecord | null;
  emailAuth: boolean;
  googleClientId: string | null;
  serverVersion: string;
  debugPanel: boolean;
  flagsRevision: number;
}

type Outside = Readonly<Record<string, unknown>>;

const asRecord = (value: unknown): Outside | null => (isRecord(value) ? value : null);
const asText = (value: unknown): string => (typeof value === 'string' ? value : '');
const asTime = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) ? value : null;

/** A whole record from whatever the server sent, or null when that is no settings record at all. */
export function parsePublicConfig(value: unknown): PublicConfig | null {
  const source = asRecord(value);
  if (!source) return null;
  const disabled = asRecord(source.disabled) ?? {};
  const maintenance = asRecord(source.maintenance) ?? {};
  const banner = asRecord(source.banner);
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
      message: asText(maintenance.message),
      startsAt: asTime(maintenance.startsAt),
      endsAt: asTime(maintenance.endsAt),
    },
    banner: banner && {
      text: asText(banner.text),
      link: asText(banner.link) || null,
      startsAt: asTime(banner.startsAt),
      endsAt: asTime(banner.endsAt),
    },
    emailAuth: source.emailAuth === true,
    googleClientId: asText(source.googleClientId) || null,
    serverVersion: asText(source.serverVersion),
    debugPanel: source.debugPanel === true,
    flagsRevision: asTime(source.flagsRevision) ?? 0,
  };
}
