/**
 * Links that open the app: its own scheme, such as kestrova://join/ABC234, and links to the site, such as
 * https://<site>/?join=ABC234.
 */

import { sha256Hex } from '#core/maths/sha256';
import { readAddress } from '#wire/readAddress';
import { isInviteCode, normalizeInviteCode } from '#wire/rooms';
import { isNative, siteBase } from './platform';
import { isGamePath } from './shellLinks';
import { subscribe, type Unsubscribe, withPlugins } from './shellPlugins';

export interface AppLink {
  join: string | null; // invite code
  confirm: string | null; // token of an e-mail confirmation
  reset: string | null; // token of a password reset
  privacy: boolean;
  via: 'scheme' | 'https';
}

type AppLinkRoute = 'confirm' | 'reset' | 'join' | 'privacy' | 'home';

const schemeLink = /^kestrova:(?:\/\/([^/?#]*))?([^?#]*)(?:\?([^#]*))?/i;
const longestToken = 512;

export function parseAppLink(address: string, base: string): AppLink | null {
  const url = address.trim();
  const scheme = schemeLink.exec(url);
  if (scheme) return linkOf(schemeParams(scheme[1] ?? '', scheme[2], scheme[3] ?? ''), 'scheme');
  const link = readAddress(url);
  const site = readAddress(base);
  if (!link || !site || link.protocol !== 'https:' || withoutWww(link.host) !== withoutWww(site.host))
    return null;
  const query = isGamePath(link.pathname) ? link.search : '';
  return linkOf(new URLSearchParams(query), 'https');
}

const withoutWww = (host: string): string => host.replace(/^www\./, '');

function schemeParams(host: string, path: string, query: string): URLSearchParams {
  const params = new URLSearchParams(query);
  const action = host.toLowerCase();
  if (action === 'privacy') params.set('privacy', '');
  if (!['join', 'confirm', 'reset'].includes(action) || params.has(action)) return params;
  const [segment] = path.replace(/^\/+/, '').split('/');
  params.set(action, decoded(segment));
  return params;
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return '';
  }
}

function linkOf(params: URLSearchParams, via: AppLink['via']): AppLink {
  const code = normalizeInviteCode(params.get('join') ?? '');
  return {
    join: isInviteCode(code) ? code : null,
    confirm: tokenOf(params.get('confirm')),
    reset: tokenOf(params.get('reset')),
    privacy: params.has('privacy'),
    via,
  };
}

function tokenOf(text: string | null): string | null {
  const token = text?.trim() ?? '';
  return token !== '' && token.length <= longestToken ? token : null;
}

export function appLinkRoute(link: Readonly<AppLink>): AppLinkRoute {
  if (link.confirm) return 'confirm';
  if (link.reset) return 'reset';
  if (link.join) return 'join';
  return link.privacy ? 'privacy' : 'home';
}

/** Remembers the last accepted link across reloads of the page. */
interface SeenStore {
  read(): string | null;
  write(mark: string): void;
}

const seenKey = 'brimvale.deepLinkSeen';
const repeatMs = 2000;

const seenInTab: SeenStore = {
  read: () => {
    try {
      return sessionStorage.getItem(seenKey);
    } catch {
      return null;
    }
  },
  write: (mark) => {
    try {
      sessionStorage.setItem(seenKey, mark);
    } catch {
      // Then a reload opens the link once more.
    }
  },
};

/** Lets each link through once. Phones deliver some twice, and a launch link again after every reload. */
export class AppLinkGate {
  private readonly base: string;
  private readonly seen: SeenStore;
  private readonly now: () => number;
  private last = '';
  private lastAt = Number.NEGATIVE_INFINITY;

  constructor(base: string, seen: SeenStore = seenInTab, now: () => number = Date.now) {
    this.base = base;
    this.seen = seen;
    this.now = now;
  }

  accept(url: string, isLaunch: boolean): AppLink | null {
    const link = parseAppLink(url, this.base);
    if (!link) return null;
    const mark = sha256Hex(url); // the link itself may hold a token that resets a password
    const now = this.now();
    if (isLaunch && mark === this.seen.read()) return null;
    if (mark === this.last && now - this.lastAt < repeatMs) return null;
    this.last = mark;
    this.lastAt = now;
    this.seen.write(mark);
    return link;
  }
}

/** `isLaunch`: the link started the app. */
export function listenAppLinks(fn: (link: AppLink, isLaunch: boolean) => void): Unsubscribe {
  if (!isNative) return () => {};
  const gate = new AppLinkGate(siteBase());
  let listening = true;
  const offer = (url: string, isLaunch: boolean): void => {
    const link = listening ? gate.accept(url, isLaunch) : null;
    if (link) fn(link, isLaunch);
  };
  const drop = subscribe(({ app }) => app.onLink((url) => offer(url, false)));
  void withPlugins(async ({ app }) => {
    const url = await app.launchLink();
    if (url) offer(url, true);
  });
  return () => {
    listening = false;
    drop();
  };
}
