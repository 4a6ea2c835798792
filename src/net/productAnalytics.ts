/**
 * What the game tells an outside analytics service, and only with the player's consent. While there is none, every
 * call here does nothing and nothing is loaded.
 */

import { buildSettings } from '#buildSettings';
import { isNative } from '#device/platform';
import { AnalyticsFacade } from './AnalyticsFacade';
import { makeAnalyticsLog } from './analyticsLog';
import { type Props, reducedQuery } from './analyticsPrivacy';
import { onPageErrors } from './pageErrors';
import { sessionId } from './pageSession';
import { teamProps } from './usageEvents';

let consent = false;
let facade: AnalyticsFacade | null = null;
let platformProps: Props = {};
let accountProps: Props = {};
let accountId: string | null = null;

export function setAnalyticsConsent(on: boolean): void {
  consent = on;
  if (on) {
    startAnalytics();
    return;
  }
  facade?.stop();
  facade = null;
}

export function productEvent(name: string, props: Props = {}): void {
  facade?.event(name, props);
}

/** A screen's test id, or "match-" and the mode. */
export function productScreen(name: string): void {
  facade?.screen(name);
}

export function setPlatformProps(props: Props): void {
  platformProps = { ...platformProps, ...props };
  facade?.session(props);
}

export function setAnalyticsAccount(props: Props, id: string | null): void {
  accountProps = props;
  accountId = id;
  facade?.session(props);
  facade?.account(id);
}

/** A native sign-in starts, or ends with `result`. */
export function nativeSignInEvent(provider: 'google' | 'apple', result: string | null): void {
  if (!isNative) return;
  productEvent(`native_${provider}_signin`, result === null ? { step: 'start' } : { step: 'result', result });
}

export function signOutDialogEvent(action: 'open' | 'cancel' | 'confirm'): void {
  if (isNative) productEvent('signout_dialog', { action });
}

function startAnalytics(): void {
  const mode: unknown = import.meta.env.KESTROVA_ANALYTICS; // set by the build: client, console or nothing
  const isLive = import.meta.env.PROD && buildSettings.analyticsKey !== '' && !isLocalPage();
  if (facade || (mode !== 'console' && !(mode === 'client' && isLive))) return;
  const started = new AnalyticsFacade({ origin: location.origin });
  facade = started;
  started.session({
    sid: sessionId(),
    source: 'web',
    app_version: buildSettings.appVersion,
    consent: 'all',
    ...platformProps,
    ...teamProps(),
    ...accountProps,
  });
  started.account(accountId);
  started.landing(reducedQuery(location.search));
  onPageErrors({ count: countError });
  if (mode === 'console') started.attach(makeAnalyticsLog());
  else void attachClient(started);
}

async function attachClient(started: AnalyticsFacade): Promise<void> {
  if (!import.meta.env.KESTROVA_ANALYTICS) return; // a build without analytics carries no client
  try {
    const { analyticsClient } = await import('./analyticsClient');
    if (started.stopped) return;
    const { analyticsKey: key, analyticsHost: host } = buildSettings;
    started.attach(analyticsClient({ key, host, sid: sessionId(), allowed: () => consent }));
  } catch {
    started.stop();
  }
}

/** A page on the developer's own machine. The phone app shows its pages from there too. */
function isLocalPage(): boolean {
  const { hostname } = location;
  if (isNative) return false;
  return /^(?:localhost|.*\.localhost|0\.0\.0\.0|\[::1\]|127\..*)$/.test(hostname);
}

function countError(text: string): void {
  const message = text.replace(/https?:\/\/[^\s"'()<>]*/g, '<url>').slice(0, 80) || 'unknown';
  productEvent('client_error', { message });
}
