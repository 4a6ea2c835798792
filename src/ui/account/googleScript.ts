/** Google's own sign-in button. Its script is loaded when a screen first offers it. */

/** Where Google publishes the script. */
const scriptAddress = 'https://accounts.google.com/gsi/client';

interface GoogleIdentity {
  initialize(options: {
    client_id: string;
    callback: (response: { credential: string }) => void;
    ux_mode: 'popup';
  }): void;
  renderButton(container: HTMLElement, options: Readonly<Record<string, string | number>>): void;
}

declare global {
  var google: { accounts?: { id?: GoogleIdentity } } | undefined;
}

let loading: Promise<GoogleIdentity | null> | null = null;
let initializedFor: string | null = null;
let onCredential: (credential: string) => void = () => {}; // of the button drawn last

/** False where Google can't be reached, so there is nothing to press. */
export async function renderGoogleButton(
  container: HTMLElement,
  clientId: string,
  handle: (credential: string) => void,
): Promise<boolean> {
  const identity = await loadGoogleScript();
  if (!identity) return false;
  if (!container.isConnected) return true;
  onCredential = handle;
  if (initializedFor !== clientId) {
    identity.initialize({
      client_id: clientId,
      callback: ({ credential }) => onCredential(credential),
      ux_mode: 'popup',
    });
    initializedFor = clientId;
  }
  identity.renderButton(container, {
    type: 'standard',
    theme: 'filled_black',
    size: 'large',
    text: 'signin_with',
    shape: 'pill',
    width: 280,
  });
  return true;
}

/** A failed load is tried again the next time. */
function loadGoogleScript(): Promise<GoogleIdentity | null> {
  loading ??= new Promise((resolve) => {
    const script = document.createElement('script');
    script.async = true;
    script.src = scriptAddress;
    script.onload = () => resolve(globalThis.google?.accounts?.id ?? null);
    script.onerror = () => {
      script.remove();
      loading = null;
      resolve(null);
    };
    document.head.append(script);
  });
  return loading;
}
