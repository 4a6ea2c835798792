/** The loops of a venue and its crowd. The same seed gives the same loop. */
import { peakLevel } from '#audio/samplePlay';
import type { RhythmPattern } from './rhythmPatterns';
import { ambienceRandom, newTape, renderClap, renderDrumVoice } from './soundEvents';

export type Samples = Float32Array<ArrayBuffer>;

/** Brings every loop to one peak, so that the levels of recipes compare. */
export function normalizeLevel(samples: Samples): Samples {
  const peak = peakLevel(samples);
  // A silent loop stays as it is; dividing by its peak would fill it with NaN.
  if (peak === 0) return samples;
  return samples.map((sample) => (0.9 * sample) / peak);
}

/**
 * Seconds of one pass: 16 steps at 4 a beat are 4 beats, 2.4 s at 100 bpm. Only the first track is
 * measured, so the others must be as long.
 */
export function rhythmLoopSeconds({ tracks, stepsPerBeat, bpm }: RhythmPattern): number {
  return ((tracks[0].steps.length / stepsPerBeat) * 60) / bpm;
}

/** Several passes of a pattern, each played a little differently. */
export function renderRhythm(pattern: RhythmPattern, rate: number, seed: number, passes = 2): Samples {
  const { bpm, stepsPerBeat, humanS = 0.008, tracks } = pattern;
  const tape = newTape(rate, rhythmLoopSeconds(pattern) * passes, seed);
  // All hits draw from this one generator in turn, so a change in the order of tracks or draws
  // changes every rendered rhythm.
  const { samples, random } = tape;
  const stepS = 60 / bpm / stepsPerBeat;
  for (let pass = 0; pass < passes; pass++) {
    for (const { voice, steps, gain, tune, people } of tracks) {
      for (let step = 0; step < steps.length; step++) {
        if (steps[step] === '.') continue;
        const accent = steps[step] === 'x' ? 1 : 0.55;
        // Off the beat by up to humanS either way. A hit on the very first step can therefore get
        // a negative start, down to -64 samples at 8000 Hz with the default 0.008.
        const time = (pass * steps.length + step) * stepS + (2 * random() - 1) * humanS;
        const level = gain * accent * (0.85 + 0.3 * random());
        renderDrumVoice(tape, Math.round(time * rate), voice, level, tune, people);
      }
    }
  }
  return normalizeLevel(samples);
}

/** Syllables of many people who talk at once, none of which can be understood. */
export function renderMurmur(rate: number, seconds: number, talkers: number, seed: number): Samples {
  const { samples, random, filter } = newTape(rate, seconds, seed);
  for (let talker = 0; talker < talkers; talker++) {
    let time = 0.5 * random();
    const voice = 0.5 + 0.5 * random();
    while (time < seconds) {
      const syllable = 0.15 + 0.3 * random();
      filter.set(rate, 350 + 750 * random(), 2.2);
      // One filter serves all talkers; without the reset a syllable would begin with the ringing
      // of the one before.
      filter.reset();
      const start = Math.floor(time * rate);
      const count = Math.floor(syllable * rate);
      for (let i = 0; i < count; i++) {
        // Half a sine wave lifts each syllable from 0 and back, so none starts or ends with a
        // click.
        const value = voice * Math.sin((Math.PI * i) / count) * filter.run(2 * random() - 1);
        // A syllable that runs past the end goes on at the start, which makes the loop seamless:
        // in 48000 samples, index 48100 lands on 100.
        samples[(start + i) % samples.length] += value;
      }
      time += syllable + 0.05 + 0.25 * random();
    }
  }
  return normalizeLevel(samples);
}

export function renderApplause(rate: number, seconds: number, clappers: number, seed: number): Samples {
  const tape = newTape(rate, seconds, seed);
  const { samples, random } = tape;
  for (let clapper = 0; clapper < clappers; clapper++) {
    const pace = 3.5 + 2.5 * random(); // claps a second
    const tone = 900 + 1800 * random();
    const level = 0.4 + 0.6 * random();
    // The first clap falls anywhere within one interval and each later gap varies by 15 percent,
    // so the clappers never settle into a common beat.
    for (let time = random() / pace; time < seconds; time += (1 / pace) * (0.85 + 0.3 * random())) {
      renderClap(tape, Math.floor(time * rate), tone * (0.9 + 0.2 * random()), level);
    }
  }
  return normalizeLevel(samples);
}

/**
 * Not normalized, unlike the other loops: samples are spread evenly from -1 to 1.
 */
export function renderWhiteNoise(rate: number, seconds: number, seed: number): Samples {
  const random = ambienceRandom(seed);
  return new Float32Array(Math.round(rate * seconds)).map(() => 2 * random() - 1);
}
