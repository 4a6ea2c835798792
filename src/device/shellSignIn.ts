import { isAndroid } from './platform';
import { PlatformError, SignInCancelled } from './shellErrors';
import { type GoogleSheet, loadBridge } from './shellPlugins';

let loading: Promise<GoogleSheet> | null = null;
let initializedFor: string | null = null;

const notAvailable = (message: string): PlatformError => new PlatformError('not-available', message);

/** Opens the phone's own Google sheet and gives the ID token for our server. */
export async function nativeGoogleSignIn(webClientId: string): Promise<string> {
  if (!isAndroid()) throw notAvailable('Google sign-in is not available in this app yet.');
  loading ??= loadBridge().then((bridge) => bridge.loadGoogleSheet());
  const sheet = await loading;
  if (initializedFor !== webClientId) {
    await sheet.initialize(webClientId);
    initializedFor = webClientId;
  }
  const token = await sheet.signIn().catch((error: unknown) => {
    if (error instanceof SignInCancelled) throw error;
    return null;
  });
  if (!token) throw notAvailable('Google sign-in did not work. Try again.');
  return token;
}

export async function nativeAppleSignIn(): Promise<never> {
  throw notAvailable('Sign in with Apple is not available yet.');
}
