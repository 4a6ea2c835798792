import type { ConsentRecord } from './consent';
import { setAnalyticsConsent } from './productAnalytics';
import { setEventConsent } from './usageEvents';

/** What the player allows holds at once for all that measures. */
export function applyConsent(record: ConsentRecord): void {
  setAnalyticsConsent(record.analytics);
  setEventConsent(record);
}
