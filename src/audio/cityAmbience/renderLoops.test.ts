/*
 * Renders the loops at a low sample rate and checks what the players rely on: exact length, one
 * common peak, the same samples for the same seed and a seam that does not click. Hits are checked
 * against the beat in a small pattern without random timing. The recipes are checked for tracks of
 * equal length and for short loops.
 */
import { expect, it } from 'vitest';
import { peakLevel } from '#audio/samplePlay';
import { ambienceRecipes } from './ambienceRecipes';
import { renderApplause, renderMurmur, renderRhythm, rhythmLoopSeconds, type Samples } from './renderLoops';
import { renderScatterLayer } from './renderScatterLayer';
import { type RhythmPattern, rhythmPatterns } from './rhythmPatterns';

const rate = 8000;

/**
 * Name, expected seconds and renderer. The rhythm's 2.4 s is one pass of 16 steps at 4 a beat and
 * 100 bpm, and two passes are the default.
 */
const loops: [string, number, (seed: number) => Samples][] = [
  ['rhythm', 2 * 2.4, (seed) => renderRhythm(rhythmPatterns.rio, rate, seed)],
  ['rain', 4, (seed) => renderScatterLayer('rain', rate, seed)],
  ['drips', 6, (seed) => renderScatterLayer('drips', rate, seed)],
  ['birds', 9, (seed) => renderScatterLayer('birds', rate, seed)],
  ['insects', 5, (seed) => renderScatterLayer('insects', rate, seed)],
  ['murmur', 6, (seed) => renderMurmur(rate, 6, 18, seed)],
  ['applause', 3, (seed) => renderApplause(rate, 3, 10, seed)],
];

it.each(loops)(
  '%s is the same for a seed, another for the next, and loops without a click',
  (_, seconds, render) => {
    const samples = render(1);
    expect(samples).toHaveLength(Math.round(seconds * rate));
    expect(peakLevel(samples)).toBeCloseTo(0.9);
    expect(render(1)).toEqual(samples);
    expect(render(2)).not.toEqual(samples);
    // For the first sample the index wraps to the last one, so steps[0] is the jump at the seam.
    const steps = samples.map((sample, i) => Math.abs(sample - samples[(i || samples.length) - 1]));
    expect(steps[0]).toBeLessThanOrEqual(peakLevel(steps.subarray(1)));
  },
);

it('has every hit of a pattern on its beat', () => {
  const pattern: RhythmPattern = {
    bpm: 60,
    stepsPerBeat: 2,
    humanS: 0,
    tracks: [{ voice: 'stick', steps: '.xo.', gain: 1 }],
  };
  const samples = renderRhythm(pattern, rate, 1, 1);
  // At 60 bpm and 2 steps a beat a step lasts 0.5 s, which is 4000 samples.
  const loudness = [0, 1, 2, 3].map((step) => peakLevel(samples.subarray(step * 4000, (step + 1) * 4000)));
  expect(loudness[0]).toBe(0);
  // Holds for other seeds too: a soft hit's level is at most 0.55 * 1.15 / 0.85, about 0.74, of a
  // strong one's.
  expect(loudness[1]).toBeGreaterThan(loudness[2]);
  expect(loudness[2]).toBeGreaterThan(0.2);
  expect(loudness[3]).toBe(0);
});

it('has a rhythm whose tracks end together in every city', () => {
  expect(ambienceRecipes.size).toBe(30);
  for (const { rhythm } of ambienceRecipes.values()) {
    if (!rhythm) continue;
    expect(new Set(rhythm.spec.tracks.map(({ steps }) => steps.length)).size).toBe(1);
    expect(rhythmLoopSeconds(rhythm.spec)).toBeLessThanOrEqual(3.2);
  }
});
