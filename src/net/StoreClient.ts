/**
 * The Store of the player who is signed in: wallet, prices, purchases.
 *
 * Answers come late, and by then the player may have signed out, or be another one. What was asked for one player
 * never shows in another one's wallet.
 */

import { isAccountUser } from '#wire/account';
import { numberOr, textsOf } from '#wire/readFields';
import { parseStoreState, type StoreState } from '#wire/store';
import type { ApiClient } from './ApiClient';
import { ApiError } from './ApiError';

export type StoreStatus = 'idle' | 'loading' | 'ok' | 'error' | 'unsupported';
export type StoreTarget = { lookId: string } | { set: string };

interface Purchase {
  bought: string[]; // looks
  spent: number; // Bolts
}

export class StoreClient {
  state: StoreState | null = null;
  status: StoreStatus = 'idle';
  onState: ((state: StoreState) => void) | null = null;
  private player: string | null = null; // whose state it is
  private loading: Promise<void> | null = null;
  private changes = 0; // a load that was sent before the latest one is out of date

  constructor(private readonly account: ApiClient) {}

  /** Null while it isn't known. */
  get bolts(): number | null {
    return this.player === this.account.me?.id ? (this.state?.bolts ?? null) : null;
  }

  clear(): void {
    this.changes++;
    this.state = null;
    this.status = 'idle';
    this.player = null;
    this.loading = null;
  }

  /** Never rejects: `status` tells how it went. */
  load(): Promise<void> {
    const player = this.account.me?.id ?? null;
    if (player !== this.player) this.clear();
    if (player === null) return Promise.resolve();
    if (this.loading) return this.loading;
    this.player = player;
    const loading = this.fetchState(player).finally(() => {
      if (this.loading === loading) this.loading = null;
    });
    this.loading = loading;
    return loading;
  }

  /** Raises an `ApiError` when nothing was bought, or nobody knows. `expectPrice` is what the player has agreed to. */
  async buy(target: StoreTarget, expectPrice?: number): Promise<Purchase> {
    const buyer = this.account.me?.id;
    const order = { ...target, ...(expectPrice !== undefined && { expectPrice }) };
    const { store, user, bought, spent } = await this.account.call('POST', '/api/store/buy', order);
    if (buyer !== undefined && buyer === this.account.me?.id) {
      const state = parseStoreState(store);
      if (state) this.take(state, buyer);
      if (isAccountUser(user)) this.account.acceptMe(user);
    }
    return { bought: textsOf(bought), spent: numberOr(0, spent) };
  }

  private async fetchState(player: string): Promise<void> {
    const { changes } = this;
    let state: StoreState | null = null;
    let isMissing = false;
    if (!this.state) this.status = 'loading';
    try {
      state = parseStoreState(await this.account.call('GET', '/api/store'));
    } catch (error) {
      isMissing = error instanceof ApiError && error.status === 404;
    }
    if (changes !== this.changes || player !== this.account.me?.id) return;
    if (state) this.take(state, player);
    else if (isMissing) {
      this.state = null;
      this.status = 'unsupported';
    } else if (!this.state) this.status = 'error'; // else what is known stays in sight
  }

  private take(state: StoreState, player: string): void {
    this.changes++;
    this.state = state;
    this.status = 'ok';
    this.player = player;
    this.onState?.(state);
  }
}
