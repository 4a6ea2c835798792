import { levelFromXp } from '#core/match/levelCurve';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import type { AccountUser } from '#wire/account';

/** A player's level and the way to the next one. */
export function xpMeter({
  xp = 0,
  level,
  resets = 0,
}: Partial<Pick<AccountUser, 'xp' | 'level' | 'resets'>>): HTMLElement {
  const progress = levelFromXp(xp);
  const top = progress.need === 0;
  const fill = top ? 1 : progress.into / progress.need;
  return makeElement(
    'div',
    { class: 'xp-meter', testid: 'xp-meter' },
    makeElement('span', { class: 'level-badge', testid: 'level-badge' }, `Lv ${level ?? progress.level}`),
    makeElement(
      'div',
      { class: 'xp-bar' },
      makeElement('div', { class: 'xp-fill', style: `width: ${Math.round(fill * 100)}%` }),
    ),
    makeElement(
      'span',
      { class: 'xp-label', testid: 'xp-label' },
      top ? 'MAX' : `${progress.into}/${progress.need} XP`,
    ),
    resets > 0 && resetsTag(resets),
  );
}

function resetsTag(resets: number): HTMLElement {
  return makeElement(
    'span',
    { class: 'xp-resets', testid: 'xp-resets', title: 'Level resets' },
    makeIcon('arrowCounterClockwise', 'ic ic-xs'),
    resets,
  );
}
