/**
 * The Store and the Inventory.
 *
 * Each change draws the content anew from the game's state; scroll, focus and an open question survive that. The stage
 * alone stands still: the arena's camera looks through it.
 *
 * An answer of the server can get lost after the purchase was made. So a failure counts only if the player's account,
 * asked again, doesn't have the goods.
 */

import './store.css';
import { lookById } from '#core/catalogue/currentCatalogue';
import type { LookType } from '#core/catalogue/lookTypes';
import { resolveShownLooks } from '#core/catalogue/offeredLooks';
import { ownsLook } from '#core/catalogue/ownsLook';
import { resetsInText, storeResetAt } from '#elements/boltsTexts';
import { cardKeys } from '#elements/cardKeys';
import { makeElement } from '#elements/makeElement';
import { ApiError } from '#net/ApiError';
import { onCatalogChange } from '#net/CatalogRefresher';
import { serverNow } from '#net/serverClock';
import { track } from '#net/usageEvents';
import { dealTimeText } from './featured';
import { inventorySection } from './inventorySection';
import type { Shopper } from './lookStatus';
import { featuredPick, onShow } from './onShow';
import { SamePlace } from './SamePlace';
import { shownSetLooks } from './shelves';
import type { StoreActions } from './storeActions';
import type { Deed, Question, StoreDesk } from './storeDesk';
import { storeHead, walletPanel } from './storeHead';
import { storeSection } from './storeSection';
import { inventoryOpened, type StoreTab, type StoreView } from './storeView';

const tickMs = 1000;

export class StoreScreen {
  readonly element = makeElement('div', { class: 'screen panel looks-menu store', testid: 'looks-menu' });
  private readonly head = makeElement('div', { class: 'looks-head store-head' });
  private readonly stage = makeElement('div', { class: 'store-stage', testid: 'store-stage' });
  private readonly sheet = makeElement('div', { class: 'store-sheet' });
  private readonly place = new SamePlace(this.element);

  private isWalletOpen = false;
  private question: Question | null = null;
  private got: string | null = null;
  private error = '';
  private isBusy = false;
  private moves = 0; // from one thing on show to another
  private bolts = 0; // as last shown
  private readonly reloadedFor = { reset: 0, deal: 0 }; // times that have passed, ms since the epoch

  private readonly stopCatalogue = onCatalogChange(() => this.update());
  private readonly ticking = window.setInterval(() => this.tick(), tickMs);

  constructor(
    private readonly actions: StoreActions,
    private readonly view: StoreView,
  ) {
    this.element.append(this.head, this.stage, this.sheet);
    this.element.addEventListener('keydown', (event) => {
      if (event.key === 'Escape' && this.isWalletOpen) this.toggleWallet();
    });
    this.pickFeatured();
    this.tryOn();
    this.draw();
    requestAnimationFrame(() => this.place.showPicked());
    if (actions.state().signedIn) void this.reload();
  }

  /** For the player who is there now. */
  async reload(): Promise<void> {
    const loaded = this.actions.refreshStore();
    this.update(); // says that it is loading
    await loaded;
    this.update();
  }

  private update(): void {
    if (!this.element.isConnected || this.isBusy) return;
    if (this.pickFeatured()) this.tryOn();
    this.draw();
  }

  private async retry(): Promise<void> {
    await this.actions.refreshPlayer();
    await this.reload();
  }

  private shopper(): Shopper {
    const { signedIn, looks, resets } = this.actions.state();
    const { status, state } = this.actions.store();
    return {
      owned: looks?.owned ?? [],
      equipped: resolveShownLooks(looks?.equipped),
      resets,
      store: signedIn && status === 'ok' ? state : null,
      now: serverNow(),
    };
  }

  // Time

  private tick(): void {
    if (!this.element.isConnected) {
      clearInterval(this.ticking);
      this.stopCatalogue();
      return;
    }
    const { store, now } = this.shopper();
    if (!store) return;
    if (store.bolts !== this.bolts) this.update(); // the last match was counted late
    const resetAt = storeResetAt(store, now);
    this.write('store-resets', resetsInText(resetAt - now));
    this.reloadAfter('reset', resetAt, now);
    if (!store.deal) return;
    this.write('sd-time', dealTimeText(store.deal.endsAt - now));
    this.reloadAfter('deal', store.deal.endsAt, now);
  }

  private write(className: string, text: string): void {
    for (const element of this.element.getElementsByClassName(className)) element.textContent = text;
  }

  /** Once for each time: a server that can't be reached isn't asked every second. */
  private reloadAfter(what: 'reset' | 'deal', time: number, now: number): void {
    if (time > now || this.reloadedFor[what] === time) return;
    this.reloadedFor[what] = time;
    void this.reload();
  }

  // Browsing

  private showTab(tab: StoreTab): void {
    this.view.tab = tab;
    this.view.selected = null;
    this.isWalletOpen = false;
    track('store_tab_viewed', { section: 'store', tab });
    this.moveOn();
  }

  private showOwned(tab: LookType): void {
    this.view.inventory.tab = tab;
    this.view.inventory.selected = null;
    track('store_tab_viewed', { section: 'inventory', tab });
    this.moveOn();
  }

  private showSection(section: StoreView['section']): void {
    const { view } = this;
    if (section === view.section) return;
    view.section = section;
    this.isWalletOpen = false;
    this.actions.preview(null);
    const { tab } = section === 'store' ? view : view.inventory;
    track('store_tab_viewed', { section, tab });
    if (section === 'inventory') inventoryOpened(this.shopper().owned);
    this.moveOn();
  }

  private browse(type: LookType): void {
    this.view.section = 'store';
    this.actions.preview(null);
    this.showTab(type);
  }

  private pick(key: string): void {
    const { view } = this;
    const look = lookById(key);
    if (view.section === 'inventory') {
      view.inventory.selected = key;
      view.fresh.delete(key);
    } else view.selected = key;
    if (look && !view.previewed.has(key)) {
      view.previewed.add(key);
      const owned = ownsLook(key, this.shopper().owned);
      track('item_previewed', { id: key, type: look.type, tier: look.tier, owned });
    }
    this.moveOn();
    this.place.showStage();
  }

  /** To another thing on show: what was asked and said about the last one is over. */
  private moveOn(): void {
    this.moves++;
    this.question = null;
    this.got = null;
    this.error = '';
    this.pickFeatured();
    this.tryOn();
    this.draw();
  }

  /** Whether another offer is on show now. */
  private pickFeatured(): boolean {
    const { view } = this;
    if (view.section !== 'store' || view.tab !== 'featured') return false;
    const before = view.selected;
    view.selected = featuredPick(before, this.got, this.shopper());
    return view.selected !== before;
  }

  private tryOn(): void {
    const item = onShow(this.view, this.shopper());
    if (!item) return;
    if ('look' in item) this.actions.preview(item.look.id);
    else this.actions.previewSet(shownSetLooks(item.set).map((look) => look.id));
  }

  private toggleWallet(): void {
    this.isWalletOpen = !this.isWalletOpen;
    this.draw();
  }

  // Buying, redeeming, equipping

  private async run({ request, isDone, done, failure }: Deed): Promise<void> {
    if (this.isBusy) return;
    const { moves } = this;
    this.isBusy = true;
    this.error = '';
    this.draw();
    let error = '';
    try {
      await request();
    } catch (reason) {
      error = (reason instanceof ApiError && reason.message) || failure;
      await Promise.all([this.actions.refreshStore(), this.actions.refreshPlayer()]);
      if (isDone(this.shopper())) error = '';
    }
    if (error) {
      if (moves === this.moves) this.error = error;
    } else {
      this.question = null;
      done();
    }
    this.isBusy = false;
    this.update();
  }

  private bought(key: string, looks: readonly string[]): void {
    this.got = key;
    for (const look of looks) this.view.fresh.add(look);
  }

  // Drawing

  private desk(): StoreDesk {
    const { actions, view, question, isBusy, error, got, isWalletOpen, element } = this;
    return {
      actions,
      view,
      player: actions.state(),
      shopper: this.shopper(),
      status: actions.store().status,
      isBusy,
      error,
      got,
      isWalletOpen,
      scope: element,
      toggleWallet: () => this.toggleWallet(),
      showSection: (section) => this.showSection(section),
      showTab: (tab) => this.showTab(tab),
      showOwned: (type) => this.showOwned(type),
      browse: (type) => this.browse(type),
      pick: (key) => this.pick(key),
      isAsked: ({ kind, key, price }) =>
        question?.kind === kind && question.key === key && question.price === price,
      ask: (asked) => {
        this.question = asked;
        this.error = '';
        this.draw();
      },
      run: (deed) => void this.run(deed),
      bought: (key, looks) => this.bought(key, looks),
      retry: () => void this.retry(),
    };
  }

  private draw(): void {
    const { section, tab, inventory } = this.view;
    const isStore = section === 'store';
    this.place.redraw(`${section} ${isStore ? tab : inventory.tab}`, () => {
      const desk = this.desk();
      const { store } = desk.shopper;
      this.head.replaceChildren(...storeHead(desk).filter(isThere));
      const bolts = store?.bolts ?? 0;
      if (bolts < this.bolts) this.head.querySelector('.bolts-chip')?.classList.add('spent');
      this.bolts = bolts;
      this.sheet.replaceChildren(...(isStore ? storeSection(desk) : inventorySection(desk)).filter(isThere));
      const shelf = this.sheet.querySelector<HTMLElement>('.store-body');
      if (shelf) cardKeys(shelf);
      this.element.querySelector('.store-wallet')?.remove();
      if (this.isWalletOpen && store) this.element.append(walletPanel(desk, store));
      const stage = onShow(this.view, desk.shopper) && this.stage;
      const isFramed = this.actions.stage(stage) && stage !== null;
      this.element.classList.toggle('plain-stage', !isFramed);
    });
  }
}

const isThere = (part: HTMLElement | null): part is HTMLElement => part !== null;
