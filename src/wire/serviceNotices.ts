/**
 * What the operators' settings mean for players: maintenance, paused kinds of online play, and the message in the
 * main menu. The game's screens, the server's queue and the operators' console all follow this one reading.
 * All of it follows from the settings and the clock, in ms since the epoch.
 */

import type { PlayerBan } from './account';
import type { MaintenanceWindow, PublicConfig, ServiceBannerRecord } from './publicConfig';
import { readAddress } from './readAddress';

type Config = Readonly<PublicConfig> | null | undefined;
type Banner = Readonly<ServiceBannerRecord>;

interface MaintenanceState {
  readonly state: 'off' | 'scheduled' | 'on';
  readonly message: string;
  readonly startsAt: number | null; // while scheduled
  readonly backAt: number | null;
}

/** Why a kind of online play is blocked; null while it is open. */
interface OnlineAvailability {
  readonly ranked: string | null;
  readonly friend: string | null;
  readonly guest: string | null;
  readonly notice: ServiceNews | null;
}

interface ServiceNews {
  readonly kind: 'maintenance' | 'scheduled' | 'ranked' | 'friendRooms';
  readonly text: string;
}

export const serviceTexts = {
  maintenance: 'Paused for maintenance.',
  ranked: 'Ranked play is paused right now.',
  friendRooms: 'Private games are paused right now.',
  guests: 'Guest play is off right now. Sign in to play online.',
} as const;

const announcedMs = 24 * 60 * 60 * 1000; // maintenance is told of this long ahead
const noMaintenance: MaintenanceState = { state: 'off', message: '', startsAt: null, backAt: null };

export function maintenanceState(
  maintenance: Readonly<MaintenanceWindow> | null | undefined,
  now: number,
): MaintenanceState {
  if (!maintenance) return noMaintenance;
  const { on, startsAt, endsAt } = maintenance;
  const message = maintenance.message.trim();
  const hasEnded = endsAt !== null && now >= endsAt;
  const hasStarted = startsAt !== null && now >= startsAt;
  if (!hasEnded && (on || hasStarted)) return { state: 'on', message, startsAt: null, backAt: endsAt };
  if (!hasEnded && startsAt !== null && startsAt - now <= announcedMs) {
    return { state: 'scheduled', message, startsAt, backAt: endsAt };
  }
  return { ...noMaintenance, message };
}

/** In the device's own time: 09:05, tomorrow 09:05, or 17 Oct, 09:05. */
export function formatNoticeTime(time: number, now: number): string {
  const date = new Date(time);
  const clock = [date.getHours(), date.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
  const today = new Date(now);
  const tomorrow = new Date(today.getFullYear(), today.getMonth(), today.getDate() + 1);
  if (date.toDateString() === today.toDateString()) return clock;
  if (date.toDateString() === tomorrow.toDateString()) return `tomorrow ${clock}`;
  return `${date.getDate()} ${date.toLocaleDateString('en-US', { month: 'short' })}, ${clock}`;
}

export function maintenanceText(
  { state, message, startsAt, backAt }: Readonly<MaintenanceState>,
  now: number,
): string {
  if (state === 'off') return '';
  if (state === 'on') {
    const text = message || 'Online play is paused for maintenance.';
    return backAt === null ? text : `${text} Back at ${formatNoticeTime(backAt, now)}.`;
  }
  const start = startsAt === null ? '' : ` at ${formatNoticeTime(startsAt, now)}`;
  const end = backAt === null ? '' : `, back at ${formatNoticeTime(backAt, now)}`;
  return `Maintenance${start}${end}: online play pauses then. ${message}`.trimEnd();
}

export function onlineAvailability(config: Config, now: number): OnlineAvailability {
  const maintenance = maintenanceState(config?.maintenance, now);
  const text = maintenanceText(maintenance, now);
  if (maintenance.state === 'on') {
    const paused = serviceTexts.maintenance;
    return { ranked: paused, friend: paused, guest: paused, notice: { kind: 'maintenance', text } };
  }
  const off = config?.disabled;
  const ranked = off?.ranked ? serviceTexts.ranked : null;
  const friend = off?.friendRooms ? serviceTexts.friendRooms : null;
  const guest = off?.guests ? serviceTexts.guests : null;
  let notice: ServiceNews | null = null;
  if (maintenance.state === 'scheduled') notice = { kind: 'scheduled', text };
  else if (ranked) notice = { kind: 'ranked', text: ranked };
  else if (friend) notice = { kind: 'friendRooms', text: friend };
  return { ranked, friend, guest, notice };
}

/** Changes whenever a screen would have something else to tell, be it only because time went by. */
export function serviceConfigSignature(config: Config, now: number): string {
  const { banner = null, maintenance = null, disabled = null } = config ?? {};
  const hasBanner = activeBanner(banner, now) !== null;
  return JSON.stringify([banner, maintenance, disabled, hasBanner, maintenanceState(maintenance, now).state]);
}

export function activeBanner(banner: Banner | null | undefined, now: number): Banner | null {
  if (!banner?.text.trim()) return null;
  const { startsAt, endsAt } = banner;
  const isDue = (startsAt === null || now >= startsAt) && (endsAt === null || now < endsAt);
  return isDue ? banner : null;
}

/** Tells messages apart, so that an edited one shows again after the player closed it. */
export function bannerHash({ text, link }: Banner): string {
  let hash = 0;
  for (const character of `${text}\0${link ?? ''}`) {
    hash = (Math.imul(hash, 31) + character.charCodeAt(0)) | 0;
  }
  return (hash >>> 0).toString(36);
}

const anySite = 'https://site.invalid';

/** A path of the game's site as it is, or another site's https address; null for all else. */
export function safeBannerLink(link: string | null | undefined): string | null {
  const address = link?.trim();
  if (!address) return null;
  if (address.startsWith('/')) {
    // "//host" leads away, and so does "/\host": browsers read a backslash as a slash, and skip tabs.
    return readAddress(address, anySite)?.origin === anySite ? address : null;
  }
  const url = readAddress(address);
  return url?.protocol === 'https:' ? url.href : null;
}

/** Null unless the player is shut out of online play alone, and still is. */
export function onlineBanText(ban: Readonly<PlayerBan> | null | undefined, now: number): string | null {
  if (ban?.kind !== 'online') return null;
  const { endsAt, reason } = ban;
  if (endsAt !== null && endsAt <= now) return null;
  const until = endsAt === null ? '' : ` until ${formatNoticeTime(endsAt, now)}`;
  const why = reason.trim();
  return `You are banned from online play${until}${why ? `: ${why}` : '.'}`;
}
