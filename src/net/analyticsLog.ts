/** Takes the analytics client's place while developing: shows what would have been sent. */

import type { AnalyticsClient } from './AnalyticsFacade';
import { reducedAddress, scrubProps } from './analyticsPrivacy';

declare global {
  var __brimAnalytics: unknown[][] | undefined;
}

export function makeAnalyticsLog(): AnalyticsClient {
  const calls: unknown[][] = [];
  globalThis.__brimAnalytics = calls;
  let registered = {};
  const log = (...call: unknown[]): void => {
    calls.push(call);
    console.debug('[analytics]', ...call);
  };
  return {
    capture: (event, props) => {
      const record = { $current_url: reducedAddress(location.href), ...registered, ...props };
      log('capture', event, scrubProps(record));
    },
    register: (props) => {
      registered = { ...registered, ...props };
      log('register', props);
    },
    identify: (id) => log('identify', id),
    reset: () => {
      registered = {};
      log('reset');
    },
  };
}
