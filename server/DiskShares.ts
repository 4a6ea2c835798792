/**
 * What households leave on the disk, however it comes about.
 *
 * Figures end before matches do, and those before what players can't do without. So whoever fills the share with made-up
 * events takes nothing from their neighbours.
 */

import { HouseholdLimiter } from './HouseholdLimiter';
import { shared } from './limits';
import type { World } from './World';

/** KB of each, and how much of the share has to be left for the others. */
const kinds = {
  event: { kb: 1, leaves: 0.5 }, // of any size, so they are counted by the KB
  result: { kb: 0.3, leaves: 0.2 }, // of a match against the computer
  match: { kb: 0.3, leaves: 0.1 }, // for each of its two players
  signIn: { kb: 0.7, leaves: 0.1 }, // or whoever signs in without end would let nobody sign up
  stage: { kb: 0.3, leaves: 0 }, // of the World Tour, when an account plays it for the first time
  account: { kb: 13, leaves: 0 }, // with the Bolts that it can be paid in a day, and the matches that it has of its own
} as const;

export class DiskShares {
  private readonly shares: HouseholdLimiter;

  constructor(world: Pick<World, 'now'>) {
    this.shares = new HouseholdLimiter(...shared.diskKb, world);
  }

  /** False, and nothing is booked, when there is no room for it. */
  take(address: string | undefined, kind: keyof typeof kinds, count = 1): boolean {
    return this.has(address, kind, count) && this.shares.take(address, count * kinds[kind].kb);
  }

  has(address: string | undefined, kind: keyof typeof kinds, count = 1): boolean {
    const { kb, leaves } = kinds[kind];
    return this.shares.has(address, count * kb + leaves * shared.diskKb[0]);
  }
}
