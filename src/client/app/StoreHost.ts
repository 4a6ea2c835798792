/** The Store's place in the game. It loads when a player first opens it, and begins where the last visit ended. */

import { lookById } from '#core/catalogue/currentCatalogue';
import type { LookItem } from '#core/catalogue/lookTypes';
import type { StoreScreen } from '#looks/store/StoreScreen';
import type { StoreActions } from '#looks/store/storeActions';
import type { StoreView } from '#looks/store/storeView';
import type { ApiClient } from '#net/ApiClient';
import { hasLooks, isEmailLocked } from '#net/accountFacts';
import { exposeFlag, flagValue } from '#net/FlagsClient';
import { productEvent } from '#net/productAnalytics';
import type { StoreClient } from '#net/StoreClient';
import type { Arena } from '#render/Arena';
import { emailLockTexts } from '#ui/account/emailNotices';
import type { Menus } from '#ui/menus/Menus';
import { loadPart } from './loadPart';
import type { PlayerLooks } from './PlayerLooks';
import type { PlayerPrefs } from './PlayerPrefs';
import type { ServiceWatch } from './ServiceWatch';

async function loadStore() {
  const [{ StoreScreen }, views] = await Promise.all([
    import('#looks/store/StoreScreen'),
    import('#looks/store/storeView'),
  ]);
  return { StoreScreen, views };
}

type Opener = 'menu' | 'match';

interface Parts {
  readonly touch: boolean;
  readonly account: ApiClient;
  readonly arena: Arena;
  readonly looks: PlayerLooks;
  readonly menus: Menus;
  readonly prefs: PlayerPrefs;
  readonly service: ServiceWatch;
  readonly store: StoreClient;
}

export class StoreHost {
  private view: StoreView | null = null;
  private screen: StoreScreen | null = null;

  constructor(private readonly parts: Parts) {}

  /** With a look, the Store opens at it. */
  async open(from: Opener, look?: LookItem): Promise<void> {
    const { account, menus } = this.parts;
    const loaded = await loadPart(menus, loadStore, 'The Store did not load');
    if (!loaded) return;
    const { newStoreView, storeOpened, storeViewAt } = loaded.views;
    this.view = look ? storeViewAt(look) : (this.view ?? newStoreView());
    storeOpened(this.view, from, account.looks?.owned ?? []);
    menus.actions.checkConfirmation();
    await this.show();
  }

  private async show(): Promise<void> {
    const { StoreScreen, views } = await loadStore();
    this.view ??= views.newStoreView();
    this.screen = new StoreScreen(this.actions, this.view);
    const { screen } = this;
    this.parts.menus.show(screen.element, { account: () => screen.update() });
  }

  private readonly again = (): void => void this.show();

  private readonly actions: StoreActions = {
    state: () => {
      const { account, service } = this.parts;
      const { me, looks } = account;
      return {
        signedIn: me !== null,
        supported: me !== null && hasLooks(me),
        looks,
        resets: me?.resets ?? 0,
        emailLocked: me !== null && isEmailLocked(me),
        // Who has signed in, but isn't known yet, is no guest.
        offline: service.isUnreachable || (me === null && account.token !== null),
      };
    },
    store: () => this.parts.store,
    refreshStore: () => this.parts.store.load(),
    refreshPlayer: async () => {
      await Promise.all([this.parts.account.init(), this.parts.service.refresh()]);
    },

    preview: (look) => this.parts.arena.previewLook(look),
    previewSet: (looks) => this.parts.arena.previewLooks(looks),
    stage: (element) => this.stage(element),

    equip: (ids) => this.equip(ids),
    buy: async (target, expectPrice) => {
      await this.parts.store.buy(target, expectPrice);
      this.parts.looks.applyMenu();
    },
    redeem: (look) => this.parts.account.redeemLook(look),

    frame: {
      current: () => this.parts.prefs.settings.tableFrame,
      choose: (tableFrame) => {
        this.parts.prefs.update({ tableFrame });
        this.parts.arena.setTableFrame(tableFrame);
      },
    },
    emailLock: () =>
      this.parts.menus.accounts.emailLockPanel('store-locked', emailLockTexts.store, this.again, true),
    signIn: () => {
      this.leave();
      this.parts.menus.accounts.signInFor({ from: 'looks' }, this.again, this.again);
    },
    back: () => {
      this.leave();
      this.parts.menus.main();
    },
  };

  /** On phones the operators decide whether the camera goes to the look. */
  private stage(element: Element | null): boolean {
    const { arena, touch } = this.parts;
    if (touch && element) exposeFlag('store.showcase_phone', 'store');
    const isShown = !touch || flagValue('store.showcase_phone') === true;
    arena.setShowcaseStage(isShown ? element : null);
    return isShown;
  }

  private leave(): void {
    const { arena, looks } = this.parts;
    arena.previewLook(null);
    arena.setShowcaseStage(null);
    looks.applyMenu();
  }

  private async equip(ids: readonly string[]): Promise<void> {
    const { account, looks } = this.parts;
    const chosen = ids.map(lookById).filter((look) => look !== null);
    if (chosen.length === 0 || chosen.length < ids.length) throw new Error('Unknown look.');
    await account.equipLooks(Object.fromEntries(chosen.map(({ type, id }) => [type, id])));
    for (const { type, id } of chosen) productEvent('look_equipped', { type, look: id });
    looks.applyMenu();
  }
}
