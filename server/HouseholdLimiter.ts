/**
 * So much for each household, whatever addresses its devices have.
 *
 * With IPv6 a household has countless addresses (/56), and a large one as many as 256 households (/48). Such a
 * neighbourhood may do five times as much as one of them, which can't shut out the others.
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
    return (
      this.has(address, count, to) &&
      this.households.take(`${householdOf(address)} ${to}`, count) &&
      this.neighbourhoods.take(`${neighbourhoodOf(address)} ${to}`, count)
    );
  }

  has(address: string | undefined, count = 1, to = ''): boolean {
    return (
      this.households.has(`${householdOf(address)} ${to}`, count) &&
      this.neighbourhoods.has(`${neighbourhoodOf(address)} ${to}`, count)
    );
  }

  /** How long until the household has everything again. */
  wholeInMs(address: string | undefined, to = ''): number {
    return Math.max(
      this.households.wholeInMs(`${householdOf(address)} ${to}`),
      this.neighbourhoods.wholeInMs(`${neighbourhoodOf(address)} ${to}`),
    );
  }
}

/** All that may be one household: an address of version 4, or a /48. */
export const neighbourhoodOf = (address: string | undefined): string =>
  householdOf(address).split(':', 3).join(':');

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
