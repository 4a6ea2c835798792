import { expect, it } from 'vitest';
import { playersFilterQuery } from './playerFilters';

it.each([
  [{}, { q: '' }],
  [{ q: 'x'.repeat(120) }, { q: 'x'.repeat(100) }],
  [{ role: 'king', email: 'all', deleted: '' }, { q: '' }],
  [
    { country: 'rou', deleted: '0', banned: '1' },
    { q: '', country: 'RO', deleted: false, banned: true },
  ],
  [
    { minLevel: 'ten', bolts: '0' },
    { q: '', boltsOver: 0 },
  ],
  [
    { createdAfter: '2026-03-01', createdBefore: '2026-03-01' },
    { q: '', createdAfter: +new Date(2026, 2, 1), createdBefore: +new Date(2026, 2, 2) },
  ],
])('%j asks for %j', (values, filters) => expect(playersFilterQuery(values)).toEqual(filters));
