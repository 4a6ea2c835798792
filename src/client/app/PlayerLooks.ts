import { defaultLookIds } from '#core/catalogue/lookTypes';
import type { RubberKind } from '#core/match/matchRules';
import { settingsRubber } from '#device/playerSettings';
import type { ApiClient } from '#net/ApiClient';
import { productEvent } from '#net/productAnalytics';
import type { Arena } from '#render/Arena';
import { canonicalRubber, rubberFamily } from '#view/playTexts';
import type { Court } from './Court';
import type { PlayerPrefs } from './PlayerPrefs';

interface Parts {
  readonly account: ApiClient;
  readonly arena: Arena;
  readonly court: Court;
  readonly prefs: PlayerPrefs;
}

/** What the player's paddle looks like, and which rubber is on it, here and on the account. */
export class PlayerLooks {
  private saving: Promise<void> | null = null; // of the rubber; saves never overlap

  constructor(private readonly parts: Parts) {}

  get rubber(): RubberKind {
    return settingsRubber(this.parts.prefs.settings);
  }

  apply(): void {
    const { arena, account } = this.parts;
    const own = account.looks?.equipped ?? defaultLookIds;
    arena.setLooks(0, own);
    arena.setLooks(1, {});
    arena.setOwnLooks(own);
  }

  /** In the menus: what the player owns now. */
  applyMenu(): void {
    this.adoptAccountRubber();
    if (!this.parts.court.isFree) return;
    this.apply();
    this.applyRubbers();
  }

  applyRubbers([own, theirs]: readonly [RubberKind, RubberKind] = [this.rubber, 'inverted']): void {
    const { arena } = this.parts;
    arena.setRubber(0, canonicalRubber(own));
    arena.setRubber(1, canonicalRubber(theirs));
  }

  change(rubber: RubberKind): void {
    if (rubber === this.rubber) return;
    const family = rubberFamily(rubber);
    productEvent('setting_changed', { setting: 'paddle', value: family, paddle: family, rubber });
    this.parts.prefs.update({ rubber });
    if (this.parts.court.isFree) this.applyRubbers();
    void this.syncRubber();
  }

  /** The player may have chosen another one on another device since. */
  private adoptAccountRubber(): void {
    const { rubber } = this.parts.account;
    if (rubber && !this.saving && rubber !== this.rubber) this.parts.prefs.update({ rubber });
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
    const { account } = this.parts;
    const { rubber } = this;
    if (account.rubber && account.rubber !== rubber) await account.setRubber(rubber);
  }
}
