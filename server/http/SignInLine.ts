/**
 * Where a household's sign-ups and sign-ins wait for their turn when there are many.
 *
 * Were they refused, one page that asks without end would take every free try from its neighbours. In a line it has no
 * more places than connections: who hangs up gives the place back.
 */

import type { EventEmitter } from 'node:events';
import { HouseholdLimiter } from '../HouseholdLimiter';
import { shared } from '../limits';
import type { World } from '../World';

const longestMs = 5000;
const [most, windowMs] = shared.signIns;
const withLine = 1 + longestMs / windowMs;

export class SignInLine {
  private readonly places: HouseholdLimiter;

  constructor(world: Pick<World, 'now'>) {
    this.places = new HouseholdLimiter(most * withLine, windowMs * withLine, world);
  }

  /** False at once when the line is too long. `reply` closes when its caller hangs up. */
  async stand(address: string | undefined, route: string, reply: EventEmitter): Promise<boolean> {
    if (!this.places.take(address, 1, route)) return false;
    const waitMs = this.places.wholeInMs(address, route) - windowMs;
    if (waitMs <= 0) return true;
    const isHere = await new Promise<boolean>((resolve) => {
      const turn = setTimeout(() => resolve(true), waitMs);
      reply.once('close', () => {
        clearTimeout(turn); // which would keep the whole request in memory
        resolve(false);
      });
    });
    if (!isHere) this.places.take(address, -1, route);
    return isHere;
  }
}
