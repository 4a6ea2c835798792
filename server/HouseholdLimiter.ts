/**
 * So much for each household, whatever addresses its devices have.
 *
 * With IPv6 a household is a network of countless addresses (/64), and one home may be given hundreds of such networks
 * (/48). Together they may do five times as much, and no less: on a phone network each of them is a player of its own.
 */

import { Limiter } from './Limiter';
import type { World } from './World';

const householdsAHome = 5;

export class HouseholdLimiter {
  private readonly households: Limiter;
  private readonly homes: Limiter;

  constructor(most: number, windowMs: number, world: Pick<World, 'now'>) {
    this.households = new Limiter(most, windowMs, world);
    this.homes = new Limiter(most * householdsAHome, windowMs, world);
  }

  /** False, and nothing is spent, when so much isn't left. What is done `to` a name or a route counts by itself. */
  take(address: string | undefined, count = 1, to = ''): boolean {
    const from = household(address);
    const home = `${from.split(':', 3).join(':')} ${to}`;
    return (
      this.homes.has(home, count) &&
      this.households.take(`${from} ${to}`, count) &&
      this.homes.take(home, count)
    );
  }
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
