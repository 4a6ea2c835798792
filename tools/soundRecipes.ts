/**
 * What the recorded sounds are made of: tones that die away, and breaths of noise.
 *
 * What is struck rings on notes of its own, which never glide: the higher, the shorter. A blade has the same notes
 * whatever the stroke; speed wakes the upper ones. The table is lower and hollow, the floor lower still. The shell of the
 * ball adds its tick to all of them. Where a rally repeats a sound, its takes differ.
 */
import type { NoiseHit, PitchedHit } from '#audio/cityAmbience/soundEvents';
import type { SoundGroup } from '#audio/soundGroups';

export interface SoundPart {
  at?: number; // s from the start
  hit: PitchedHit | NoiseHit;
}

export interface SoundRecipe {
  seconds: number;
  parts: readonly SoundPart[];
  tunes?: readonly number[]; // frequency factor of each take
  loudness: number; // dB below full scale, over the loudest 50 ms
  peak?: number; // absent: the highest that the engine can play
  applause?: { clappers: number; level: number };
  fadeOutS?: number;
}

const tone = (from: number, to: number, decay: number, level: number, click = 0): SoundPart => ({
  hit: { from, to, decay, level, click },
});
const noise = (frequency: number, q: number, decay: number, level: number): SoundPart => ({
  hit: { frequency, q, decay, level },
});
const ring = (hz: number, decay: number, level: number): SoundPart => tone(hz, hz, decay, level);
const after = (at: number, part: SoundPart): SoundPart => ({ ...part, at });

/** The notes of a blade, from its body up, at the levels to which a stroke wakes them. */
function blade(...levels: readonly [number, number, number, number]): SoundPart[] {
  const notes = [
    { hz: 470, decay: 0.017 },
    { hz: 1240, decay: 0.012 },
    { hz: 2090, decay: 0.008 },
    { hz: 3470, decay: 0.005 },
  ];
  return notes.map(({ hz, decay }, index) => ring(hz, decay, levels[index]));
}

const shell = (level: number): SoundPart => ring(9900, 0.0016, level);

/** Notes of a small bell, one after the other. */
function bells(notes: readonly number[], stepS: number, decay: number): SoundPart[] {
  return notes.flatMap((hz, index) => [
    after(index * stepS, tone(hz, hz, decay, 1)),
    after(index * stepS, tone(2 * hz, 2 * hz, 0.6 * decay, 0.28)),
    after(index * stepS, tone(3.01 * hz, 3.01 * hz, 0.3 * decay, 0.12)),
  ]);
}

/** A low, rough tone: odd overtones only. */
function buzz(hz: number, at: number): SoundPart[] {
  return [1, 3, 5, 7].map((n) => after(at, tone(n * hz, n * hz, 0.05, 1 / n)));
}

export const soundRecipes: Readonly<Record<SoundGroup, SoundRecipe>> = {
  'paddle-soft': {
    seconds: 0.1,
    loudness: -20,
    tunes: [0.975, 1, 1.03],
    parts: [...blade(0.7, 0.7, 0.15, 0.04), shell(0.25), noise(1900, 0.8, 0.003, 0.3)],
  },
  'paddle-medium': {
    seconds: 0.12,
    loudness: -19,
    tunes: [0.975, 1, 1.03],
    parts: [...blade(0.6, 0.9, 0.35, 0.12), shell(0.4), noise(2600, 0.8, 0.004, 0.5)],
  },
  'paddle-hard': {
    seconds: 0.12,
    loudness: -17.5,
    tunes: [0.98, 1, 1.025],
    parts: [...blade(0.55, 0.9, 0.6, 0.35), shell(0.6), noise(3200, 0.7, 0.005, 1)],
  },
  'paddle-smash': {
    seconds: 0.16,
    loudness: -18,
    peak: 0.36, // the engine puts a thump on top
    tunes: [0.985, 1.02],
    parts: [
      ...blade(0.6, 0.9, 0.8, 0.6),
      shell(0.7),
      noise(3400, 0.6, 0.007, 1.4),
      noise(1300, 0.7, 0.016, 0.6),
      ring(130, 0.03, 0.4),
    ],
  },
  'paddle-chop': {
    seconds: 0.14,
    loudness: -20,
    tunes: [0.98, 1.03],
    parts: [
      noise(2200, 0.8, 0.024, 0.9), // the rubber brushes the ball
      ...blade(0.3, 0.35, 0.1, 0).map((part) => after(0.006, part)),
      after(0.006, shell(0.15)),
      noise(5000, 1, 0.016, 0.3),
    ],
  },
  table: {
    seconds: 0.12,
    loudness: -22,
    tunes: [0.975, 0.99, 1.01, 1.03],
    parts: [
      ring(290, 0.018, 0.4),
      ring(910, 0.015, 1),
      ring(1640, 0.008, 0.25),
      ring(2380, 0.006, 0.25),
      shell(0.5),
      noise(6500, 0.8, 0.0015, 0.5),
    ],
  },
  net: {
    seconds: 0.25,
    loudness: -17,
    tunes: [0.95, 1.06],
    parts: [noise(450, 0.8, 0.035, 1), noise(1400, 1, 0.02, 0.3), after(0.045, noise(380, 0.9, 0.03, 0.4))],
  },
  floor: {
    seconds: 0.14,
    loudness: -20,
    tunes: [0.96, 1, 1.05],
    parts: [
      ring(190, 0.025, 0.35),
      ring(470, 0.024, 1),
      ring(1120, 0.01, 0.4),
      shell(0.25),
      noise(1200, 1, 0.006, 0.4),
    ],
  },
  toss: { seconds: 0.06, loudness: -18, parts: [ring(1700, 0.008, 1)] },
  'point-won': { seconds: 0.45, loudness: -12, parts: bells([660, 990], 0.11, 0.09) },
  'point-lost': { seconds: 0.45, loudness: -12, parts: bells([520, 390], 0.11, 0.09) },
  'match-win': {
    seconds: 3,
    loudness: -18,
    parts: bells([523, 659, 784, 1047], 0.1, 0.22),
    applause: { clappers: 70, level: 3 },
    fadeOutS: 1.5,
  },
  'match-loss': {
    seconds: 2.2,
    loudness: -19,
    parts: [],
    applause: { clappers: 12, level: 1 },
    fadeOutS: 1.2,
  },
  'level-up': { seconds: 0.7, loudness: -11, parts: bells([523, 659, 784, 1047], 0.08, 0.11) },
  'ui-click': {
    seconds: 0.04,
    loudness: -22,
    tunes: [1, 1.06],
    parts: [tone(1700, 1600, 0.007, 1), noise(4000, 1, 0.002, 0.15)],
  },
  'ui-back': {
    seconds: 0.05,
    loudness: -22,
    tunes: [1, 0.954],
    parts: [tone(1300, 1200, 0.009, 1), noise(3000, 1, 0.002, 0.1)],
  },
  'ui-tab': {
    seconds: 0.035,
    loudness: -23,
    tunes: [1, 1.048],
    parts: [tone(2100, 2000, 0.006, 1), noise(4500, 1, 0.002, 0.1)],
  },
  'ui-confirm': { seconds: 0.35, loudness: -12, parts: bells([784, 1175], 0.07, 0.07) },
  'ui-error': { seconds: 0.3, loudness: -25, parts: [...buzz(220, 0), ...buzz(185, 0.09)] },
};
