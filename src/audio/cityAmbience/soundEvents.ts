/**
 * Single sounds, written sample by sample onto a tape that is a loop: what runs past its end goes on at its start, so
 * it plays round and round without a seam.
 *
 * Chance comes from the seed of the tape, and every draw counts: in another order, a city would sound otherwise.
 */
import { Rng } from '#core/maths/Rng';
import { textHash32 } from '#paint/seeds';
import { BandpassFilter } from './BandpassFilter';
import type { DrumVoice } from './rhythmPatterns';

export interface Tape {
  samples: Float32Array<ArrayBuffer>;
  rate: number; // Hz
  random: () => number; // in [0, 1)
  filter: BandpassFilter; // of the event being written
}

export const ambienceSeed = textHash32;

export function ambienceRandom(seed: number): () => number {
  const rng = new Rng(seed);
  return () => rng.next();
}

export function newTape(rate: number, seconds: number, seed: number): Tape {
  const samples = new Float32Array(Math.max(1, Math.round(rate * seconds)));
  return { samples, rate, random: ambienceRandom(seed), filter: new BandpassFilter() };
}

function addWrapped(samples: Float32Array, index: number, value: number): void {
  const place = index % samples.length;
  samples[place < 0 ? place + samples.length : place] += value;
}

export function onePoleCoefficient(rate: number, frequency: number): number {
  return 1 - Math.exp((-2 * Math.PI * frequency) / rate);
}

const fadedAfter = 5; // decay times after which a sound is over

export interface PitchedHit {
  from: number; // Hz
  to: number; // Hz, where the pitch falls to
  decay: number; // s
  level: number;
  click?: number; // noise of the first touch
}

/** A drum, a ball, a stick: a tone that falls and dies away. */
export function renderPitchedHit(tape: Tape, start: number, hit: PitchedHit): void {
  const { samples, rate, random } = tape;
  const { from, to, decay, level, click = 0 } = hit;
  const length = Math.floor(rate * decay * fadedAfter);
  const clickLength = 0.004 * rate;
  let phase = 0;
  for (let i = 0; i < length; i++) {
    const seconds = i / rate;
    phase += (2 * Math.PI * (to + (from - to) * Math.exp(-seconds / 0.035))) / rate;
    let value = Math.sin(phase) * Math.exp(-seconds / decay);
    if (i < clickLength) value += (2 * random() - 1) * click * (1 - i / clickLength);
    addWrapped(samples, start + i, level * value);
  }
}

export interface NoiseHit {
  frequency: number; // Hz, middle of the band
  q: number;
  decay: number; // s
  level: number;
}

/** A breath of noise within a band. */
export function renderNoiseHit(tape: Tape, start: number, { frequency, q, decay, level }: NoiseHit): void {
  const { samples, rate, random, filter } = tape;
  filter.set(rate, frequency, q);
  filter.reset();
  const length = Math.floor(rate * decay * fadedAfter);
  const attack = Math.max(1, Math.floor(rate * 0.001));
  for (let i = 0; i < length; i++) {
    const envelope = Math.min(1, i / attack) * Math.exp(-i / (rate * decay));
    addWrapped(samples, start + i, level * envelope * filter.run((2 * random() - 1) * 2.5));
  }
}

/** Two hands never meet all at once: fingers, palm, then the air between them. */
export function renderClap(tape: Tape, start: number, frequency: number, level: number): void {
  const gap = Math.floor(tape.rate * (0.007 + 0.002 * tape.random()));
  renderNoiseHit(tape, start, { frequency, q: 1.6, decay: 0.004, level: 0.7 * level });
  renderNoiseHit(tape, start + gap, { frequency, q: 1.6, decay: 0.004, level: 0.8 * level });
  renderNoiseHit(tape, start + 2 * gap, { frequency, q: 1.2, decay: 0.022, level });
}

const drums: Readonly<Record<Exclude<DrumVoice, 'clap'>, readonly (PitchedHit | NoiseHit)[]>> = {
  bass: [{ from: 110, to: 55, decay: 0.22, level: 1, click: 0.4 }],
  tom: [{ from: 240, to: 150, decay: 0.12, level: 0.8, click: 0.5 }],
  stomp: [
    { from: 85, to: 48, decay: 0.09, level: 1, click: 0.2 },
    { frequency: 180, q: 0.8, decay: 0.03, level: 0.5 },
  ],
  slap: [
    { frequency: 1400, q: 1.1, decay: 0.025, level: 0.9 },
    { from: 420, to: 360, decay: 0.04, level: 0.35 },
  ],
  stick: [{ from: 1500, to: 1350, decay: 0.018, level: 0.7, click: 0.6 }],
  shaker: [{ frequency: 6000, q: 0.9, decay: 0.018, level: 0.6 }],
};

export function renderDrumVoice(
  tape: Tape,
  start: number,
  voice: DrumVoice,
  level: number,
  tune = 1,
  people = 1,
): void {
  if (voice === 'clap') {
    renderClaps(tape, start, level, tune, people);
    return;
  }
  for (const part of drums[voice]) {
    const loudness = part.level * level;
    if ('from' in part) {
      renderPitchedHit(tape, start, { ...part, from: part.from * tune, to: part.to * tune, level: loudness });
    } else {
      renderNoiseHit(tape, start, { ...part, frequency: part.frequency * tune, level: loudness });
    }
  }
}

/** People who clap together: never quite, and never the same hands. */
function renderClaps(tape: Tape, start: number, level: number, tune: number, people: number): void {
  const { rate, random } = tape;
  const count = Math.max(1, Math.round(people));
  for (let i = 0; i < count; i++) {
    const late = count > 1 ? Math.floor((2 * random() - 1) * rate * 0.012) : 0;
    const frequency = (1100 + 1300 * random()) * tune;
    renderClap(tape, start + late, frequency, (level / Math.sqrt(count)) * (0.7 + 0.6 * random()));
  }
}

/** A drop that falls into water: its pitch starts high and settles within a few milliseconds. */
export function renderDrop(tape: Tape, start: number, frequency: number, decay: number, level: number): void {
  const { samples, rate } = tape;
  const length = Math.floor(rate * decay * fadedAfter);
  let phase = 0;
  for (let i = 0; i < length; i++) {
    const seconds = i / rate;
    phase += (2 * Math.PI * frequency * (1 + 0.6 * Math.exp(-seconds / 0.004))) / rate;
    addWrapped(samples, start + i, level * Math.sin(phase) * Math.exp(-seconds / decay));
  }
}

interface Chirp {
  from: number; // Hz
  to: number; // Hz
  length: number; // s
  level: number;
}

/** A bird or an insect: a trembling glide that swells and fades. */
export function renderChirp(tape: Tape, start: number, { from, to, length, level }: Chirp): void {
  const { samples, rate } = tape;
  const count = Math.max(1, Math.floor(rate * length));
  let phase = 0;
  for (let i = 0; i < count; i++) {
    const share = i / count;
    const tremble = 120 * Math.sin((2 * Math.PI * 38 * i) / rate);
    phase += (2 * Math.PI * (from + (to - from) * share + tremble)) / rate;
    const envelope = 0.5 * (1 - Math.cos(2 * Math.PI * share));
    addWrapped(samples, start + i, level * Math.sin(phase) * envelope);
  }
}
