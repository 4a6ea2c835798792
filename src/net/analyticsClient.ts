/** The product-analytics client behind our own interface. It loads with the player's consent and not before. */

import { posthog } from 'posthog-js';
import 'posthog-js/dist/web-vitals'; // bundled, so that the client fetches no code of its own
import type { AnalyticsClient } from './AnalyticsFacade';
import { reducedAddress, scrubProps } from './analyticsPrivacy';

interface ClientOptions {
  key: string;
  host: string;
  sid: string;
  allowed: () => boolean; // asked again for every record
}

let client: AnalyticsClient | null = null;

/** One for the page: who withdraws consent and gives it again gets the same one. */
export function analyticsClient(options: ClientOptions): AnalyticsClient {
  client ??= startClient(options);
  return client;
}

function startClient({ key, host, sid, allowed }: ClientOptions): AnalyticsClient {
  posthog.init(key, {
    api_host: host,
    persistence: 'memory',
    bootstrap: { distinctID: sid },
    person_profiles: 'identified_only',
    autocapture: false,
    capture_pageview: false,
    capture_pageleave: false,
    rageclick: false,
    capture_dead_clicks: false,
    capture_heatmaps: false,
    capture_exceptions: false,
    disable_session_recording: true,
    disable_surveys: true,
    disable_product_tours: true,
    disable_conversations: true,
    disable_web_experiments: true,
    disable_external_dependency_loading: true,
    advanced_disable_flags: true,
    capture_performance: { web_vitals: true, network_timing: false },
    mask_personal_data_properties: true,
    get_current_url: reducedAddress,
    before_send: (record) => {
      if (!record || !allowed()) return null;
      return {
        ...record,
        properties: scrubProps(record.properties),
        ...(record.$set && { $set: scrubProps(record.$set) }),
        ...(record.$set_once && { $set_once: scrubProps(record.$set_once) }),
      };
    },
  });
  return {
    capture: (event, props) => void posthog.capture(event, props),
    register: (props) => posthog.register(props),
    identify: (id) => posthog.identify(id),
    reset: () => posthog.reset(),
  };
}
