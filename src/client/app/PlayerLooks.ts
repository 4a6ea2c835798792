import { defaultLookIds, type LookSet } from '#core/catalogue/lookTypes';
import type { RubberKind } from '#core/match/matchRules';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import { settingsRubber } from '#device/playerSettings';
import { forcedLooks } from '#looks/forcedLooks';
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

/** How an online match is dressed: what the opponent wears, and what both see. */
interface MatchDress {
  readonly side: Side; // the player's
  readonly theirs: Readonly<Partial<LookSet>>;
  readonly shared: Readonly<LookSet>; // by lot
}

/** What the player's paddle looks like, and which rubber is on it, here and on the account. */
export class PlayerLooks {
  private side: Side = 0; // the player's, as last dressed
  private saving: Promise<void> | null = null; // of the rubber; saves never overlap
  private readonly isForced = forcedLooks(location.search) !== null; // the page's address dresses the arena

  constructor(private readonly parts: Parts) {}

  get rubber(): RubberKind {
    return settingsRubber(this.parts.prefs.settings);
  }

  get own(): Readonly<LookSet> {
    return { ...defaultLookIds, ...this.parts.account.looks?.equipped };
  }

  /** Table, net and background stand once; ball and trail are the same for both. */
  applyMatch({ side, theirs, shared }: MatchDress): void {
    const { arena } = this.parts;
    const { ball, trail } = shared;
    this.side = side;
    if (this.isForced) return;
    arena.setLooks(side, { ...this.own, ball, trail });
    arena.setLooks(otherSide(side), { ...theirs, ball, trail });
    arena.setOwnLooks(shared);
  }

  /** In the menus: what the player owns now. */
  applyMenu(): void {
    const { arena, court } = this.parts;
    this.adoptAccountRubber();
    if (!court.isFree) return;
    const { own } = this;
    this.side = 0;
    this.applyRubbers();
    if (this.isForced) return;
    arena.setLooks(0, own);
    arena.setLooks(1, {});
    arena.setOwnLooks(own);
  }

  /** By side. In the menus only the player's own counts. */
  applyRubbers(rubbers?: readonly [RubberKind, RubberKind]): void {
    const { arena } = this.parts;
    for (const side of [0, 1] as const) {
      const rubber = rubbers ? rubbers[side] : side === this.side ? this.rubber : 'inverted';
      arena.setRubber(side, canonicalRubber(rubber));
    }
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
