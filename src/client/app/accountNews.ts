/** Who is signed in, for those who treat players apart: the feature flags and product analytics. */

import { buildSettings } from '#buildSettings';
import type { App } from '#client/App';
import { ratingRank } from '#elements/ratingRanks';
import { createFlags, type FlagsClient } from '#net/FlagsClient';
import { sessionId } from '#net/pageSession';
import { setAnalyticsAccount } from '#net/productAnalytics';
import { trackNotice } from '#net/usageEvents';
import type { AccountUser } from '#wire/account';

/** All that the server may tell players apart by; empty when nobody is signed in. */
export function flagsSubject(me: Readonly<AccountUser> | null): string {
  return me ? [me.id, me.role, me.level ?? 1, me.country].join('|') : '';
}

export function makeFlags(app: App): FlagsClient {
  return createFlags({
    fetch: (query) => app.account.flags(query),
    sid: sessionId(),
    platform: app.touch ? 'touch' : 'pc',
    version: buildSettings.appVersion,
    idle: () => !app.active && !document.hidden,
    expose: (use) => trackNotice('flag_exposed', { ...use }),
  });
}

export function sendVisitProps({ account, touch, prefs }: App): void {
  const { me } = account;
  const player = me
    ? { account: 'signed-in', rank: ratingRank(me.stats.rating), level: me.level ?? 1 }
    : { account: 'signed-out' };
  setAnalyticsAccount(
    {
      ...player,
      input: touch ? 'touch' : 'mouse',
      orientation: innerWidth >= innerHeight ? 'landscape' : 'portrait',
      graphics: prefs.settings.graphics,
      version: buildSettings.appVersion,
    },
    me?.id ?? null,
  );
}
