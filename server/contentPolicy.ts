import { createHash } from 'node:crypto';
import { buildSettings } from '#buildSettings';

const google = 'https://accounts.google.com/gsi/';

/**
 * What a page may load and whom it may call: its own site, the scripts in it, and what the build names. The operators'
 * console is content with less than the game: nothing of others runs there.
 */
export function contentPolicy(startPage: string, others: { google: boolean; analytics: boolean }): string {
  const { apiBase, signalUrl, analyticsKey, analyticsHost } = buildSettings;
  const api = originOf(apiBase);
  const analytics = others.analytics && analyticsKey ? originOf(analyticsHost) : '';
  const asGoogle = (path: string) => (others.google ? google + path : '');
  const sources: Record<string, string[]> = {
    'default-src': ["'self'"],
    'script-src': ["'self'", ...inlineScripts(startPage), asGoogle('client')],
    'style-src': ["'self'", "'unsafe-inline'", asGoogle('style')],
    'img-src': ["'self'", 'data:', 'blob:', api],
    'connect-src': ["'self'", api, originOf(signalUrl), analytics, asGoogle('')],
    'frame-src': [asGoogle('') || "'none'"],
    'worker-src': ["'self'"],
    'object-src': ["'none'"],
    'base-uri': ["'none'"],
    'frame-ancestors': ["'none'"],
    'form-action': ["'self'"],
  };
  return Object.entries(sources)
    .map(([kind, allowed]) => [kind, ...allowed.filter(Boolean)].join(' '))
    .join('; ');
}

function inlineScripts(page: string): string[] {
  const scripts = page.matchAll(/<script>([\s\S]*?)<\/script>/g);
  return Array.from(scripts, ([, code]) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`);
}

/** `ws:` addresses have no origin of their own. */
function originOf(address: string): string {
  if (!address) return '';
  const { protocol, host } = new URL(address);
  return `${protocol}//${host}`;
}
