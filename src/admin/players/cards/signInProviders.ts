import { providerNames } from '#elements/providerNames';
import type { AdminPlayer } from '#wire/admin/players';

/** Whom a player signs in with besides a password, as a text; empty for nobody. */
export function signInProviders({ providers, google }: Pick<AdminPlayer, 'providers' | 'google'>): string {
  const ids = providers ?? (google ? ['google'] : []);
  return ids.length > 0 ? providerNames(ids) : '';
}
