import type { LookItem } from '#core/catalogue/lookTypes';
import type { Drill } from '#core/practice/drillTypes';
import type { PlayerSettings } from '#device/playerSettings';
import type { EarnSummary } from '#elements/boltsTexts';
import { AccountScreens } from '#ui/account/AccountScreens';
import type { MenuActions } from '#ui/menuActions';
import { OnlineScreens } from '#ui/online/OnlineScreens';
import { onlineHost } from '#ui/online/onlineHost';
import type { XpUpdate } from '#wire/account';
import type { Earning } from '#wire/store';
import { accountHost } from './accountHost';
import { type CountryOrigin, showCountryPicker } from './countryPicker';
import type { EarnedLines } from './EarnedLines';
import { MenuShell } from './MenuShell';
import { showMainMenu } from './mainMenu';
import { showArcade, showPractice, showQuickMatch, showSingle } from './matchSetup';
import {
  type OnlinePause,
  type OpponentPause,
  type PauseMenu,
  showOnlinePause,
  showOpponentPause,
  showOverBudget,
  showPause,
} from './pause';
import { type RematchState, type Result, ResultScreen } from './result';
import { type SettingsPage, showChangelog, showSettings, showSettingsPage } from './settings';
import { type LabHandlers, showLabCleared, showSpinLab } from './spinLab';
import type { XpKind } from './xpNews';

/** All screens outside play. Each stands in its own module; this is the list of them. */
export class Menus extends MenuShell {
  bannerSeen: string | null = null; // hash of the service banner reported last
  settingsRedraw: (() => void) | null = null; // draws the settings page shown last again
  readonly accounts: AccountScreens;
  readonly online: OnlineScreens;
  earned: EarnedLines | null = null; // of the result shown last, of whichever kind
  private lastResult: ResultScreen | null = null;

  constructor(parent: HTMLElement, actions: MenuActions, getSettings: () => PlayerSettings) {
    super(parent, actions, getSettings);
    const { account, online } = actions;
    this.accounts = new AccountScreens(accountHost(this, account));
    this.online = new OnlineScreens(onlineHost(this, this.accounts, account, online));
  }

  main(): void {
    showMainMenu(this);
  }

  single(): void {
    showSingle(this);
  }

  quick(back = (): void => this.single()): void {
    showQuickMatch(this, back);
  }

  arcade(): void {
    showArcade(this);
  }

  practiceScreen(): void {
    showPractice(this);
  }

  spinLab(): void {
    showSpinLab(this);
  }

  labCleared(drill: Drill, best: number, next: Drill | null, handlers: LabHandlers): void {
    showLabCleared(this, drill, best, next, handlers);
  }

  /** With `overlay` a settings screen stands over a running match. */
  settings(back = (): void => this.main(), overlay = false): void {
    showSettings(this, back, overlay);
  }

  settingsPage(page: SettingsPage, back = (): void => this.settings(), overlay = false): void {
    showSettingsPage(this, page, back, overlay);
  }

  redrawSettings(): void {
    this.settingsRedraw?.();
  }

  changelog(back = (): void => this.settings(), overlay = false): void {
    showChangelog(this, back, overlay);
  }

  countryPicker(
    onPick: (country: string) => void,
    title: string,
    back: () => void,
    origin: CountryOrigin,
    chosen?: string,
  ): void {
    showCountryPicker(this, onPick, title, back, origin, chosen);
  }

  pause(menu: PauseMenu): void {
    showPause(this, menu);
  }

  pauseOnline(pause: OnlinePause): void {
    showOnlinePause(this, pause);
  }

  pauseCard(pause: OpponentPause): void {
    showOpponentPause(this, pause);
  }

  pauseOverBudget(menu: PauseMenu): void {
    showOverBudget(this, menu);
  }

  result(result: Result): void {
    this.lastResult = new ResultScreen(result);
    this.earned = this.lastResult.earned;
    this.show(this.lastResult.element);
  }

  showXp(award: XpUpdate, kind: XpKind = 'ai', headsUp = ''): void {
    this.earned?.showXp(award, kind, headsUp);
  }

  showBolts(earned: Earning, summary: EarnSummary | null): void {
    this.earned?.showBolts(earned, summary);
  }

  showRating(text: string): void {
    this.lastResult?.showRating(text);
  }

  setRematchState(state: RematchState): void {
    this.lastResult?.setRematchState(state);
  }

  expireRematch(): void {
    this.lastResult?.expireRematch();
  }

  roomClosed(text: string): void {
    this.lastResult?.roomClosed(text);
  }

  showPlayedWith(
    looks: readonly LookItem[],
    art: (look: LookItem) => Element,
    onPick: (look: LookItem) => void,
  ): void {
    this.lastResult?.showPlayedWith(looks, art, onPick);
  }
}
