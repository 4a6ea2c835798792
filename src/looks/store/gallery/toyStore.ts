/** Just enough of a server and of a game to shop by hand. It sells like the real one: at the agreed price, once. */

import { getCatalogue, isOnSale, lookById, looksOfSet } from '#core/catalogue/currentCatalogue';
import { isDefaultLook, type LookSet } from '#core/catalogue/lookTypes';
import { isOfferedLook } from '#core/catalogue/offeredLooks';
import { makeElement } from '#elements/makeElement';
import type { StoreActions, StorePlayer } from '#looks/store/storeActions';
import { ApiError } from '#net/ApiError';
import type { StoreStatus } from '#net/StoreClient';
import { parseStoreState, type SetOffer, type StoreState } from '#wire/store';

const hourMs = 3_600_000;

export class ToyStore implements StoreActions {
  player: StorePlayer = {
    signedIn: true,
    supported: true,
    looks: { owned: ['paddle-cobalt', 'ball-pearl'], equipped: { paddle: 'paddle-cobalt' } },
    resets: 1,
    emailLocked: false,
    expected: false,
    offline: false,
  };
  status: StoreStatus = 'ok';
  bolts = 1250;
  priceRise = 0;
  daysPassed = 0; // each has its deal
  losesAnswers = false;
  readonly frame = { current: () => 'classic', choose: () => {} };
  private owned = [...(this.player.looks?.owned ?? [])]; // as the server knows it
  private shown = this.offers(); // as the page knows it

  state(): StorePlayer {
    return this.player;
  }

  store(): { status: StoreStatus; state: StoreState | null } {
    return { status: this.status, state: this.status === 'ok' ? this.shown : null };
  }

  async refreshStore(): Promise<void> {
    this.shown = this.offers();
  }

  async refreshPlayer(): Promise<void> {
    await Promise.resolve(); // no answer is there at once
    this.setLooks({});
  }

  preview(): void {}
  previewSet(): void {}

  stage(): boolean {
    return true;
  }

  async equip(ids: readonly string[]): Promise<void> {
    this.setLooks(Object.fromEntries(ids.map((id) => [lookById(id)?.type, id])));
  }

  async buy(target: { lookId: string } | { set: string }, expectPrice: number): Promise<void> {
    const { prices, sets, deal } = this.offers();
    const isLook = 'lookId' in target;
    const price = isLook
      ? deal?.lookId === target.lookId
        ? deal.price
        : prices[target.lookId]
      : sets[target.set].price;
    const looks = isLook ? [target.lookId] : sets[target.set].missing;
    if (looks.some((id) => this.owned.includes(id)))
      throw new ApiError('owned', 'You own that already.', 409);
    if (price !== expectPrice) {
      throw new ApiError('price-changed', 'The price has changed. Look again.', 409);
    }
    this.bolts -= price;
    this.owned.push(...looks);
    if (this.losesAnswers)
      throw new ApiError('network', 'Could not reach the server. Check your connection.', 0);
    this.shown = this.offers();
    this.setLooks({});
  }

  async redeem(id: string): Promise<void> {
    this.owned.push(id);
    this.player = { ...this.player, resets: this.player.resets - (lookById(id)?.resetCost ?? 0) };
    this.setLooks({});
  }

  emailLock(): HTMLElement {
    return makeElement('p', { class: 'store-note' }, 'Confirm your email to buy in the Store.');
  }

  signIn(): void {}
  back(): void {}

  private setLooks(change: Partial<LookSet>): void {
    const equipped = { ...this.player.looks?.equipped, ...change };
    this.player = { ...this.player, looks: { owned: [...this.owned], equipped } };
  }

  private offers(): StoreState {
    const { items, sets } = getCatalogue();
    const forSale = items.filter((look) => isOfferedLook(look) && isOnSale(look, Date.now()));
    const prices = Object.fromEntries(forSale.map(({ id, price }) => [id, (price ?? 0) + this.priceRise]));
    const missing = (set: string): string[] =>
      looksOfSet(set).flatMap(({ id }) => (prices[id] && !this.owned.includes(id) ? [id] : []));
    const setOffers = Object.entries(sets).flatMap(([set, { name }]): [string, SetOffer][] => {
      const looks = missing(set);
      const fullPrice = looks.reduce((sum, id) => sum + prices[id], 0);
      const offer = { name, fullPrice, price: Math.round(fullPrice * 0.8), missing: looks };
      return looks.length > 1 ? [[set, offer]] : [];
    });
    const deals = forSale.filter((look) => look.tier === 'legendary' && !isDefaultLook(look.id));
    const deal = deals.at(this.daysPassed);
    const state = parseStoreState({
      bolts: this.bolts,
      earnedToday: 43,
      firstWinDone: false,
      prices,
      sets: Object.fromEntries(setOffers),
      deal: deal && {
        lookId: deal.id,
        fullPrice: prices[deal.id],
        price: Math.round(prices[deal.id] * 0.7),
        endsAt: Date.now() + 5.4 * hourMs,
      },
    });
    if (!state) throw new Error('The toy store makes no sense.');
    return state;
  }
}
