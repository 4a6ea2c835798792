/**
 * So much for each home, whatever addresses its devices have.
 *
 * With IPv6 a household is a network of countless addresses (/64), and a home may have 256 of them (/56). A large one may
 * have as many as 256 homes (/48). Those together may do five times as much, so that one can't shut out the others.
 */

import { Limiter } from './Limiter';
import type { World } from './World';

export const homesANetwork = 5;

export class HouseholdLimiter {
  private readonly homes: Limiter;
  private readonly networks: Limiter;

  constructor(most: number, windowMs: number, world: Pick<World, 'now'>) {
    this.homes = new Limiter(most, windowMs, world);
    this.networks = new Limiter(most * homesANetwork, windowMs, world);
  }

  /** False, and nothing is spent, when so much isn't left. What is done `to` a name or a route counts by itself. */
  take(address: string | undefined, count = 1, to = ''): boolean {
    return (
      this.has(address, count, to) &&
      this.homes.take(`${homeOf(address)} ${to}`, count) &&
      this.networks.take(`${networkOf(address)} ${to}`, count)
    );
  }

  has(address: string | undefined, count = 1, to = ''): boolean {
    return (
      this.homes.has(`${homeOf(address)} ${to}`, count) &&
      this.networks.has(`${networkOf(address)} ${to}`, count)
    );
  }
}

/** All that may be one home: an address of version 4, or a /48. */
export const networkOf = (address: string | undefined): string => household(address).split(':', 3).join(':');

export function homeOf(address: string | undefined): string {
  const [one, two, three, four] = household(address).split(':');
  return four === undefined ? one : [one, two, three, Number.parseInt(four, 16) >> 8].join(':');
}

/** What all addresses of one household have in common. Some proxies add a port. */
export function household(address: string | undefined): string {
  if (address === undefined) return ''; // hung up already: the system no longer knows from where
  const version4 = /^(?:::ffff:)?(\d+\.\d+\.\d+\.\d+)(?::\d+)?$/i.exec(address)?.[1];
  if (version4 !== undefined) return version4;
  const version6 = /^\[(.*)\](?::\d+)?$/.exec(address)?.[1] ?? address;
  const [front, back = ''] = version6.split('::').map((part) => (part ? part.split(':') : []));
  const zeros = Array<string>(Math.max(0, 8 - front.length - back.length)).fill('0');
  return [...front, ...zeros, ...back]
    .slice(0, 4)
    .map((group) => Number.parseInt(group, 16).toString(16))
    .join(':');
}
