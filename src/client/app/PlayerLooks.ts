import type { App } from '#client/App';
import { defaultLookIds } from '#core/catalogue/lookTypes';
import type { RubberKind } from '#core/match/matchRules';
import { settingsRubber } from '#device/playerSettings';
import { productEvent } from '#net/productAnalytics';
import { canonicalRubber, rubberFamily } from '#view/playTexts';

/** What the player's paddle looks like, and which rubber is on it, here and on the account. */
export class PlayerLooks {
  private saving: Promise<void> | null = null; // of the rubber; saves never overlap

  constructor(private readonly app: App) {}

  get rubber(): RubberKind {
    return settingsRubber(this.app.prefs.settings);
  }

  apply(): void {
    const { arena, account } = this.app;
    const own = account.looks?.equipped ?? defaultLookIds;
    arena.setLooks(0, own);
    arena.setLooks(1, {});
    arena.setOwnLooks(own);
  }

  /** In the menus: what the player owns now. */
  applyMenu(): void {
    this.adoptAccountRubber();
    if (this.app.active) return;
    this.apply();
    this.applyRubbers();
  }

  applyRubbers([own, theirs]: readonly [RubberKind, RubberKind] = [this.rubber, 'inverted']): void {
    const { arena } = this.app;
    arena.setRubber(0, canonicalRubber(own));
    arena.setRubber(1, canonicalRubber(theirs));
  }

  change(rubber: RubberKind): void {
    if (rubber === this.rubber) return;
    const family = rubberFamily(rubber);
    productEvent('setting_changed', { setting: 'paddle', value: family, paddle: family, rubber });
    this.app.prefs.update({ rubber });
    if (!this.app.active) this.applyRubbers();
    void this.syncRubber();
  }

  /** The player may have chosen another one on another device since. */
  private adoptAccountRubber(): void {
    const { rubber } = this.app.account;
    if (rubber && !this.saving && rubber !== this.rubber) this.app.prefs.update({ rubber });
  }

  /** Settles when the server knows the rubber chosen last, or could not be told. */
  syncRubber(): Promise<void> {
    const save = (this.saving ?? Promise.resolve())
      .then(() => this.saveRubber())
      .catch(() => {}) // the next change tries again
      .then(() => {
        if (this.saving === save) this.saving = null;
      });
    this.saving = save;
    return save;
  }

  private async saveRubber(): Promise<void> {
    const { account } = this.app;
    const { rubber } = this;
    if (account.rubber && account.rubber !== rubber) await account.setRubber(rubber);
  }
}
