/** The World Tour: makes its parts and puts them together. All of it loads at once, before a first match can start. */

import type { CityAmbienceProxy } from '#audio/CityAmbienceProxy';
import type { SoundEngine } from '#audio/SoundEngine';
import type { Awards } from '#client/app/Awards';
import type { Court } from '#client/app/Court';
import type { Pausing } from '#client/app/Pausing';
import type { PlayerLooks } from '#client/app/PlayerLooks';
import type { Sessions } from '#client/app/Sessions';
import type { SingleRun } from '#client/app/SingleRun';
import type { Venue } from '#client/app/Venue';
import { clientConfig } from '#clientConfig';
import { parseStageId, tourRegions } from '#core/tour/tourProgression';
import type { ApiClient } from '#net/ApiClient';
import type { StoreClient } from '#net/StoreClient';
import { track } from '#net/usageEvents';
import type { Arena } from '#render/Arena';
import { TOUR_REGIONS_DATA, tourCity, tourPersona } from '#tour/data/index';
import { lookSlotOf, makeTourNames, type TourCityContent } from '#tour/data/tourContent';
import { TourHud } from '#tour/match/TourHud';
import { PendingReveal } from '#tour/progress/PendingReveal';
import { TourProgressStore } from '#tour/progress/TourProgressStore';
import { totalStars } from '#tour/progress/tourStates';
import { loadTourProgress, saveTourProgress } from '#tour/progress/tourStorage';
import type { TourView } from '#tour/screens/tourView';
import type { Hud } from '#ui/hud/Hud';
import type { Menus } from '#ui/menus/Menus';
import { TourAnswers } from './TourAnswers';
import { TourHost } from './TourHost';
import { TourMatches } from './TourMatches';
import { TourResults } from './TourResults';
import type { TourActions } from './tourActions';

export interface TourParts {
  readonly ui: HTMLElement; // the screen layer
  readonly account: ApiClient;
  readonly ambience: CityAmbienceProxy;
  readonly arena: Arena;
  readonly awards: Awards;
  readonly court: Court;
  readonly hud: Hud;
  readonly looks: PlayerLooks;
  readonly menus: Menus;
  readonly pausing: Pausing;
  readonly run: SingleRun;
  readonly sessions: Sessions;
  readonly sfx: SoundEngine;
  readonly store: StoreClient;
  readonly venue: Venue;
}

const names = makeTourNames(TOUR_REGIONS_DATA, tourCity, tourPersona);

export class Tour {
  private readonly host: TourHost;
  private readonly rewards = new PendingReveal();
  private readonly answers: TourAnswers;
  private readonly matches: TourMatches;
  private readonly progress: TourProgressStore;

  constructor(private readonly parts: TourParts) {
    const { account, court, hud, ui } = parts;
    const view = (): TourView => this.view();
    const progress = new TourProgressStore({
      userId: () => account.me?.id ?? null,
      load: loadTourProgress,
      save: saveTourProgress,
      send: (result) => account.sendResult(result),
      fetch: () => account.tourResults(),
      answered: (...answer) => answers.answered(...answer),
      refused: (entryId) => answers.refused(entryId),
      changed: () => {
        if (court.isFree) host.refresh();
      },
      trouble: (error) => reportError(error),
      pendingMax: clientConfig.tour.pendingMax,
    });
    const host = new TourHost(parts.menus, this.actions());
    const answers = new TourAnswers({ ...parts, host, rewards: this.rewards, view });
    const results = new TourResults({ ...parts, answers, host, progress, view });
    const overlay = new TourHud(hud.root, ui);
    this.matches = new TourMatches({ ...parts, host, overlay, progress, results });
    this.host = host;
    this.answers = answers;
    this.progress = progress;
  }

  open(): void {
    this.host.home();
  }

  /**
   * Matches that the server hasn't heard of go there now. Not in the middle of a match: if that one ends meanwhile, its
   * answer would come before there is a result to show it on.
   */
  send(): void {
    if (!this.parts.court.inMatch) void this.progress.flush();
  }

  /** Somebody else has signed in, or nobody is. */
  follow(): void {
    this.rewards.follow(this.parts.account.me?.id ?? null);
    this.answers.explainWait();
    this.host.follow();
  }

  private view(): TourView {
    return {
      progress: this.progress.view(),
      names,
      regions: TOUR_REGIONS_DATA,
      city: tourCity,
      persona: tourPersona,
    };
  }

  private actions(): TourActions {
    const { venue } = this.parts;
    const prepare = (city: TourCityContent, boss: boolean): void =>
      venue.prepare({ id: city.id, scene: city.scene, boss });
    return {
      view: () => this.view(),
      setCountry: (country) => this.progress.update((progress) => ({ ...progress, country })),
      opened: () => {
        const { best } = this.progress.view();
        track('tour_opened', { stars: totalStars(best), regions: tourRegions.length });
        void this.progress.refresh();
      },
      shown: () => this.answers.reveal(),
      cityOpened: (id) => {
        const city = tourCity(id);
        if (!city) return;
        track('tour_city_opened', { city: id, region: city.region });
        prepare(city, false);
      },
      prematchOpened: (stage) => {
        const ref = parseStageId(stage);
        const city = ref && tourCity(ref.city.id);
        if (!city) return;
        prepare(city, ref.boss);
        venue.preload(city.scene.backdrop);
      },
      play: (stage) => this.matches.start(stage),
      equip: (look) => this.equip(look),
    };
  }

  private async equip(look: string): Promise<void> {
    const { account, looks } = this.parts;
    const slot = lookSlotOf(look);
    if (!slot) throw new Error('Unknown look.');
    await account.equipLooks({ [slot]: look });
    track('tour_reward_equipped', { look });
    looks.applyMenu();
  }
}
