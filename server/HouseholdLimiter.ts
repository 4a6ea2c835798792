/**
 * So much for each household, whatever addresses its devices have.
 *
 * With IPv6 a household has a network of countless addresses (/56). Some get a larger one (/48), in which elsewhere 256
 * households live. Such a neighbourhood may do five times as much as a household, so that none shuts out the others.
 */

import { Limiter } from './Limiter';
import type { World } from './World';

export const neighbourhoodShare = 5; // times that of a household

export class HouseholdLimiter {
  private readonly households: Limiter;
  private readonly neighbourhoods: Limiter;

  constructor(most: number, windowMs: number, world: Pick<World, 'now'>) {
    this.households = new Limiter(most, windowMs, world);
    this.neighbourhoods = new Limiter(most * neighbourhoodShare, windowMs, world);
  }

  /** False, and nothing is spent, when so much isn't left. What is done `to` a name or a route counts by itself. */
  take(address: string | undefined, count = 1, to = ''): boolean {
    const [household, neighbourhood] = keysOf(address, to);
    return (
      this.neighbourhoods.has(neighbourhood, count) &&
      this.households.take(household, count) &&
      this.neighbourhoods.take(neighbourhood, count)
    );
  }

  has(address: string | undefined, count = 1, to = ''): boolean {
    const [household, neighbourhood] = keysOf(address, to);
    return this.households.has(household, count) && this.neighbourhoods.has(neighbourhood, count);
  }

  /** How long until the household has everything again. */
  wholeInMs(address: string | undefined, to = ''): number {
    const [household, neighbourhood] = keysOf(address, to);
    return Math.max(this.households.wholeInMs(household), this.neighbourhoods.wholeInMs(neighbourhood));
  }
}

function keysOf(address: string | undefined, to: string): [string, string] {
  const household = householdOf(address);
  return [`${household} ${to}`, `${neighbourhoodOf(household)} ${to}`];
}

/** All that may be one household: an address of version 4, or a /48. */
export const neighbourhoodOf = (household: string): string => household.split(':', 3).join(':');

/** What all addresses of one household have in common. Some proxies add a port. */
export function householdOf(address: string | undefined): string {
  if (!address) return ''; // hung up already: the system no longer knows from where
  const version4 = /^(?:::ffff:)?(\d+\.\d+\.\d+\.\d+)(?::\d+)?$/i.exec(address)?.[1];
  if (version4 !== undefined) return version4;
  const version6 = /^\[(.*)\](?::\d+)?$/.exec(address)?.[1] ?? address;
  const [front, back = ''] = version6.split('::').map((part) => (part ? part.split(':') : []));
  const zeros = Array<string>(Math.max(0, 8 - front.length - back.length)).fill('0');
  const groups = [...front, ...zeros, ...back].map((group) => Number.parseInt(group, 16));
  return [...groups.slice(0, 3), groups[3] & 0xff00].map((group) => group.toString(16)).join(':');
}
