import { expect, it } from 'vitest';
import { type BossRewardOffer, PendingReveal } from './PendingReveal';

it("a boss's reward waits for a screen that can show it, and is shown once, to its winner", () => {
  const paddle = ['paddle-tour-new-york'];
  const won = { opponent: 'new-york-boss', bossName: 'Dez', looks: paddle, granted: paddle };
  const shown: BossRewardOffer[] = [];
  const show = (offer: BossRewardOffer): boolean => shown.push(offer) > 0;
  const rewards = new PendingReveal();
  rewards.set('ann', won);
  rewards.offer('ann', () => false); // the main menu
  rewards.offer('ann', show);
  rewards.offer('ann', show);
  expect(shown).toEqual([won]);

  rewards.set('ann', won);
  rewards.offer('ben', show);
  rewards.offer('ann', show);
  expect(shown).toEqual([won]);
});
