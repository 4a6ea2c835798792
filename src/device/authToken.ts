import { readStore, writeStore } from './store';

interface AuthRecord {
  token: string | null;
  player: string | null; // account id; older sign-ins don't tell it
}

const authKey = 'brimvale.auth.v1';

export function loadAuthToken(): AuthRecord {
  const { token, player } = readStore<AuthRecord>(authKey, { token: null, player: null });
  return {
    token: typeof token === 'string' && token !== '' ? token : null,
    player: typeof player === 'string' ? player : null,
  };
}

export function saveAuthToken(token: string, player: string): void {
  writeStore(authKey, { token, player });
}

export function clearAuthToken(): void {
  writeStore(authKey, { token: null });
}
