import { apiBase } from '#buildSettings';
import { PresencePinger } from './PresencePinger';
import { sessionId } from './pageSession';

let pinger: PresencePinger | null = null;

/** Once a page. */
export function startPresence(signedIn: () => boolean): void {
  if (pinger) return;
  try {
    pinger = new PresencePinger({ endpoint: `${apiBase}/api/presence`, sid: sessionId(), signedIn });
    pinger.start();
  } catch {
    // Nobody sees that the player is here. The game goes on.
  }
}

export function setPresenceInMatch(inMatch: boolean): void {
  pinger?.setInMatch(inMatch);
}
