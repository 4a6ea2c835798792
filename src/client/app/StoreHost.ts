/** The Store's place in the game. It loads when a player first opens it, and begins where the last visit ended. */

import { lookById } from '#core/catalogue/currentCatalogue';
import type { LookItem } from '#core/catalogue/lookTypes';
import type { StoreActions } from '#looks/store/storeActions';
import type { StoreView } from '#looks/store/storeView';
import type { ApiClient } from '#net/ApiClient';
import { hasLooks, isEmailLocked } from '#net/accountFacts';
import { exposeFlag, flagValue } from '#net/FlagsClient';
import { productEvent } from '#net/productAnalytics';
import type { StoreClient } from '#net/StoreClient';
import type { Arena } from '#render/Arena';
import type { Menus } from '#ui/menus/Menus';
import { loadPart } from './loadPart';
import type { PlayerLooks } from './PlayerLooks';
import type { PlayerPrefs } from './PlayerPrefs';
import type { ServiceWatch } from './ServiceWatch';
import type { Visitor } from './Visitor';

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
  readonly visitor: Visitor;
}

export class StoreHost {
  private view: StoreView | null = null;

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
    const screen = new StoreScreen(this.actions, this.view);
    this.parts.menus.show(screen.element, { account: () => void screen.reload() });
  }

  private readonly again = (): void => void this.show();

  private readonly actions: StoreActions = {
    state: () => {
      const { account, service, visitor } = this.parts;
      const { me, looks } = account;
      const isUnknown = me === null && account.token !== null; // has signed in, so is no guest
      return {
        signedIn: me !== null,
        supported: me !== null && hasLooks(me),
        looks,
        resets: me?.resets ?? 0,
        emailLocked: me !== null && isEmailLocked(me),
        expected: isUnknown && visitor.isExpected,
        offline: service.isUnreachable || (isUnknown && !visitor.isExpected),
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
    emailLock: () => this.parts.menus.accounts.emailLockPanel('store', this.again),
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
