/** What product analytics may never learn: names, mail and IP addresses, codes, and what stands in a link's query. */

import { readAddress } from '#wire/readAddress';

export type Props = Readonly<Record<string, unknown>>;

const personalKey = /(?:code|email|username|(?:^|[_$])ip)$/i;
const addressKey = /url|referrer/i;
const deepestRecord = 4;

/** For what the game itself sends: short, flat and nothing personal. */
export function filterProps(props: Props): Record<string, string | number | boolean> {
  const kept: Record<string, string | number | boolean> = {};
  for (const [key, value] of Object.entries(props)) {
    if (personalKey.test(key)) continue;
    if (typeof value === 'string') kept[key] = value.slice(0, 80);
    else if (typeof value === 'boolean') kept[key] = value;
    else if (typeof value === 'number' && Number.isFinite(value)) kept[key] = value;
  }
  return kept;
}

/** For what the analytics client adds on its own, last thing before it leaves. */
export function scrubProps(props: Props, depth = 0): Record<string, unknown> {
  const kept: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(props)) {
    if (!personalKey.test(key)) kept[key] = scrubValue(key, value, depth);
  }
  return kept;
}

function scrubValue(key: string, value: unknown, depth: number): unknown {
  if (typeof value === 'string' && addressKey.test(key) && /^https?:/.test(value))
    return reducedAddress(value);
  const isNested = typeof value === 'object' && value !== null && !Array.isArray(value);
  return isNested && depth + 1 < deepestRecord ? scrubProps({ ...value }, depth + 1) : value;
}

const keptQuery = ['utm_source', 'utm_medium', 'utm_campaign', 'utm_content', 'utm_term', 'ref'];

/** Which page and which campaign, but no token and no invite code. */
export function reducedAddress(address: string): string {
  const url = readAddress(address);
  return url ? url.origin + url.pathname + reducedQuery(url.search) : '';
}

export function reducedQuery(search: string): string {
  const params = new URLSearchParams(search);
  const kept = new URLSearchParams();
  for (const key of keptQuery) {
    const value = params.get(key)?.slice(0, 64);
    if (value) kept.set(key, value);
  }
  if (params.has('join')) kept.set('join', '1');
  const query = kept.toString();
  return query && `?${query}`;
}
