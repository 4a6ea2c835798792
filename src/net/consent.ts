/** What the player allows beyond the game itself. */

import { buildSettings } from '#buildSettings';
import { isRecord, readJson, writeStore } from '#device/store';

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

/** The browser asks every site not to share what it learns. */
export function globalPrivacyControl(): boolean {
  return 'globalPrivacyControl' in navigator && navigator.globalPrivacyControl === true;
}

/** A link such as "/?privacy" opens the choices. */
export function privacyRequested(query: string): boolean {
  return new URLSearchParams(query).has('privacy');
}

export interface ConsentChoice {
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
      `Measured by ${buildSettings.analyticsName}, hosted in the EU: which screens you open, how matches go, your ` +
      'approximate location from the IP address, and your browser and device. No cookies are used. When you are ' +
      'signed in, your account id links your visits, never your name or e-mail address.',
  },
  {
    id: 'ads',
    name: 'Advertising',
    text: 'Ads and their measurement. Off until the game has ads; you will be asked again then.',
    soon: 'No ads yet',
  },
];
