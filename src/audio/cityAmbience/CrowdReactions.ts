/**
 * The crowd follows the play: it swells with a rally, falls silent when the point ends, and answers whoever won it.
 * All times are the graph's, in seconds.
 */
import { audioConfig } from '#clientConfig';
import type { CrowdPointInfo, CrowdSink } from '#view/crowdPointInfo';
import { approach, bend } from './automation';
import type { CrowdStage } from './crowdStage';

const crowd = audioConfig.crowd;

/**
 * Least energies for a voice to be heard, and the seconds within which a second match end is
 * ignored.
 */
const least = { matchGapS: 3, cheerEnergy: 0.35, groanEnergy: 0.5 };
const bossEnergy = 1.2;

export class CrowdReactions implements CrowdSink {
  readonly counts = { cheer: 0, ooh: 0, groan: 0, applause: 0, whistle: 0, matchEnd: 0, skipped: 0 };
  /**
   * Minus infinity makes the first gap infinite, so the first event always passes.
   */
  private lastPoint = Number.NEGATIVE_INFINITY;
  private lastRally = Number.NEGATIVE_INFINITY;
  private lastEnd = Number.NEGATIVE_INFINITY;
  private hits = 0; // of the rally, as last heard

  constructor(private readonly stage: () => CrowdStage | null) {}

  rally(hits: number): void {
    // 3.7 counts as 3; negative, infinite or NaN input counts as 0.
    const count = Number.isFinite(hits) ? Math.max(0, Math.floor(hits)) : 0;
    if (count === this.hits) return;
    const stage = this.stage();
    // `hits` stays as it was, so the first count heard once there is a stage still passes for the
    // start of the rally.
    if (!stage) return;
    const now = stage.ctx.currentTime;
    const isStart = this.hits === 0;
    this.hits = count;
    // The first hit is exempt, because it has to silence the rhythm that plays between points.
    if (!isStart && now - this.lastRally < crowd.rallyStepMs / 1000) {
      this.counts.skipped++;
      return;
    }
    this.lastRally = now;
    if (isStart && stage.rhythm?.mode === 'between') approach(stage.rhythm.gain, now, { to: 0, tau: 0.25 });
    // Grows evenly up to `rallyFull` hits and then stays: half of them give half of `rallySwell`.
    const swell = (crowd.rallySwell * Math.min(count, crowd.rallyFull)) / crowd.rallyFull;
    if (stage.tension) approach(stage.tension, now, { to: 1 + swell, tau: 0.5 });
  }

  point(who: 'player' | 'opponent', info: Readonly<CrowdPointInfo>): void {
    // Reset even if the point goes unheard, so that the next rally begins as a new one.
    this.hits = 0;
    const stage = this.stage();
    if (!stage) return;
    const now = stage.ctx.currentTime;
    if (now - this.lastPoint < crowd.minGapMs / 1000) {
      this.counts.skipped++;
      return;
    }
    this.lastPoint = now;
    const energy = energyOf(stage, info.boss);
    const isLong = info.rallyHits >= crowd.longRally;
    // Bigness only strengthens a cheer. A point lost at game point is still a groan unless the
    // rally was long.
    const isBig = isLong || info.gamePoint;
    cut(stage, now, crowd.recoverS);
    if (who === 'player') this.cheer(stage, now, isBig ? 1.25 * energy : energy, isBig, crowd.applauseS);
    else if (isLong) this.ooh(stage, now, energy);
    else this.groan(stage, now, energy);
    const { rhythm } = stage;
    if (rhythm?.mode === 'between') {
      // Undoes the silence from the start of the rally, after the same pause as the murmur.
      approach(rhythm.gain, now, { to: rhythm.base, afterS: crowd.recoverS, tau: 0.6 });
    }
  }

  matchEnd(won: boolean): void {
    this.hits = 0;
    const stage = this.stage();
    if (!stage) return;
    const now = stage.ctx.currentTime;
    // Measured against the last match end, not the last point, so the point that decides the match
    // doesn't suppress it.
    if (now - this.lastEnd < least.matchGapS) {
      this.counts.skipped++;
      return;
    }
    this.lastEnd = now;
    // A point reported right after the end then falls within the gap.
    this.lastPoint = now;
    this.counts.matchEnd++;
    const energy = energyOf(stage, stage.boss);
    const lengthS = crowd.matchApplauseS;
    cut(stage, now, lengthS);
    if (!won) {
      // An energy of 0.5 gives sparse applause at level 0.55, for 0.7 of the full length.
      this.applause(stage, now, energy > 0.7, 0.7 * lengthS, 0.4 + 0.3 * Math.min(1, energy), 0.2);
      return;
    }
    this.cheer(stage, now, Math.min(1.3, 1.3 * energy), true, lengthS);
    // The cheer has already set a whistle at 0.15 s, so a whistling city gives two.
    if (stage.whistles) this.whistleAt(stage, now + 0.9);
    if (stage.rhythm) celebrate(stage.rhythm, now);
  }

  private cheer(stage: CrowdStage, now: number, energy: number, isBig: boolean, lengthS: number): void {
    const share = Math.min(1, energy);
    // What exceeds the least energy, scaled so that 1 stays 1: 0.675 gives 0.5, and the voice then
    // begins to fade after 0.55 s. At 0.35 or less there is only applause.
    const joy = Math.max(0, (energy - least.cheerEnergy) / (1 - least.cheerEnergy));
    if (joy > 0) {
      const voice = stage.voice();
      bend(voice.freq, now, 520, [950, 0.35]);
      approach(
        voice.gain,
        now,
        { to: crowd.cheer * Math.min(1.3, joy), tau: 0.03 },
        { to: 0, afterS: 0.3 + 0.5 * Math.min(1, joy), tau: 0.45 },
      );
      this.counts.cheer++;
    }
    // An energy of 0.5 gives 0.85 of `lengthS`; a big point at 1 gives 1.32 of it.
    const applauseS = lengthS * (0.6 + 0.5 * share) * (isBig ? 1.2 : 1);
    this.applause(stage, now, energy > 0.55, applauseS, 0.5 + 0.5 * share, 0.05);
    if (stage.whistles && (isBig || energy > 0.85)) this.whistleAt(stage, now + 0.15);
  }

  private ooh(stage: CrowdStage, now: number, energy: number): void {
    const share = Math.min(1, energy);
    const voice = stage.voice();
    // The pitch rises and sinks back, where a groan only falls.
    bend(voice.freq, now, 380, [720, 0.4], [480, 1]);
    approach(
      voice.gain,
      now,
      { to: crowd.ooh * Math.min(1.2, energy), tau: 0.08 },
      { to: 0, afterS: 0.5, tau: 0.35 },
    );
    this.counts.ooh++;
    // Recognition for the long rally, sparse and half a second late: an energy of 0.5 gives one
    // second at level 0.225.
    this.applause(stage, now, false, 1.2 * share + 0.4, 0.45 * share, 0.5);
  }

  private groan(stage: CrowdStage, now: number, energy: number): void {
    if (energy < least.groanEnergy) return;
    const voice = stage.voice();
    bend(voice.freq, now, 520, [300, 0.7]);
    approach(
      voice.gain,
      now,
      { to: crowd.groan * Math.min(1.2, energy), tau: 0.1 },
      { to: 0, afterS: 0.45, tau: 0.4 },
    );
    this.counts.groan++;
  }

  /** All applause shares one gain: the newest shapes what still plays. */
  private applause(
    stage: CrowdStage,
    now: number,
    dense: boolean,
    lengthS: number,
    level: number,
    delayS: number,
  ): void {
    // The shared gain is touched only if new applause has started, so a refusal leaves the running
    // applause as it was.
    if (!stage.applause(dense, lengthS, delayS)) {
      this.counts.skipped++;
      return;
    }
    // Both times include the delay: with a delay of 0.5 s and a length of 2 s, the fade begins at
    // 2.5 s.
    approach(
      stage.applauseGain(),
      now,
      { to: level, afterS: delayS, tau: 0.08 },
      { to: 0, afterS: delayS + lengthS, tau: 0.4 },
    );
    this.counts.applause++;
  }

  /**
   * `time` may lie ahead; the whistle is counted when it is scheduled.
   */
  private whistleAt(stage: CrowdStage, time: number): void {
    const whistle = stage.whistle();
    bend(whistle.freq, time, 2300, [3100, 0.12], [2900, 0.4]);
    approach(whistle.gain, time, { to: crowd.whistle, tau: 0.02 }, { to: 0, afterS: 0.35, tau: 0.05 });
    this.counts.whistle++;
  }
}

function energyOf(stage: CrowdStage, boss: boolean): number {
  // Either sign of a boss is enough, and both together raise the energy only once: 0.5 becomes
  // 0.6.
  return stage.energy * (boss || stage.boss ? bossEnergy : 1);
}

/** The murmur stops with the ball, and comes back. */
function cut({ tension }: CrowdStage, now: number, recoverS: number): void {
  if (!tension) return;
  // The murmur returns to 1, the level from which a rally swells, so this also ends the swell of
  // the last rally.
  approach(tension, now, { to: crowd.cutLevel, tau: 0.03 }, { to: 1, afterS: recoverS, tau: 0.6 });
}

function celebrate({ gain, base, mode }: NonNullable<CrowdStage['rhythm']>, now: number): void {
  // A `celebrate` rhythm rises from silence to its base and returns to 0; the other modes rise
  // above their base and settle back on it.
  const isOnlyNow = mode === 'celebrate';
  approach(
    gain,
    now,
    { to: isOnlyNow ? base : crowd.celebrate * base, afterS: 0.8, tau: 0.5 },
    { to: isOnlyNow ? 0 : base, afterS: crowd.celebrateS, tau: 1 },
  );
}
