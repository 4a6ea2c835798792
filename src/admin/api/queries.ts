/** What follows "?" in the addresses of lists. */

import type { PlayerSort } from '#wire/admin/players';

export interface PlayerFilters {
  q?: string;
  role?: string;
  country?: string;
  banned?: boolean;
  deleted?: boolean;
  email?: string;
  google?: boolean;
  minLevel?: number;
  maxLevel?: number;
  createdAfter?: number;
  createdBefore?: number;
  playedAfter?: number;
  boltsOver?: number;
}

export interface MatchFilters {
  mode?: string;
  player?: string;
  from?: number;
  to?: number;
  voided?: boolean;
  forfeit?: boolean;
  notCounted?: boolean;
}

export interface LedgerFilters {
  reason?: string;
  user?: string;
  from?: number;
  to?: number;
}

type Value = string | number | boolean | null | undefined;

/** What is null, absent or empty is left out; a truth is 1 or 0. */
function queryOf(members: Readonly<Record<string, Value>>): URLSearchParams {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(members)) {
    if (value === null || value === undefined || value === '') continue;
    query.set(name, typeof value === 'boolean' ? String(Number(value)) : String(value));
  }
  return query;
}

export function playersQuery(filters: Readonly<PlayerFilters>, sort: PlayerSort): URLSearchParams {
  const { q = '', google, boltsOver, ...rest } = filters;
  const query = new URLSearchParams({ q, sort });
  const others = {
    ...rest,
    google: google || undefined,
    bolts: boltsOver === undefined ? '' : `>${boltsOver}`,
  };
  for (const [name, value] of queryOf(others)) query.set(name, value);
  return query;
}

/** A list's address: bare when nothing is asked of it. */
export function withQuery(path: string, members: Readonly<Record<string, Value>>): string {
  const query = queryOf(members).toString();
  return query ? `${path}?${query}` : path;
}
