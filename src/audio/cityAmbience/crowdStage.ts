/** What the crowd's reactions play on: the bed as it sounds now, and voices that are made when first heard. */
import { audioConfig } from '#clientConfig';
import type { AmbienceBufferStore } from './AmbienceBufferStore';
import { chain, type LiveCount } from './AmbienceNodeSet';
import type { AmbienceBed } from './ambienceBed';
import type { AmbienceRig, SteeredVoice } from './ambienceRig';
import { applauseJob, applauseKey } from './bedJobs';
import type { RecipeRhythm } from './cityRecipe';

/**
 * Tension and rhythm belong to the bed that played when the stage was built, so another bed needs
 * another stage. Voice, whistle and applause are kept on the rig and carry over from stage to
 * stage.
 */
export interface CrowdStage {
  ctx: BaseAudioContext;
  energy: number; // how strongly this crowd takes part
  boss: boolean;
  whistles: boolean;
  tension: AudioParam | null; // level of the murmur; none without a bed
  rhythm: { gain: AudioParam; base: number; mode: RecipeRhythm['mode'] } | null;
  voice(): SteeredVoice;
  whistle(): SteeredVoice;
  applauseGain(): AudioParam;
  applause(dense: boolean, durationS: number, delayS: number): boolean; // whether it will be heard
}

type CrowdMood = Pick<CrowdStage, 'energy' | 'boss' | 'whistles'>;

interface StageParts {
  rig: AmbienceRig;
  bed: AmbienceBed | null;
  white: AudioBuffer;
  store: AmbienceBufferStore;
  live: LiveCount;
}

const ringOutS = 1.5; // the applause fades before its loop ends

export function buildCrowdStage({ rig, bed, white, store, live }: StageParts, mood: CrowdMood): CrowdStage {
  const { ctx, set, reactIn } = rig;

  // Starts at gain 0 and then loops on without a stop of its own; whoever steers it opens the gain
  // and moves the band's frequency.
  const makeVoice = (): SteeredVoice => {
    const throat = set.filter('bandpass', 600, 0.7);
    const volume = set.gain(0);
    chain(set.loop(white, ctx.currentTime), throat, volume, reactIn);
    return { freq: throat.frequency, gain: volume.gain };
  };
  const makeWhistle = (): SteeredVoice => {
    const tone = set.tone('sine', 2600, ctx.currentTime);
    const volume = set.gain(0);
    chain(tone, volume, reactIn);
    return { freq: tone.frequency, gain: volume.gain };
  };
  // All bursts share this one gain, which starts at 0: a burst is heard only while applauseGain()
  // has been raised.
  const applauseBus = (): GainNode => {
    if (!rig.applause) {
      rig.applause = set.gain(0);
      rig.applause.connect(reactIn);
    }
    return rig.applause;
  };

  return {
    ...mood,
    ctx,
    tension: bed ? bed.tension.gain : null,
    rhythm: bed?.rhythm ? { ...bed.rhythm, gain: bed.rhythm.gain.gain } : null,
    voice() {
      rig.voice ??= makeVoice();
      return rig.voice;
    },
    whistle() {
      rig.whistle ??= makeWhistle();
      return rig.whistle;
    },
    applauseGain: () => applauseBus().gain,
    applause(dense, durationS, delayS) {
      // Bursts count from the moment they are scheduled, so one that is still waiting for its
      // delay takes a place too.
      if (rig.bursts >= audioConfig.crowd.maxVoices) return false;
      const buffer = store.buffer(ctx, applauseKey(dense));
      // This burst is dropped rather than played late; the store is asked for the loop, so that a
      // later burst may find it.
      if (!buffer) {
        store.ensure([applauseJob(dense)]);
        return false;
      }
      const source = ctx.createBufferSource();
      source.buffer = buffer;
      source.loop = true;
      source.connect(applauseBus());
      rig.bursts++;
      live.n++;
      // Both counters go down here alone. The stop scheduled below is what makes a looping source
      // end, and without it the place would never be freed.
      source.addEventListener('ended', () => {
        source.disconnect();
        rig.bursts--;
        live.n--;
      });
      const start = ctx.currentTime + delayS;
      // A random place in the loop keeps two bursts of the same buffer from clapping in unison.
      source.start(start, Math.random() * buffer.duration);
      // With a delay of 0.2 s and a duration of 3 s the source stops 4.7 s from now.
      source.stop(start + durationS + ringOutS);
      return true;
    },
  };
}
