/** The phone's back button does what the player sees as the way back; only where there is none does it leave the app. */

import { markBarsShown } from '#device/shellBars';
import { minimizeAndroidApp } from '#device/shellEvents';
import type { ConsentDialog } from '#ui/consent/ConsentDialog';
import type { Court, Moment } from './Court';
import type { Pausing } from './Pausing';
import { shellEvent } from './shellReports';

/** What stands on the page and what goes on. */
export interface BackSituation {
  moment: Moment;
  card: boolean; // a card over everything
  consent: boolean; // the privacy dialog is open and may be left
  consentAsk: boolean; // it waits for its first answer
  lobby: boolean; // the search for an opponent can be left
  panel: boolean; // something is open on the screen, such as the question before a purchase
  screen: boolean; // the menu's screen has a way back
}

const reported = {
  card: 'closed-card',
  consent: 'closed-card',
  lobby: 'cancelled-search',
  panel: 'closed-card',
  screen: 'back',
  pause: 'paused',
  resume: 'resumed',
  minimize: 'minimized',
  nothing: 'nothing',
} as const;

export type BackTarget = keyof typeof reported;

export function backButtonTarget(now: Readonly<BackSituation>): BackTarget {
  if (now.card) return 'card';
  if (now.consent) return 'consent';
  if (now.consentAsk) return 'nothing';
  if (now.lobby) return 'lobby';
  if (now.moment === 'result') return 'nothing';
  if (now.moment === 'play') return 'pause';
  if (now.panel) return 'panel';
  if (now.screen) return 'screen';
  return now.moment === 'pause' ? 'resume' : 'minimize';
}

const cards = ['signout-cancel', 'fs-help-close', 'inbox-close', 'inbox-next', 'tour-reward-later'];
const panels = ['store-buy-cancel', 'look-redeem-cancel', 'store-wallet-close'];

const isUsable = (button: HTMLElement): boolean =>
  !button.matches(':disabled') && !button.closest('[hidden]');

function findUsable(root: ParentNode, selector: string): HTMLElement | null {
  return [...root.querySelectorAll<HTMLElement>(selector)].find(isUsable) ?? null;
}

function findFirst(root: ParentNode, testIds: readonly string[]): HTMLElement | null {
  for (const testId of testIds) {
    const found = findUsable(root, `[data-testid="${testId}"]`);
    if (found) return found;
  }
  return null;
}

export const findMarkedBack = (screens: HTMLElement): HTMLElement | null =>
  findUsable(screens, '[data-testid$="-back"]');

/** A pause menu has no such mark, and what it calls "Back" leaves the match. */
function findWayBack(screens: HTMLElement): HTMLElement | null {
  const marked = findMarkedBack(screens);
  if (marked || screens.querySelector('.pause-screen')) return marked;
  const buttons = [...screens.querySelectorAll<HTMLElement>('button')].filter(isUsable);
  return buttons.find((button) => /^back/i.test(button.textContent?.trim() ?? '')) ?? null;
}

interface Parts {
  readonly consent: Pick<ConsentDialog, 'canGoBack' | 'current' | 'dismiss' | 'isShown'>;
  readonly court: Pick<Court, 'isMatchAtStake' | 'moment'>;
  readonly menus: { readonly root: HTMLElement };
  readonly pausing: Pick<Pausing, 'pause' | 'toggle'>;
}

export function onBackButton({ consent, court, menus, pausing }: Parts): void {
  markBarsShown();
  const buttons = {
    card: findFirst(document, cards),
    lobby: court.isMatchAtStake
      ? null
      : findUsable(menus.root, '[data-testid="lobby-cancel"], [data-testid="lobby-back"]'),
    panel: findFirst(menus.root, panels),
    screen: findWayBack(menus.root),
  };
  const hasChosen = consent.current !== null;
  const target = backButtonTarget({
    moment: court.moment,
    card: buttons.card !== null,
    consent: consent.canGoBack && (hasChosen || consent.isShown),
    consentAsk: consent.isShown && !hasChosen,
    lobby: buttons.lobby !== null,
    panel: buttons.panel !== null,
    screen: buttons.screen !== null,
  });
  if (target === 'consent') consent.dismiss();
  else if (target === 'pause') pausing.pause();
  else if (target === 'resume') pausing.toggle();
  else if (target === 'minimize') void minimizeAndroidApp();
  else if (target !== 'nothing') buttons[target]?.click();
  shellEvent('back_button', { action: reported[target] });
}
