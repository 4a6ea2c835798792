/** What the server makes of a tour match: its worth, corrections to the result on the page, a beaten boss's reward. */

import type { Awards } from '#client/app/Awards';
import type { Court } from '#client/app/Court';
import { clientConfig } from '#clientConfig';
import { isRetiredLook } from '#core/catalogue/offeredLooks';
import type { TourRegionId } from '#core/tour/tourProgression';
import type { ApiClient, ResultReply } from '#net/ApiClient';
import type { StoreClient } from '#net/StoreClient';
import { track } from '#net/usageEvents';
import { tourPersona } from '#tour/data/index';
import type { PendingReveal } from '#tour/progress/PendingReveal';
import type { Waiting } from '#tour/progress/TourProgressStore';
import type { TourResultEntry } from '#tour/progress/tourProgress';
import type { Marks, TourResultHandle } from '#tour/screens/result';
import type { TourView } from '#tour/screens/tourView';
import type { TourReward } from '#wire/tourResults';
import type { TourHost } from './TourHost';

const { rewardDelayMs } = clientConfig.tour;

const keptText = 'Not sent yet: kept on this device and sent to your account when you are back online.';
const unsavedText =
  'Not sent yet, and this device has no room to keep it: leave the game open until you are back online.';
const signedOutText = 'Not sent yet: you were signed out. Sign in again, and your account gets this match.';
const sentText = 'Back online: your account has this match now.';

const refusals: Readonly<Record<NonNullable<TourReward['note']>, string>> = {
  invalid: 'This match was not recorded on your account (too short or an unusual score).',
  locked: 'This opponent is not open on your account yet: the match was not recorded.',
};

const noMarks: Marks = [false, false, false];

interface Parts {
  readonly account: ApiClient;
  readonly awards: Awards;
  readonly court: Court;
  readonly host: TourHost;
  readonly rewards: PendingReveal;
  readonly store: StoreClient;
  readonly view: () => TourView;
}

/** The result that was shown last. */
interface Shown {
  readonly entryId: string;
  readonly handle: TourResultHandle;
  readonly session: Court['session'];
  readonly at: number; // monotonic ms
  waits: Waiting | null; // to be sent, as the screen says
}

export class TourAnswers {
  private last: Shown | null = null;

  constructor(private readonly parts: Parts) {}

  shown(entryId: string, handle: TourResultHandle): void {
    const { session } = this.parts.court;
    this.last = { entryId, handle, session, at: performance.now(), waits: null };
  }

  /** The match didn't reach the server. */
  waits(entryId: string, how: Waiting): void {
    if (this.last?.entryId !== entryId) return;
    this.last.waits = how;
    this.explainWait();
  }

  /** The server won't ever take the match. */
  refused(entryId: string): void {
    const { last } = this;
    if (last?.entryId !== entryId) return;
    last.waits = null;
    last.handle.refuse(refusals.invalid);
  }

  /** Why the match on the screen isn't sent yet. The player may be signed out meanwhile. */
  explainWait(): void {
    const { last } = this;
    if (!last?.waits) return;
    if (!this.parts.account.loggedIn) last.handle.askToSignIn(signedOutText);
    else last.handle.note(last.waits === 'queued' ? keptText : unsavedText);
  }

  answered(
    entry: TourResultEntry,
    reply: ResultReply,
    opened: readonly TourRegionId[],
    userId: string,
  ): void {
    for (const region of opened) track('tour_region_unlocked', { region });
    const { account, awards, court, store } = this.parts;
    if (userId !== account.me?.id) return;
    const shown = this.last?.entryId === entry.id ? this.last : null;
    const isUp = shown !== null && court.moment === 'result' && court.session === shown.session;
    awards.credit(reply, isUp);
    // The server had counted it before, and its first answer was lost.
    if (!reply.bolts && reply.tour && !reply.tour.note) void store.load();
    const tour = reply.tour?.opponent === entry.opponent ? reply.tour : null;
    if (!tour) return;
    if (isUp) this.correct(shown, tour, opened);
    if (!tour.note && entry.won) this.takeReward(tour, shown, userId);
  }

  private correct(shown: Shown, tour: TourReward, opened: readonly TourRegionId[]): void {
    const { handle, waits } = shown;
    const { regions } = this.parts.view();
    shown.waits = null;
    if (tour.note) handle.refuse(refusals[tour.note]);
    else if (waits) handle.note(sentText);
    if (tour.stars === 0) handle.setMet(noMarks);
    handle.unlocked(opened.map((id) => regions.find((region) => region.id === id)?.name ?? id));
  }

  private takeReward({ opponent, reward }: TourReward, shown: Shown | null, userId: string): void {
    const looks = reward?.looks.filter((look) => !isRetiredLook(look)) ?? [];
    const granted = reward?.granted.filter((look) => !isRetiredLook(look)) ?? [];
    const persona = tourPersona(opponent);
    if (!persona?.boss || looks.length === 0 || (!shown && granted.length === 0)) return;
    this.parts.rewards.set(userId, { opponent, bossName: persona.name, looks, granted });
    const waitMs = shown ? shown.at + rewardDelayMs - performance.now() : 0;
    setTimeout(() => this.reveal(), waitMs); // the result has its moment first
  }

  /** Shows the reward that waits, if this is a moment for it. */
  reveal(): void {
    const { account, court, host, rewards } = this.parts;
    if (!court.isFree && court.moment !== 'result') return;
    rewards.offer(account.me?.id ?? null, (offer) => {
      if (!host.showReward(offer)) return false;
      const { opponent, looks, granted } = offer;
      track('tour_reward_shown', { opponent, looks: looks.join(','), granted: granted.length });
      return true;
    });
  }
}
