/** In one line: is online play paused, what is switched off, which flags are out. */

import { statusBadge } from '#admin/kit/blocks';
import { timeOrDate } from '#admin/kit/times';
import { type Child, makeElement } from '#elements/makeElement';
import type { LiveStats } from '#wire/admin/live';
import { maintenanceState } from '#wire/serviceNotices';

type Settings = NonNullable<LiveStats['config']['live']>;

const switchLabels: Readonly<Record<string, string>> = {
  ranked: 'Ranked',
  guests: 'Guests',
  signUps: 'Sign-ups',
  google: 'Google sign-in',
  friendRooms: 'Friend rooms',
};

export function liveStrip({ live, flagsRevision }: LiveStats['config'], now: number): HTMLElement {
  const revision = live?.flagsRevision ?? flagsRevision;
  return makeElement(
    'div',
    { class: 'adm-row ops-strip', testid: 'admin-live-strip' },
    live && maintenanceItem(live.maintenance, now),
    live && item('admin-strip-switches', switchesBadge(live.disabled)),
    revision !== undefined &&
      item('admin-strip-flags', revision ? statusBadge(`Flags rev ${timeOrDate(revision)}`) : 'No flags'),
  );
}

const item = (testid: string, ...children: readonly Child[]): HTMLElement =>
  makeElement('span', { testid }, ...children);

function maintenanceItem(maintenance: Settings['maintenance'], now: number): HTMLElement | null {
  const { on, startsAt, endsAt, active } = maintenance;
  const isRunning = active ?? maintenanceState(maintenance, now).state === 'on';
  if (isRunning) {
    const end = endsAt !== null && ` until ${timeOrDate(endsAt)}`;
    return item('admin-strip-maintenance', statusBadge('Maintenance on', 'bad'), end);
  }
  if (on || startsAt === null || startsAt <= now) return null;
  const end = endsAt === null ? '' : `–${timeOrDate(endsAt)}`;
  const badge = statusBadge('Maintenance scheduled', 'warn');
  return item('admin-strip-maintenance', badge, ` ${timeOrDate(startsAt)}${end}`);
}

function switchesBadge(disabled: Settings['disabled']): HTMLElement {
  const off = Object.entries(disabled).flatMap(([key, isOff]) => (isOff ? (switchLabels[key] ?? key) : []));
  return off.length > 0
    ? statusBadge(`Off: ${off.join(', ')}`, 'warn')
    : statusBadge('Every switch on', 'ok');
}
