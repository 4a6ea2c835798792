/**
 * The end of a tour match, in two steps: when its last point falls the result is on the device at once; a moment later
 * its screen stands. Whatever goes wrong after the first step, and wherever the player goes, costs no star.
 */

import type { Sessions } from '#client/app/Sessions';
import type { Venue } from '#client/app/Venue';
import { parseStageId, regionStars, type StarMap, stageStars } from '#core/tour/tourProgression';
import type { TourPersona } from '#core/tour/tourTypes';
import { randomHexId } from '#net/roomRef';
import { track } from '#net/usageEvents';
import { tourCity } from '#tour/data/index';
import type { TourCityContent } from '#tour/data/tourContent';
import type { TourProgressStore } from '#tour/progress/TourProgressStore';
import { addPendingResult, mergedBest, metBits, type TourResultEntry } from '#tour/progress/tourProgress';
import { nextOpponent, nextRegionGate, regionGateText } from '#tour/progress/tourStates';
import { buildTourResult, type Marks, type TourResultHandle } from '#tour/screens/result';
import type { TourView } from '#tour/screens/tourView';
import { EarnedLines } from '#ui/menus/EarnedLines';
import type { Menus } from '#ui/menus/Menus';
import type { TourAnswers } from './TourAnswers';
import type { TourHost } from './TourHost';

interface PlayedMatch {
  readonly persona: TourPersona;
  readonly city: TourCityContent;
  readonly owner: string; // id of the account that played it
  readonly won: boolean;
  readonly score: readonly [number, number]; // the player's first
  readonly challenge: boolean; // was met
  readonly durationS: number;
}

export interface FinishedMatch extends PlayedMatch {
  readonly entry: TourResultEntry;
  readonly marks: Marks;
  readonly before: StarMap; // stars by stage
  readonly after: StarMap;
}

interface Parts {
  readonly answers: Pick<TourAnswers, 'shown' | 'waits'>;
  readonly host: Pick<TourHost, 'city' | 'home' | 'prematch'>;
  readonly menus: Pick<Menus, 'earned' | 'show'>;
  readonly sessions: Pick<Sessions, 'backTo'>;
  readonly progress: Pick<TourProgressStore, 'add' | 'deliver' | 'view'>;
  readonly venue: Pick<Venue, 'preload'>;
  readonly view: () => TourView;
}

export class TourResults {
  constructor(private readonly parts: Parts) {}

  keep(match: PlayedMatch): FinishedMatch {
    const { progress } = this.parts;
    const { persona, owner, won, score, challenge, durationS } = match;
    const [scoreFor, scoreAgainst] = score;
    const stars = stageStars(won, scoreFor, scoreAgainst, challenge);
    const marks: Marks = [stars > 0, stars > 0 && scoreAgainst <= 7, stars > 0 && challenge];
    const entry: TourResultEntry = {
      id: randomHexId(),
      opponent: persona.id,
      difficulty: persona.difficulty,
      won,
      scoreFor,
      scoreAgainst,
      durationS,
      challenge,
      stars,
      met: metBits(marks),
    };
    const before = progress.view(owner);
    progress.add(owner, entry);
    return {
      ...match,
      entry,
      marks,
      before: before.best,
      after: mergedBest(addPendingResult(before, entry)),
    };
  }

  show(match: FinishedMatch, again: () => void): void {
    const { answers, host, sessions, venue } = this.parts;
    const { city, entry, won } = match;
    const next = nextOpponent(match.after, city.id);
    const toTour = (): void => sessions.backTo(() => host.home());
    const onward = next === null ? toTour : (): void => sessions.backTo(() => host.prematch(next));
    try {
      const handle = this.stand(match, next, {
        primary: won ? onward : again,
        city: () => sessions.backTo(() => host.city(city.id)),
        menu: toTour,
      });
      answers.shown(entry.id, handle);
    } catch (error) {
      reportError(error);
      toTour(); // better than a table that stands still
    }
    void this.deliver(match);
    const { opponent, stars, challenge } = entry;
    track('tour_match_finished', { opponent, won, stars, challenge });
    const nextCity = cityOf(next);
    if (nextCity && nextCity !== city) venue.preload(nextCity.scene.backdrop);
  }

  private stand(
    { after, before, city, marks, persona, score, won }: FinishedMatch,
    next: string | null,
    ways: Parameters<typeof buildTourResult>[1],
  ): TourResultHandle {
    const { menus, view } = this.parts;
    const { names, regions } = view();
    const gate = nextRegionGate(city.region, after);
    const info = {
      won,
      score,
      persona,
      city,
      region: regions.find(({ id }) => id === city.region) ?? null,
      met: marks,
      regionBefore: regionStars(city.region, before),
      regionAfter: regionStars(city.region, after),
      gate,
      gateText: gate && regionGateText(gate, city.region, names),
      next: next && `${names.opponent(next)} · ${cityOf(next)?.name}`,
    };
    const earned = new EarnedLines();
    const handle = buildTourResult(info, ways, [earned.xp, earned.bolts]);
    menus.earned = earned;
    menus.show(handle.el);
    return handle;
  }

  private async deliver({ owner, entry }: FinishedMatch): Promise<void> {
    const { answers, progress } = this.parts;
    const waiting = await progress.deliver(owner, entry.id);
    if (waiting) answers.waits(entry.id, waiting);
  }
}

const cityOf = (stage: string | null): TourCityContent | null => tourCity(parseStageId(stage)?.city.id ?? '');
