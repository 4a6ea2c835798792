/**
 * Makes the recorded sounds of the game: `npx tsx tools/renderSamples.ts`. Needs ffmpeg, with Opus.
 *
 * Each sound is written twice, as Ogg and as MP4, since no one format plays everywhere. A sound that came out as it was
 * keeps its version, and with it its place in the caches of players.
 */
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { audioSampleTags } from '#audio/audioSampleTags';
import { renderApplause } from '#audio/cityAmbience/renderLoops';
import {
  ambienceSeed,
  newTape,
  renderNoiseHit,
  renderPitchedHit,
  type Tape,
} from '#audio/cityAmbience/soundEvents';
import { type AudioSampleId, audioSampleIds } from '#audio/soundGroups';
import { type SoundPart, type SoundRecipe, soundRecipes } from './soundRecipes';

const rate = 48_000;
const ringOutS = 1; // of tape behind a sound, or its end would come round to its start
const leadInS = 0.005; // of silence, into which encoders may smear the first flank
const highestPeak = 0.58; // the engine's loudest request, 2.06 times that through its master at 0.8, stays below 1
const folder = new URL('../public/assets/audio/', import.meta.url);
const tagFile = new URL('../src/audio/audioSampleTags.ts', import.meta.url);

const recipes = new Map<string, SoundRecipe>(Object.entries(soundRecipes));
const formats = [
  { ending: 'ogg', options: ['-c:a', 'libopus', '-b:a', '96k'] },
  {
    ending: 'm4a',
    options: ['-c:a', 'aac', '-aac_coder', 'fast', '-b:a', '192k', '-movflags', '+faststart'],
  },
];

function write(tape: Tape, { at = 0, hit }: SoundPart, tune: number): void {
  const start = Math.round((leadInS + at) * tape.rate);
  if ('from' in hit) renderPitchedHit(tape, start, { ...hit, from: hit.from * tune, to: hit.to * tune });
  else renderNoiseHit(tape, start, { ...hit, frequency: hit.frequency * tune });
}

function render(id: string): Float32Array {
  const [, group = id, take = '1'] = /^(.+)-(\d)$/.exec(id) ?? [];
  const recipe = recipes.get(group);
  if (!recipe) throw new Error(`There is no recipe for ${id}.`);
  const { seconds, parts, applause, fadeOutS = 0.02, loudness, peak = highestPeak, tunes = [1] } = recipe;
  const tune = tunes[Number(take) - 1];
  const tape = newTape(rate, leadInS + seconds + ringOutS, ambienceSeed(id));
  for (const part of parts) write(tape, part, tune);
  const samples = tape.samples.slice(0, Math.round((leadInS + seconds) * rate));
  if (applause) {
    const claps = renderApplause(rate, seconds, applause.clappers, ambienceSeed(`${id}:applause`));
    const start = leadInS * rate;
    claps.forEach((clap, i) => {
      samples[start + i] += applause.level * clap * Math.min(1, i / start);
    });
  }
  fadeOut(samples, fadeOutS * rate);
  return bringTo(10 ** (loudness / 20), peak, samples);
}

function fadeOut(samples: Float32Array, length: number): void {
  const start = samples.length - length;
  for (let i = Math.ceil(start); i < samples.length; i++) samples[i] *= ((samples.length - i) / length) ** 2;
}

/** The loudest 50 ms, which is about what an ear adds up. */
function loudnessOf(samples: Float32Array): number {
  const window = 0.05 * rate;
  let sum = 0;
  let loudest = 0;
  samples.forEach((sample, i) => {
    sum += sample ** 2 - (i < window ? 0 : samples[i - window] ** 2);
    loudest = Math.max(loudest, sum);
  });
  return Math.sqrt(loudest / window);
}

/** Makes takes equally loud, whatever chance has put into them. Peaks that would stand out are bent, as a tape does. */
function bringTo(target: number, peak: number, samples: Float32Array): Float32Array {
  let gain = 1;
  let result = samples;
  for (let round = 0; round < 20; round++) {
    gain *= target / loudnessOf(result);
    result = samples.map((sample) => peak * Math.tanh((gain * sample) / peak));
  }
  return result;
}

/** Whether the file is another than before. */
function encode(samples: Float32Array, path: string, options: readonly string[]): boolean {
  const before = existsSync(path) ? readFileSync(path) : null;
  const input = ['-f', 'f32le', '-ar', `${rate}`, '-ac', '1', '-i', 'pipe:0'];
  const sameEachTime = ['-fflags', '+bitexact', '-flags:a', '+bitexact', '-map_metadata', '-1'];
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...input, ...sameEachTime, ...options, path], {
    input: new Uint8Array(samples.buffer),
  });
  return !before?.equals(readFileSync(path));
}

/** Writes both files and gives their version. */
function makeSample(id: AudioSampleId): string {
  const samples = render(id);
  const paths = formats.map(({ ending }) => fileURLToPath(new URL(`${id}.${ending}`, folder)));
  const changes = formats.map(({ options }, i) => encode(samples, paths[i], options));
  const known = audioSampleTags[id];
  if (known && !changes.includes(true)) return known;
  const hash = createHash('sha256');
  for (const path of paths) hash.update(readFileSync(path));
  return hash.digest('hex').slice(0, 8);
}

mkdirSync(folder, { recursive: true });
const lines = audioSampleIds.map((id) => `  '${id}': '${makeSample(id)}',`);
writeFileSync(
  tagFile,
  `/** Versions of the sound files, written by tools/renderSamples.ts: a changed sound gets a new address. */
import type { AudioSampleId } from './soundGroups';

export const audioSampleTags: Readonly<Record<AudioSampleId, string>> = {
${lines.join('\n')}
};
`,
);
