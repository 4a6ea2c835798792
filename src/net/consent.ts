/** What the player allows beyond the game itself. */

import { buildSettings } from '#buildSettings';
import { isRecord } from '#core/maths/canonicalJson';
import { readJson, writeStore } from '#device/store';

export interface ConsentChoices {
  analytics: boolean;
  ads: boolean;
}

export interface ConsentRecord extends ConsentChoices {
  v: 2;
  at: string; // ISO 8601; empty when unknown
}

export const allAllowed: Readonly<ConsentChoices> = { analytics: true, ads: true };
export const onlyNecessary: Readonly<ConsentChoices> = { analytics: false, ads: false };

const consentKey = 'brimvale.consent.v1';

export function loadConsent(): ConsentRecord | null {
  const stored = readJson(consentKey);
  if (!isRecord(stored) || stored.v !== 2) return null;
  const { analytics, ads, at } = stored;
  if (typeof analytics !== 'boolean' || typeof ads !== 'boolean') return null;
  return { v: 2, at: typeof at === 'string' ? at : '', analytics, ads };
}

export function saveConsent({ analytics, ads }: Readonly<ConsentChoices>): ConsentRecord {
  const record: ConsentRecord = { v: 2, at: new Date().toISOString(), analytics, ads };
  writeStore(consentKey, record);
  return record;
}

/** A link such as "/?privacy" opens the choices. */
export function privacyRequested(query: string): boolean {
  return new URLSearchParams(query).has('privacy');
}

interface ConsentChoice {
  id: keyof ConsentChoices;
  name: string;
  text: string;
  soon?: string; // nothing to switch yet
}

export const consentChoices: readonly Readonly<ConsentChoice>[] = [
  {
    id: 'analytics',
    name: 'Analytics',
    text:
      `Product analytics (${buildSettings.analyticsName}, EU): which screens you open, how matches go, your ` +
      'approximate location from your IP address, browser and device. No cookies. If you are signed in, your ' +
      'account id (never your name or email) links your visits.',
  },
  {
    id: 'ads',
    name: 'Advertising',
    text: 'Ads and their measurement. Off until the game has ads; you will be asked again then.',
    soon: 'No ads yet',
  },
];
