import type { LinkConditions } from '#net/linkConditions';
import type { OnlineRequest } from './lobbyState';

/** What the screens of online play may ask of the game. */
export interface OnlineActions {
  online(request: OnlineRequest): void;
  cancelOnline(): void; // back to the online screen; leaves a match that was found
  leaveSearch(): void;
  retryConnect(): void;
  rankedMatch(): boolean; // the match under way is ranked
  guestsAvailable(): boolean; // false once the server has refused a guest
  getLinkConditions(): LinkConditions | null;
  setLinkConditions(conditions: LinkConditions | null): void;
}
