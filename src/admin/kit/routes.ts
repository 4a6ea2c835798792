import type { AdminRoute } from './AdminContext';

const allowedId = /^[\w:. -]{1,64}$/;

/** Whatever can't be read, or isn't there for this operator, leads to the first tab. */
export function parseRoute(hash: string, ids: readonly string[]): AdminRoute {
  const fallback = { tab: ids[0] ?? 'live', id: '' };
  const [tab = '', part = ''] = hash.replace(/^#/, '').split('/');
  if (!ids.includes(tab)) return fallback;
  if (!part) return { tab, id: '' };
  const id = decoded(part);
  return id !== null && allowedId.test(id) && id !== '.' && id !== '..' ? { tab, id } : fallback;
}

function decoded(part: string): string | null {
  try {
    return decodeURIComponent(part);
  } catch {
    return null;
  }
}

export function routeHash({ tab, id }: AdminRoute): string {
  return id ? `#${tab}/${encodeURIComponent(id)}` : `#${tab}`;
}
