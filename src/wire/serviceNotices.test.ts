import { expect, it } from 'vitest';
import type { MaintenanceWindow, PublicConfig } from './publicConfig';
import {
  activeBanner,
  bannerHash,
  formatNoticeTime,
  maintenanceState,
  maintenanceText,
  onlineAvailability,
  onlineBanText,
  safeBannerLink,
  serviceConfigSignature,
} from './serviceNotices';

const minute = 60_000;
const day = 24 * 60 * minute;
const at = (date: number, hours: number, minutes = 0): number =>
  new Date(2027, 9, date, hours, minutes).getTime();
const now = at(16, 20);

const maintenance = (change: Partial<MaintenanceWindow>): MaintenanceWindow => ({
  on: false,
  message: '',
  startsAt: null,
  endsAt: null,
  ...change,
});

const config = (change: Partial<PublicConfig>): PublicConfig => ({
  disabled: { ranked: false, guests: false, signUps: false, google: false, friendRooms: false },
  maintenance: maintenance({}),
  banner: null,
  emailAuth: false,
  googleClientId: null,
  homeUrl: null,
  serverVersion: '',
  debugPanel: false,
  flagsRevision: 0,
  now: null,
  ...change,
});

it.each<[string, Partial<MaintenanceWindow>, string]>([
  ['without a window', {}, 'off'],
  ['switched on', { on: true }, 'on'],
  ['switched on, but over', { on: true, endsAt: now }, 'off'],
  ['24 hours ahead', { startsAt: now + day }, 'scheduled'],
  ['further ahead', { startsAt: now + day + 1 }, 'off'],
  ['begun by the clock alone', { startsAt: now, endsAt: now + 1 }, 'on'],
  ['begun and over', { startsAt: now - 2, endsAt: now }, 'off'],
])('knows maintenance %s', (_, change, state) => {
  expect(maintenanceState(maintenance(change), now).state).toBe(state);
});

it.each<[Partial<MaintenanceWindow>, string]>([
  [{}, ''],
  [{ on: true }, 'Online play is paused for maintenance.'],
  [{ on: true, message: ' New tables. ', endsAt: at(16, 21, 5) }, 'New tables. Back at 21:05.'],
  [
    { startsAt: at(16, 22), endsAt: at(17, 1) },
    'Maintenance at 22:00, back at tomorrow 01:00: online play pauses then.',
  ],
  [
    { startsAt: at(16, 22), message: 'New tables.' },
    'Maintenance at 22:00: online play pauses then. New tables.',
  ],
])('tells of %o as "%s"', (change, text) => {
  expect(maintenanceText(maintenanceState(maintenance(change), now), now)).toBe(text);
});

it('names the day of a time that is neither today nor tomorrow', () => {
  expect(formatNoticeTime(at(18, 9, 5), now)).toBe('18 Oct, 09:05');
  expect(formatNoticeTime(at(15, 9, 5), now)).toBe('15 Oct, 09:05');
  expect(formatNoticeTime(new Date(2028, 0, 1, 0, 30).getTime(), new Date(2027, 11, 31).getTime())).toBe(
    'tomorrow 00:30',
  );
});

it('puts the notice that matters most first', () => {
  const disabled = { ranked: true, guests: true, signUps: false, google: false, friendRooms: true };
  const soon = maintenance({ startsAt: now + minute });
  const kindOf = (change: Partial<PublicConfig>) => onlineAvailability(config(change), now).notice?.kind;
  expect(kindOf({ disabled, maintenance: soon })).toBe('scheduled');
  expect(kindOf({ disabled })).toBe('ranked');
  expect(kindOf({ disabled: { ...disabled, ranked: false } })).toBe('friendRooms');
  expect(kindOf({ disabled: { ...disabled, ranked: false, friendRooms: false } })).toBeUndefined();
  expect(onlineAvailability(config({ disabled, maintenance: maintenance({ on: true }) }), now)).toEqual({
    ranked: 'Paused for maintenance.',
    friend: 'Paused for maintenance.',
    guest: 'Paused for maintenance.',
    notice: { kind: 'maintenance', text: 'Online play is paused for maintenance.' },
  });
  expect(onlineAvailability(null, now)).toEqual({ ranked: null, friend: null, guest: null, notice: null });
});

it.each([
  ['/news', '/news'],
  [' /news?day=1#top ', '/news?day=1#top'],
  ['https://Example.com', 'https://example.com/'],
  ['//example.com', null],
  ['/\\example.com', null],
  ['/\t/example.com', null],
  ['/\n\\example.com', null],
  ['http://example.com', null],
  ['javascript:alert(1)', null],
  ['news', null],
  ['', null],
  [null, null],
])('lets the link %j lead to %j', (link, safe) => {
  expect(safeBannerLink(link)).toBe(safe);
});

it('shows a banner in its time, and again once its text has changed', () => {
  const banner = { text: 'Doubles week', link: null, startsAt: now, endsAt: now + minute };
  expect([now - 1, now, now + minute].map((time) => activeBanner(banner, time))).toEqual([
    null,
    banner,
    null,
  ]);
  expect(activeBanner({ ...banner, text: '  ' }, now)).toBeNull();
  expect(bannerHash({ ...banner, text: 'a' })).toBe((97 * 31).toString(36));
  expect(bannerHash({ ...banner, text: 'Doubles week!' })).not.toBe(bannerHash(banner));
});

it('has news for the menus when only time went by', () => {
  const soon = config({ maintenance: maintenance({ startsAt: now + minute }) });
  const signature = serviceConfigSignature(soon, now);
  expect(serviceConfigSignature(soon, now + 1)).toBe(signature);
  expect(serviceConfigSignature(soon, now + minute)).not.toBe(signature);
});

it.each([
  [{ kind: 'online', endsAt: at(17, 18), reason: ' spam in names ' }, ' until tomorrow 18:00: spam in names'],
  [{ kind: 'online', endsAt: null, reason: '' }, '.'],
  [{ kind: 'online', endsAt: now, reason: '' }, null],
  [{ kind: 'full', endsAt: null, reason: '' }, null],
])('tells the ban %o', (ban, text) => {
  expect(onlineBanText(ban, now)).toBe(text && `You are banned from online play${text}`);
});
