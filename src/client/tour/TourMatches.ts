/** Starts a match of the World Tour: one against the computer, dressed with a city, an opponent and a challenge. */

import type { CityAmbienceProxy } from '#audio/CityAmbienceProxy';
import type { SoundEngine } from '#audio/SoundEngine';
import type { Court } from '#client/app/Court';
import type { Pausing } from '#client/app/Pausing';
import type { PlayerLooks } from '#client/app/PlayerLooks';
import type { Sessions } from '#client/app/Sessions';
import type { SingleRun } from '#client/app/SingleRun';
import { steadyPicture } from '#client/app/steadyPicture';
import type { Venue } from '#client/app/Venue';
import type { SingleMatch, SingleMatchOptions } from '#client/sessions/SingleMatch';
import { spinResponseFor } from '#core/opponent/aiProfile';
import { tourProfile } from '#core/opponent/traits';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { parseStageId, stageUnlocked } from '#core/tour/tourProgression';
import type { TourBoss, TourPersona } from '#core/tour/tourTypes';
import type { ApiClient } from '#net/ApiClient';
import { exposeFlag, flagValue } from '#net/FlagsClient';
import { track } from '#net/usageEvents';
import { bossAura, tourOpponentFx } from '#paint/opponentStyling';
import type { Arena } from '#render/Arena';
import { tourCity, tourPersona } from '#tour/data/index';
import { CHALLENGE_TEXTS, type TourCityContent, tourEventProps } from '#tour/data/tourContent';
import { challengeStatus, type PointLogEntry } from '#tour/match/challenges';
import { SignatureShotDetector } from '#tour/match/SignatureShots';
import type { TourHud } from '#tour/match/TourHud';
import type { TourProgressStore } from '#tour/progress/TourProgressStore';
import { markBossIntroSeen } from '#tour/progress/tourProgress';
import type { TourHost } from './TourHost';
import type { FinishedMatch, TourResults } from './TourResults';

interface Parts {
  readonly account: ApiClient;
  readonly ambience: CityAmbienceProxy;
  readonly arena: Arena;
  readonly court: Court;
  readonly host: TourHost;
  readonly looks: PlayerLooks;
  readonly overlay: TourHud;
  readonly pausing: Pausing;
  readonly results: TourResults;
  readonly run: SingleRun;
  readonly sessions: Sessions;
  readonly sfx: SoundEngine;
  readonly progress: TourProgressStore;
  readonly venue: Venue;
}

export class TourMatches {
  constructor(private readonly parts: Parts) {}

  /** A stage that isn't open leads back to the tour, and who was signed out meanwhile to the sign-in. */
  start(stage: string): void {
    const { account, host, overlay, progress, results, run, sessions } = this.parts;
    const persona = tourPersona(stage);
    const city = tourCity(parseStageId(stage)?.city.id ?? '');
    const { me } = account;
    if (!me || !persona || !city || !stageUnlocked(stage, progress.view().best)) {
      sessions.backTo(() => host.home());
      return;
    }
    void progress.flush();

    const { boss, challenge, difficulty } = persona;
    const log: PointLogEntry[] = [];
    let finished: FinishedMatch | null = null;
    const match = run.start({
      level: difficulty,
      options: this.options(persona),
      fx: tourOpponentFx(persona),
      ways: { restart: () => this.start(stage), quit: () => sessions.backTo(() => host.home()) },
      covered: () => overlay.endIntro(),
      left: () => overlay.clear(),
      decided: ({ won, score, durationS }) => {
        const verdict = challengeStatus(challenge, log, { won, seconds: simulatedS() });
        overlay.update(verdict);
        finished = results.keep({
          persona,
          city,
          owner: me.id,
          won,
          score,
          challenge: verdict.status === 'met',
          durationS,
        });
      },
      ended: () => finished && results.show(finished, () => this.start(stage)),
    });
    this.dress(persona, city);
    overlay.setChallenge(CHALLENGE_TEXTS[challenge]);
    overlay.update(challengeStatus(challenge, log));

    const { presenter } = match;
    const simulatedS = (): number => (presenter.view?.tick ?? 0) / basePhysicsConfig.tickRate;
    presenter.onPoint = (winner, server, hits) => {
      log.push({ won: winner === 0, served: server === 0, hits, t: simulatedS() });
      overlay.update(challengeStatus(challenge, log));
    };
    const signature = boss && this.signatureOf(persona, boss);
    presenter.onEvent = (event) => {
      if (presenter.view) signature?.(event, presenter.view.ball);
    };
    track('tour_match_started', { ...tourEventProps(stage), difficulty });
    if (boss) this.introduce(match, persona, boss, city);
  }

  private options(persona: TourPersona) {
    const { boss, country, difficulty, name, rubber } = persona;
    const { ambience, looks, progress } = this.parts;
    return {
      mode: 'tour',
      ai: tourProfile(persona),
      playerCountry: progress.view().country,
      opponentCountry: country,
      opponentName: name,
      spinResponse: spinResponseFor(difficulty, false),
      rubbers: [looks.rubber, rubber ?? 'inverted'],
      crowd: { sink: ambience.crowd, boss: boss !== undefined },
    } satisfies SingleMatchOptions;
  }

  private dress(persona: TourPersona, { id, scene }: TourCityContent): void {
    const { arena, venue } = this.parts;
    const boss = persona.boss !== undefined;
    venue.enter({ id, scene, boss });
    arena.setTourPaddle(1, persona.paddle);
    arena.setOpponentAura(1, boss ? bossAura(persona).hex : null);
  }

  /** Calls out the shot that the boss is known for. */
  private signatureOf(
    persona: TourPersona,
    { signature }: TourBoss,
  ): (...seen: Parameters<SignatureShotDetector['event']>) => void {
    const { overlay, sfx } = this.parts;
    const detector = new SignatureShotDetector(signature.shape);
    const colour = bossAura(persona).css;
    return (event, ball) => {
      if (!detector.event(event, ball)) return;
      overlay.signature(signature.name, colour);
      sfx.signature();
    };
  }

  /** The first time that a player meets a boss, the match waits below the boss's card. */
  private introduce(match: SingleMatch, persona: TourPersona, boss: TourBoss, city: TourCityContent): void {
    const { court, overlay, pausing, progress } = this.parts;
    const { country, id, name } = persona;
    if (progress.view().intros?.includes(id)) return;
    exposeFlag('tour.boss_intro', 'tour-boss');
    if (!flagValue('tour.boss_intro')) return;
    progress.update((record) => markBossIntroSeen(record, id));
    match.setPaused(true);
    const card = {
      name,
      nickname: boss.nickname,
      country,
      taunt: boss.taunts.intro,
      event: `${city.title} · ${city.name}`,
    };
    overlay.intro(card, steadyPicture(), () => {
      if (court.session?.s !== match || court.moment !== 'play') return;
      // Behind a hidden page nobody would see the match begin.
      if (document.hidden) pausing.pause();
      else match.setPaused(false);
    });
  }
}
