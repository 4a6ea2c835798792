import { defaultLookIds, type LookSet } from '#core/catalogue/lookTypes';
import type { RubberKind } from '#core/match/matchRules';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import { settingsRubber } from '#device/playerSettings';
import { serialQueue } from '#device/serialQueue';
import { forcedLooks } from '#looks/forcedLooks';
import type { ApiClient } from '#net/ApiClient';
import { productEvent } from '#net/productAnalytics';
import type { Arena } from '#render/Arena';
import { canonicalRubber, rubberFamily } from '#view/playTexts';
import type { Court } from './Court';
import type { PlayerPrefs } from './PlayerPrefs';

const momentMs = 1000;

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
  private readonly queue = serialQueue(); // what the server is told of the rubber
  private untoldBy: string | null = null; // id of the account that hasn't got its player's last choice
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
    const { account, court, prefs } = this.parts;
    this.untoldBy = account.me?.id ?? null;
    prefs.update({ rubber });
    if (court.isFree) this.applyRubbers();
    void this.tellRubber();
  }

  /** The player may have chosen another one on another device since. */
  private adoptAccountRubber(): void {
    const { me, rubber } = this.parts.account;
    if (rubber && me?.id !== this.untoldBy && rubber !== this.rubber) this.parts.prefs.update({ rubber });
  }

  /** Settles when the server knows the rubber chosen last. A player who waits for it waits a moment at most. */
  async syncRubber(): Promise<void> {
    await Promise.race([this.tellRubber(), new Promise((resolve) => setTimeout(resolve, momentMs))]);
  }

  /** What can't be told now goes with the next change. */
  private tellRubber(): Promise<void> {
    return this.queue(async () => {
      const { rubber } = this;
      const { account } = this.parts;
      if (account.rubber && account.rubber !== rubber) await account.setRubber(rubber);
      if (rubber === this.rubber) this.untoldBy = null;
    });
  }
}
