/** All that the Store may ask of the game. */

import type { LookSet } from '#core/catalogue/lookTypes';
import type { StoreStatus, StoreTarget } from '#net/StoreClient';
import type { TableFrameId } from '#view/tableFrames';
import type { StoreState } from '#wire/store';

export interface StorePlayer {
  readonly signedIn: boolean;
  readonly supported: boolean; // the server keeps this player's looks
  readonly looks: { readonly owned: readonly string[]; readonly equipped: Partial<LookSet> } | null;
  readonly resets: number; // level resets, which buy some looks
  readonly emailLocked: boolean; // buys nothing until the address is confirmed
  readonly expected: boolean; // signed in on this device, and the server was asked about them just now
  readonly offline: boolean; // the game's server doesn't answer, or not about this player
}

export interface StoreActions {
  state(): StorePlayer;
  store(): { readonly status: StoreStatus; readonly state: StoreState | null };
  refreshStore(): Promise<void>; // never rejects
  refreshPlayer(): Promise<void>; // asks the server what the player has by now; never rejects

  /** Shows a look in the arena, with those of other types that were tried on before. Null ends it all. */
  preview(look: string | null): void;
  previewSet(looks: readonly string[]): void;
  /** Where on the page the camera is to show it. False when the camera stays at the table. */
  stage(element: Element | null): boolean;

  equip(looks: readonly string[]): Promise<unknown>;
  buy(target: StoreTarget, expectPrice: number): Promise<unknown>;
  redeem(look: string): Promise<unknown>;

  readonly frame: { current(): string; choose(frame: TableFrameId): void };
  emailLock(): HTMLElement; // says that the address must be confirmed, and helps with it
  signIn(): void;
  back(): void;
}
