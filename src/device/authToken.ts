import { readStore, writeStore } from './store';

interface AuthRecord {
  token: string | null;
}

const authKey = 'brimvale.auth.v1';

export function loadAuthToken(): AuthRecord {
  const { token } = readStore<AuthRecord>(authKey, { token: null });
  return { token: typeof token === 'string' && token !== '' ? token : null };
}

export function saveAuthToken(token: string): void {
  writeStore(authKey, { token });
}

export function clearAuthToken(): void {
  writeStore(authKey, { token: null });
}
