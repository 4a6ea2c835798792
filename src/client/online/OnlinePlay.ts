/** Who may play online, and as whom. The match itself loads when it is first asked for. */

import { loadPart } from '#client/app/loadPart';
import type { PlayerPrefs } from '#client/app/PlayerPrefs';
import { isEmailLocked } from '#net/accountFacts';
import type { LinkConditions } from '#net/linkConditions';
import type { PlayerSummary } from '#wire/account';
import type { OnlineWays, RunParts } from './OnlineRun';
import type { OnlineIntent } from './onlineIntent';

interface Parts extends RunParts {
  readonly touch: boolean;
  readonly prefs: PlayerPrefs;
}

export class OnlinePlay implements OnlineWays {
  guestsOk = true; // until the server refuses one
  conditions: LinkConditions | null;
  private loaded: typeof import('./OnlineRun') | null = null;

  constructor(
    private readonly parts: Parts,
    conditions: LinkConditions | null,
  ) {
    this.conditions = conditions;
  }

  /** The server seats the player with the rubber that it knows. */
  async request(intent: OnlineIntent): Promise<void> {
    const { looks, menus } = this.parts;
    const asked = menus.screen?.dataset.testid;
    const isRoom = intent.kind === 'create' || intent.kind === 'join';
    if (isRoom && !intent.guest) await looks.syncRubber();
    const known = await this.identified(intent);
    if (menus.screen?.dataset.testid === asked) await this.start(known);
  }

  /** Whoever has a sign-in is no guest, though the server may not have said yet who it is. */
  private async identified(intent: OnlineIntent): Promise<OnlineIntent> {
    const { account } = this.parts;
    if (intent.kind !== 'guest' || account.token === null) return intent;
    if (!account.loggedIn) await account.init();
    return account.loggedIn ? { kind: 'quick' } : intent;
  }

  /** From the second match on nothing is waited for: the opponent's first signal may come with the pairing. */
  async start(intent: OnlineIntent): Promise<void> {
    const { account, menus, prefs, sessions, touch } = this.parts;
    const me = this.identity(intent);
    if (!me) {
      sessions.backTo(() => menus.main());
      return;
    }
    const isTakenUp = intent.kind === 'resume' || intent.kind === 'again';
    if (!me.guest && !isTakenUp && account.me && isEmailLocked(account.me)) {
      sessions.backTo(() => (intent.kind === 'join' ? menus.accounts.online(intent.code) : menus.main()));
      return;
    }
    if (intent.kind === 'resume') {
      const { arcade, kind } = intent.saved;
      menus.online.lobby({ s: 'connecting', resumed: true }, kind, arcade);
    }
    const loaded =
      this.loaded ?? (await loadPart(menus, () => import('./OnlineRun'), 'Online play did not load'));
    if (!loaded) return;
    this.loaded = loaded;
    const { country, padSide } = prefs.settings;
    sessions.clearForLobby();
    const run = new loaded.OnlineRun(
      {
        intent,
        me,
        identity: me.guest ? { guest: true, country } : { token: account.token ?? '' },
        touch: touch ? { padSide } : null,
        conditions: this.conditions,
      },
      this.parts,
      this,
    );
    run.open();
  }

  /** A player who is signed in plays under that name, but for a friend's room entered as a guest. */
  private identity(intent: OnlineIntent): PlayerSummary | null {
    const { player } = this.parts.account;
    switch (intent.kind) {
      case 'resume':
        return intent.saved.me;
      case 'again':
        return intent.handoff.me;
      case 'guest':
        return player ? null : this.guest();
      case 'create':
      case 'join':
        return intent.guest ? this.guest() : player;
      default:
        return player;
    }
  }

  private guest(): PlayerSummary {
    const { country } = this.parts.prefs.settings;
    return { id: 'guest', name: 'Guest', country, rating: 0, level: 1, resets: 0, guest: true };
  }

  toOnline(): void {
    this.parts.menus.accounts.online();
  }

  requeue(): void {
    const { menus, sessions } = this.parts;
    sessions.backTo(() => menus.online.multi());
  }

  guestsRefused(): void {
    this.guestsOk = false;
  }
}
