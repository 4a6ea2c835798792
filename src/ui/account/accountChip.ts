import { boltsText, groupedNumber } from '#elements/boltsTexts';
import { flagElement } from '#elements/countryFlags';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { rankBadge, ratingChip } from '#elements/widgets';
import { hasLevel } from '#net/accountFacts';
import { xpMeter } from '#ui/menus/xpMeter';
import type { AccountScreens } from './AccountScreens';

/** Who plays, on top of the main menu; or the way to an account. */
export function accountChip(accounts: AccountScreens): HTMLElement {
  const { host } = accounts;
  const me = host.actions.getMe();
  if (!me) {
    const main = (): void => host.main();
    const signIn = (): void => accounts.signInFor({ from: 'menu' }, main);
    return makeButton('Sign in to earn XP', signIn, 'btn btn-small btn-signin', 'menu-signin');
  }
  const bolts = host.actions.getBolts();
  const chip = bolts !== null && boltsChip(bolts);
  const meter = hasLevel(me) && xpMeter(me);
  if (meter && chip) meter.append(chip);
  const { rating } = me.stats;
  const body = makeElement(
    'span',
    { class: 'pc-body' },
    makeElement(
      'span',
      { class: 'pc-top' },
      makeElement('span', { class: 'pc-name' }, me.username),
      ratingChip(rating),
      makeElement('span', { class: 'pc-unit' }, 'rating'),
      rankBadge(rating),
      !meter && chip,
    ),
    meter,
  );
  const card = makeButton(body, () => accounts.profile(), 'player-card plate', 'menu-account');
  card.prepend(flagElement(me.country, 'flag-md'));
  return card;
}

function boltsChip(bolts: number): HTMLElement {
  return makeElement(
    'span',
    { class: 'bolts-chip', title: 'Bolts', 'aria-label': boltsText(bolts), testid: 'menu-bolts' },
    makeIcon('lightningFill', 'ic ic-xs'),
    makeElement('span', { class: 'bolts-n' }, groupedNumber(bolts)),
  );
}
