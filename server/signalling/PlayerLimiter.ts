import { HouseholdLimiter } from '../HouseholdLimiter';
import { Limiter } from '../Limiter';
import type { World } from '../World';
import type { Present } from './Line';

type Allowance = readonly [most: number, windowMs: number];

/** So much for each household. Whoever signs in has a share of their own beyond that, or neighbours could shut them out. */
export class PlayerLimiter {
  private readonly households: HouseholdLimiter;
  private readonly accounts: Limiter;

  constructor(ofHousehold: Allowance, ofAccount: Allowance, world: World) {
    this.households = new HouseholdLimiter(...ofHousehold, world);
    this.accounts = new Limiter(...ofAccount, world);
  }

  /** False, and nothing is spent, when neither has any left. */
  take({ line, player }: Present): boolean {
    return this.households.take(line.caller.address) || (!player.guest && this.accounts.take(player.id));
  }

  has({ line, player }: Present): boolean {
    return this.households.has(line.caller.address) || (!player.guest && this.accounts.has(player.id));
  }
}
