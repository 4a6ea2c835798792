import type { LookType } from '#core/catalogue/lookTypes';
import type { StoreStatus } from '#net/StoreClient';
import type { Shopper } from './lookStatus';
import type { StoreActions, StorePlayer } from './storeActions';
import type { StoreTab, StoreView } from './storeView';

/** A purchase that waits for the player's yes. It holds for this price only. */
export interface Question {
  readonly kind: 'buy' | 'redeem';
  readonly key: string; // a look, or a set by its key
  readonly price: number; // Bolts, or level resets
}

/** Something that the server has to agree to. */
export interface Deed {
  request(): Promise<unknown>;
  isDone(player: Shopper): boolean;
  done(): void;
  readonly failure: string; // for when the server gives no reason
}

/** The Store as its parts see it, for one drawing of the screen. */
export interface StoreDesk {
  readonly actions: StoreActions;
  readonly view: Readonly<StoreView>;
  readonly player: StorePlayer;
  readonly shopper: Shopper;
  readonly status: StoreStatus;
  readonly isBusy: boolean;
  readonly error: string;
  readonly got: string | null; // the look, or the key of the set, that the player has just got
  readonly isWalletOpen: boolean;
  readonly scope: HTMLElement; // the whole screen

  toggleWallet(): void;
  showSection(section: StoreView['section']): void;
  showTab(tab: StoreTab): void;
  showOwned(type: LookType): void;
  browse(type: LookType): void; // in the Store
  pick(key: string): void;
  isAsked(question: Question): boolean;
  ask(question: Question | null): void;
  run(deed: Deed): void;
  bought(key: string, looks: readonly string[]): void;
  retry(): void;
}
