/**
 * The game's own record of how it is used. It goes to the game's server alone, whatever the player chose in the
 * privacy dialog, and every event says what that was.
 */

import { apiBase } from '#buildSettings';
import { loadAuthToken } from '#device/authToken';
import { isInternalBrowser } from '#device/internalBrowser';
import { readAddress } from '#wire/readAddress';
import { type ConsentRecord, loadConsent } from './consent';
import { EventBatcher, type EventProps } from './EventBatcher';
import { isAutomated, sessionId } from './pageSession';

let batcher: EventBatcher | null = null;
let consent: ConsentRecord | null = null;

/** Once, when the page starts. Until then events go nowhere. */
export function startUsageEvents(): void {
  if (batcher) return;
  try {
    consent = loadConsent();
    batcher = new EventBatcher({
      endpoint: `${apiBase}/api/events`,
      sid: sessionId(),
      base: teamProps(),
      consent: consentLabel,
      token: () => loadAuthToken().token,
    });
    addEventListener('pagehide', flushEvents);
    document.addEventListener('visibilitychange', () => {
      if (document.visibilityState === 'hidden') flushEvents();
    });
  } catch {
    // A game without events is still a game.
  }
}

/** Marks the team's own browsers and automated ones, so that they can be left out of the figures. */
export function teamProps(): EventProps {
  return {
    ...(isInternalBrowser(location.search) && { internal: true }),
    ...(isAutomated() && { automated: true }),
  };
}

function consentLabel(): string {
  if (!consent) return 'unset';
  return consent.analytics ? 'all' : 'necessary';
}

export function setEventConsent(record: ConsentRecord | null): void {
  consent = record;
}

export function track(name: string, props?: EventProps): void {
  try {
    batcher?.track(name, props);
  } catch {
    // Nobody who records an event should have to care.
  }
}

export function flushEvents(): void {
  try {
    batcher?.flush();
  } catch {
    // As above.
  }
}

/** The game could not start. The page may go any moment, so the event goes at once. */
export function reportLoadFailed(reason: unknown): void {
  track('load_failed', { reason: String(reason).slice(0, 64) });
  flushEvents();
}

interface LoadTimings {
  msToFirstFrame: number | null;
  msToMenu: number;
  webgl: 1 | 2;
  gfx: string;
  touch: boolean;
}

export function loadOkProps({ msToFirstFrame, msToMenu, webgl, gfx, touch }: LoadTimings): EventProps {
  return {
    ...(msToFirstFrame !== null && { msToFirstFrame: Math.round(msToFirstFrame) }),
    msToMenu: Math.round(msToMenu),
    webgl,
    gfx,
    input: touch ? 'touch' : 'mouse',
    automated: isAutomated(),
  };
}

/** Where a visit came from: another site, a campaign or a friend's invite. */
export function visitAttribution(referrer: string, query: string, ownHost: string): EventProps {
  const params = new URLSearchParams(query);
  const tag = (name: string): string | undefined => params.get(name)?.slice(0, 64) || undefined;
  const props = {
    ref: foreignHost(referrer, ownHost),
    utm: tag('utm_source'),
    utmMedium: tag('utm_medium'),
    utmCampaign: tag('utm_campaign'),
    join: params.has('join') || undefined,
  };
  return Object.fromEntries(Object.entries(props).filter(([, value]) => value !== undefined));
}

function foreignHost(referrer: string, ownHost: string): string | undefined {
  const host = readAddress(referrer)?.hostname;
  return host && host !== ownHost ? host.slice(0, 100) : undefined;
}
