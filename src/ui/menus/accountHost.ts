import type { AccountHost } from '#ui/account/AccountScreens';
import type { AccountActions } from '#ui/account/accountActions';
import { signupCountry } from './countryPicker';
import type { Menus } from './Menus';

/** The menus as the account's screens know them. */
export function accountHost(menus: Menus, account: AccountActions): AccountHost {
  return {
    parent: menus.parent,
    actions: {
      ...account,
      serviceConfig: () => menus.actions.serviceConfig(),
      online: (request) => menus.online.play(request, 'friend'),
    },
    getSettings: menus.getSettings,
    get lastOnline() {
      return menus.online.lastOnline;
    },
    show: (screen, news) => menus.show(screen, news),
    redraw: (screen, news) => menus.redraw(screen, news),
    isShown: (testId) => menus.isShown(testId),
    main: () => menus.main(),
    friend: (code, openedFrom) => menus.online.friend(code, openedFrom),
    settingsPage: (page, back) => menus.settingsPage(page, back),
    redrawSettings: () => menus.redrawSettings(),
    signupCountry: (origin, redraw, hint) => signupCountry(menus, origin, redraw, hint),
  };
}
