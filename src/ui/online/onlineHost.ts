import type { AccountScreens } from '#ui/account/AccountScreens';
import type { AccountActions } from '#ui/account/accountActions';
import type { Menus } from '#ui/menus/Menus';
import { arcadeSetup, controlChoice, rubberPicker } from '#ui/menus/pickers';
import type { OnlineHost } from './OnlineScreens';
import type { OnlineActions } from './onlineActions';

/** The menus as the online screens know them. */
export function onlineHost(
  menus: Menus,
  accounts: AccountScreens,
  account: Pick<AccountActions, 'getMe'>,
  online: OnlineActions,
): OnlineHost {
  return {
    accounts,
    actions: {
      ...online,
      getMe: () => account.getMe(),
      serviceConfig: () => menus.actions.serviceConfig(),
    },
    show: (screen, news) => menus.show(screen, news),
    redraw: (screen, news) => menus.redraw(screen, news),
    isShown: (testId) => menus.isShown(testId),
    tick: (tick) => menus.tickPause(tick),
    main: () => menus.main(),
    quick: () => menus.quick(),
    tour: () => menus.actions.tour.open(),
    practice: () => menus.practiceScreen(),
    paddlePicker: () => rubberPicker(menus, 'friend'),
    arcadeSetup: () => arcadeSetup(menus, 'friend'),
    controlChoice: () => controlChoice(menus, true),
  };
}
