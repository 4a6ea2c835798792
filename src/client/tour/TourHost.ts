/**
 * The tour's place in the menus: which of its screens follows which, and the boss's reward over them.
 *
 * Every screen is built anew from the progress of the moment. What lasts between them is the region that the player
 * looks at.
 */

import { parseStageId, type TourRegionId } from '#core/tour/tourProgression';
import { coverPage } from '#elements/coverPage';
import { lookArt } from '#looks/lookArt';
import type { BossRewardOffer } from '#tour/progress/PendingReveal';
import { hasTourCountry } from '#tour/progress/tourProgress';
import { nextOpponent } from '#tour/progress/tourStates';
import { buildBossReward } from '#tour/screens/bossReward';
import { buildTourCity } from '#tour/screens/city';
import { buildTourHome } from '#tour/screens/home';
import { buildTourPrematch } from '#tour/screens/prematch';
import type { TourDecor } from '#tour/screens/tourView';
import type { Menus } from '#ui/menus/Menus';
import { controlChoice, rubberPicker } from '#ui/menus/pickers';
import type { TourActions } from './tourActions';

const ownScreens = ['tour-menu', 'tour-city', 'tour-prematch'];
const decor: TourDecor = { art: lookArt };

export class TourHost {
  private region: TourRegionId | null = null; // chosen by the player; otherwise that of the next opponent
  private drawAgain = (): void => {}; // the screen shown last, from today's progress

  constructor(
    private readonly menus: Menus,
    private readonly actions: TourActions,
  ) {}

  /** Without `redraw` the player has come from outside. */
  home(region?: TourRegionId, redraw = false): void {
    const { actions, menus } = this;
    if (this.asksToSignIn()) return;
    if (!hasTourCountry(actions.view().progress)) {
      this.pickCountry(
        () => this.home(),
        () => menus.single(),
      );
      return;
    }
    if (region || !redraw) this.region = region ?? null;
    this.drawHome();
    this.drawAgain = () => this.home(undefined, true);
    if (!redraw) actions.opened();
    actions.shown();
  }

  city(id: string): void {
    if (this.asksToSignIn()) return;
    if (!this.actions.view().city(id)) {
      this.home(undefined, true);
      return;
    }
    this.drawCity(id);
    // On a phone the opponent whose turn it is may stand out of sight.
    this.menus.screen?.querySelector('.tw-opp .btn-primary')?.scrollIntoView({ block: 'nearest' });
    this.drawAgain = () => this.drawCity(id);
    this.actions.cityOpened(id);
    this.actions.shown();
  }

  prematch(stage: string): void {
    if (this.asksToSignIn()) return;
    if (!this.actions.view().persona(stage)) {
      this.home(undefined, true);
      return;
    }
    this.drawPrematch(stage);
    this.drawAgain = () => this.drawPrematch(stage);
    this.actions.prematchOpened(stage);
    this.actions.shown();
  }

  /** The progress has changed. Behind a reward nobody sees it: its end draws the screen anew. */
  refresh(): void {
    if (this.isOpen && !this.reward) this.drawAgain();
  }

  /** The account has changed. The tour is for players who have one. */
  follow(): void {
    if (!this.isOpen) return;
    if (this.menus.actions.account.getMe()) this.refresh();
    else this.menus.single();
  }

  /** False unless a screen of the tour stands: the reward then waits for one. */
  showReward(offer: BossRewardOffer): boolean {
    const { actions, menus } = this;
    const isTour = this.isOpen || menus.screen?.matches('.tour-result');
    if (menus.root.hidden || !isTour) return false;
    this.reward?.remove();
    const done = (): void => {
      dialog.remove();
      this.refresh();
    };
    const dialog = buildBossReward(offer, { equip: (look) => actions.equip(look), done }, decor);
    menus.root.append(dialog);
    const free = coverPage(dialog, dialog.querySelector<HTMLElement>('[role="dialog"]') ?? dialog, done);
    // It may also go with the screen below it.
    const removal = new MutationObserver(() => {
      if (dialog.isConnected) return;
      removal.disconnect();
      free();
    });
    removal.observe(menus.root, { childList: true });
    return true;
  }

  /** A match's ways back lead here, and its player may have been signed out meanwhile. */
  private asksToSignIn(): boolean {
    const { account, tour } = this.menus.actions;
    if (account.getMe()) return false;
    tour.open();
    return true;
  }

  private get isOpen(): boolean {
    return ownScreens.some((screen) => this.menus.isShown(screen));
  }

  private get reward(): Element | null {
    return this.menus.root.querySelector(':scope > [data-testid="tour-reward"]');
  }

  private show(screen: HTMLElement): void {
    this.menus.redraw(screen, { account: () => this.follow() });
  }

  private drawHome(): void {
    const view = this.actions.view();
    const next = nextOpponent(view.progress.best, view.progress.lastCity);
    const region = this.region ?? parseStageId(next)?.city.region ?? 'americas';
    const again = (): void => this.home(undefined, true);
    const { el, mounted } = buildTourHome(view, region, {
      next,
      city: (id) => this.city(id),
      play: (stage) => this.prematch(stage),
      region: (id) => this.home(id, true),
      changeCountry: () => this.pickCountry(again, again),
      back: () => this.menus.single(),
    });
    this.show(el);
    mounted();
  }

  private drawCity(id: string): void {
    const view = this.actions.view();
    const city = view.city(id);
    if (!city) return;
    const handlers = {
      play: (stage: string) => this.prematch(stage),
      back: () => this.home(city.region, true),
    };
    this.show(buildTourCity(view, city, handlers, decor));
  }

  private drawPrematch(stage: string): void {
    const { actions, menus } = this;
    const view = actions.view();
    const persona = view.persona(stage);
    const city = view.city(parseStageId(stage)?.city.id ?? '');
    if (!persona || !city) return;
    const extras = [rubberPicker(menus, 'tour'), controlChoice(menus)].filter((extra) => extra !== null);
    const handlers = { play: () => actions.play(stage), back: () => this.city(city.id) };
    this.show(buildTourPrematch(view, persona, city, extras, handlers));
  }

  private pickCountry(picked: () => void, back: () => void): void {
    const pick = (country: string): void => {
      this.actions.setCountry(country);
      picked();
    };
    const chosen = this.actions.view().progress.country || undefined;
    this.menus.countryPicker(pick, 'World Tour: pick the country you represent', back, 'tour', chosen);
  }
}
