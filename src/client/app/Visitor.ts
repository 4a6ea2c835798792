/** Who is playing, for all who treat players apart: menus, feature flags and product analytics. */

import { buildSettings } from '#buildSettings';
import { ratingRank } from '#elements/ratingRanks';
import type { ApiClient } from '#net/ApiClient';
import type { FlagsClient } from '#net/FlagsClient';
import { setAnalyticsAccount } from '#net/productAnalytics';
import type { Menus } from '#ui/menus/Menus';
import type { AccountUser } from '#wire/account';
import type { Court } from './Court';
import type { PlayerLooks } from './PlayerLooks';
import type { PlayerPrefs } from './PlayerPrefs';

/** All that the server may tell players apart by; empty when nobody is signed in. */
export function flagsSubject(me: Readonly<AccountUser> | null): string {
  return me ? [me.id, me.role, me.level ?? 1, me.country].join('|') : '';
}

interface Parts {
  readonly touch: boolean;
  readonly account: ApiClient;
  readonly court: Court;
  readonly flags: FlagsClient;
  readonly looks: PlayerLooks;
  readonly menus: Menus;
  readonly prefs: PlayerPrefs;
}

export class Visitor {
  constructor(private readonly parts: Parts) {}

  /** `onChange` follows the account, whoever signs in or out. */
  async meet(onChange: () => void): Promise<void> {
    const { account, flags, looks } = this.parts;
    const tellFlags = (): void => flags.subjectChanged(flagsSubject(account.me));
    account.onMeChange = () => {
      onChange();
      tellFlags();
    };
    flags.onFlags(() => this.redrawMainMenu());
    await account.init();
    tellFlags();
    this.describe();
    looks.applyMenu();
    this.redrawMainMenu();
  }

  /** To product analytics. */
  describe(): void {
    const { account, touch, prefs } = this.parts;
    const { me } = account;
    const player = me
      ? { account: 'signed-in', rank: ratingRank(me.stats.rating), level: me.level ?? 1 }
      : { account: 'signed-out' };
    setAnalyticsAccount(
      {
        ...player,
        input: touch ? 'touch' : 'mouse',
        orientation: innerWidth >= innerHeight ? 'landscape' : 'portrait',
        graphics: prefs.settings.graphics,
        version: buildSettings.appVersion,
      },
      me?.id ?? null,
    );
  }

  redrawMainMenu(): void {
    const { court, menus } = this.parts;
    if (court.isFree && menus.isShown('main-menu')) menus.main();
  }
}
