/**
 * The server's clock, by which maintenance and bans begin and end: the device's own may be hours off.
 *
 * The server wrote its answer at some moment between the question and the answer's arrival. An estimate that agrees with
 * that stays, so a slow answer moves nothing. Between answers the device's clock carries on, which runs while it sleeps.
 */

let aheadMs = 0; // of the device's clock

/** In ms since the epoch. Until the server has told it, the device's time. */
export const serverNow = (): number => Date.now() + aheadMs;

/** `askedAt`: by the device's clock. */
export function hearServerTime(toldMs: number, askedAt: number): void {
  const least = toldMs - Date.now();
  const most = toldMs - askedAt;
  aheadMs = Math.min(Math.max(aheadMs, least), most);
}
