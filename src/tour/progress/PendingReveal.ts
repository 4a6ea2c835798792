/** What the player has won from a boss. */
export interface BossRewardOffer {
  readonly opponent: string; // the boss's stage id
  readonly bossName: string;
  readonly looks: readonly string[];
  readonly granted: readonly string[]; // those that the player didn't own yet
}

/** Holds one reward until a screen can show it. */
export class PendingReveal {
  private held: { readonly userId: string; readonly offer: BossRewardOffer } | null = null;

  set(userId: string, offer: BossRewardOffer): void {
    this.held = { userId, offer };
  }

  /** `show` says whether it did; else the reward waits on. */
  offer(userId: string | null, show: (offer: BossRewardOffer) => boolean): void {
    this.follow(userId);
    const { held } = this;
    if (held && show(held.offer) && this.held === held) this.held = null;
  }

  /** A reward is nobody else's. */
  follow(userId: string | null): void {
    if (this.held?.userId !== userId) this.held = null;
  }
}
