/** What a beaten boss hands over, in a dialog over the tour's screens. */

import './bossReward.css';
import { lookById } from '#core/catalogue/currentCatalogue';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { buttonRow, mainButton } from '#elements/panelScreen';
import { fallbackRewardName } from '#tour/data/tourContent';
import type { BossRewardOffer } from '#tour/progress/PendingReveal';
import { rewardArt } from './pieces';
import type { TourDecor } from './tourView';

interface RewardHandlers {
  /**
   * A rejection brings up the error text and frees the button for another try; the resolved value
   * is ignored.
   */
  equip(look: string): Promise<unknown>;
  done(): void;
}

/**
 * Returns the dialog without putting it in the page or taking it out: `done` is left to do the
 * closing. What changes later is the status line and the two buttons, which `putOn` reaches
 * through its closure.
 */
export function buildBossReward(
  { bossName, granted, looks }: BossRewardOffer,
  { equip, done }: RewardHandlers,
  decor: TourDecor,
): HTMLElement {
  // A paddle goes before other looks wherever it stands in the list: of 'ball-a' and 'paddle-b',
  // 'paddle-b' is shown large and 'ball-a' is listed among the extras. Without a paddle the first
  // look is taken.
  const lookId = looks.find((id) => id.startsWith('paddle-')) ?? looks[0] ?? '';
  // Undefined when the catalogue doesn't hold the look. The card then counts as 'epic', shows the
  // silhouette from `rewardArt`, and has a note in place of the equip button.
  const look = lookById(lookId);
  const tier = look?.tier ?? 'epic';
  const { art, name } = rewardArt(lookId, bossName, decor);
  const extras = looks
    .filter((id) => id !== lookId)
    .map((id) => lookById(id)?.name ?? fallbackRewardName(id, bossName));

  // Starts without text and is in the dialog before `putOn` writes to it, because a live region
  // announces changes to its content.
  const status = makeElement('p', {
    class: 'rr-status',
    testid: 'tour-reward-status',
    role: 'status',
    'aria-live': 'polite',
  });
  const later = makeButton('Later', done, 'btn', 'tour-reward-later');
  // The button is disabled before the wait, so a second press can't start a second request. After
  // success it stays disabled, and the focus moves on to `later`, since a disabled button is no
  // place for it.
  const putOn = async (): Promise<void> => {
    equipButton.disabled = true;
    status.classList.remove('error-text');
    status.textContent = 'Equipping…';
    try {
      await equip(lookId);
      status.textContent = 'Equipped!';
      equipButton.textContent = 'Equipped';
      later.textContent = 'Close';
      later.focus();
    } catch (error) {
      equipButton.disabled = false;
      status.classList.add('error-text');
      status.textContent = (error instanceof Error && error.message) || 'Could not equip it.';
    }
  };
  const equipButton = mainButton('Equip now', () => void putOn(), 'tour-reward-equip');

  const line = (className: string, text: string, testId = ''): HTMLElement =>
    makeElement('p', { class: className, ...(testId && { testid: testId }) }, text);
  return makeElement(
    'div',
    { class: 'wash rr-scrim', testid: 'tour-reward' },
    makeElement(
      'div',
      {
        class: `rr-card look-card tier-${tier}`,
        role: 'dialog',
        'aria-modal': 'true',
        'aria-label': 'Boss reward',
      },
      makeElement('h2', { class: 'rr-k' }, granted.length > 0 ? 'New paddle!' : 'Boss reward'),
      makeElement('div', { class: 'rr-art' }, makeElement('div', { class: 'rr-spin look-art' }, art)),
      line('rr-name', name, 'tour-reward-name'),
      line('rr-tier', tier),
      line('rr-by', `Dropped by ${bossName}`),
      extras.length > 0 && line('rr-extras', `Also: ${extras.join(', ')}`),
      granted.length === 0 && line('rr-owned', 'Already in your inventory', 'tour-reward-owned'),
      !look && line('rr-by', 'It shows in your Inventory with the next update.'),
      status,
      buttonRow(later, look && equipButton),
    ),
  );
}
