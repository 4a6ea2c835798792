/** Names this page load, not the player: one random identifier that all reports of the page share. */

let id = '';

export function sessionId(): string {
  id ||= urlSafeBase64(crypto.getRandomValues(new Uint8Array(16)));
  return id;
}

function urlSafeBase64(bytes: Uint8Array): string {
  return btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '');
}

/** Whether a program drives this browser. */
export function isAutomated(): boolean {
  return typeof navigator !== 'undefined' && navigator.webdriver === true;
}
