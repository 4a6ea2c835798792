import type { PlayerFilters } from '#admin/api/queries';
import { anyOr, type FilterField, type FilterValues } from '#admin/kit/filterBar';
import { parseNumber } from '#admin/kit/formats';
import { dayEnd, parseDay } from '#admin/kit/times';

const roles = { player: 'Player', admin: 'Admin', superadmin: 'Super admin', owner: 'Owner' };
const emails = { confirmed: 'Confirmed', pending: 'Pending', none: 'None' };

export const playerFilterFields: readonly FilterField[] = [
  {
    key: 'q',
    label: 'Search',
    type: 'search',
    placeholder: 'Username, email or id',
    testid: 'admin-players-search',
  },
  { key: 'role', label: 'Role', type: 'select', options: anyOr(...Object.entries(roles)) },
  { key: 'country', label: 'Country', type: 'text', placeholder: 'RO', advanced: true },
  { key: 'email', label: 'Email', type: 'select', options: anyOr(...Object.entries(emails)) },
  {
    key: 'deleted',
    label: 'Deleted',
    type: 'select',
    options: anyOr(['1', 'Deleted only'], ['0', 'Not deleted']),
    advanced: true,
  },
  { key: 'banned', label: 'Banned now', type: 'check', advanced: true },
  { key: 'google', label: 'Google', type: 'check', advanced: true },
  { key: 'minLevel', label: 'Level ≥', type: 'number', advanced: true },
  { key: 'maxLevel', label: 'Level ≤', type: 'number', advanced: true },
  { key: 'createdAfter', label: 'Joined from', type: 'date', advanced: true },
  { key: 'createdBefore', label: 'Joined until', type: 'date', advanced: true },
  { key: 'playedAfter', label: 'Played since', type: 'date', advanced: true },
  { key: 'bolts', label: 'Bolts >', type: 'number', advanced: true },
];

/** What the server is asked for. Days begin and end by the operator's own clock. */
export function playersFilterQuery(values: FilterValues): PlayerFilters {
  const { q = '', role = '', country, email = '', deleted } = values;
  return {
    q: q.slice(0, 100),
    ...(role in roles && { role }),
    ...(country && { country: country.toUpperCase().slice(0, 2) }),
    ...(email in emails && { email }),
    ...((deleted === '1' || deleted === '0') && { deleted: deleted === '1' }),
    ...(values.banned && { banned: true }),
    ...(values.google && { google: true }),
    minLevel: parseNumber(values.minLevel),
    maxLevel: parseNumber(values.maxLevel),
    boltsOver: parseNumber(values.bolts),
    createdAfter: parseDay(values.createdAfter),
    createdBefore: dayEnd(values.createdBefore),
    playedAfter: parseDay(values.playedAfter),
  };
}
