import './mainMenu.css';
import { isNative } from '#device/platform';
import type { IconName } from '#elements/iconShapes';
import { makeLogoMark } from '#elements/logoMark';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { backButton, buttonRow, mainButton, slimScreen, softLine } from '#elements/panelScreen';
import { buildServiceBanner, isBannerDismissed } from '#elements/serviceBanner';
import { exposeFlag, flagValue } from '#net/FlagsClient';
import { serverNow } from '#net/serverClock';
import { track } from '#net/usageEvents';
import { makeFullscreenButton, showHomeScreenHelp } from '#ui/fullscreen';
import { activeBanner, bannerHash, safeBannerLink } from '#wire/serviceNotices';
import type { Menus } from './Menus';
import { controlChoice } from './pickers';

/** The home screen. Drawn anew whenever something that it shows has changed, without moving under the player. */
export function showMainMenu(menus: Menus): void {
  const { actions, accounts } = menus;
  const again = (): void => menus.main();
  if (accounts.wall()) return;
  const banner = accounts.emailBanner() ?? serviceBanner(menus);
  menus.redraw(
    makeElement(
      'div',
      { class: `screen panel slim main-menu${banner ? ' has-banner' : ''}`, testid: 'main-menu' },
      makeElement('div', { class: 'menu-top' }, accounts.chip(), fullscreenButton(menus)),
      makeElement(
        'div',
        { class: 'menu-col' },
        makeElement(
          'h1',
          { class: 'logo' },
          makeLogoMark(),
          makeElement('span', { class: 'wordmark' }, 'Kestrova'),
        ),
        makeElement('p', { class: 'tagline' }, 'Table tennis · swipe to play'),
        banner,
        makeElement('nav', { class: 'slabs', 'aria-label': 'Main menu' }, ...entries(menus)),
      ),
    ),
    { account: again, service: again },
  );
  actions.mainShown();
}

function entries(menus: Menus): Child[] {
  const { actions } = menus;
  const newcomer = isNewcomer(menus);
  const playNow = newcomer || isNative;
  const startNow = (): void => (newcomer ? startPlayNow(menus) : menus.quick(() => menus.main()));
  return [
    playNow && slab('Play now', 'lightning', 'menu-playnow', startNow, 'A quick game against the computer'),
    slab(
      'Single player',
      'pingPong',
      'menu-single',
      () => menus.single(),
      playNow ? '' : 'Play against the computer',
    ),
    slab('Multiplayer', 'sword', 'menu-multi', () => menus.online.multi()),
    slab('How to play', 'graduationCap', 'menu-howto', () => actions.howToPlay()),
    slab('Settings', 'gearSix', 'menu-settings', () => menus.settings()),
    slab('Store & Inventory', 'storefront', 'menu-looks', () => actions.store.open()),
  ];
}

/** An entry; the one with a second line is the highlighted one. */
function slab(
  title: string,
  icon: IconName,
  testId: string,
  onClick: () => void,
  subtitle = '',
): HTMLButtonElement {
  const text = makeElement(
    'span',
    { class: 'slab-text' },
    makeElement('span', { class: 'slab-t' }, title),
    subtitle && makeElement('span', { class: 'slab-s' }, subtitle),
  );
  const button = makeButton(text, onClick, subtitle ? 'slab slab-primary' : 'slab', testId);
  button.prepend(makeIcon(icon));
  button.append(makeIcon('caretRight', 'ic chev'));
  return button;
}

/** In the app everyone has "Play now"; on the web a flag decides whether newcomers get it. */
function isNewcomer({ actions }: Menus): boolean {
  if (!actions.newcomer()) return false;
  if (isNative) return true;
  exposeFlag('menu.play_now', 'main-menu');
  return flagValue('menu.play_now') === true;
}

/** A first game without questions, but for the one that only the player's finger can answer. */
function startPlayNow(menus: Menus): void {
  const control = controlChoice(menus);
  const start = (): void => menus.actions.playNow();
  if (!control) {
    start();
    return;
  }
  const screen = slimScreen(
    'playnow-menu',
    'Play now',
    softLine('One game to 11 against the Easy computer.'),
    control,
    buttonRow(
      backButton('playnow-back', () => menus.main()),
      mainButton('Play', start, 'start-playnow', 'lightning'),
    ),
  );
  screen.classList.add('playnow');
  menus.show(screen);
}

function fullscreenButton({ parent }: Menus): HTMLButtonElement | null {
  return makeFullscreenButton('menu-fullscreen', () => {
    showHomeScreenHelp(parent);
    track('fullscreen_help_shown', { from: 'menu' });
  });
}

/** The operators' message, unless the player closed it; each one is reported when it is first seen. */
function serviceBanner(menus: Menus): HTMLElement | null {
  const banner = activeBanner(menus.actions.serviceConfig()?.banner, serverNow());
  if (!banner) return null;
  const hash = bannerHash(banner);
  if (isBannerDismissed(hash)) return null;
  if (menus.bannerSeen !== hash) {
    menus.bannerSeen = hash;
    track('banner_shown', { hasLink: safeBannerLink(banner.link) !== null });
  }
  return buildServiceBanner(banner, {
    clicked: () => track('banner_clicked', {}),
    dismissed: () => menus.screen?.classList.remove('has-banner'),
  });
}
