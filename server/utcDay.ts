export const dayMs = 24 * 60 * 60 * 1000;

/** Days since the epoch. All daily limits begin anew at midnight UTC. */
export const utcDay = (now: number): number => Math.floor(now / dayMs);
