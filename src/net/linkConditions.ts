/** A worse line than there is, to try out online play: `?lag=100&jitter=20&loss=0.05`, or as set in the lobby. */

import { isRecord } from '#core/maths/canonicalJson';

export interface LinkConditions {
  delayMs: number; // one way
  jitterMs: number; // up to so much more
  loss: number; // 0 to 1, of the packets that may be lost
}

const simnetKey = 'brimvale.simnet.v1';

/** The page's address goes before what the lobby has set. Null for the line as it is. */
export function loadLinkConditions(query: string): LinkConditions | null {
  const params = new URLSearchParams(query);
  const isAsked = ['lag', 'jitter', 'loss'].some((key) => params.has(key));
  return isAsked ? conditions(params.get('lag'), params.get('jitter'), params.get('loss')) : loadKept();
}

function loadKept(): LinkConditions | null {
  try {
    const kept: unknown = JSON.parse(sessionStorage.getItem(simnetKey) ?? 'null');
    return isRecord(kept) ? conditions(kept.delayMs, kept.jitterMs, kept.loss) : null;
  } catch {
    return null;
  }
}

/** For the visit. */
export function keepLinkConditions(kept: Readonly<LinkConditions> | null): void {
  try {
    if (kept) sessionStorage.setItem(simnetKey, JSON.stringify(kept));
    else sessionStorage.removeItem(simnetKey);
  } catch {
    // They hold for this page.
  }
}

function conditions(delay: unknown, jitter: unknown, loss: unknown): LinkConditions {
  return { delayMs: amount(delay), jitterMs: amount(jitter), loss: Math.min(1, amount(loss)) };
}

function amount(value: unknown): number {
  const number = Number(value);
  return Number.isFinite(number) ? Math.max(0, number) : 0;
}
