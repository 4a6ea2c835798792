/** Weather and animals: many small sounds, strewn over a loop. */
import type { ScatterKind } from './cityRecipe';
import { normalizeLevel, type Samples } from './renderLoops';
import {
  newTape,
  onePoleCoefficient,
  renderChirp,
  renderDrop,
  renderNoiseHit,
  type Tape,
} from './soundEvents';

/**
 * Loops of different lengths hide the repetition when layers play together: 4 s and 9 s line up
 * only every 36 s.
 */
const SCATTER_SECONDS: Readonly<Record<ScatterKind, number>> = { rain: 4, drips: 6, birds: 9, insects: 5 };

/**
 * The writers are function declarations further down, which are hoisted, so the table can name
 * them here. A new ScatterKind does not compile without an entry.
 */
const writers: Readonly<Record<ScatterKind, (tape: Tape, seconds: number) => void>> = {
  rain: writeRain,
  drips: writeDrips,
  birds: writeBirds,
  insects: writeInsects,
};

/**
 * The writers add at their own levels and the whole is scaled afterwards, so only the proportions
 * within a layer matter.
 */
export function renderScatterLayer(kind: ScatterKind, rate: number, seed: number): Samples {
  const seconds = SCATTER_SECONDS[kind];
  const tape = newTape(rate, seconds, seed);
  writers[kind](tape, seconds);
  return normalizeLevel(tape.samples);
}

function writeRain(tape: Tape, seconds: number): void {
  const { samples, rate, random } = tape;
  for (let i = 0; i < seconds * 900; i++) {
    const start = Math.floor(random() * samples.length);
    // The product of two random numbers is small more often than large, so most of the 3600 hits
    // are faint and a few stand out.
    const level = 0.15 + 0.85 * random() * random();
    const frequency = 2000 + 5000 * random();
    renderNoiseHit(tape, start, { frequency, q: 1.5, decay: 0.0015 + 0.002 * random(), level });
  }
  for (let i = 0; i < seconds * 9; i++) {
    const start = Math.floor(random() * samples.length);
    renderDrop(tape, start, 1800 + 2600 * random(), 0.006, 0.5 + 0.5 * random());
  }
  const share = onePoleCoefficient(rate, 900);
  let wash = 0;
  for (let i = 0; i < samples.length; i++) {
    // A one-pole lowpass: the wash moves a share of the way towards each new noise value, which
    // leaves a soft hiss under the drops.
    wash += share * (2 * random() - 1 - wash);
    samples[i] += 0.35 * wash;
  }
}

function writeDrips(tape: Tape, seconds: number): void {
  const { samples, random } = tape;
  // 2.2 * 6 is 13.2, so the loop runs 14 times.
  for (let i = 0; i < seconds * 2.2; i++) {
    const start = Math.floor(random() * samples.length);
    renderDrop(tape, start, 900 + 1700 * random(), 0.02 + 0.02 * random(), 0.4 + 0.6 * random());
  }
}

function writeBirds(tape: Tape, seconds: number): void {
  const { rate, random } = tape;
  for (let bird = 0; bird < 4; bird++) {
    const base = 2600 + 2400 * random();
    let time = 1.5 * random();
    while (time < seconds) {
      const chirps = 2 + Math.floor(4 * random());
      const length = 0.04 + 0.06 * random();
      // Half of the phrases rise and half fall: around 3000 Hz from 2550 to 3600, or from 3450 to
      // 2400.
      const [from, to] = random() < 0.5 ? [0.85, 1.2] : [1.15, 0.8];
      for (let i = 0; i < chirps; i++) {
        const start = Math.floor((time + i * (length + 0.05)) * rate);
        renderChirp(tape, start, { from: base * from, to: base * to, length, level: 0.4 + 0.4 * random() });
      }
      // Counted from the start of the phrase. The longest, 5 chirps of at most 0.1 s with gaps of
      // 0.05 s, takes 0.7 s, so a bird never sings over itself.
      time += 1.6 + 3.2 * random();
    }
  }
}

function writeInsects(tape: Tape, seconds: number): void {
  const { samples, rate, random } = tape;
  for (let insect = 0; insect < 5; insect++) {
    const tone = 3800 + 1200 * random();
    const period = 0.35 + 0.45 * random();
    const pulses = 3 + Math.floor(2 * random());
    const level = 0.3 + 0.7 * random();
    for (let time = random() * period; time < seconds; time += period * (0.95 + 0.1 * random())) {
      for (let i = 0; i < pulses; i++) {
        // Pulses start 24 ms apart and last 15 ms, which leaves 9 ms of rest between them.
        const start = Math.floor((time + 0.024 * i) * rate);
        renderChirp(tape, start, { from: tone, to: 1.02 * tone, length: 0.015, level });
      }
    }
  }
  for (let i = 0; i < samples.length; i++) {
    const flutter = 0.5 + 0.5 * Math.sin((2 * Math.PI * 90 * i) / rate);
    // Over 5 s both sines complete whole cycles, 450 at 90 Hz and 31000 at 6200 Hz, so the tone
    // meets itself at the seam. A loop length that breaks this would click.
    samples[i] += 0.04 * Math.sin((2 * Math.PI * 6200 * (i + 1)) / rate) * flutter;
  }
}
