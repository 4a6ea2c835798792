import { rememberedName } from '#wire/signInCookie';
import { readJson, readStore, removeKey, writeStore } from './store';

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
  removeKey(authKey); // or an older one would stay where the device stores nothing more
  writeStore(authKey, { token, player });
}

/** The player has signed out. */
export function clearAuthToken(): void {
  writeStore(authKey, { token: null });
  // biome-ignore lint/suspicious/noDocumentCookie: older browsers know no other way
  if (hasCookie()) document.cookie = `${rememberedName}=; Path=/; Max-Age=0`;
}

/** Also when somebody else has signed in since. Where the device stores nothing, no other tab can tell. */
export function hasSignedOut(player: string): boolean {
  return readJson(authKey) !== null && loadAuthToken().player !== player;
}

/** Another tab has signed in or out. */
export function onSignInElsewhere(heard: () => void): void {
  addEventListener('storage', ({ key }) => {
    if (key === authKey) heard();
  });
}

/** The browser has deleted what was stored here. The server can give the sign-in back. */
export const isForgotten = (): boolean => readJson(authKey) === null && hasCookie();

function hasCookie(): boolean {
  try {
    return document.cookie.includes(`${rememberedName}=`);
  } catch {
    return false; // cookies are blocked
  }
}
