/** The phone's back button does what the player sees as the way back; only where there is none does it leave the app. */

import { markBarsShown } from '#device/shellBars';
import { minimizeAndroidApp } from '#device/shellEvents';
import type { ConsentDialog } from '#ui/consent/ConsentDialog';
import type { Menus } from '#ui/menus/Menus';
import type { Court } from './Court';
import type { Pausing } from './Pausing';
import { shellEvent } from './shellReports';

/** What stands on the page and what goes on. */
export interface BackSituation {
  card: boolean; // a card over everything
  consent: boolean; // the privacy dialog is open and may be left
  consentAsk: boolean; // it waits for its first answer
  screen: boolean; // the menu's screen has a way back
  inMatch: boolean;
  menuOpen: boolean; // the pause menu
  resultShown: boolean;
}

export type BackTarget = 'card' | 'consent' | 'screen' | 'pause' | 'resume' | 'minimize' | 'nothing';

export function backButtonTarget(now: Readonly<BackSituation>): BackTarget {
  if (now.card) return 'card';
  if (now.consent) return 'consent';
  if (now.consentAsk) return 'nothing';
  if (now.inMatch && !now.menuOpen) return now.resultShown ? 'nothing' : 'pause';
  if (now.screen) return 'screen';
  if (now.inMatch) return now.resultShown ? 'nothing' : 'resume';
  return 'minimize';
}

const reported: Readonly<Record<BackTarget, string>> = {
  card: 'closed-card',
  consent: 'closed-card',
  screen: 'back',
  pause: 'paused',
  resume: 'resumed',
  minimize: 'minimized',
  nothing: 'nothing',
};

const isUsable = (button: HTMLElement): boolean =>
  !button.matches(':disabled') && !button.closest('[hidden]');

function findUsable(root: ParentNode, selector: string): HTMLElement | null {
  return [...root.querySelectorAll<HTMLElement>(selector)].find(isUsable) ?? null;
}

const findCard = (): HTMLElement | null => findUsable(document, '[data-testid="fs-help-close"]');

/** Of a pause menu there is none: what it calls "Back" leaves the match. */
export function findWayBack(screens: HTMLElement): HTMLElement | null {
  const marked = findUsable(screens, '[data-testid$="-back"]');
  if (marked || screens.querySelector('.pause-screen')) return marked;
  const buttons = [...screens.querySelectorAll<HTMLElement>('button')].filter(isUsable);
  return buttons.find((button) => /^back/i.test(button.textContent?.trim() ?? '')) ?? null;
}

interface Parts {
  readonly consent: ConsentDialog;
  readonly court: Court;
  readonly menus: Menus;
  readonly pausing: Pausing;
}

export function onBackButton({ consent, court, menus, pausing }: Parts): void {
  markBarsShown();
  const card = findCard();
  const wayBack = findWayBack(menus.root);
  const hasChosen = consent.current !== null;
  const target = backButtonTarget({
    card: card !== null,
    consent: consent.canGoBack && (hasChosen || consent.isShown),
    consentAsk: consent.isShown && !hasChosen,
    screen: wayBack !== null,
    inMatch: !court.isFree,
    menuOpen: court.moment === 'pause',
    resultShown: court.moment === 'result',
  });
  if (target === 'card') card?.click();
  if (target === 'consent') consent.dismiss();
  if (target === 'screen') wayBack?.click();
  if (target === 'pause') pausing.pause();
  if (target === 'resume') pausing.toggle();
  if (target === 'minimize') void minimizeAndroidApp();
  shellEvent('back_button', { action: reported[target] });
}
